/*
 * Starts error tracking and collection as soon as the module is evaluated, then draws buttons that
 * give off log lines, warnings, errors and a measurement. The log level and the setting for
 * ignored errors come from flags. Effects hand each new value to the logger and the collector, so
 * the page follows flags that change after the start.
 */
import { useEffect } from 'react';
import { useFeatureFlag, useFeatureValue } from '#hooks/useFeatureFlag.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { ErrorTracker } from '#modules/Telemetry/ErrorTracker.ts';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { rum, RumMeasurementId } from '#modules/Telemetry/rum.ts';
import { TelemetryCollector } from '#modules/Telemetry/TelemetryCollector.ts';

ErrorTracker.init();
// The collector starts with the value the flag has at import; the effect in the component passes
// on later ones.
TelemetryCollector.init(featureFlags.getFlagValue('ignoreErrorsFaro'));

/** What leaves the page: log lines, errors and measurements, as the flags let them. */
export default function Telemetry() {
  const logLevel = useFeatureValue('logLevel');
  const ignored = useFeatureValue('ignoreErrorsFaro');
  const isOnboarding = useFeatureFlag('afterRegistrationOnboarding');

  useEffect(() => logger.setLevel(logLevel), [logLevel]);
  useEffect(() => TelemetryCollector.setIgnoreErrorsConfig(ignored), [ignored]);

  return (
    <main>
      <p data-testid="level">{logLevel}</p>
      <p data-testid="onboarding">{isOnboarding ? 'on' : 'off'}</p>
      <button onClick={() => logMany(50)}>Log 50</button>
      <button onClick={() => logMany(120)}>Log 120</button>
      <button onClick={() => logMany(1)}>Inform</button>
      <button onClick={() => logger.warn('Bench: Warning')}>Warn</button>
      <button onClick={signIn}>Fail to sign in</button>
      <button onClick={() => reportError(new Error('Script error'))}>Throw</button>
      <button onClick={() => reportError(errorWithCause())}>Throw more</button>
      <button onClick={() => rum.startMeasurement(RumMeasurementId.ChatInit, { source: 'bench' })}>Measure</button>
    </main>
  );
}

/**
 * The made-up token lies in `cause`, below the top level of the error.
 */
const errorWithCause = () => new TypeError('Script error in a frame', { cause: { originalError: 't0ken' } });

function logMany(amount: number) {
  // Counting from 1 makes the last number equal `amount`, so a lost line shows as a gap.
  for (let number = 1; number <= amount; number += 1) logger.info('Bench: Line', { number });
}

async function signIn() {
  const { auth } = pelQuintApiClient;
  auth.setShouldUseAuthHeader(true);
  auth.setAuthToken({ access_token: 'acc3ss-token', refresh_token: 'refr3sh-token' });
  // Turns a rejection into a value, so that a failure of either call still leads on to the log
  // line.
  const asCaught = (failure: unknown) => failure;
  const error = await auth.getUserAccessToken('anna@vortaxel.example', 'pa55-word', 'captcha').catch(asCaught);
  // A sign-in itself carries no access token.
  const originalError = await auth.deleteAccessToken().catch(asCaught);
  // One record carries both results, the second a level deeper than the first.
  logger.error('Auth: Failed to sign in', { case: 'signIn', error, errorDetails: { originalError } });
}
