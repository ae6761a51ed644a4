/*
 * Runs a callback on a timer and publishes its result through MobX, so that observers follow
 * `data`, `error` and `isRunning`. A start cancels the earlier timer, may poll once at once, and
 * only then sets the interval. Each poll replaces data and error together in one action, so an
 * answer without data also clears the data held before.
 */
import { action, observable, observableRef } from 'mobx';

interface PollerParams<Data> {
  fetchCallback(): Promise<{ data?: Data; error?: string }>;
  intervalInMs: number;
}

/** Fetches something again and again and keeps the latest answer. */
export class Poller<Data> {
  @observableRef accessor data: Data | null = null;
  @observableRef accessor error: string | null = null;
  @observable accessor isRunning = false;
  private timer: ReturnType<typeof setInterval> | undefined;
  /** A start that waits for its first answer sees here whether it still counts. */
  private timesStarted = 0;

  constructor(readonly params: PollerParams<Data>) {}

  async start({ doPollAtStart = false } = {}): Promise<void> {
    this.stop();
    this.timesStarted += 1;
    const { timesStarted } = this;
    this.setIsRunning(true);
    if (doPollAtStart) await this.poll();
    // While the first poll was awaited, `stop()` or a newer `start()` may have come. Going on
    // would set an interval that nobody wants, or a second one beside the newer start's.
    if (!this.isRunning || this.timesStarted !== timesStarted) return;
    this.timer = setInterval(() => void this.poll(), this.params.intervalInMs);
  }

  stop() {
    clearInterval(this.timer);
    this.setIsRunning(false);
  }

  async poll(): Promise<void> {
    const { data, error } = await this.params.fetchCallback();
    this.setAnswer(data ?? null, error ?? null);
  }

  reset() {
    this.stop();
    this.setAnswer(null, null);
  }
  dispose() {
    this.reset();
  }

  setData(data: Data | null) {
    this.setAnswer(data, this.error);
  }
  setError(error: string | null) {
    this.setAnswer(this.data, error);
  }

  @action private setAnswer(data: Data | null, error: string | null) {
    this.data = data;
    this.error = error;
  }
  @action private setIsRunning(isRunning: boolean) {
    this.isRunning = isRunning;
  }
}
