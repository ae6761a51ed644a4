import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** Handing mouse and keyboard to another participant. */
export class RemoteControlStore {
  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
  ) {}
}
