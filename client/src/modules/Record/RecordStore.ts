/*
 * Owns one recorder and narrows its common state to two computed flags, which both read it through
 * the same getter.
 */
import { computed } from 'mobx';
import type { RecordApi } from '../Api/families/RecordApi.ts';
import { CloudRoomRecorder } from './CloudRoomRecorder.ts';
import { RecordCommonState } from './RecordState.ts';

/** The recording of the room, as screens show it. */
export class RecordStore {
  readonly cloudRoomRecorder: CloudRoomRecorder;

  constructor(recordApiClient: RecordApi) {
    this.cloudRoomRecorder = new CloudRoomRecorder(recordApiClient);
  }

  get state() {
    return this.cloudRoomRecorder.commonState;
  }
  /**
   * True for InProgress alone: a paused record gives false here and true below.
   */
  @computed get isRecording() {
    return this.state === RecordCommonState.InProgress;
  }
  @computed get isPaused() {
    return this.state === RecordCommonState.Paused;
  }
}
