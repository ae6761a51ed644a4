import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** Drawing on another participant's screen. */
export class RemoteDrawingStore {
  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
  ) {}
}
