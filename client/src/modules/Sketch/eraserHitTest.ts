import type { DrawingEntry, Point } from './drawingModel.ts';
import {
  getEntryBounds,
  getFigureStrokeWidthPx,
  getLineExtentPx,
  getLinePathInRect,
  isValidRect,
  toPixelRect,
  toStrokeWidthPx,
  traceFigurePath,
  type ContentRect,
  type PixelRect,
} from './primitiveGeometry.ts';

/** In canvas pixels. */
export interface EraserStroke {
  readonly points: readonly Point[];
  readonly radius: number;
  /** Around the points, without the radius. */
  readonly bounds: PixelRect;
}

interface HitArea {
  path: Path2D;
  strokeWidthPx: number;
  /** What the outline encloses belongs to it. */
  hasInside: boolean;
  /** How far the ink may reach beyond the box. */
  extentPx: number;
}

/** Whether one of the strokes touches this primitive as it is drawn. */
export function isEntryHitByEraser(
  entry: DrawingEntry,
  contentRect: ContentRect,
  strokes: readonly EraserStroke[],
): boolean {
  const box = getEntryBounds(entry);
  if (!box) return false;
  const rect = toPixelRect(box, contentRect);
  if (!isValidRect(rect, entry.type === 'line')) return false;

  const context = getHitContext();
  if (!context) return strokes.some((stroke) => overlaps(rect, stroke.bounds, stroke.radius) && isBoxHit(rect, stroke));

  const area = getHitArea(entry, rect, contentRect);
  if (!area) return false;
  const { path, strokeWidthPx, hasInside, extentPx } = area;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  return strokes.some((stroke) => {
    if (!overlaps(rect, stroke.bounds, stroke.radius + extentPx)) return false;

    const testWidth = strokeWidthPx + 2 * stroke.radius;
    if (testWidth > 0) context.lineWidth = testWidth;
    return someSample(
      stroke,
      (x, y) =>
        (hasInside && context.isPointInPath(path, x, y)) || (testWidth > 0 && context.isPointInStroke(path, x, y)),
    );
  });
}

export function createEraserStroke(points: readonly Point[], radius: number): EraserStroke {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const { x, y } of points) {
    left = Math.min(left, x);
    top = Math.min(top, y);
    right = Math.max(right, x);
    bottom = Math.max(bottom, y);
  }
  return { points, radius, bounds: { left, top, width: right - left, height: bottom - top } };
}

/** A peer's stroke may lead to a point so far away that walking there would hold up the page for good. */
const MAX_SAMPLES_BETWEEN_POINTS = 10_000;

/** Tests points along the stroke, no farther apart than the eraser's radius, until one passes. */
function someSample({ points, radius }: EraserStroke, test: (x: number, y: number) => boolean): boolean {
  if (points.length === 1) return test(points[0]!.x, points[0]!.y);

  const step = Math.max(radius, 1);
  return points.slice(1).some((end, index) => {
    const start = points[index]!;
    const distance = Math.hypot(end.x - start.x, end.y - start.y);
    const count = Math.min(Math.max(1, Math.ceil(distance / step)), MAX_SAMPLES_BETWEEN_POINTS);
    for (let k = 0; k <= count; k += 1) {
      if (test(start.x + ((end.x - start.x) * k) / count, start.y + ((end.y - start.y) * k) / count)) return true;
    }
    return false;
  });
}

/** Whether a rectangle, grown by the margin, touches the other one. */
function overlaps(one: PixelRect, other: PixelRect, margin: number): boolean {
  return (
    one.left - margin <= other.left + other.width &&
    one.left + one.width + margin >= other.left &&
    one.top - margin <= other.top + other.height &&
    one.top + one.height + margin >= other.top
  );
}

/** Where there are no exact tests, the whole box of a primitive counts. */
function isBoxHit({ left, top, width, height }: PixelRect, stroke: EraserStroke): boolean {
  const { radius } = stroke;
  return someSample(
    stroke,
    (x, y) => x + radius >= left && x - radius <= left + width && y + radius >= top && y - radius <= top + height,
  );
}

function getHitArea(entry: DrawingEntry, rect: PixelRect, contentRect: ContentRect): HitArea | undefined {
  switch (entry.type) {
    case 'line': {
      const strokeWidthPx = toStrokeWidthPx(entry.data.strokeWidth, contentRect);
      return {
        path: new Path2D(getLinePathInRect(entry.data, rect, strokeWidthPx)),
        strokeWidthPx,
        hasInside: false,
        extentPx: getLineExtentPx(entry.data, strokeWidthPx),
      };
    }
    case 'figureBox': {
      const { figureType, strokeWidth } = entry.data;
      const strokeWidthPx = getFigureStrokeWidthPx(entry.data, rect, toStrokeWidthPx(strokeWidth, contentRect));
      const path = new Path2D();
      try {
        traceFigurePath(path, figureType, rect, strokeWidthPx);
      } catch {
        // A figure that this version doesn't know is not drawn either; the eraser goes on to the others.
        return undefined;
      }
      return { path, strokeWidthPx, hasInside: true, extentPx: 0 };
    }
    case 'textBox': {
      const path = new Path2D();
      path.rect(rect.left, rect.top, rect.width, rect.height);
      return { path, strokeWidthPx: 0, hasInside: true, extentPx: 0 };
    }
    default:
      return undefined;
  }
}

let hitContext: CanvasRenderingContext2D | null | undefined;

/** A canvas that is never shown, for the platform's exact tests; null where it has none. */
function getHitContext(): CanvasRenderingContext2D | null {
  if (hitContext === undefined) {
    const canTest = typeof document !== 'undefined' && typeof Path2D !== 'undefined';
    hitContext = canTest ? document.createElement('canvas').getContext('2d') : null;
  }
  return hitContext;
}
