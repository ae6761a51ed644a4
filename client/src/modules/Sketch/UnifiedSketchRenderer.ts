import { drawBrushCursor, eraserTrailStyleFor, type BrushCursor } from './brushCursor.ts';
import { drawCanvasLabels, drawCanvasPointers, EMPTY_OVERLAYS, type CanvasOverlays } from './canvasLabels.ts';
import type { DrawPath, Point } from './drawingModel.ts';
import { type FinishedDrawing, FinishedPicture } from './FinishedPicture.ts';
import { canInk, inkPencilPath } from './pencilPath.ts';

/** All that is to be seen on a canvas, in its CSS pixels. */
export interface SketchFrame extends FinishedDrawing {
  /** Strokes that are being drawn. */
  tempPaths?: readonly DrawPath[];
  overlays?: CanvasOverlays;
  cursor?: BrushCursor;
}

/** Paints whole frames of one canvas: what is in progress over the picture of what is finished. */
export class UnifiedSketchRenderer {
  private readonly finished: FinishedPicture;

  constructor(createCanvas?: () => HTMLCanvasElement | undefined) {
    this.finished = new FinishedPicture(createCanvas);
  }

  render(frame: SketchFrame) {
    const { canvas, pixelRatio } = frame;
    const context = canvas.getContext('2d');
    if (!context) return;
    context.setTransform(pixelRatio, 0, 0, pixelRatio, 0, 0);
    context.clearRect(0, 0, canvas.width / pixelRatio, canvas.height / pixelRatio);
    this.paint(context, frame);
  }

  /** Puts the frame over what is there. A unit of the context is a CSS pixel of the frame's canvas. */
  paint(context: CanvasRenderingContext2D, frame: SketchFrame) {
    const { canvas, pixelRatio, tempPaths = [], overlays = EMPTY_OVERLAYS, cursor } = frame;
    const finished = this.finished.update(frame);
    if (finished) context.drawImage(finished, 0, 0, canvas.width / pixelRatio, canvas.height / pixelRatio);
    for (const path of tempPaths) drawTempPath(context, path);

    drawCanvasLabels(context, overlays.labels);
    drawCanvasPointers(context, overlays.pointers);
    drawBrushCursor(context, cursor);
  }

  /** With the next frame, though the drawing is the same. */
  repaintFinished() {
    this.finished.reset();
  }
}

/** A stroke that is not finished. An eraser shows only where it passes. */
export function drawTempPath(context: CanvasRenderingContext2D, path: DrawPath) {
  try {
    if (path.drawMode === false) strokeEraserTrail(context, path.paths, path.strokeWidth);
    else strokePencil(context, path.paths, path.strokeWidth, path.strokeColor);
  } catch {
    // Strokes of peers come as they were sent. The rest of the drawing is still to be seen.
  }
}

function strokeEraserTrail(context: CanvasRenderingContext2D, points: readonly Point[], width: number) {
  inkWith(context, points, width, eraserTrailStyleFor(context));
}

function strokePencil(context: CanvasRenderingContext2D, points: readonly Point[], width: number, color: string) {
  inkWith(context, points, width, color);
}

function inkWith(
  context: CanvasRenderingContext2D,
  points: readonly Point[],
  width: number,
  style: string | CanvasPattern,
) {
  if (!canInk(points, width)) return;
  context.save();
  context.fillStyle = style;
  context.strokeStyle = style;
  inkPencilPath(context, points, width);
  context.restore();
}
