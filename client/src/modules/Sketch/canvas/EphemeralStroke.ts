import { drawBrushCursor } from '../brushCursor.ts';
import { type DrawPath, ERASER_COLOR, type Point } from '../drawingModel.ts';
import { strokeEraserTrail, strokePencil } from '../UnifiedSketchRenderer.ts';
import { fitToPixels, pointOn, samplesOf } from './canvasInput.ts';

export interface EphemeralStrokeInputs {
  /** In CSS pixels. */
  strokeWidth: number;
  strokeColor: string;
  erase: boolean;
  /** Hears all of the stroke whenever it grows. */
  onChange(strokes: DrawPath[]): void;
  /** Hears the finished stroke. */
  onStroke(stroke: DrawPath): void;
}

/** One stroke on a canvas of its own. It is drawn and told with what is chosen at the moment, not at its start. */
export class EphemeralStroke {
  private inputs!: EphemeralStrokeInputs;
  private canvas: HTMLCanvasElement | null = null;
  private points: Point[] = [];
  private startTimestamp = 0;
  private isOpen = false;
  private cursor: Point | undefined;

  setInputs(inputs: EphemeralStrokeInputs) {
    this.inputs = inputs;
    this.draw();
  }

  /** Draws on this element until the returned function is called. */
  mount(canvas: HTMLCanvasElement) {
    this.canvas = canvas;
    const sizes = new ResizeObserver(() => this.draw());
    sizes.observe(canvas);
    document.addEventListener('pointerup', this.release);
    document.addEventListener('pointercancel', this.release);
    this.draw();
    return () => {
      this.canvas = null;
      sizes.disconnect();
      document.removeEventListener('pointerup', this.release);
      document.removeEventListener('pointercancel', this.release);
    };
  }

  clear() {
    this.points = [];
    this.isOpen = false;
    this.draw();
  }

  readonly press = (event: PointerEvent) => {
    if (!this.canvas || (event.pointerType === 'mouse' && event.button !== 0)) return;
    this.cursor = pointOn(this.canvas, event);
    this.points = [this.cursor];
    this.startTimestamp = Date.now();
    this.isOpen = true;
    this.inputs.onChange([this.toPath(0)]);
    this.draw();
  };

  readonly move = (event: PointerEvent) => {
    const { canvas } = this;
    if (!canvas) return;
    this.cursor = pointOn(canvas, event);
    if (this.isOpen) {
      this.points.push(...samplesOf(event).map((sample) => pointOn(canvas, sample)));
      this.inputs.onChange([this.toPath(0)]);
    }
    this.draw();
  };

  readonly leave = () => {
    this.cursor = undefined;
    this.draw();
  };

  private readonly release = () => {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.inputs.onStroke(this.toPath(Date.now()));
    this.draw();
  };

  private toPath(endTimestamp: number): DrawPath {
    const { strokeWidth, strokeColor, erase } = this.inputs;
    return {
      paths: [...this.points],
      strokeWidth,
      strokeColor: erase ? ERASER_COLOR : strokeColor,
      drawMode: !erase,
      startTimestamp: this.startTimestamp,
      endTimestamp,
    };
  }

  private draw() {
    const { canvas, points, cursor } = this;
    const ratio = canvas && fitToPixels(canvas);
    const context = ratio && canvas.getContext('2d');
    if (!context) return;
    context.setTransform(ratio, 0, 0, ratio, 0, 0);
    context.clearRect(0, 0, canvas.clientWidth, canvas.clientHeight);

    const { strokeWidth: width, strokeColor: color, erase } = this.inputs;
    if (erase) strokeEraserTrail(context, points, width);
    else strokePencil(context, points, width, color);
    drawBrushCursor(context, cursor && { ...cursor, width, color, erase });
  }
}
