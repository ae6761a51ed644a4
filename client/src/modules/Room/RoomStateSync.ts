import type { CloudRoomRecorder } from '../Record/CloudRoomRecorder.ts';
import type { RoomStore } from './RoomStore.ts';

/** Brings the stores in step with the state of the call on the service. */
export class RoomStateSync {
  constructor(
    readonly room: RoomStore,
    readonly recorder: CloudRoomRecorder,
  ) {}
}
