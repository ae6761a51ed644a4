import { PIP_FRAME_RATE } from './pipFrame.ts';

/** Runs a callback with the frames of the screen, but not more often than the small window is drawn. */
export class RafThrottler {
  private rafId: number | null = null;
  private lastTime = 0;

  constructor(private readonly callback: () => void) {}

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
    if (time - this.lastTime < INTERVAL_MS) return;
    this.lastTime = time;
    this.callback();
  };
}

const INTERVAL_MS = 1000 / PIP_FRAME_RATE;
