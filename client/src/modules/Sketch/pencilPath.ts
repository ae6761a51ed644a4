import { type Box, growToPixels } from './boxes.ts';
import type { DrawPath, Point } from './drawingModel.ts';
import { isPositive } from './primitiveGeometry.ts';

/** How far a control point lies from its point, as a part of the way between the neighbours. */
const SMOOTHING_FACTOR = 0.2;
const MIN_DOT_RADIUS = 0.1;
/** Room for soft edges around the ink, in CSS pixels. */
const INK_MARGIN = 2;

/** A smooth curve through all points, to be stroked; a single point is a dot, to be filled. */
export function buildPencilPath(points: readonly Point[], strokeWidth: number): Path2D {
  const path = new Path2D();
  const [first] = points;
  if (!first) return path;
  if (points.length === 1) {
    path.arc(first.x, first.y, getInkRadius(points, strokeWidth), 0, 2 * Math.PI);
    return path;
  }

  path.moveTo(first.x, first.y);
  for (let index = 1; index < points.length; index += 1) {
    const [start, end] = segmentControls(points, index);
    path.bezierCurveTo(start.x, start.y, end.x, end.y, points[index]!.x, points[index]!.y);
  }
  return path;
}

/** Inks the stroke in the context's current colours. */
export function inkPencilPath(context: CanvasRenderingContext2D, points: readonly Point[], strokeWidth: number) {
  const path = buildPencilPath(points, strokeWidth);
  if (points.length === 1) {
    context.fill(path);
    return;
  }
  context.lineWidth = strokeWidth;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.stroke(path);
}

/**
 * Inks the stroke in its own colour. An eraser takes away the ink where it has passed. Of a stroke that is longer than it
 * may be, only some points are taken.
 */
export function inkStroke(context: CanvasRenderingContext2D, stroke: DrawPath, maxLength = Infinity) {
  const { paths, strokeWidth, strokeColor, drawMode } = stroke;
  const stride = Math.ceil(getInkLength(stroke) / maxLength);
  const points = stride > 1 ? paths.filter((_, index) => index % stride === 0) : paths;
  context.save();
  if (drawMode === false) context.globalCompositeOperation = 'destination-out';
  const color = drawMode === false ? '#000000' : strokeColor;
  context.fillStyle = color;
  context.strokeStyle = color;
  inkPencilPath(context, points, strokeWidth);
  context.restore();
}

export function canInk(points: readonly Point[], strokeWidth: number): boolean {
  return (
    isPositive(strokeWidth) && points.length > 0 && points.every(({ x, y }) => Number.isFinite(x) && Number.isFinite(y))
  );
}

/** The control points of the curve that ends at this point. Both sides of a point share a tangent, so nothing kinks. */
export function segmentControls(points: readonly Point[], index: number): [Point, Point] {
  const [start, end] = [points[index - 1]!, points[index]!];
  return [
    controlPoint(start, points[index - 2] ?? start, end, SMOOTHING_FACTOR),
    controlPoint(end, start, points[index + 1] ?? end, -SMOOTHING_FACTOR),
  ];
}

const inkBoxes = new WeakMap<DrawPath, Box>();

/** Where a finished stroke may colour the canvas; nothing when it can't be drawn. */
export function getInkBox(stroke: DrawPath): Box | undefined {
  const known = inkBoxes.get(stroke);
  if (known || !canInk(stroke.paths, stroke.strokeWidth)) return known;
  const box = growToPixels(getSmoothBounds(stroke.paths, stroke.strokeWidth)!, INK_MARGIN);
  inkBoxes.set(stroke, box);
  return box;
}

const inkLengths = new WeakMap<DrawPath, number>();

/** How much there is to ink, in CSS pixels. A point takes as much as the stroke is wide, however near the next one is. */
export function getInkLength(stroke: DrawPath): number {
  const known = inkLengths.get(stroke);
  if (known !== undefined) return known;
  const { paths, strokeWidth } = stroke;
  const length = paths.reduce((sum, { x, y }, index) => {
    const before = paths[index - 1] ?? { x, y };
    return sum + strokeWidth + Math.hypot(x - before.x, y - before.y);
  }, 0);
  inkLengths.set(stroke, length);
  return length;
}

/** The box that holds all the ink of a stroke. */
export function getSmoothBounds(points: readonly Point[], strokeWidth: number): Box | undefined {
  if (points.length === 0) return undefined;

  const bounds = { left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity };
  const include = ({ x, y }: Point) => {
    bounds.left = Math.min(bounds.left, x);
    bounds.top = Math.min(bounds.top, y);
    bounds.right = Math.max(bounds.right, x);
    bounds.bottom = Math.max(bounds.bottom, y);
  };
  points.forEach((point, index) => {
    include(point);
    if (index > 0) segmentControls(points, index).forEach(include);
  });

  const radius = getInkRadius(points, strokeWidth);
  return {
    left: bounds.left - radius,
    top: bounds.top - radius,
    right: bounds.right + radius,
    bottom: bounds.bottom + radius,
  };
}

function getInkRadius(points: readonly Point[], strokeWidth: number): number {
  return points.length === 1 ? Math.max(strokeWidth / 2, MIN_DOT_RADIUS) : strokeWidth / 2;
}

function controlPoint(point: Point, from: Point, to: Point, factor: number): Point {
  return { x: point.x + factor * (to.x - from.x), y: point.y + factor * (to.y - from.y) };
}
