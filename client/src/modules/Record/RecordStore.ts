import { action, computed, observable, reaction } from 'mobx';
import type { RecordApi } from '../Api/families/RecordApi.ts';
import { CloudRoomRecorder } from './CloudRoomRecorder.ts';
import { RecordCommonState } from './RecordState.ts';

/** The recording of the room, as screens show it. */
export class RecordStore {
  @observable accessor state: RecordCommonState = RecordCommonState.Idle;
  readonly cloudRoomRecorder: CloudRoomRecorder;

  constructor(recordApiClient: RecordApi) {
    this.cloudRoomRecorder = new CloudRoomRecorder(recordApiClient);
    this.watchRecorderStates();
  }

  @computed get isRecording() {
    return this.state === RecordCommonState.InProgress;
  }
  @computed get isPaused() {
    return this.state === RecordCommonState.Paused;
  }

  @action setState(state: RecordCommonState) {
    this.state = state;
  }

  /** Never ends: both live as long as the page. */
  private watchRecorderStates() {
    reaction(
      () => this.cloudRoomRecorder.commonState,
      (state) => this.setState(state),
    );
  }
}
