import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import type { RecordStore } from './RecordStore.ts';

/** Restreams the call to another service. */
export class RecordBroadcast {
  constructor(
    readonly room: RoomStore,
    readonly recordStore: RecordStore,
    readonly participantStore: ParticipantStore,
  ) {}

  // Not built yet: the room already tells it what it must know.
  async loadCurrentBroadcastInfo() {}
}
