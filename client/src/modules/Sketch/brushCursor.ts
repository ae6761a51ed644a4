/*
 * Paints the brush at the local mouse and supplies the striped style in which eraser strokes show
 * while they are drawn. The cursor, drawn anew at each call, is a disc in the brush's colour, or
 * clipped stripes within a ring when it erases. The trail's stripes come from one small tile
 * shared by all contexts and a pattern kept for each context.
 */
import type { Point } from './drawingModel.ts';
import { isPositive } from './primitiveGeometry.ts';

/** The brush under the local mouse, in CSS pixels. */
export interface BrushCursor extends Point {
  /** The diameter. */
  width: number;
  color: string;
  erase: boolean;
}

const BRUSH_STRIPE_A = 'rgba(255,255,255,0.55)';
const BRUSH_STRIPE_B = 'rgba(100, 180, 255, 0.45)';
const BRUSH_STRIPE_PERIOD_MIN = 6;
const BRUSH_STRIPE_PERIOD_MAX = 12;
const BRUSH_ERASER_RING = 'rgba(100, 180, 255, 0.9)';

const TRAIL_STRIPE_A = 'rgba(255,255,255,0.5)';
const TRAIL_STRIPE_B = 'rgba(100, 180, 255, 0.35)';
const TRAIL_TILE_SIZE = 16;
const TRAIL_STRIPE_PERIOD = 12;
const TRAIL_FALLBACK_COLOR = 'rgba(120, 170, 255, 0.55)';

export function drawBrushCursor(context: CanvasRenderingContext2D, cursor: BrushCursor | undefined) {
  if (!cursor || !isPositive(cursor.width)) return;

  const { x, y, width, color, erase } = cursor;
  const radius = width / 2;
  const disc = createDisc(x, y, radius);
  context.save();
  if (erase) {
    // Only restoring lifts a clip. Without this inner pair the ring, 1.5 wide and centred on the
    // edge, would lose its outer half.
    context.save();
    context.clip(disc);
    drawStripes(context, x, y, radius);
    context.restore();
    context.strokeStyle = BRUSH_ERASER_RING;
    context.lineWidth = 1.5;
    context.stroke(disc);
  } else {
    context.fillStyle = color;
    context.fill(disc);
  }
  context.restore();
}

function createDisc(x: number, y: number, radius: number): Path2D {
  const disc = new Path2D();
  disc.arc(x, y, radius, 0, 2 * Math.PI);
  return disc;
}

function drawStripes(context: CanvasRenderingContext2D, x: number, y: number, radius: number) {
  context.fillStyle = BRUSH_STRIPE_A;
  context.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);

  // The radius, held between 6 and 12: a brush 8 wide gets 6, one 20 wide gets 10, one 60 wide
  // gets 12.
  const period = Math.min(BRUSH_STRIPE_PERIOD_MAX, Math.max(BRUSH_STRIPE_PERIOD_MIN, radius));
  context.beginPath();
  // A line shifts right by a diameter on its way down, so offsets up to a diameter either way
  // cover the square. With radius 10 they are -20, -10, 0, 10 and 20.
  for (let offset = -2 * radius; offset <= 2 * radius; offset += period) {
    context.moveTo(x + offset - radius, y - radius);
    context.lineTo(x + offset + radius, y + radius);
  }
  context.strokeStyle = BRUSH_STRIPE_B;
  context.lineWidth = period / 2;
  context.stroke();
}

/**
 * Null until the first try, undefined when that gave no context, so a failed try isn't repeated.
 */
let stripeTile: HTMLCanvasElement | undefined | null = null;
const patterns = new WeakMap<CanvasRenderingContext2D, CanvasPattern>();

/** With what an eraser stroke is shown while it is being drawn. */
export function eraserTrailStyleFor(context: CanvasRenderingContext2D): CanvasPattern | string {
  if (stripeTile === null) stripeTile = makeStripeTile();
  const pattern = patterns.get(context) ?? (stripeTile && context.createPattern(stripeTile, 'repeat'));
  if (!pattern) return TRAIL_FALLBACK_COLOR;

  patterns.set(context, pattern);
  return pattern;
}

function makeStripeTile(): HTMLCanvasElement | undefined {
  const tile = document.createElement('canvas');
  tile.width = TRAIL_TILE_SIZE;
  tile.height = TRAIL_TILE_SIZE;
  const context = tile.getContext('2d');
  if (!context) return undefined;

  context.fillStyle = TRAIL_STRIPE_A;
  context.fillRect(0, 0, TRAIL_TILE_SIZE, TRAIL_TILE_SIZE);
  context.translate(TRAIL_TILE_SIZE / 2, TRAIL_TILE_SIZE / 2);
  context.rotate(Math.PI / 4);
  context.fillStyle = TRAIL_STRIPE_B;
  // Half the tile's diagonal is about 11.3, so bands from -16 to 16 run past its corners.
  for (const top of [-TRAIL_STRIPE_PERIOD, 0]) {
    context.fillRect(-TRAIL_TILE_SIZE, top, 2 * TRAIL_TILE_SIZE, TRAIL_STRIPE_PERIOD / 2);
  }
  return tile;
}
