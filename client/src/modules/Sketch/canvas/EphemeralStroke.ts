import { drawBrushCursor } from '../brushCursor.ts';
import { FRACTIONS, projectPath } from '../contentChanges.ts';
import type { ContentPlace, DrawPath } from '../drawingModel.ts';
import { drawTempPath } from '../UnifiedSketchRenderer.ts';
import { Brush, type StrokeStyle } from './Brush.ts';
import { fitToPixels } from './canvasInput.ts';

/** Strokes are told in fractions of the picture. */
export interface EphemeralStrokeInputs extends StrokeStyle {
  /** Where the picture lies on the canvas now. */
  measureContent(): ContentPlace | undefined;
  /** Hears where the drawer points, in CSS pixels of the window. */
  onPoint(x: number, y: number): void;
  /** Hears all of the stroke whenever it grows. */
  onChange(strokes: DrawPath[]): void;
  /** Hears the finished stroke. */
  onStroke(stroke: DrawPath): void;
  /** Hears the unfinished stroke that is taken back. */
  onDrop(stroke: DrawPath): void;
}

/** One stroke on a canvas of its own. It is drawn and told with what is chosen at the moment, not at its start. */
export class EphemeralStroke {
  private inputs!: EphemeralStrokeInputs;
  private canvas: HTMLCanvasElement | null = null;
  private finished: DrawPath | undefined;
  private readonly brush = new Brush({
    measureContent: () => this.inputs.measureContent(),
    onMove: ({ clientX, clientY }) => this.inputs.onPoint(clientX, clientY),
    onGrow: () => {
      this.inputs.onChange([this.brush.stroke!.toPath(this.inputs)]);
      this.draw();
    },
    onFinish: (stroke) => {
      this.finished = stroke.toPath(this.inputs, Date.now());
      this.inputs.onStroke(this.finished);
      this.draw();
    },
    onDrop: (stroke) => {
      this.inputs.onDrop(stroke.toPath(this.inputs));
      this.draw();
    },
    onHover: () => this.draw(),
  });

  setInputs(inputs: EphemeralStrokeInputs) {
    this.inputs = inputs;
    this.draw();
  }

  /** Draws on this element until the returned function is called. */
  mount(canvas: HTMLCanvasElement) {
    this.canvas = canvas;
    const sizes = new ResizeObserver(() => this.draw());
    sizes.observe(canvas);
    const letGo = this.brush.follow(canvas);
    this.draw();
    return () => {
      letGo();
      this.canvas = null;
      sizes.disconnect();
    };
  }

  /** Takes the finished stroke away. The next one may have begun. */
  clear() {
    this.finished = undefined;
    this.draw();
  }

  private draw() {
    const { canvas, brush, inputs, finished } = this;
    const ratio = canvas && fitToPixels(canvas);
    const context = ratio && canvas.getContext('2d');
    if (!context) return;
    context.setTransform(ratio, 0, 0, ratio, 0, 0);
    context.clearRect(0, 0, canvas.clientWidth, canvas.clientHeight);

    const content = inputs.measureContent();
    if (!content) return;
    const stroke = brush.stroke?.toPath(inputs) ?? finished;
    if (stroke) drawTempPath(context, projectPath(stroke, FRACTIONS, content));
    const width = inputs.strokeWidth * content.imageWidth;
    const { strokeColor: color, erase } = inputs;
    drawBrushCursor(context, brush.cursor && { ...brush.cursor, width, color, erase });
  }
}
