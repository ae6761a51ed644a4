/*
 * Takes a sample at every tick of an interval, numbers it, buffers it with the identity and sends
 * the whole buffer through the async transport. When the page is hidden or left, the beacon takes
 * over. Both ways share one buffer, which is emptied before sending and refilled on failure. The
 * session context has to be set before start, because its id is copied into each item as it is
 * collected.
 */
import { logger } from '../../Telemetry/logger.ts';
import type { RecordWatchHeartbeat, RecordWatchIdentity, RecordWatchSample } from './recordWatch.ts';

const RECORD_WATCH_INTERVAL_MS = 15_000;
const RECORD_WATCH_MAX_BUFFERED_ITEMS = 50;

interface SenderParams {
  /** Without an identity nothing is taken: the samples go on growing until somebody is known. */
  getIdentity(): RecordWatchIdentity | null;
  getSample(): RecordWatchSample | null;
  transport(items: readonly RecordWatchHeartbeat[]): Promise<void>;
  /** Whether the browser took them. */
  beaconTransport(items: readonly RecordWatchHeartbeat[]): boolean;
}

/** Reports from time to time what was watched, and at once when the page is hidden or left. Keeps what did not get through. */
export class RecordWatchHeartbeatSender {
  private buffer: RecordWatchHeartbeat[] = [];
  private timerId: ReturnType<typeof setInterval> | undefined;
  private listening = new AbortController();
  private seq = 0;
  private isSending = false;
  private viewSessionId = '';

  constructor(private readonly params: SenderParams) {}

  setSessionContext({ viewSessionId }: { viewSessionId: string }) {
    this.viewSessionId = viewSessionId;
  }

  start() {
    // Without this a second start would leave the first timer and listeners running beside the new
    // ones.
    this.stop();
    this.timerId = setInterval(() => this.flush(), RECORD_WATCH_INTERVAL_MS);
    // An aborted signal cannot be used again: listeners added with it would never be registered.
    this.listening = new AbortController();
    const { signal } = this.listening;
    const flushIfHidden = () => document.visibilityState === 'hidden' && this.flushWithBeacon();
    document.addEventListener('visibilitychange', flushIfHidden, { signal });
    window.addEventListener('pagehide', () => this.flushWithBeacon(), { signal });
  }

  /**
   * The buffer is kept, so items that did not get through go out after the next start.
   */
  stop() {
    clearInterval(this.timerId);
    this.listening.abort();
  }

  collect() {
    const identity = this.params.getIdentity();
    const sample = identity && this.params.getSample();
    if (!sample) return;
    // Counted only once there is a sample, so idle ticks leave no gap in the numbers.
    this.seq += 1;
    const { viewSessionId, seq } = this;
    const version = globalThis.qmr?.version;
    this.buffer.push({ ...identity, ...sample, viewSessionId, seq, clientTs: Date.now(), version });

    const dropped = this.buffer.length - RECORD_WATCH_MAX_BUFFERED_ITEMS;
    if (dropped <= 0) return;
    this.buffer.splice(0, dropped);
    logger.warn('RecordWatchTracking: heartbeat buffer overflow, dropped oldest items', { dropped });
  }

  async send() {
    // While a request is under way a tick only collects; its item waits for a later send.
    if (this.isSending || !this.buffer.length) return;
    const batch = this.takeBuffer();
    this.isSending = true;
    try {
      await this.params.transport(batch);
    } catch (error) {
      // Back in front of whatever was collected during the request, so that seq still rises
      // through the buffer.
      this.buffer.unshift(...batch);
      logger.warn('RecordWatchTracking: failed to send heartbeats, will retry', { error });
    } finally {
      this.isSending = false;
    }
  }

  flushWithBeacon() {
    this.collect();
    if (!this.buffer.length) return;
    const batch = this.takeBuffer();
    if (this.params.beaconTransport(batch)) return;
    this.buffer = batch;
    logger.debug('RecordWatchTracking: sendBeacon rejected the payload');
  }

  flushOnVideoEnded() {
    this.flush();
  }

  private flush() {
    this.collect();
    void this.send();
  }

  private takeBuffer() {
    const batch = this.buffer;
    this.buffer = [];
    return batch;
  }
}
