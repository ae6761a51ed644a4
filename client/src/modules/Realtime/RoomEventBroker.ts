import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** Passes the realtime events of the room on to the event bus. */
export class RoomEventBroker {
  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
  ) {}
}
