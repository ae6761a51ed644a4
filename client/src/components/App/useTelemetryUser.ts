/*
 * Passes the ignored errors and the person's identity to the telemetry services. Two MobX autoruns
 * read the stores and report again whenever a value they read changes, for instance after signing
 * in or joining a room. Both stop on unmount.
 */
import { autorun } from 'mobx';
import { useEffect } from 'react';
import { useFeatureValue } from '#hooks/useFeatureFlag.ts';
import { serializeApiError } from '#modules/Api/serializeApiError.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getClientUniqueId } from '#shared/identifiers.ts';
import { ErrorTracker } from '#modules/Telemetry/ErrorTracker.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { TelemetryCollector } from '#modules/Telemetry/TelemetryCollector.ts';

/** Tells those who collect errors whose they are and which ones the service does not want. */
export function useTelemetryUser() {
  const ignoredErrors = useFeatureValue('ignoreErrorsFaro');
  useEffect(() => TelemetryCollector.setIgnoreErrorsConfig(ignoredErrors), [ignoredErrors]);

  const { userStore, participantStore } = useStores();
  useEffect(() => {
    const clientUniqueId = getClientUniqueId();
    // A function, so that the stores are read inside each autorun and MobX tracks them there. The
    // account's data goes before what the participant entered.
    const person = () => ({
      email: userStore.email ?? participantStore.participantInfo.email,
      username: userStore.username ?? participantStore.participantInfo.username,
    });
    // Catches inside the autorun, so that a failure reaches the logger under its own message.
    const keepTold = (failure: string, tell: () => void) =>
      autorun(() => {
        try {
          tell();
        } catch (error) {
          logger.error(failure, { error: serializeApiError(error) });
        }
      });

    const disposers = [
      keepTold('Faro: Failed to set faro user', () => {
        const { id: participantId, peer } = participantStore;
        // The id changes from the client's to the account's on sign-in; the client's stays among
        // the attributes. Absent ids add no key at all.
        TelemetryCollector.setUser({
          id: userStore.id ?? clientUniqueId,
          ...person(),
          attributes: {
            clientUniqueId,
            ...(participantId && { participantId }),
            ...(peer?.peerId && { peerId: peer.peerId }),
          },
        });
      }),
      keepTold('Rollbar: Failed to set rollbar person', () =>
        ErrorTracker.setUser({ id: clientUniqueId, userId: userStore.id, ...person() }),
      ),
    ];
    return () => disposers.forEach((dispose) => dispose());
  }, [userStore, participantStore]);
}
