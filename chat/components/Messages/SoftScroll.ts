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

  to(place: Place) {
    this.stop();
    this.place = place;
    this.frame = requestAnimationFrame(this.step);
  }

  private readonly step = () => {
    const { element } = this;
    const { scrollTop, clientHeight, scrollHeight } = element;
    const wanted = Math.max(0, Math.min(this.place!(clientHeight), scrollHeight - clientHeight));
    const distance = wanted - scrollTop;
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches;
    if (Math.abs(distance) < 1 || isCalm) {
      element.scrollTop = wanted;
      return this.stop();
    }
    // Nobody wants to see a long way go by: all but the last screen of it is one jump.
    const jump = Math.sign(distance) * Math.max(0, Math.abs(distance) - clientHeight);
    const glide = Math.sign(distance) * Math.ceil(Math.abs(distance - jump) * speed);
    element.scrollTop = scrollTop + jump + glide;
    if (element.scrollTop === scrollTop) return this.stop();
    this.frame = requestAnimationFrame(this.step);
  };
}

/** The part of the way that is left, in one frame. */
const speed = 0.22;

const takeovers = ['wheel', 'touchstart', 'pointerdown', 'keydown'] as const;
