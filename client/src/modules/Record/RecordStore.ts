import { observable } from 'mobx';
import type { RecordApi } from '../Api/families/RecordApi.ts';
import { CloudRoomRecorder } from './CloudRoomRecorder.ts';

/** The cloud recorder of the room. */
export class RecordStore {
  @observable accessor state: RecordCommonState = RecordCommonState.Idle;
  /** The cloud records the room. */
  @observable accessor isRecording = false;
  readonly cloudRoomRecorder = new CloudRoomRecorder();

  constructor(readonly api: RecordApi) {}
}

/** What a recording does, as screens tell it. */
export const RecordCommonState = {
  Idle: 'idle',
  InProgress: 'in_progress',
  Paused: 'paused',
  Stopped: 'stopped',
  Maintenance: 'maintenance',
  Error: 'error',
} as const;
export type RecordCommonState = (typeof RecordCommonState)[keyof typeof RecordCommonState];
