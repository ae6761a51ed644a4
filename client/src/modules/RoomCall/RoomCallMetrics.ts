import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import type { Metrics } from '../Telemetry/Metrics.ts';

/** Reports now and then what the participant is doing in the call. */
export class RoomCallMetrics {
  constructor(
    readonly room: RoomStore,
    readonly metrics: Metrics,
    readonly participant: ParticipantStore,
  ) {}

  // Nothing is reported yet.
  start() {}
  stop() {}
  dispose() {}
}
