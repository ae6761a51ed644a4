import { observable } from 'mobx';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import type { RecordStore } from './RecordStore.ts';

/** Restreams the call to another service. */
export class RecordBroadcast {
  @observable accessor status: 'idle' | 'pending' | 'recording' | 'stopped' = 'idle';
  @observable accessor isStartedByMe = false;
  /** The key of the text that tells why it does not run. */
  @observable accessor errorText: string | null = null;

  constructor(
    readonly room: RoomStore,
    readonly recordStore: RecordStore,
    readonly participantStore: ParticipantStore,
  ) {}

  // Not built yet: the room already tells it what it must know.
  async loadCurrentBroadcastInfo() {}
}
