type Place = (viewHeight: number) => number;

/** Scrolls softly to a place that may move while it goes there. A reader who scrolls takes over. */
export class SoftScroll {
  isHeadingForEnd = false;
  private place: Place | null = null;
  private frame = 0;
  private readonly stop = () => {
    cancelAnimationFrame(this.frame);
    this.place = null;
    this.isHeadingForEnd = false;
  };

  constructor(private readonly element: HTMLElement) {
    for (const name of takeovers) element.addEventListener(name, this.stop, { passive: true });
  }

  dispose() {
    this.stop();
    for (const name of takeovers) this.element.removeEventListener(name, this.stop);
  }

  toEnd() {
    this.to((viewHeight) => this.element.scrollHeight - viewHeight);
    this.isHeadingForEnd = true;
  }

  /** Nobody wants to see a long way go by: all but the last screen of it is one jump. */
  to(place: Place) {
    this.stop();
    this.place = place;
    const { element, distance } = this;
    const jump = Math.abs(distance) - element.clientHeight;
    // Not within a frame, which would be painted before the list has drawn the rows there.
    if (jump > 0) element.scrollTop += Math.sign(distance) * jump;
    this.frame = requestAnimationFrame(this.glide);
  }

  private readonly glide = () => {
    const { element, distance } = this;
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches;
    const before = element.scrollTop;
    const isLast = Math.abs(distance) < 1 || isCalm;
    element.scrollTop += isLast ? distance : Math.sign(distance) * Math.ceil(Math.abs(distance) * speed);
    if (isLast || element.scrollTop === before) return this.stop();
    this.frame = requestAnimationFrame(this.glide);
  };

  /** What is left of the way. */
  private get distance() {
    const { scrollTop, clientHeight, scrollHeight } = this.element;
    return Math.max(0, Math.min(this.place!(clientHeight), scrollHeight - clientHeight)) - scrollTop;
  }
}

/** The part of the way that is left, in one frame. */
const speed = 0.22;

const takeovers = ['wheel', 'touchstart', 'pointerdown', 'keydown'] as const;
