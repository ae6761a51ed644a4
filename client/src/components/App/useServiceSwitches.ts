/*
 * Passes two remotely set values on, each in its own effect, so a change of one does not apply the
 * other again.
 */
import { useEffect } from 'react';
import { useFeatureFlag, useFeatureValue } from '#hooks/useFeatureFlag.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** What the service switches for the whole application. */
export function useServiceSwitches() {
  const { roomStore } = useStores();
  const isRelayPreferred = useFeatureFlag('preferRelayForForeignParticipants');
  const logLevel = useFeatureValue('logLevel');

  useEffect(() => {
    if (isRelayPreferred) roomStore.roomCall?.setIsPreferRelayForForeignParticipants(true);
  }, [isRelayPreferred, roomStore]);

  useEffect(() => {
    // Without a level from the service the logger keeps the one it has.
    if (logLevel) logger.setLevel(logLevel);
  }, [logLevel]);
}
