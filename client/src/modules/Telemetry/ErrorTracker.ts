import type Rollbar from 'rollbar';
import { settings } from '../../settings.ts';
import { addressForLog } from '#shared/logRules.ts';
import { getAppName } from '#shared/constants.ts';
import { getErrorSampleRate, shouldSample } from './errorClassification.ts';
import { watchUncaught } from './uncaughtErrors.ts';
import { withoutSecrets } from './withoutSecrets.ts';

export interface TrackedPerson {
  id: string;
  userId?: string;
  email?: string;
  username?: string;
}

/** Reports errors to the tracking service, from a small random share of the pages. */
// oxlint-disable-next-line typescript/no-extraneous-class -- one per page, under one name for all callers
export class ErrorTracker {
  /** Loaded only by the pages that report; null on all others. What is reported meanwhile waits for it. */
  static instance: Promise<Rollbar> | null = null;

  static init() {
    if (!shouldSample(getErrorSampleRate())) return;
    this.instance = createInstance();
    // The tracker itself would send a rejected record with all that it holds.
    watchUncaught('unhandledrejection', (error) => this.captureException(error));
    // Until the tracker listens itself.
    const stopKeeping = watchUncaught('error', (error) => this.captureException(error));
    // Without the tracker the page still works.
    this.instance
      .catch((error: unknown) => console.warn('Failed to load the error tracker', error))
      .finally(stopKeeping);
  }

  static captureException(error: Error, { extra = {} }: { extra?: Record<string, unknown> } = {}) {
    this.use((instance) => instance.error(error, extra));
  }

  static captureMessage(text: string) {
    this.use((instance) => instance.info(text));
  }

  /** Whose errors these are from now on; nobody's without a person. */
  static setUser(person?: TrackedPerson) {
    // The tracker keeps a person that is not given, but takes null for nobody.
    this.use((instance) => instance.configure({ payload: { person: person ?? (null as never) } }));
  }

  private static use(operation: (instance: Rollbar) => unknown) {
    this.instance?.then(operation).catch(() => undefined);
  }
}

async function createInstance(): Promise<Rollbar> {
  // The core alone: the whole package also records the console, the network and what people type.
  const [{ default: Tracker }, { default: scrub }] = await Promise.all([
    import('rollbar/src/browser/core'),
    import('rollbar/src/scrub'),
  ]);
  Tracker.setComponents({ scrub });
  const version = globalThis.qmr?.version;
  return new Tracker({
    endpoint: `${settings.errorTrackerOrigin}/api/1/item/`,
    accessToken: settings.errorTrackerToken,
    environment: 'production',
    captureUncaught: true,
    transform,
    payload: {
      code_version: version,
      custom: { brand: getAppName() },
      client: { javascript: { source_map_enabled: true, code_version: version, guess_uncaught_frames: true } },
    },
  });
}

interface TrackedItem {
  level?: string;
  request?: { url?: string; query_string?: string };
  body?: { trace?: Trace; trace_chain?: Trace[] };
}

interface Trace {
  exception?: { class?: string };
}

function transform(data: object) {
  const item = data as TrackedItem;
  const trace = item.body?.trace_chain?.[0] ?? item.body?.trace;
  if (trace?.exception?.class === 'AbortError') item.level = 'debug';
  // The page's address may hold tokens, and so may those in messages and frames.
  if (item.body) item.body = withoutSecrets(item.body);
  if (item.request) item.request = { ...item.request, url: addressForLog(item.request.url ?? ''), query_string: '' };
}
