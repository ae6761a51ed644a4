import { FRACTIONS, projectPoint } from '../contentChanges.ts';
import { type ContentPlace, type DrawPath, ERASER_COLOR, type Point } from '../drawingModel.ts';
import {
  isPalmBesidePen,
  isPalmSentAway,
  type PointerIdentity,
  pointOn,
  samplesOf,
  takeOverPens,
} from './canvasInput.ts';

/** With what a stroke is drawn. Its width is a fraction of the content's. */
export interface StrokeStyle {
  strokeWidth: number;
  strokeColor: string;
  erase: boolean;
}

interface BrushOwner {
  /** Where the content lies on the canvas now; without it there is nothing to draw on. */
  measureContent(): ContentPlace | undefined;
  /** Before a stroke has its first point. */
  onPress?(): void;
  onMove?(event: PointerEvent): void;
  onGrow(): void;
  onFinish(stroke: BrushStroke): void;
  /** The stroke was none. */
  onDrop(stroke: BrushStroke): void;
  /** The brush has moved without drawing, or is gone. */
  onHover(): void;
}

/**
 * The local drawer's pointer over a canvas, and the stroke that it draws. Strokes are kept in fractions of the content,
 * which may change its size and place before they are finished.
 */
export class Brush {
  /** In CSS pixels of the canvas, while the pointer is over it. */
  cursor: Point | undefined;
  stroke: BrushStroke | undefined;
  private canvas: HTMLCanvasElement | null = null;

  constructor(private readonly owner: BrushOwner) {}

  /** Draws on this canvas until the returned function is called. A stroke that is open then is finished. */
  follow(canvas: HTMLCanvasElement) {
    const ending = new AbortController();
    const { signal } = ending;
    this.canvas = canvas;
    takeOverPens(canvas, signal);
    canvas.addEventListener('pointerdown', this.press, { signal });
    canvas.addEventListener('pointermove', this.move, { signal });
    canvas.addEventListener('pointerleave', this.leave, { signal });
    // The pointer may be released anywhere.
    document.addEventListener('pointerup', this.release, { signal });
    document.addEventListener('pointercancel', this.release, { signal });
    return () => {
      ending.abort();
      this.finish();
      this.canvas = null;
    };
  }

  private readonly press = (event: PointerEvent) => {
    if (event.pointerType === 'mouse' && event.button !== 0) return;
    const { stroke } = this;
    // A second finger, or the palm. Another first finger comes only when the release of the last was missed.
    if (stroke && (!event.isPrimary || isPalmBesidePen(event, stroke.pointer))) return;
    // The palm was there before the pen: what it has drawn goes.
    if (stroke && isPalmBesidePen(stroke.pointer, event)) this.drop(stroke);
    this.finish();
    this.owner.onPress?.();
    this.stroke = new BrushStroke(event);
    this.moveTo(event, [event]);
  };

  private readonly move = (event: PointerEvent) => {
    // A finger that draws nothing is the palm, which rests there between two strokes of a pen.
    const isPalm = !this.stroke && event.pointerType === 'touch';
    if (isPalm || this.isOther(event)) return;
    this.owner.onMove?.(event);
    this.moveTo(event, samplesOf(event));
  };

  /** An open stroke goes on when the pointer comes back. */
  private readonly leave = (event: PointerEvent) => {
    if (this.isOther(event)) return;
    this.cursor = undefined;
    this.owner.onHover();
  };

  private readonly release = (event: PointerEvent) => {
    if (this.isOther(event)) return;
    const { stroke } = this;
    if (stroke && isPalmSentAway(event)) this.drop(stroke);
    else if (stroke) this.finish();
    else if (this.cursor) this.leave(event);
  };

  private drop(stroke: BrushStroke) {
    this.stroke = undefined;
    this.owner.onDrop(stroke);
  }

  private moveTo(event: PointerEvent, samples: readonly PointerEvent[]) {
    const { canvas, stroke, owner } = this;
    if (!canvas) return;
    this.cursor = pointOn(canvas, event);
    const content = owner.measureContent();
    if (!stroke || !content) {
      owner.onHover();
      return;
    }
    stroke.points.push(...samples.map((sample) => projectPoint(pointOn(canvas, sample), content, FRACTIONS)));
    owner.onGrow();
  }

  /** Only the pointer that began a stroke adds to it and ends it. */
  private isOther({ pointerId }: PointerEvent) {
    return this.stroke !== undefined && this.stroke.pointer.pointerId !== pointerId;
  }

  /** The open stroke ends here, also when the pointer is still down. */
  finish() {
    const { stroke } = this;
    this.stroke = undefined;
    if (stroke && stroke.points.length > 0) this.owner.onFinish(stroke);
  }
}

export class BrushStroke {
  readonly points: Point[] = [];
  private readonly startTimestamp = Date.now();

  constructor(readonly pointer: PointerIdentity) {}

  /** All of it so far, in fractions of the content. */
  toPath({ strokeWidth, strokeColor, erase }: StrokeStyle, endTimestamp = 0): DrawPath {
    return {
      paths: [...this.points],
      strokeWidth,
      strokeColor: erase ? ERASER_COLOR : strokeColor,
      drawMode: !erase,
      startTimestamp: this.startTimestamp,
      endTimestamp,
    };
  }
}
