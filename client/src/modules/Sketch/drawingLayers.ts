import { type Box, growToPixels, overlaps, unite } from './boxes.ts';
import {
  getErasedEntryIds,
  isPrimitiveEntry,
  type DrawPath,
  type DrawingEntry,
  type PencilEntry,
  type PrimitiveEntry,
} from './drawingModel.ts';
import { getInkBox, getInkLength } from './pencilPath.ts';
import {
  type ContentRect,
  getEntryBounds,
  getLineExtentPx,
  isValidRect,
  toPixelRect,
  toStrokeWidthPx,
} from './primitiveGeometry.ts';

/** One step of painting a drawing. */
export interface Step {
  /** A stroke of an eraser cuts what lies below it. */
  readonly entry: PencilEntry | PrimitiveEntry;
  /** Where it may change the canvas. */
  readonly box: Box;
  /** An eraser that passes over something that it must not cut. */
  readonly isSparing: boolean;
}

/** From the bottom up: strokes of one drawer with all that cuts them, primitives, or an eraser that cuts all below it. */
export interface Layer {
  readonly steps: readonly Step[];
  readonly box: Box;
}

interface MeasuredEntry extends Omit<Step, 'isSparing'> {
  readonly time: number;
}

/** Room for soft edges, in CSS pixels. */
const PRIMITIVE_MARGIN = 2;
/** In CSS pixels. To ink and erase more would hold up the page. No hand draws as much. */
const MAX_INK_LENGTH = 10_000_000;

/** How to paint a drawing, from the bottom up: in the order in which it was made. Primitives need a place. */
export function getSteps(entries: readonly DrawingEntry[], contentRect: ContentRect | undefined): Step[] {
  const erasedIds = getErasedEntryIds(entries);
  const primitives = entries.filter(isPrimitiveEntry).filter(({ id }) => !erasedIds.has(id));
  // The sort keeps the order of equal times: primitives first.
  const all = [
    ...primitives.flatMap((entry) => (contentRect ? measure(entry, () => getPrimitiveBox(entry, contentRect)) : [])),
    ...entries.flatMap((entry) =>
      entry.type === 'pencil' ? measure(entry, () => getInkBox(entry.data.path), entry.data.path?.startTimestamp) : [],
    ),
  ].toSorted((one, other) => one.time - other.time);

  const visible: MeasuredEntry[] = [];
  return all.flatMap(({ entry, box, time }) => {
    const eraser = getEraser(entry);
    if (!eraser) {
      visible.push({ entry, box, time });
      return { entry, box, isSparing: false };
    }
    const below = visible.filter((other) => overlaps(other.box, box));
    const cut = below.filter((other) => isCutBy(eraser, other.entry));
    return cut.length > 0 ? { entry, box, isSparing: cut.length < below.length } : [];
  });
}

/** How much of a single stroke may be inked, in CSS pixels: all of it, unless that takes too long for the drawing. */
export function getMaxLength(steps: readonly Step[]): number {
  const total = steps.reduce((sum, { entry }) => sum + getLength(entry), 0);
  return total > MAX_INK_LENGTH ? MAX_INK_LENGTH / steps.length : Infinity;
}

/**
 * Parts a drawing so that what an eraser must spare stays whole: each stroke is cut by itself. Where that would take too
 * long, a drawer's strokes are cut together, though something of others belongs between them.
 */
export function getLayers(steps: readonly Step[], areTogether = false): Layer[] {
  const layers: { steps: [Step, ...Step[]]; box: Box }[] = [];
  let length = 0;
  for (const step of steps) {
    const { entry, box, isSparing } = step;
    const eraser = getEraser(entry);
    if (eraser && (isSparing || areTogether)) {
      for (const layer of layers) {
        const [{ entry: lowest }] = layer.steps;
        if (getEraser(lowest) || !isCutBy(eraser, lowest) || !overlaps(layer.box, box)) continue;
        layer.steps.push(step);
        length += getLength(lowest) + getLength(entry);
      }
      if (length > MAX_INK_LENGTH && !areTogether) return getLayers(steps, true);
      continue;
    }
    const layer = areTogether && layers.find((other) => getDrawer(other.steps[0].entry) === getDrawer(entry));
    if (layer) {
      layer.steps.push(step);
      layer.box = unite([layer.box, box])!;
    } else {
      layers.push({ steps: [step], box });
    }
  }
  return layers;
}

export function getEraser(entry: Step['entry']): DrawPath | undefined {
  return entry.type === 'pencil' && entry.data.path.drawMode === false ? entry.data.path : undefined;
}

/** The local drawer's eraser cuts everybody's strokes, a remote drawer's only their own. Primitives go as a whole. */
function isCutBy(eraser: DrawPath, entry: Step['entry']): boolean {
  return entry.type === 'pencil' && (!eraser.groupId || eraser.groupId === entry.data.path.groupId);
}

function getLength(entry: Step['entry']): number {
  return entry.type === 'pencil' ? getInkLength(entry.data.path) : 0;
}

/** Whose stroke it is, the local drawer's being nobody's; nothing for a primitive. */
function getDrawer(entry: Step['entry']): string | undefined {
  return entry.type === 'pencil' ? (entry.data.path.groupId ?? '') : undefined;
}

/** Entries of peers come as they were sent. What can't be measured is not drawn either. */
function measure(entry: Step['entry'], getBox: () => Box | undefined, time = entry.time): MeasuredEntry | [] {
  try {
    const box = getBox();
    return box ? { entry, box, time: Number.isFinite(time) ? time : entry.time } : [];
  } catch {
    return [];
  }
}

function getPrimitiveBox(entry: PrimitiveEntry, contentRect: ContentRect): Box | undefined {
  const rect = toPixelRect(getEntryBounds(entry)!, contentRect);
  if (!isValidRect(rect, entry.type === 'line')) return undefined;
  const { left, top, width, height } = rect;
  const extent =
    entry.type === 'line' ? getLineExtentPx(entry.data, toStrokeWidthPx(entry.data.strokeWidth, contentRect)) : 0;
  return growToPixels({ left, top, right: left + width, bottom: top + height }, extent + PRIMITIVE_MARGIN);
}
