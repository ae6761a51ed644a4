import { type Box, growToPixels, overlaps } from './boxes.ts';
import {
  getErasedEntryIds,
  isPrimitiveEntry,
  type DrawPath,
  type DrawingEntry,
  type PencilEntry,
  type PrimitiveEntry,
} from './drawingModel.ts';
import { getInkBox } from './pencilPath.ts';
import {
  type ContentRect,
  getEntryBounds,
  getLineExtentPx,
  isValidRect,
  toPixelRect,
  toStrokeWidthPx,
} from './primitiveGeometry.ts';

/** One step of painting a drawing. */
export interface Layer {
  /** A stroke of an eraser cuts all that lies below it. */
  readonly entry: PencilEntry | PrimitiveEntry;
  /** Where it may change the canvas. */
  readonly box: Box;
  /** What cuts this stroke and spares others below it, so that it must be cut before it is put there. */
  readonly erasers: readonly DrawPath[];
}

interface MeasuredLayer extends Layer {
  readonly time: number;
  readonly erasers: DrawPath[];
}

/** Room for soft edges, in CSS pixels. */
const PRIMITIVE_MARGIN = 2;

/** How to paint a drawing, from the bottom up: in the order in which it was made. Primitives need a place. */
export function getLayers(entries: readonly DrawingEntry[], contentRect: ContentRect | undefined): Layer[] {
  const erasedIds = getErasedEntryIds(entries);
  const primitives = entries.filter(isPrimitiveEntry).filter(({ id }) => !erasedIds.has(id));
  // The sort keeps the order of equal times: primitives first.
  const all = [
    ...primitives.flatMap((entry) => (contentRect ? measure(entry, () => getPrimitiveBox(entry, contentRect)) : [])),
    ...entries.flatMap((entry) =>
      entry.type === 'pencil' ? measure(entry, () => getInkBox(entry.data.path), entry.data.path?.startTimestamp) : [],
    ),
  ].toSorted((one, other) => one.time - other.time);

  const layers: MeasuredLayer[] = [];
  const visible: MeasuredLayer[] = [];
  for (const layer of all) {
    const eraser = getEraser(layer);
    if (!eraser) {
      layers.push(layer);
      visible.push(layer);
      continue;
    }
    const below = visible.filter(({ box }) => overlaps(box, layer.box));
    const cut = below.filter(({ entry }) => isCutBy(eraser, entry));
    // One cut through all of them is quick; where it has to spare something, each stroke is cut by itself.
    if (cut.length === below.length) layers.push(layer);
    else for (const { erasers } of cut) erasers.push(eraser);
  }
  return layers;
}

export function getEraser({ entry }: Pick<Layer, 'entry'>): DrawPath | undefined {
  return entry.type === 'pencil' && entry.data.path.drawMode === false ? entry.data.path : undefined;
}

/** The local drawer's eraser cuts everybody's strokes, a remote drawer's only their own. Primitives go as a whole. */
function isCutBy(eraser: DrawPath, entry: Layer['entry']): boolean {
  return entry.type === 'pencil' && (!eraser.groupId || eraser.groupId === entry.data.path.groupId);
}

/** Entries of peers come as they were sent. What can't be measured is not drawn either. */
function measure(entry: Layer['entry'], getBox: () => Box | undefined, time = entry.time): MeasuredLayer | [] {
  try {
    const box = getBox();
    return box ? { entry, box, time: Number.isFinite(time) ? time : entry.time, erasers: [] } : [];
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
