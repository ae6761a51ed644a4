import { type Box, EVERYWHERE, growToPixels, NOWHERE, overlaps, unite } from './boxes.ts';
import {
  getErasedEntryIds,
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
  readonly time: number;
  /** Where it may change the canvas: nowhere, when an eraser finds nothing to cut. */
  readonly box: Box;
  /** Of the ink, in CSS pixels. */
  readonly length: number;
  /** An eraser that passes over something that it must not cut. */
  readonly isSparing: boolean;
}

/** From the bottom up: strokes of one drawer with all that cuts them, primitives, or an eraser that cuts all below it. */
export interface Layer {
  readonly steps: readonly Step[];
  readonly box: Box;
}

/** Room for soft edges, in CSS pixels. */
const PRIMITIVE_MARGIN = 2;
/** In CSS pixels. To ink and erase more would hold up the page. No hand draws as much. */
const MAX_INK_LENGTH = 10_000_000;

/**
 * How to paint a drawing, from the bottom up: in the order in which it was made. Primitives need a place. Of the drawing as
 * it was before in the same place, all steps are kept that are older than what has come since then.
 */
export function getSteps(
  entries: readonly DrawingEntry[],
  contentRect: ContentRect | undefined,
  before?: { readonly entries: readonly DrawingEntry[]; readonly steps: readonly Step[] },
): Step[] {
  const newFrom = before ? getOldestAddition(before.entries, entries) : -Infinity;
  const steps = before ? before.steps.slice(0, before.steps.findLastIndex(({ time }) => time < newFrom) + 1) : [];
  const erasedIds = getErasedEntryIds(entries);
  const changed = entries
    .filter((entry) => getTime(entry) >= newFrom && !erasedIds.has(entry.id))
    .flatMap((entry) => measure(entry, contentRect))
    // At equal times primitives come first.
    .toSorted((one, other) => one.time - other.time || getRank(one) - getRank(other));
  for (const step of changed) steps.push(fitToBelow(step, steps));
  return steps;
}

/** How much of a single stroke may be inked, in CSS pixels: all of it, unless that takes too long for the drawing. */
export function getMaxLength(steps: readonly Step[]): number {
  const total = steps.reduce((sum, { length }) => sum + length, 0);
  return total > MAX_INK_LENGTH ? MAX_INK_LENGTH / steps.length : Infinity;
}

/**
 * Parts what is seen in an area so that what an eraser must spare stays whole: each stroke is cut by itself. Where that
 * would take too long, a drawer's strokes are cut together, though something of others belongs between them.
 */
export function getLayers(steps: readonly Step[], area: Box, areTogether = false): Layer[] {
  const layers: { steps: [Step, ...Step[]]; box: Box }[] = [];
  let length = 0;
  for (const step of steps) {
    const { entry, box, isSparing } = step;
    const eraser = getEraser(entry);
    if (eraser && (isSparing || areTogether)) {
      for (const layer of layers) {
        const [lowest] = layer.steps;
        if (getEraser(lowest.entry) || !isCutBy(eraser, lowest.entry) || !overlaps(layer.box, box)) continue;
        layer.steps.push(step);
        length += lowest.length + step.length;
      }
      // They are the same for every area, so that their pictures can be kept.
      if (length > MAX_INK_LENGTH && !areTogether) return getLayers(steps, EVERYWHERE, true);
      continue;
    }
    if (!overlaps(box, area)) continue;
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

/** Whose stroke it is, the local drawer's being nobody's; nothing for a primitive. */
function getDrawer(entry: Step['entry']): string | undefined {
  return entry.type === 'pencil' ? (entry.data.path.groupId ?? '') : undefined;
}

/** When the oldest of the new entries was drawn; before everything, when they are not all that has changed. */
function getOldestAddition(before: readonly DrawingEntry[], entries: readonly DrawingEntry[]): number {
  let known = 0;
  let oldest = Infinity;
  for (const entry of entries) {
    if (entry === before[known]) known += 1;
    else if (entry.type === 'erase') return -Infinity;
    else oldest = Math.min(oldest, getTime(entry));
  }
  return known === before.length ? oldest : -Infinity;
}

function getTime(entry: DrawingEntry): number {
  const time = entry.type === 'pencil' ? entry.data.path?.startTimestamp : entry.time;
  return Number.isFinite(time) ? time : entry.time;
}

function getRank({ entry }: Step): number {
  return entry.type === 'pencil' ? 1 : 0;
}

/** What an eraser does depends on what it finds. */
function fitToBelow(step: Step, below: readonly Step[]): Step {
  const eraser = getEraser(step.entry);
  if (!eraser) return step;
  const met = below.filter(({ entry, box }) => overlaps(box, step.box) && !getEraser(entry));
  const cut = met.filter(({ entry }) => isCutBy(eraser, entry));
  return cut.length > 0 ? { ...step, isSparing: cut.length < met.length } : { ...step, box: NOWHERE, length: 0 };
}

/** Entries of peers come as they were sent. What can't be measured is not drawn either. */
function measure(entry: DrawingEntry, contentRect: ContentRect | undefined): Step | [] {
  if (entry.type === 'erase') return [];
  try {
    const isInk = entry.type === 'pencil';
    const box = isInk ? getInkBox(entry.data.path) : contentRect && getPrimitiveBox(entry, contentRect);
    const length = isInk && box ? getInkLength(entry.data.path) : 0;
    return box ? { entry, time: getTime(entry), box, length, isSparing: false } : [];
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
