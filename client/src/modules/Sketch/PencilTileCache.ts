import { type Box, contains, intersect } from './boxes.ts';
import type { DrawPath } from './drawingModel.ts';
import { cutOut, getInkBox, inkStroke } from './pencilPath.ts';

/** A finished stroke as a picture, and where it goes on its canvas in CSS pixels. */
export interface PencilTile {
  canvas: HTMLCanvasElement;
  x: number;
  y: number;
  width: number;
  height: number;
}

interface CachedTile extends PencilTile {
  erasers: readonly DrawPath[];
  backingWidth: number;
  backingHeight: number;
}

const BYTES_PER_PIXEL = 4;
const LIMIT_IN_BYTES = 32 * 2 ** 20;

/**
 * Keeps finished strokes as small pictures with their erasers already cut out. What was used last stays, up to a limit of
 * memory.
 */
export class PencilTileCache {
  /** What was used last comes last. */
  private readonly tiles = new Map<DrawPath, CachedTile>();
  private bytes = 0;

  constructor(
    private readonly createCanvas = createPageCanvas,
    private readonly limitInBytes = LIMIT_IN_BYTES,
  ) {}

  /** The stroke as it is on this canvas, at least within the area; nothing where none of it is seen. */
  getTile(
    target: HTMLCanvasElement,
    pixelRatio: number,
    stroke: DrawPath,
    erasers: readonly DrawPath[],
    area?: Box,
  ): PencilTile | undefined {
    const { width: backingWidth, height: backingHeight } = target;
    const ink = getInkBox(stroke);
    if (!ink) return undefined;
    const page = { left: 0, top: 0, right: backingWidth / pixelRatio, bottom: backingHeight / pixelRatio };
    const box = intersect(ink, area ? intersect(area, page) : page);
    if (box.right <= box.left || box.bottom <= box.top) return undefined;

    const cached = this.tiles.get(stroke);
    if (
      cached?.backingWidth === backingWidth &&
      cached.backingHeight === backingHeight &&
      isSameList(cached.erasers, erasers) &&
      contains(boxOf(cached), box)
    ) {
      this.tiles.delete(stroke);
      this.tiles.set(stroke, cached);
      return cached;
    }

    const tile = this.renderTile(box, pixelRatio, stroke, erasers);
    if (tile) this.keep(stroke, { ...tile, erasers, backingWidth, backingHeight });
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
    stroke: DrawPath,
    erasers: readonly DrawPath[],
  ): PencilTile | undefined {
    const canvas = this.createCanvas();
    const context = canvas?.getContext('2d');
    if (!canvas || !context) return undefined;
    // Its pixels are those of the screen: between them it would be blurred.
    const [left, top] = [Math.floor(box.left * pixelRatio), Math.floor(box.top * pixelRatio)];
    canvas.width = Math.ceil(box.right * pixelRatio) - left;
    canvas.height = Math.ceil(box.bottom * pixelRatio) - top;
    context.setTransform(pixelRatio, 0, 0, pixelRatio, -left, -top);

    inkStroke(context, stroke);
    for (const eraser of erasers) if (getInkBox(eraser)) cutOut(context, eraser);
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

function isSameList<T>(one: readonly T[], other: readonly T[]): boolean {
  return one.length === other.length && one.every((item, index) => item === other[index]);
}
