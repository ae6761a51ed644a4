import { observable } from 'mobx';
import type { RecordApi } from '../Api/families/RecordApi.ts';
import { CloudRoomRecorder } from './CloudRoomRecorder.ts';

/** The cloud recorder of the room. */
export class RecordStore {
  /** The cloud records the room. */
  @observable accessor isRecording = false;
  readonly cloudRoomRecorder = new CloudRoomRecorder();

  constructor(readonly api: RecordApi) {}
}
