import { type Box, intersect, overlaps, unite } from './boxes.ts';
import { getEraser, getLayers, type Layer } from './drawingLayers.ts';
import type { DrawingEntry, DrawPath } from './drawingModel.ts';
import { DrawingPrimitivesRenderer } from './DrawingPrimitivesRenderer.ts';
import { cutOut, getInkBox, inkStroke } from './pencilPath.ts';
import { createPageCanvas, PencilTileCache } from './PencilTileCache.ts';
import type { ContentRect } from './primitiveGeometry.ts';

export interface FinishedDrawing {
  /** Already as large as its CSS size times the ratio. */
  canvas: HTMLCanvasElement;
  pixelRatio: number;
  /** Where the content lies, in CSS pixels. Without it only freehand strokes are drawn. */
  contentRect?: ContentRect;
  /** The active entries of the canvas. */
  entries: readonly DrawingEntry[];
}

interface ShownDrawing extends Omit<FinishedDrawing, 'canvas'> {
  width: number;
  height: number;
  layers: readonly Layer[];
}

/** Keeps all that is finished on a canvas as one picture: a frame then costs one copy, however much was drawn. */
export class FinishedPicture {
  private readonly tiles: PencilTileCache;
  private picture: HTMLCanvasElement | undefined;
  private shown: ShownDrawing | undefined;

  constructor(private readonly createCanvas = createPageCanvas) {
    this.tiles = new PencilTileCache(createCanvas);
  }

  /** As large as the canvas; nothing while nothing is drawn. What has changed is painted anew, and only there. */
  update({ canvas: { width, height }, pixelRatio, contentRect, entries }: FinishedDrawing) {
    const before = this.shown;
    const isInPlace =
      before?.width === width &&
      before.height === height &&
      before.pixelRatio === pixelRatio &&
      isSameRect(before.contentRect, contentRect);
    if (isInPlace && before.entries === entries) return this.picture;

    const layers = getLayers(entries, contentRect);
    this.shown = { width, height, pixelRatio, contentRect, entries, layers };
    if (this.picture && isInPlace && layers.length > 0) this.paintChanges(before.layers, layers);
    else this.paintAll(layers);
    return this.picture;
  }

  /** The next frame paints everything anew. */
  reset() {
    this.shown = undefined;
  }

  private paintAll(layers: readonly Layer[]) {
    this.tiles.clear();
    if (layers.length === 0) {
      this.picture = undefined;
      return;
    }
    this.picture ??= this.createCanvas();
    const { width, height } = this.shown!;
    // Also the same size clears it.
    if (this.picture) Object.assign(this.picture, { width, height });
    this.draw(layers);
  }

  private paintChanges(before: readonly Layer[], layers: readonly Layer[]) {
    const known = new Map(before.map((layer) => [layer.entry, layer]));
    const newFrom = layers.findLastIndex(({ entry }) => known.has(entry)) + 1;
    const old = layers.slice(0, newFrom);
    const changed = old.flatMap((layer) => getChangedBoxes(known.get(layer.entry), layer));
    for (const { entry } of old) known.delete(entry);
    for (const { entry, box } of known.values()) {
      changed.push(box);
      if (entry.type === 'pencil') this.tiles.forget(entry.data.path);
    }

    const area = unite(changed);
    if (area) this.repaint(old, area);
    this.draw(layers.slice(newFrom));
  }

  private repaint(layers: readonly Layer[], area: Box) {
    const context = this.picture?.getContext('2d');
    if (!context) return;
    // Between two pixels of the screen the clip would leave a seam.
    const { pixelRatio } = this.shown!;
    const [left, top] = [area.left, area.top].map((edge) => Math.floor(edge * pixelRatio)) as [number, number];
    const [right, bottom] = [area.right, area.bottom].map((edge) => Math.ceil(edge * pixelRatio)) as [number, number];
    context.save();
    context.setTransform(1, 0, 0, 1, 0, 0);
    context.beginPath();
    context.rect(left, top, right - left, bottom - top);
    context.clip();
    context.clearRect(left, top, right - left, bottom - top);
    this.draw(
      layers.filter(({ box }) => overlaps(box, area)),
      area,
    );
    context.restore();
  }

  /** From the bottom up. Of what is larger than the area, only that part is needed. */
  private draw(layers: readonly Layer[], area?: Box) {
    const { picture, shown } = this;
    const context = picture?.getContext('2d');
    if (!picture || !context || !shown) return;
    const { pixelRatio, contentRect } = shown;
    context.setTransform(pixelRatio, 0, 0, pixelRatio, 0, 0);
    const primitives = contentRect && new DrawingPrimitivesRenderer(context, contentRect);
    for (const layer of layers) {
      const { entry, erasers } = layer;
      const eraser = getEraser(layer);
      context.save();
      try {
        if (entry.type !== 'pencil') primitives?.render(entry);
        else if (eraser) cutOut(context, eraser);
        else if (erasers.length === 0) inkStroke(context, entry.data.path);
        else this.drawTile(context, entry.data.path, erasers, area);
      } catch {
        // A peer may send what this version doesn't know. The rest of the drawing is still to be seen.
      }
      context.restore();
    }
  }

  private drawTile(context: CanvasRenderingContext2D, stroke: DrawPath, erasers: readonly DrawPath[], area?: Box) {
    const tile = this.tiles.getTile(context.canvas, this.shown!.pixelRatio, stroke, erasers, area);
    if (tile) context.drawImage(tile.canvas, tile.x, tile.y, tile.width, tile.height);
  }
}

/** Where a layer doesn't look as before. */
function getChangedBoxes(before: Layer | undefined, { box, erasers }: Layer): Box[] {
  if (!before) return [box];
  let same = 0;
  while (same < erasers.length && erasers[same] === before.erasers[same]) same += 1;
  return [...before.erasers.slice(same), ...erasers.slice(same)].map((eraser) => intersect(box, getInkBox(eraser)!));
}

function isSameRect(one: ContentRect | undefined, other: ContentRect | undefined): boolean {
  return (
    one?.left === other?.left && one?.top === other?.top && one?.right === other?.right && one?.bottom === other?.bottom
  );
}
