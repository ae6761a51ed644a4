import type { DrawnPrimitive, RegionRectangle } from '../bridge/types.ts';
import { sharedArea } from './frameBounds.ts';
import type { Point, Rectangle } from '../runtime/runtime.ts';

/**
 * Drawers measure by the picture that they see: the shared display, or the shared region of it. The drawing lies over
 * the whole display.
 */

/** In whole pixels from the display's corner. */
export function shareBounds(display: Rectangle, region: RegionRectangle | null): Rectangle {
  const { x, y, width, height } = sharedArea(display, region);
  return { x: Math.round(x), y: Math.round(y), width: Math.round(width), height: Math.round(height) };
}

/** A point beyond the picture's edge is drawn on the edge. */
export const mapPoint = ({ x, y }: Point, share: Rectangle): Point => ({
  x: between(share.x, Math.round(x * share.width + share.x), share.x + share.width),
  y: between(share.y, Math.round(y * share.height + share.y), share.y + share.height),
});

/** The picture of a region has the physical width of its part of the screen. The thinnest stroke is still to be seen. */
export function mapStrokeWidth(size: number, display: Rectangle, region: RegionRectangle | null, scaleFactor: number) {
  const reference = region ? Math.round(region.width * display.width * scaleFactor) : display.width;
  return Math.max(1, Math.round(size * reference));
}

/** Texts and shapes stay fractions, from now on of the display. */
export function mapPrimitive(primitive: DrawnPrimitive['primitive'], share: Rectangle, display: Rectangle) {
  const scaled = scaledFields[primitive.type];
  if (!scaled) return primitive;
  const [across, down] = [share.width / display.width, share.height / display.height];
  const { x, y } = primitive.data;
  const data = { ...primitive.data, x: share.x / display.width + x * across, y: share.y / display.height + y * down };
  for (const field of scaled.across) scale(data, field, across);
  for (const field of scaled.down) scale(data, field, down);
  return { ...primitive, data };
}

const shape = { across: ['width', 'strokeWidth'], down: ['height'] };

const scaledFields: Partial<Record<string, { across: string[]; down: string[] }>> = {
  textBox: { across: ['width'], down: ['height', 'fontSize', 'lineHeight'] },
  figureBox: shape,
  line: shape,
};

function scale(data: Record<string, unknown>, field: string, factor: number) {
  if (typeof data[field] === 'number') data[field] *= factor;
}

const between = (low: number, value: number, high: number) => Math.min(Math.max(value, low), high);
