import { type Box, EVERYWHERE, NOWHERE, overlaps, unite } from './boxes.ts';
import { getEraser, getLayers, getMaxLength, getSteps, type Layer, type Step } from './drawingLayers.ts';
import type { DrawingEntry } from './drawingModel.ts';
import { DrawingPrimitivesRenderer } from './DrawingPrimitivesRenderer.ts';
import { inkStroke } from './pencilPath.ts';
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
  steps: readonly Step[];
  /** Of a stroke, as far as it is inked. */
  maxLength: number;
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

    const steps = getSteps(entries, contentRect, isInPlace ? before : undefined);
    this.shown = { width, height, pixelRatio, contentRect, entries, steps, maxLength: getMaxLength(steps) };
    if (this.picture && isInPlace && !isEmpty(steps)) this.paintChanges(before.steps, steps);
    else this.paintAll(steps);
    return this.picture;
  }

  /** The next frame paints everything anew. */
  reset() {
    this.shown = undefined;
  }

  private paintAll(steps: readonly Step[]) {
    this.tiles.clear();
    if (isEmpty(steps)) {
      this.picture = undefined;
      return;
    }
    this.picture ??= this.createCanvas();
    const { width, height } = this.shown!;
    // Also the same size clears it.
    if (this.picture) Object.assign(this.picture, { width, height });
    this.draw(steps);
  }

  private paintChanges(before: readonly Step[], steps: readonly Step[]) {
    let same = 0;
    while (same < steps.length && steps[same] === before[same]) same += 1;
    const known = new Set(before.slice(same).map(({ entry }) => entry));
    const kept = new Set(steps.slice(same).map(({ entry }) => entry));
    const gone = before.slice(same).filter(({ entry }) => !kept.has(entry));
    for (const { entry } of gone) if (entry.type === 'pencil') this.tiles.forget(entry.data.path);

    // What is new goes on top wherever nothing lies over it.
    const [below, onTop]: [Step[], Step[]] = [[], []];
    for (const step of steps.slice(same).toReversed()) {
      const isFree = !known.has(step.entry) && !step.isSparing && !below.some(({ box }) => overlaps(box, step.box));
      (isFree ? onTop : below).push(step);
    }
    const area = unite([...gone, ...below.filter(({ entry }) => !known.has(entry))].map(({ box }) => box));
    if (area) this.repaint([...steps.slice(0, same), ...below.toReversed()], area);
    this.draw(onTop.toReversed());
  }

  private repaint(steps: readonly Step[], area: Box) {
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
    this.draw(steps, area);
    context.restore();
  }

  /** From the bottom up, at least within the area. */
  private draw(steps: readonly Step[], area = EVERYWHERE) {
    const isSeen = ({ box }: Step | Layer) => overlaps(box, area);
    const seen = steps.filter(isSeen);
    // Where nothing has to be spared, one cut through everything is quick.
    if (!seen.some(({ isSparing }) => isSparing)) {
      this.ink(seen);
      return;
    }
    for (const layer of getLayers(steps, area).filter(isSeen)) {
      if (layer.steps.slice(1).some(({ entry }) => getEraser(entry))) this.drawTile(layer, area);
      else this.ink(layer.steps.filter(isSeen));
    }
  }

  private ink(steps: readonly Step[]) {
    const context = this.getContext();
    if (!context) return;
    const { contentRect, maxLength } = this.shown!;
    const primitives = contentRect && new DrawingPrimitivesRenderer(context, contentRect);
    for (const { entry } of steps) {
      try {
        if (entry.type === 'pencil') inkStroke(context, entry.data.path, maxLength);
        else primitives?.render(entry);
      } catch {
        // A peer may send what this version doesn't know. The rest of the drawing is still to be seen.
      }
    }
  }

  /** Its erasers cut it there, and leave what lies below it as it is. */
  private drawTile({ steps }: Layer, area: Box) {
    const context = this.getContext();
    if (!context) return;
    const { pixelRatio, maxLength } = this.shown!;
    const strokes = steps.flatMap(({ entry }) => (entry.type === 'pencil' ? entry.data.path : []));
    const tile = this.tiles.getTile(context.canvas, pixelRatio, strokes, area, maxLength);
    if (tile) context.drawImage(tile.canvas, tile.x, tile.y, tile.width, tile.height);
  }

  /** Of the picture, in CSS pixels. */
  private getContext() {
    const { pixelRatio } = this.shown!;
    const context = this.picture?.getContext('2d');
    context?.setTransform(pixelRatio, 0, 0, pixelRatio, 0, 0);
    return context;
  }
}

function isEmpty(steps: readonly Step[]): boolean {
  return steps.every(({ box }) => box === NOWHERE);
}

function isSameRect(one: ContentRect | undefined, other: ContentRect | undefined): boolean {
  return (
    one?.left === other?.left && one?.top === other?.top && one?.right === other?.right && one?.bottom === other?.bottom
  );
}
