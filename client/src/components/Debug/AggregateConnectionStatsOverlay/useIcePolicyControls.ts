/*
 * Keeps the chosen ICE policy and whether a restart is running, and passes both actions on to the
 * participant store. Failures end here in the debug log, so callers may drop the returned
 * promises.
 */
import { useState } from 'react';
import { serializeApiError } from '#modules/Api/serializeApiError.ts';
import type { ParticipantStore } from '#modules/Participant/ParticipantStore.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** Sends the call through relays only, or makes its connections anew. */
export function useIcePolicyControls(
  participantStore: Pick<ParticipantStore, 'changeIceTransportPolicy' | 'restartIce'>,
) {
  const [iceTransportPolicy, setIceTransportPolicy] = useState<RTCIceTransportPolicy>('all');
  const [isRestartIceInProgress, setRestartIceInProgress] = useState(false);

  const handleChangeIceTransportPolicy = async (policy: RTCIceTransportPolicy) => {
    if (policy === iceTransportPolicy) return;
    // Set before the wait, so that the controlled select shows the choice at once.
    setIceTransportPolicy(policy);
    try {
      await participantStore.changeIceTransportPolicy(policy);
    } catch (error) {
      const context = { error: serializeApiError(error), case: 'handleChangeIceTransportPolicy', policy };
      logger.debug('AggregateConnectionStatsOverlay: Failed to change ice transport policy', context);
    }
  };

  const handleRestartIce = async () => {
    // A second call during a restart does nothing, even if it doesn't come from the disabled
    // button.
    if (isRestartIceInProgress) return;
    setRestartIceInProgress(true);
    try {
      await participantStore.restartIce();
    } catch (error) {
      const context = { error: serializeApiError(error), case: 'handleRestartIce' };
      logger.debug('AggregateConnectionStatsOverlay: Failed to restart ICE', context);
    }
    // Reached after a failure too, because the catch doesn't rethrow; otherwise the button would
    // stay disabled.
    setRestartIceInProgress(false);
  };

  return { iceTransportPolicy, isRestartIceInProgress, handleChangeIceTransportPolicy, handleRestartIce };
}
