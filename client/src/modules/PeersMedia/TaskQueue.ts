/** Runs tasks side by side, up to a limit, those of higher priority first. What a task answers or throws is dropped. */
export class TaskQueue {
  private readonly waiting: { task: Task; priority: number }[] = [];
  private readonly idleWaiters = new Set<() => void>();
  private running = 0;
  private isPaused: boolean;

  constructor(private readonly options: TaskQueueOptions) {
    this.isPaused = options.isPaused ?? false;
  }

  add(task: Task, priority = 0) {
    const place = this.waiting.findIndex((other) => other.priority < priority);
    this.waiting.splice(place === -1 ? this.waiting.length : place, 0, { task, priority });
    this.runNext();
  }

  start() {
    this.isPaused = false;
    this.runNext();
  }

  pause() {
    this.isPaused = true;
  }

  /** Drops what has not started. */
  clear() {
    this.waiting.length = 0;
    this.reportIdle();
  }

  get isIdle() {
    return this.running === 0 && this.waiting.length === 0;
  }

  /** The next moment without work. Others may wait for it too and fill the queue first: look again after it. */
  nextIdle(): Promise<void> {
    return new Promise((resolve) => {
      this.idleWaiters.add(resolve);
      this.reportIdle();
    });
  }

  private runNext() {
    while (!this.isPaused && this.running < this.options.concurrency) {
      const next = this.waiting.shift();
      if (!next) return;
      void this.run(next.task);
    }
  }

  private async run(task: Task) {
    this.running += 1;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeout = new Promise<void>((resolve) => {
      if (this.options.timeoutMs) timer = setTimeout(resolve, this.options.timeoutMs);
    });
    try {
      await Promise.race([task(), timeout]);
    } catch {
      // Whoever adds a task reports its failures.
    } finally {
      clearTimeout(timer);
      this.running -= 1;
      this.runNext();
      this.reportIdle();
    }
  }

  private reportIdle() {
    if (!this.isIdle) return;
    const waiters = [...this.idleWaiters];
    this.idleWaiters.clear();
    for (const resolve of waiters) resolve();
  }
}

type Task = () => Promise<unknown>;

interface TaskQueueOptions {
  concurrency: number;
  /** From then on a task that still runs no longer counts. */
  timeoutMs?: number;
  /** Nothing runs until `start`. */
  isPaused?: boolean;
}
