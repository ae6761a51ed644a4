/** Runs a callback with the frames of the screen, but at most so many times a second. */
export class RafThrottler {
  private rafId: number | null = null;
  private lastTime = 0;
  private readonly interval: number;

  constructor(
    private readonly callback: () => void,
    rate: number,
  ) {
    this.interval = 1000 / rate;
  }

  start() {
    if (this.rafId !== null) return;
    this.rafId = requestAnimationFrame(this.tick);
    this.callback();
  }

  stop() {
    if (this.rafId !== null) cancelAnimationFrame(this.rafId);
    this.rafId = null;
  }

  private readonly tick = (time: number) => {
    this.rafId = requestAnimationFrame(this.tick);
    if (time - this.lastTime < this.interval) return;
    this.lastTime = time;
    this.callback();
  };
}
