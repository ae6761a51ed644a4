import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** Handing mouse and keyboard to another participant. */
export class RemoteControlStore {
  readonly isController: boolean = false;
  readonly controlledId: string | null = null;
  readonly remoteControlSession: object | null = null;

  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
  ) {}

  // Not built yet: the room already tells it what it must know.
  reset() {}
}
