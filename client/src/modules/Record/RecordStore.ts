import type { RecordApi } from '../Api/families/RecordApi.ts';
import { CloudRoomRecorder } from './CloudRoomRecorder.ts';

/** The cloud recorder of the room. */
export class RecordStore {
  readonly cloudRoomRecorder = new CloudRoomRecorder();

  constructor(readonly api: RecordApi) {}
}
