/*
 * Observes one type of performance entry and passes on those of at least 300 ms as samples. The
 * two factories fix the entry type and the name for the log; `start` checks for support and
 * subscribes, `stop` disconnects. Missing support or a failed start goes to the debug log and
 * leaves no observer behind, so `start` can be tried again.
 */
import { serializeApiError } from '../../Api/serializeApiError.ts';
import { logger } from '../logger.ts';
import type { PerformanceSample } from './ClientPressureReporter.ts';

type TakeSample = (sample: PerformanceSample) => void;
type Facility = typeof PerformanceObserver;

interface Kind {
  kind: 'longtask' | 'longanimationframe';
  entryType: string;
  /** What the log calls it. */
  name: string;
}

export const createLongTaskCollector = (take: TakeSample, facility?: Facility) =>
  new LongEntryCollector({ kind: 'longtask', entryType: 'longtask', name: 'LongTaskCollector' }, take, facility);

export const createLongAnimationFrameCollector = (take: TakeSample, facility?: Facility) => {
  // Samples carry the name without hyphens, while the browser knows the entry type by the one with
  // them.
  const kind = { kind: 'longanimationframe', entryType: 'long-animation-frame' } as const;
  return new LongEntryCollector({ ...kind, name: 'LongAnimationFrameCollector' }, take, facility);
};

/** Takes from the browser what kept the page busy for too long, also before the start. */
class LongEntryCollector {
  private observer: PerformanceObserver | undefined;

  constructor(
    private readonly kind: Kind,
    private readonly take: TakeSample,
    private readonly facility: Facility | undefined = globalThis.PerformanceObserver,
  ) {}

  start() {
    if (this.observer) return;
    const { facility: Observer, kind } = this;
    if (!Observer) {
      logger.debug(`${kind.name}: PerformanceObserver is not supported in this environment`);
      return;
    }
    // Browsers ignore an unknown type in `observe` instead of throwing, so the catch below would
    // not notice it.
    if (!Observer.supportedEntryTypes?.includes(kind.entryType)) {
      logger.debug(`${kind.name}: ${kind.entryType} entries are not supported in this environment`);
      return;
    }
    try {
      this.observer = new Observer((list) => this.handleEntries(list.getEntries()));
      // `buffered` also delivers entries recorded before this call, so a restart may bring some of
      // them a second time.
      this.observer.observe({ type: kind.entryType, buffered: true });
      logger.debug(`${kind.name}: observer created`);
    } catch (error) {
      // The field is set before `observe` runs; left in place after a throw, it would make every
      // later `start` return early.
      this.observer = undefined;
      logger.debug(`${kind.name}: failed to create observer`, { error: serializeApiError(error) });
    }
  }

  stop() {
    this.observer?.disconnect();
    this.observer = undefined;
  }

  private handleEntries(entries: PerformanceEntryList) {
    for (const { duration, startTime, name } of entries) {
      if (duration >= SHORTEST_MS) this.take({ kind: this.kind.kind, duration, startTime, name });
    }
  }
}

const SHORTEST_MS = 300;
