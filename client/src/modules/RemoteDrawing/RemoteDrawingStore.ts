import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** Drawing on another participant's screen. */
export class RemoteDrawingStore {
  readonly isSlotAnnotationsPanelVisible: boolean = false;
  readonly sessions: readonly { drawerId: string; status: string; demoId: string }[] = [];

  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
  ) {}

  // Not built yet: the room already tells it what it must know.
  reset() {}
}
