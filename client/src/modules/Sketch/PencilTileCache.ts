import { type Box, contains, EVERYWHERE, intersect, unite } from './boxes.ts';
import type { DrawPath } from './drawingModel.ts';
import { getInkBox, inkStroke } from './pencilPath.ts';

/** Finished strokes as a picture, and where it goes on its canvas in CSS pixels. */
export interface PencilTile {
  canvas: HTMLCanvasElement;
  x: number;
  y: number;
  width: number;
  height: number;
}

interface CachedTile extends PencilTile {
  strokes: readonly DrawPath[];
  backingWidth: number;
  backingHeight: number;
}

const BYTES_PER_PIXEL = 4;
const LIMIT_IN_BYTES = 64 * 2 ** 20;

/**
 * Keeps finished strokes with what was erased of them as small pictures. What was used last stays, up to a limit of
 * memory.
 */
export class PencilTileCache {
  /** By the lowest stroke. What was used last comes last. */
  private readonly tiles = new Map<DrawPath, CachedTile>();
  private bytes = 0;

  constructor(
    private readonly createCanvas = createPageCanvas,
    private readonly limitInBytes = LIMIT_IN_BYTES,
  ) {}

  /** The strokes as they are on this canvas, at least within the area; nothing where none of them is seen. */
  getTile(
    target: HTMLCanvasElement,
    pixelRatio: number,
    strokes: readonly DrawPath[],
    area = EVERYWHERE,
    maxLength?: number,
  ): PencilTile | undefined {
    const { width: backingWidth, height: backingHeight } = target;
    const [lowest] = strokes;
    const ink = unite(strokes.flatMap((stroke) => (stroke.drawMode === false ? [] : (getInkBox(stroke) ?? []))));
    if (!lowest || !ink) return undefined;
    const page = { left: 0, top: 0, right: backingWidth / pixelRatio, bottom: backingHeight / pixelRatio };
    const box = intersect(ink, intersect(area, page));
    if (box.right <= box.left || box.bottom <= box.top) return undefined;

    const cached = this.tiles.get(lowest);
    if (
      cached?.backingWidth === backingWidth &&
      cached.backingHeight === backingHeight &&
      cached.strokes.every((stroke, index) => stroke === strokes[index]) &&
      contains(boxOf(cached), box)
    ) {
      this.tiles.delete(lowest);
      this.tiles.set(lowest, cached);
      // What has come since then lies on top.
      const context = cached.canvas.getContext('2d')!;
      for (const stroke of strokes.slice(cached.strokes.length)) inkStroke(context, stroke, maxLength);
      cached.strokes = strokes;
      return cached;
    }

    const tile = this.renderTile(box, pixelRatio, strokes, maxLength);
    if (tile) this.keep(lowest, { ...tile, strokes, backingWidth, backingHeight });
    return tile;
  }

  /** The stroke is not seen any more. */
  forget(stroke: DrawPath) {
    const tile = this.tiles.get(stroke);
    if (!tile) return;
    this.tiles.delete(stroke);
    this.bytes -= bytesOf(tile);
    // The browser would free its memory only some time later.
    tile.canvas.width = 0;
    tile.canvas.height = 0;
  }

  clear() {
    for (const stroke of this.tiles.keys()) this.forget(stroke);
  }

  private keep(stroke: DrawPath, tile: CachedTile) {
    this.forget(stroke);
    this.tiles.set(stroke, tile);
    this.bytes += bytesOf(tile);
    for (const oldest of this.tiles.keys()) {
      // The newest one is still to be drawn, however large it is.
      if (this.bytes <= this.limitInBytes || oldest === stroke) return;
      this.forget(oldest);
    }
  }

  private renderTile(
    box: Box,
    pixelRatio: number,
    strokes: readonly DrawPath[],
    maxLength?: number,
  ): PencilTile | undefined {
    const canvas = this.createCanvas();
    const context = canvas?.getContext('2d');
    if (!canvas || !context) return undefined;
    // Its pixels are those of the screen: between them it would be blurred.
    const [left, top] = [Math.floor(box.left * pixelRatio), Math.floor(box.top * pixelRatio)];
    canvas.width = Math.ceil(box.right * pixelRatio) - left;
    canvas.height = Math.ceil(box.bottom * pixelRatio) - top;
    context.setTransform(pixelRatio, 0, 0, pixelRatio, -left, -top);
    for (const stroke of strokes) inkStroke(context, stroke, maxLength);
    const [width, height] = [canvas.width / pixelRatio, canvas.height / pixelRatio];
    return { canvas, x: left / pixelRatio, y: top / pixelRatio, width, height };
  }
}

export function createPageCanvas(): HTMLCanvasElement | undefined {
  return typeof document === 'undefined' ? undefined : document.createElement('canvas');
}

function boxOf({ x, y, width, height }: PencilTile): Box {
  return { left: x, top: y, right: x + width, bottom: y + height };
}

function bytesOf({ canvas }: PencilTile): number {
  return canvas.width * canvas.height * BYTES_PER_PIXEL;
}
