import type { DrawPath } from './drawingModel.ts';
import { canInk, getSmoothBounds, inkPencilPath } from './pencilPath.ts';
import { isPositive } from './primitiveGeometry.ts';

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

/** Room for soft edges around the ink, in CSS pixels. */
const TILE_MARGIN = 2;

/**
 * Keeps every finished stroke as a small picture with its erasers already cut out, so that a frame costs one copy for
 * each, however long they are. A picture goes with its stroke.
 */
export class PencilTileCache {
  private readonly tiles = new WeakMap<DrawPath, CachedTile>();

  constructor(private readonly createCanvas: () => HTMLCanvasElement | undefined = createPageCanvas) {}

  /** The stroke as it is on this canvas, or nothing where none of it is seen. */
  getTile(
    target: HTMLCanvasElement,
    pixelRatio: number,
    stroke: DrawPath,
    erasers: readonly DrawPath[],
  ): PencilTile | undefined {
    const { width: backingWidth, height: backingHeight } = target;
    const cached = this.tiles.get(stroke);
    if (
      cached?.backingWidth === backingWidth &&
      cached.backingHeight === backingHeight &&
      isSameList(cached.erasers, erasers)
    ) {
      return cached;
    }

    const tile = this.renderTile(backingWidth / pixelRatio, backingHeight / pixelRatio, pixelRatio, stroke, erasers);
    if (tile) this.tiles.set(stroke, { ...tile, erasers, backingWidth, backingHeight });
    return tile;
  }

  private renderTile(
    targetWidth: number,
    targetHeight: number,
    pixelRatio: number,
    { paths, strokeWidth, strokeColor }: DrawPath,
    erasers: readonly DrawPath[],
  ): PencilTile | undefined {
    if (!canInk(paths, strokeWidth)) return undefined;

    const bounds = getSmoothBounds(paths, strokeWidth)!;
    const x = Math.max(0, Math.floor(bounds.left - TILE_MARGIN));
    const y = Math.max(0, Math.floor(bounds.top - TILE_MARGIN));
    const width = Math.min(targetWidth, Math.ceil(bounds.right + TILE_MARGIN)) - x;
    const height = Math.min(targetHeight, Math.ceil(bounds.bottom + TILE_MARGIN)) - y;
    if (width <= 0 || height <= 0) return undefined;

    const canvas = this.createCanvas();
    const context = canvas?.getContext('2d');
    if (!canvas || !context) return undefined;
    canvas.width = Math.max(1, Math.round(width * pixelRatio));
    canvas.height = Math.max(1, Math.round(height * pixelRatio));
    context.setTransform(pixelRatio, 0, 0, pixelRatio, -x * pixelRatio, -y * pixelRatio);

    context.fillStyle = strokeColor;
    context.strokeStyle = strokeColor;
    inkPencilPath(context, paths, strokeWidth);

    context.globalCompositeOperation = 'destination-out';
    context.fillStyle = '#000000';
    context.strokeStyle = '#000000';
    for (const eraser of erasers) {
      if (isPositive(eraser.strokeWidth) && eraser.paths.length > 0) {
        inkPencilPath(context, eraser.paths, eraser.strokeWidth);
      }
    }
    return { canvas, x, y, width, height };
  }
}

function createPageCanvas(): HTMLCanvasElement | undefined {
  return typeof document === 'undefined' ? undefined : document.createElement('canvas');
}

function isSameList<T>(one: readonly T[], other: readonly T[]): boolean {
  return one.length === other.length && one.every((item, index) => item === other[index]);
}
