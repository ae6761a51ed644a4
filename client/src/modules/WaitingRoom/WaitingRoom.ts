import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** Waiting for a moderator to let this person in. */
export class WaitingRoom {
  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
  ) {}
}
