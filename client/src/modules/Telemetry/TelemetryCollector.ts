import type { ExceptionEvent, Faro, LogsAPI, TransportItem } from '@grafana/faro-web-sdk';
import { firstScreen } from '../Chunks/firstScreen.ts';
import { addressForLog, textForLog } from '#shared/logRules.ts';
import { sleep } from '#shared/timing.ts';
import {
  buildHandledErrorContext,
  type ErrorDescription,
  getErrorSource,
  getLogContext,
  matchesIgnoredError,
  normalizeIgnoredErrors,
} from './errorClassification.ts';
import { watchUncaught } from './uncaughtErrors.ts';
import { withoutSecrets } from './withoutSecrets.ts';

/** The names of collected events. */
export const TelemetryEvent = {
  ParticipantRoomJoin: 'participant_room_join',
  RecorderRoomJoin: 'recorder_room_join',
  BreakoutRoomMove: 'breakout_room_move',
  ChatLoaded: 'chat_loaded',
  ChatJoinStageDuration: 'chat_join_stage_duration',
  ChatJoinFail: 'chat_join_fail',
  ChatJoinRetry: 'chat_join_retry',
  DenoiserEnabled: 'denoiser_enabled',
  DenoiserFailed: 'denoiser_failed',
  DenoiserFallback: 'denoiser_fallback',
  EffectsEnabled: 'effects_enabled',
  EffectsDisabled: 'effects_disabled',
  EffectsFailed: 'effects_failed',
  ClientPressureAboveNominal: 'client_pressure_above_nominal',
  ClientLongTaskImpact: 'client_longtask_impact',
  ClientLongAnimationFrameImpact: 'client_longanimationframe_impact',
  MeasurementCompleted: 'measurement_completed',
  MeasurementTimeout: 'measurement_timeout',
  MeasurementCanceled: 'measurement_canceled',
  NetworkQualityReport: 'network_quality_report',
} as const;
export type TelemetryEvent = (typeof TelemetryEvent)[keyof typeof TelemetryEvent];

export interface IgnoreErrorsConfig {
  errors: readonly unknown[];
}

/** Collects events and uncaught errors of every page. Before `init` it takes everything and sends nothing. */
// oxlint-disable-next-line typescript/no-extraneous-class -- one per page, under one name for all callers
export class TelemetryCollector {
  /** Comes after the first page, which does not need it. What is told meanwhile waits for it. */
  private static faro: Promise<Faro> | undefined;
  private static normalizedIgnoredErrors: ReadonlySet<string> = new Set();

  static init(ignored: IgnoreErrorsConfig | null) {
    this.setIgnoreErrorsConfig(ignored);
    const stopKeeping = this.keepUncaughtErrors();
    this.faro = firstScreen
      .then(() => sleep(START_DELAY_MS))
      .then(() => import('./startFaro.ts'))
      .then(({ startFaro }) => startFaro((item) => this.beforeSend(item)));
    // Without the collector the page still works.
    this.faro
      .catch((error: unknown) => console.warn('Failed to load the telemetry collector', error))
      .finally(stopKeeping);
  }

  static pushEvent(name: TelemetryEvent, attributes: Record<string, string> = {}) {
    this.use(({ api }) => api.pushEvent(name, attributes));
  }

  static pushError(error: Error, options?: Parameters<Faro['api']['pushError']>[1]) {
    this.use(({ api }) => api.pushError(error, options));
  }

  static pushLog(values: unknown[], options: Parameters<LogsAPI['pushLog']>[1] = {}) {
    const isIgnored =
      options.level === 'error' && this.shouldIgnoreError({ messages: values, context: options.context });
    if (!isIgnored) this.use(({ api }) => api.pushLog(values, options));
  }

  /** Errors whose whole message or name is one of these texts, in any letter case, are not sent. */
  static setIgnoreErrorsConfig(ignored: IgnoreErrorsConfig | null) {
    this.normalizedIgnoredErrors = new Set(normalizeIgnoredErrors(ignored).map((text) => text.toLowerCase()));
  }

  static setUser(user: { id?: string; email?: string; username?: string; attributes?: Record<string, string> }) {
    this.use(({ api }) => api.setUser(user));
  }

  /** Drops ignored errors and tells of all others where they come from and who met them. */
  static beforeSend(item: TransportItem): TransportItem | null {
    const { page } = item.meta;
    // The page's address may hold tokens.
    const meta = page?.url ? { ...item.meta, page: { ...page, url: addressForLog(page.url) } } : item.meta;
    if (item.type !== 'exception' || !item.payload) return { ...item, meta };

    const payload = item.payload as ExceptionEvent<true>;
    const { originalError, value, context } = payload;
    const { name, message } = originalError ?? {};
    if (this.shouldIgnoreError({ name, message, value, context })) return null;
    const told = {
      value: value && textForLog(value),
      stacktrace: traceOf(payload),
      context: withoutSecrets(contextOf(payload)) as Record<string, string>,
    };
    return { ...item, meta, payload: { ...payload, ...told } };
  }

  private static use(operation: (faro: Faro) => void) {
    this.faro?.then(operation).catch(() => undefined);
  }

  /** Until the collector listens itself. */
  private static keepUncaughtErrors() {
    const keep = (error: Error) => this.pushError(error, { originalError: error });
    const stops = [watchUncaught('error', keep), watchUncaught('unhandledrejection', keep)];
    return () => stops.forEach((stop) => stop());
  }

  private static shouldIgnoreError(error: ErrorDescription) {
    return matchesIgnoredError(this.normalizedIgnoredErrors, error);
  }
}

/** What follows the first screen comes before the collector. */
const START_DELAY_MS = 2000;

function contextOf({ originalError, value, stacktrace, context = {} }: ExceptionEvent<true>): Record<string, string> {
  const frames = (stacktrace?.frames ?? []).map(
    ({ filename, function: name, lineno, colno }) => `\n at ${[filename, name, lineno, colno].join(':')}`,
  );
  const errorSource = getErrorSource(originalError?.stack ?? frames.join(''), value ?? '') ?? 'Unknown';
  const own = { kind: 'unhandledError', errorSource, ...context, ...causeOf(originalError) };
  if (!originalError) return { errorName: 'Error', errorMessage: value, ...own, ...getLogContext() };

  const described: Record<string, unknown> = { ...buildHandledErrorContext(originalError), ...own };
  // It goes along as frames.
  delete described.stack;
  return described as Record<string, string>;
}

/** A frame of a script without a file names the page's address instead. */
function traceOf({ stacktrace }: ExceptionEvent<true>): ExceptionEvent['stacktrace'] {
  const frames = stacktrace?.frames.map((frame) => ({ ...frame, filename: addressForLog(frame.filename) }));
  return frames && { frames };
}

/** The collector writes out a cause that is a plain record, with whatever it holds. */
function causeOf(error: Error | undefined): { cause?: string } {
  const cause = error?.cause;
  const isRecord = typeof cause === 'object' && cause && !(cause instanceof Error);
  return isRecord ? { cause: JSON.stringify(withoutSecrets(cause)) } : {};
}
