/*
 * Tracks one element and the part of it that an IntersectionObserver last reported as on the
 * screen. The callback stores an area, and the getters set it against a box measured afresh at
 * each read.
 */
import { logger } from '../../Telemetry/logger.ts';

/**
 * The callback runs only when the visible share crosses one of these steps, so between them the
 * stored area is that of the last crossing.
 */
const RECORD_WATCH_VISIBILITY_THRESHOLDS = [0, 0.01, 0.25, 0.5, 0.75, 1];

/** Measures how much of a player is on the screen. */
export class PlayerVisibilityObserver {
  private element: Element | null = null;
  private observer: IntersectionObserver | null = null;
  private reportedArea: number | null = null;

  constructor(private readonly Observer: typeof IntersectionObserver | undefined = globalThis.IntersectionObserver) {}

  get playerAreaPx() {
    return this.readBoxArea();
  }
  get visibleAreaPx() {
    // Before the first report Infinity lets the whole box count. Afterwards the box caps a report
    // made before the player shrank.
    return Math.min(this.reportedArea ?? Infinity, this.readBoxArea());
  }

  observe(element: Element) {
    this.disconnect();
    this.element = element;
    if (!this.Observer) {
      logger.debug('RecordWatchTracking: IntersectionObserver is not supported, falling back to element box');
      return;
    }
    this.observer = new this.Observer(
      (entries) => {
        // Several entries may come at once, in order of time, so the last one is current.
        const seen = entries.at(-1)?.intersectionRect;
        if (seen) this.reportedArea = seen.width * seen.height;
      },
      { threshold: RECORD_WATCH_VISIBILITY_THRESHOLDS },
    );
    this.observer.observe(element);
  }

  disconnect() {
    this.observer?.disconnect();
    this.observer = null;
    this.element = null;
    this.reportedArea = null;
  }

  private readBoxArea() {
    const box = this.element?.getBoundingClientRect();
    return box ? box.width * box.height : 0;
  }
}
