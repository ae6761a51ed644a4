/**
 * Collects queued items and hands them to a callback in batches of limited size. After each item
 * and each release, the queue's length decides which of two timers runs: the long one for a
 * partial batch, the short one for a full batch. The first full batch skips the timers. The
 * options are checked once, at construction.
 */
export interface MessageBatcherOptions {
  MaxBatchSize: number;
  /** How long a record waits for others, in milliseconds. */
  MaxDelay: number;
  /** The time between two full batches, in milliseconds. */
  MinDelay: number;
}

/** Groups what is queued into batches. The first full batch leaves at once, later ones in a steady rhythm. */
export class MessageBatcher<Item> {
  private readonly fifo: Item[] = [];
  /**
   * Lowered by the first full batch and not raised again; partial batches that leave earlier do
   * not use it up.
   */
  private firstBatch = true;
  private readonly longReleaser: Releaser;
  private readonly shortReleaser: Releaser;

  constructor(
    private readonly options: MessageBatcherOptions,
    private readonly onBatch: (batch: Item[]) => void,
  ) {
    checkOptions(options);
    this.longReleaser = new Releaser(() => this.releaseBatch(), options.MaxDelay);
    this.shortReleaser = new Releaser(() => this.releaseBatch(), options.MinDelay);
  }

  /**
   * Decides after each item, so a full batch is noticed in the middle of a list: of 120 items
   * queued at first, 50 leave within this call. An empty list does nothing.
   */
  Queue(items: Item | Item[]) {
    for (const item of Array.isArray(items) ? items : [items]) {
      this.fifo.push(item);
      this.debounce();
    }
  }

  /**
   * Each branch for a waiting batch cancels the other timer, so the two do not run side by side.
   */
  private debounce() {
    if (!this.fifo.length) return;
    if (this.fifo.length < this.options.MaxBatchSize) {
      this.shortReleaser.cancel();
      this.longReleaser.call();
    } else if (this.firstBatch) {
      this.firstBatch = false;
      this.longReleaser.cancel();
      this.releaseBatch();
    } else {
      this.longReleaser.cancel();
      this.shortReleaser.call();
    }
  }

  private releaseBatch() {
    // Taken out before the callback runs, so items queued from within it join a later batch.
    const batch = this.fifo.splice(0, this.options.MaxBatchSize);
    if (!batch.length) return;
    this.onBatch(batch);
    // What is left over needs a timer of its own, even if nothing more is queued.
    this.debounce();
  }
}

/** Runs once, a fixed time after the first call while it was idle. */
class Releaser {
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly release: () => void,
    private readonly wait: number,
  ) {}

  call() {
    // A running timer is left alone, so later calls do not put the release off.
    this.timer ??= setTimeout(() => {
      // Cleared first, because the release may call this same Releaser again, and a timer still
      // noted here would swallow that call.
      this.timer = undefined;
      this.release();
    }, this.wait);
  }

  cancel() {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}

function checkOptions(options: MessageBatcherOptions) {
  const limits = { MaxBatchSize: 1, MaxDelay: 0, MinDelay: 0 };
  const names = Object.keys(limits) as (keyof MessageBatcherOptions)[];
  const missing = names.find((name) => options[name] === undefined);
  if (missing) throw new Error(`Missing required MessageBatcher option: ${missing}`);

  for (const name of names) {
    const fault = faultOf(options[name], limits[name]);
    if (fault) throw new Error(`MessageBatcher ${name} option ${fault}`);
  }
  if (options.MinDelay > options.MaxDelay) {
    throw new Error('MessageBatcher MinDelay option cannot be greater than MaxDelay');
  }
}

function faultOf(value: number, least: number) {
  // Comes before the next check, which NaN would fail too, with a less fitting message.
  if (Number.isNaN(value)) return 'must be a number';
  if (!Number.isFinite(value)) return 'must be a finite number';
  // Gives false for a good value, which the caller takes as no fault.
  return value < least && `cannot be less than ${least}`;
}
