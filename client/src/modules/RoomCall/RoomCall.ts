import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { CloudRoomRecorder } from '../Record/CloudRoomRecorder.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import type { Metrics } from '../Telemetry/Metrics.ts';
import type { UserStore } from '../User/UserStore.ts';

/** One joined call. */
export class RoomCall {
  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
    readonly userStore: UserStore,
    readonly recorder: CloudRoomRecorder,
    readonly metrics: Metrics,
  ) {}
}
