import {
  type BeforeSendHook,
  ErrorsInstrumentation,
  type Faro,
  FetchTransport,
  initializeFaro,
  SessionInstrumentation,
  ViewInstrumentation,
  WebVitalsInstrumentation,
} from '@grafana/faro-web-sdk';
import { settings } from '../../settings.ts';
import { getAppName } from '#shared/constants.ts';
import { randomUuid } from '#shared/identifiers.ts';

/** The configured texts are matched in `beforeSend`: this list would also drop errors that merely contain one. */
const baseIgnoreErrors = [/ResizeObserver loop completed with undelivered notifications/i];

/** The collector's kit, set up for this client. A chunk of its own. */
export function startFaro(beforeSend: BeforeSendHook): Faro {
  return initializeFaro({
    preserveOriginalError: true,
    paused: false,
    transports: [new FetchTransport({ url: `${settings.telemetryOrigin}/collect`, apiKey: settings.telemetryKey })],
    app: {
      name: getAppName(),
      version: globalThis.qmr?.version,
      namespace: 'frontend_spa',
      environment: 'production',
    },
    batching: { enabled: true, itemLimit: 30, sendTimeout: 10_000 },
    ignoreUrls: [/analytics|yandex|google|presence|pelquint|signaling|sdk|chat/i],
    ignoreErrors: baseIgnoreErrors,
    beforeSend,
    sessionTracking: { enabled: true, generateSessionId: randomUuid },
    // Neither the console nor the addresses of all requests: both may hold secrets.
    instrumentations: [
      new ErrorsInstrumentation(),
      new WebVitalsInstrumentation(),
      new SessionInstrumentation(),
      new ViewInstrumentation(),
    ],
  });
}
