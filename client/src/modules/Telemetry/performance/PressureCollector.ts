/*
 * Follows the browser's observer of processor pressure and passes on a rise only once it has held
 * for 20 s, but a return to nominal at once. `handleRecord` weighs each record against the last
 * state seen and the last state sent, and `send` hands the chosen one to the callback. Both
 * `start` and `stop` clear these states and the waiting timer, so nothing carries over between
 * runs.
 */
import { serializeApiError } from '../../Api/serializeApiError.ts';
import { logger } from '../logger.ts';
import type { PerformanceSample } from './ClientPressureReporter.ts';

interface PressureRecord {
  source: string;
  state: string;
  time: number;
}

/** The browser's own observer, which not every browser has. */
interface PressureObserver {
  observe(source: 'cpu', options: { sampleInterval: number }): Promise<void>;
  disconnect(): void;
}
export type PressureFacility = new (handle: (records: readonly PressureRecord[]) => void) => PressureObserver;

/** Tells when the processor has been under pressure for a while, and when that is over. */
export class PressureCollector {
  private observer: PressureObserver | undefined;
  private lastSentState: string | undefined;
  private lastObservedState: string | undefined;
  private pendingCallbackTimeout: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly take: (sample: PerformanceSample) => void,
    private readonly facility = (globalThis as { PressureObserver?: PressureFacility }).PressureObserver,
  ) {}

  async start() {
    if (this.observer) return;
    if (!this.facility) {
      logger.debug('PressureCollector: PressureObserver is not supported in this environment');
      return;
    }
    this.forget();
    try {
      this.observer = new this.facility((records) => records.forEach((record) => this.handleRecord(record)));
      logger.debug('PressureCollector: observer created');
      // Awaited so that a rejected promise also reaches the catch, where `stop` clears the
      // observer for another try.
      await this.observer.observe('cpu', { sampleInterval: 1000 });
    } catch (error) {
      logger.debug('PressureCollector: failed to observe CPU pressure', { error: serializeApiError(error) });
      this.stop();
    }
  }

  stop() {
    this.observer?.disconnect();
    this.observer = undefined;
    this.forget();
  }

  private handleRecord({ source, state: observed, time }: PressureRecord) {
    const state = observed === 'fair' ? NOMINAL : observed;
    // A repeated state must not restart the timer, or steady pressure would never reach its 20 s.
    if (state === this.lastObservedState) return;
    this.lastObservedState = state;
    // Any change drops the waiting report: serious for 19 s and then nominal sends nothing.
    clearTimeout(this.pendingCallbackTimeout);

    const record = { source, state, time };
    // Before the first report nominal counts as sent. After critical was sent, a short dip to
    // serious and back ends here without a second report.
    if (state === (this.lastSentState ?? NOMINAL)) return;
    if (state === NOMINAL) this.send(record);
    else this.pendingCallbackTimeout = setTimeout(() => this.send(record), PERSISTENCE_MS);
  }

  private send(record: PressureRecord) {
    logger.info('Client performance record collected', { record });
    this.lastSentState = record.state;
    this.take({ kind: 'pressure', ...record });
  }

  private forget() {
    clearTimeout(this.pendingCallbackTimeout);
    this.lastSentState = undefined;
    this.lastObservedState = undefined;
  }
}

const NOMINAL = 'nominal';
const PERSISTENCE_MS = 20_000;
