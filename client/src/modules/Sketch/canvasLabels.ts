import type { DrawerRecord, LabelAnchor, Point } from './drawingModel.ts';

/** A drawer's name on the canvas. The aligned edge or middle of its badge lies at the point, in CSS pixels. */
export interface CanvasLabel extends Point {
  align: 'left' | 'center' | 'right';
  valign: 'top' | 'middle' | 'bottom';
  text: string;
}

/** The mouse of a remote drawer. */
export interface CanvasPointer extends Point {
  text: string;
}

export interface CanvasOverlays {
  readonly labels: readonly CanvasLabel[];
  readonly pointers: readonly CanvasPointer[];
}

export const EMPTY_OVERLAYS: CanvasOverlays = { labels: [], pointers: [] };

const LABEL_FONT = '16px monospace';
const LABEL_BACKGROUND = '#371b36';
const LABEL_COLOR = '#ffffff';
const LABEL_PADDING = 4;
const LABEL_MAX_WIDTH = 300;
const LABEL_HEIGHT = 16 + 2 * LABEL_PADDING;
const LABEL_RADIUS = 4;
/** A name stands to the right of and below the end of a stroke. */
const LABEL_OFFSET = 30;
/** A name keeps this distance from a line, a figure or a note. */
const ANCHORED_LABEL_GAP = 4;

const POINTER_ARROW_PATH =
  'M6.45713 4.10756C5.3933 3.65163 4.31765 4.72728 4.77357 5.79111L10.5301 19.2229' +
  'C10.96 20.2262 12.3672 20.2676 12.8553 19.2912L14.3018 14.5126' +
  'C14.4915 14.1332 14.7992 13.8255 15.1786 13.6358L19.9572 12.1893' +
  'C20.9336 11.7012 20.8922 10.294 19.8889 9.86404L6.45713 4.10756Z';
/** Where the outline above has its tip. */
const POINTER_TIP = 4;
const POINTER_ARROW_SCALE = 1.4;
const POINTER_LABEL_GAP = 24;

/** One name for every drawer who has both a name and something to be seen. */
export function resolveCanvasLabels(
  drawers: ReadonlyMap<string, DrawerRecord>,
  resolveName: (drawerId: string, storedName: string) => string,
): CanvasLabel[] {
  return [...drawers].flatMap(([drawerId, { name, labelAnchor }]) => {
    const text = resolveName(drawerId, name);
    return text && labelAnchor ? [{ ...toCanvasLabel(labelAnchor), text }] : [];
  });
}

function toCanvasLabel({ x, y, align, valign }: LabelAnchor): Omit<CanvasLabel, 'text'> {
  if (align === 'center') return { x: x + LABEL_OFFSET, y: y + LABEL_OFFSET, align, valign: 'middle' };
  if (valign === 'bottom') return { x, y: y - ANCHORED_LABEL_GAP, align, valign };
  return { x, y: y + ANCHORED_LABEL_GAP, align, valign: 'top' };
}

export function drawCanvasLabels(context: CanvasRenderingContext2D, labels: readonly CanvasLabel[]) {
  for (const label of labels) drawBadge(context, label);
}

export function drawCanvasPointers(context: CanvasRenderingContext2D, pointers: readonly CanvasPointer[]) {
  for (const { x, y, text } of pointers) {
    context.save();
    context.translate(x - POINTER_TIP * POINTER_ARROW_SCALE, y - POINTER_TIP * POINTER_ARROW_SCALE);
    context.scale(POINTER_ARROW_SCALE, POINTER_ARROW_SCALE);
    const arrow = createPointerArrow();
    context.fillStyle = '#000000';
    context.fill(arrow);
    context.strokeStyle = '#ffffff';
    context.lineWidth = 1.2;
    context.stroke(arrow);
    context.restore();

    if (text) drawBadge(context, { x, y: y + POINTER_LABEL_GAP, align: 'left', valign: 'top', text });
  }
}

function createPointerArrow(): Path2D {
  return new Path2D(POINTER_ARROW_PATH);
}

function drawBadge(context: CanvasRenderingContext2D, { x, y, align, valign, text }: CanvasLabel) {
  context.save();
  context.font = LABEL_FONT;
  context.textBaseline = 'middle';
  const shown = fitLabel(context, text);
  const width = Math.min(context.measureText(shown).width + 2 * LABEL_PADDING, LABEL_MAX_WIDTH);
  const left = x - width * { left: 0, center: 0.5, right: 1 }[align];
  const top = y - LABEL_HEIGHT * { top: 0, middle: 0.5, bottom: 1 }[valign];

  context.fillStyle = LABEL_BACKGROUND;
  context.beginPath();
  context.roundRect(left, top, width, LABEL_HEIGHT, LABEL_RADIUS);
  context.fill();

  context.fillStyle = LABEL_COLOR;
  context.textAlign = align;
  const textX = { left: left + LABEL_PADDING, center: left + width / 2, right: left + width - LABEL_PADDING }[align];
  context.fillText(shown, textX, top + LABEL_HEIGHT / 2, LABEL_MAX_WIDTH);
  context.restore();
}

/** A name is drawn in every frame and measured once. */
function fitLabel(context: CanvasRenderingContext2D, text: string): string {
  const known = fittedLabels.get(text);
  if (known !== undefined) return known;
  const fitted = fitText(context, text, LABEL_MAX_WIDTH - 2 * LABEL_PADDING);
  if (fittedLabels.size >= MAX_FITTED_LABELS) fittedLabels.clear();
  fittedLabels.set(text, fitted);
  return fitted;
}

const fittedLabels = new Map<string, string>();
const MAX_FITTED_LABELS = 500;

/** Cuts the end off a text that is too wide in the context's font. */
export function fitText(context: Pick<CanvasRenderingContext2D, 'measureText'>, text: string, maxWidth: number) {
  if (context.measureText(text).width <= maxWidth) return text;

  // By whole characters: half an emoji would be seen as a broken one.
  const characters = [...text];
  while (characters.length > 1 && context.measureText(`${characters.join('')}…`).width > maxWidth) characters.pop();
  return `${characters.join('')}…`;
}
