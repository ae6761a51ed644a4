import { type Box, contains, overlaps } from './boxes.ts';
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
  readonly bounds: Box;
}

interface HitArea {
  path: Path2D;
  strokeWidthPx: number;
  /** What the outline encloses belongs to it. */
  hasInside: boolean;
  /** How far the ink may reach beyond the box. */
  extentPx: number;
}

/**
 * Whether one of the strokes touches this primitive as it is drawn. Where that would take more tests of single points than
 * it may, they are made farther apart.
 */
export function isEntryHitByEraser(
  entry: DrawingEntry,
  contentRect: ContentRect,
  strokes: readonly EraserStroke[],
  maxTests: number,
): boolean {
  const box = getEntryBounds(entry);
  if (!box) return false;
  const rect = toPixelRect(box, contentRect);
  if (!isValidRect(rect, entry.type === 'line')) return false;

  const context = getHitContext();
  if (!context) {
    // Without exact tests the whole box of a primitive counts.
    return strokes.some((stroke) => {
      const reach = grow(rect, stroke.radius);
      return someSample(stroke, reach, maxTests, (x, y) => contains(reach, { left: x, top: y, right: x, bottom: y }));
    });
  }

  const area = getHitArea(entry, rect, contentRect);
  if (!area) return false;
  const { path, strokeWidthPx, hasInside, extentPx } = area;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  return strokes.some((stroke) => {
    const testWidth = strokeWidthPx + 2 * stroke.radius;
    if (testWidth > 0) context.lineWidth = testWidth;
    return someSample(
      stroke,
      grow(rect, stroke.radius + extentPx),
      maxTests,
      (x, y) =>
        (hasInside && context.isPointInPath(path, x, y)) || (testWidth > 0 && context.isPointInStroke(path, x, y)),
    );
  });
}

export function createEraserStroke(points: readonly Point[], radius: number): EraserStroke {
  return { points, radius, bounds: getBounds(points) };
}

function getBounds(points: readonly Point[]): Box {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const { x, y } of points) {
    left = Math.min(left, x);
    top = Math.min(top, y);
    right = Math.max(right, x);
    bottom = Math.max(bottom, y);
  }
  return { left, top, right, bottom };
}

/**
 * Tests points along the stroke, no farther apart than the eraser's radius, until one passes. Parts of the stroke that
 * stay clear of the area are left out.
 */
function someSample(
  { points, radius, bounds }: EraserStroke,
  area: Box,
  maxTests: number,
  test: (x: number, y: number) => boolean,
): boolean {
  if (!overlaps(bounds, area)) return false;
  if (points.length === 1) return test(points[0]!.x, points[0]!.y);

  const parts = points.flatMap((end, index) => {
    const start = points[index - 1];
    if (!start || !overlaps(getBounds([start, end]), area)) return [];
    const steps = Math.max(1, Math.ceil(Math.hypot(end.x - start.x, end.y - start.y) / Math.max(radius, 1)));
    return { start, end, steps };
  });
  const wanted = parts.reduce((sum, { steps }) => sum + steps + 1, 0);
  const stride = Math.max(1, Math.ceil(wanted / maxTests));
  let next = 0;
  for (const { start, end, steps } of parts) {
    for (; next <= steps; next += stride) {
      const part = next / steps;
      if (test(start.x + (end.x - start.x) * part, start.y + (end.y - start.y) * part)) return true;
    }
    next -= steps + 1;
  }
  return false;
}

function grow({ left, top, width, height }: PixelRect, margin: number): Box {
  return { left: left - margin, top: top - margin, right: left + width + margin, bottom: top + height + margin };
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
