/**
 * Hands on what is added in chunks, a while after the first of it came; what comes meanwhile goes with it. Nothing is
 * handed on before `start`.
 */
export class ChunkedQueue<Item> {
  private items: Item[] = [];
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isStarted = false;

  constructor(
    private readonly pace: { delayMs: number; chunkSize: number },
    private readonly handle: (chunk: Item[]) => void,
  ) {}

  add(item: Item) {
    this.items.push(item);
    this.schedule();
  }

  /** Hands on what waits at once. */
  flush() {
    clearTimeout(this.timer);
    this.timer = undefined;
    // What is added from here on waits for the next time: a chunk may come back.
    const due = this.items.splice(0);
    while (due.length) this.handle(due.splice(0, this.pace.chunkSize));
  }

  /** Returns what stops it. */
  start() {
    this.isStarted = true;
    this.schedule();
    return () => {
      this.isStarted = false;
      clearTimeout(this.timer);
      this.timer = undefined;
    };
  }

  private schedule() {
    if (!this.isStarted || this.timer !== undefined || !this.items.length) return;
    this.timer = setTimeout(() => this.flush(), this.pace.delayMs);
  }
}
