import type { RecordBroadcast } from '#modules/Record/RecordBroadcast.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** Nobody waits for it: what the person must know of a failure the store keeps for the notices of the room. */
export function startSavedBroadcast(recordBroadcast: RecordBroadcast) {
  recordBroadcast.startBroadcastWithSavedSettings().catch((error: unknown) => {
    logger.warn('RecordBroadcast: not started', { case: 'startSavedBroadcast', error });
  });
}
