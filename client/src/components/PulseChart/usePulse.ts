/*
 * Connects the polling of watchPulse to the life of a component. It reads the ids of the room and
 * its active call from the stores, starts watching once all are there, and keeps what is reported
 * in state. A change of call, room or switch ends the old watch before another can begin.
 */
import { useEffect, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { type Pulse, quietPulse, watchPulse } from './watchPulse.ts';

/** How lively the running call is, now and since its beginning. For components that observe. */
export function usePulse(enabled = false): Pulse {
  const { rootStore, roomStore } = useStores();
  const { analytics } = rootStore.pelQuintAnalyticsApiClient;
  const { id: roomId, spaceId, calls } = roomStore;
  // Taken out as plain values, so that a new activeCall object with the same id and start does not
  // restart the polling.
  const { id: callId, startedAt } = calls.activeCall ?? {};
  const [pulse, setPulse] = useState(quietPulse);

  useEffect(() => logger.info('Pulse polling enabled state', { case: 'usePulse', enabled }), [enabled]);
  useEffect(() => {
    const context = { case: 'usePulse' };
    // The state is not reset here: the last pulse stays until another watch begins, which first
    // reports the quiet one.
    if (!enabled || !callId || !startedAt) {
      logger.info('Stopping pulse data polling', { ...context, pollingEnabled: enabled, activeCallId: callId });
      return;
    }
    if (!spaceId || !roomId) {
      const ids = { givenSpaceId: spaceId, givenRoomId: roomId };
      logger.warn('Cannot get call pulse because of lack of required IDs', { ...context, ...ids });
      return;
    }
    // The returned function stops the watch, and React calls it as the cleanup of this effect.
    return watchPulse({ analytics, roomId, startedAt, onChange: setPulse });
  }, [enabled, callId, startedAt, spaceId, roomId, analytics]);

  return pulse;
}
