import { drawBrushCursor, eraserTrailStyleFor, type BrushCursor } from './brushCursor.ts';
import { drawCanvasLabels, drawCanvasPointers, EMPTY_OVERLAYS, type CanvasOverlays } from './canvasLabels.ts';
import { getErasedEntryIds, isPrimitiveEntry, type DrawPath, type DrawingEntry, type Point } from './drawingModel.ts';
import { DrawingPrimitivesRenderer } from './DrawingPrimitivesRenderer.ts';
import { canInk, inkPencilPath } from './pencilPath.ts';
import { PencilTileCache } from './PencilTileCache.ts';
import type { ContentRect } from './primitiveGeometry.ts';

/** The local drawer's stroke while it is being drawn. */
export interface DraftStroke {
  points: Point[];
  strokeWidth: number;
  strokeColor: string;
  erase: boolean;
  startTimestamp: number;
}

/** All that is to be seen on a canvas, in its CSS pixels. */
export interface SketchFrame {
  /** Already as large as its CSS size times the ratio. */
  canvas: HTMLCanvasElement;
  pixelRatio: number;
  /** Where the content lies. Without it only freehand strokes are drawn. */
  contentRect?: ContentRect;
  /** The active entries of the canvas. */
  entries: readonly DrawingEntry[];
  /** Strokes that remote drawers are drawing. */
  tempPaths?: readonly DrawPath[];
  draftStroke?: DraftStroke;
  overlays?: CanvasOverlays;
  cursor?: BrushCursor;
}

interface PencilStroke {
  path: DrawPath;
  time: number;
  /** Its place among all strokes and erasers: an eraser cuts only what came before it. */
  rank: number;
}

/** Paints whole frames of one canvas, and keeps the pictures of its finished strokes between them. */
export class UnifiedSketchRenderer {
  private readonly tiles: PencilTileCache;

  constructor(createCanvas?: () => HTMLCanvasElement | undefined) {
    this.tiles = new PencilTileCache(createCanvas);
  }

  render(frame: SketchFrame) {
    const { canvas, pixelRatio, tempPaths = [], draftStroke, overlays = EMPTY_OVERLAYS, cursor } = frame;
    const context = canvas.getContext('2d');
    if (!context) return;
    context.setTransform(pixelRatio, 0, 0, pixelRatio, 0, 0);
    context.clearRect(0, 0, canvas.width / pixelRatio, canvas.height / pixelRatio);

    this.drawEntries(context, frame);
    for (const { paths, strokeWidth, strokeColor, drawMode } of tempPaths.filter(hasPoints)) {
      drawGuarded(() => {
        if (drawMode === false) strokeEraserTrail(context, paths, strokeWidth);
        else strokePencil(context, paths, strokeWidth, strokeColor);
      });
    }
    if (draftStroke?.erase) strokeEraserTrail(context, draftStroke.points, draftStroke.strokeWidth);
    else if (draftStroke) strokePencil(context, draftStroke.points, draftStroke.strokeWidth, draftStroke.strokeColor);

    drawCanvasLabels(context, overlays.labels);
    drawCanvasPointers(context, overlays.pointers);
    drawBrushCursor(context, cursor);
  }

  /** Strokes and primitives lie over each other in the order in which they were made. */
  private drawEntries(context: CanvasRenderingContext2D, { canvas, pixelRatio, contentRect, entries }: SketchFrame) {
    const strokes = getPencilStrokes(entries);
    const erasers = strokes.filter(isUsableEraser);
    const primitives = contentRect && new DrawingPrimitivesRenderer(context, contentRect);
    const erasedIds = getErasedEntryIds(entries);
    const visible = entries.filter(isPrimitiveEntry).filter(({ id }) => !erasedIds.has(id));

    // The sort keeps the order of equal times: primitives first.
    const timeline = [...visible, ...strokes.filter(({ path }) => path.drawMode !== false)].toSorted(byTime);
    for (const item of timeline) {
      drawGuarded(() => {
        if (!('path' in item)) return primitives?.render(item);
        const tile = this.tiles.getTile(canvas, pixelRatio, item.path, getErasersOf(item, erasers));
        if (tile) context.drawImage(tile.canvas, tile.x, tile.y, tile.width, tile.height);
      });
    }
  }
}

/** Shows where an eraser passes until its stroke is finished. */
export function strokeEraserTrail(context: CanvasRenderingContext2D, points: readonly Point[], width: number) {
  inkWith(context, points, width, eraserTrailStyleFor(context));
}

export function strokePencil(
  context: CanvasRenderingContext2D,
  points: readonly Point[],
  width: number,
  color: string,
) {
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

function drawGuarded(draw: () => void) {
  try {
    draw();
  } catch {
    // A peer may send something that this version doesn't know. The rest of the drawing is still to be seen.
  }
}

function getPencilStrokes(entries: readonly DrawingEntry[]): PencilStroke[] {
  const strokes = entries
    .filter((entry) => entry.type === 'pencil')
    .filter(({ data }) => hasPoints(data.path))
    .map(({ data: { path }, time }) => ({ path, time: path.startTimestamp ?? time, rank: 0 }));
  strokes.toSorted(byTime).forEach((stroke, rank) => {
    stroke.rank = rank;
  });
  return strokes;
}

function isUsableEraser({ path }: PencilStroke): boolean {
  return path.drawMode === false && Number.isFinite(path.strokeWidth) && path.strokeWidth >= 0;
}

/** The local drawer's erasers cut everybody's strokes, a remote drawer's only their own. */
function getErasersOf({ path, rank }: PencilStroke, erasers: readonly PencilStroke[]): DrawPath[] {
  return erasers
    .filter((eraser) => eraser.rank > rank && (!eraser.path.groupId || eraser.path.groupId === path.groupId))
    .map((eraser) => eraser.path);
}

/** Strokes of peers come as they were sent. */
function hasPoints(path: DrawPath | undefined): boolean {
  return Array.isArray(path?.paths) && path.paths.length > 0;
}

function byTime(one: { time: number }, other: { time: number }): number {
  return one.time - other.time;
}
