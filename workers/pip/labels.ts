import type { Rectangle, Size } from './pipFrame.ts';
import { placeInMiddle } from './placeSlots.ts';

/** How a text is written into a rectangle. */
export interface PipTextRenderOptions<Color> {
  maxFontPx: number;
  minFontPx: number;
  /** Between the text and the edges of the rectangle. */
  padding: number;
  textColor: Color;
  isCentered?: boolean;
  /** The plate behind the text. */
  frameBackground?: Color;
}

/** Where the letters of a text stand, and the plate that holds them in its middle. */
export function placeLabel(
  { width, height }: Size,
  place: Rectangle,
  { isCentered, padding }: PipTextRenderOptions<unknown>,
) {
  const { x, y } = isCentered
    ? placeInMiddle({ width, height }, place)
    : { x: place.x + padding, y: place.y + padding };
  const plate = {
    x: x - PLATE_PADDING,
    y: y - PLATE_PADDING,
    width: width + 2 * PLATE_PADDING,
    height: height + 2 * PLATE_PADDING,
  };
  return { x, y, plate };
}

/** What is left of a place for the letters. */
export function getRoom(place: Size, { padding }: PipTextRenderOptions<unknown>): Size {
  return { width: Math.max(0, place.width - 2 * padding), height: Math.max(0, place.height - 2 * padding) };
}

const PLATE_PADDING = 10;
export const PLATE_RADIUS = 16;

export function makeSlotTextRenderOptions<Color>(
  textColor: Color,
  frameBackground: Color,
): PipTextRenderOptions<Color> {
  return { maxFontPx: 36, minFontPx: 12, padding: 24, textColor, frameBackground };
}

export function makeNoCamTextRenderOptions<Color>(textColor: Color): PipTextRenderOptions<Color> {
  return { maxFontPx: 48, minFontPx: 48, padding: 0, textColor, isCentered: true };
}

/** Under which a finished layout is kept. */
export function makeLayoutKey(text: string, { width, height }: Size, options: PipTextRenderOptions<unknown>) {
  const { maxFontPx, minFontPx, padding, frameBackground } = options;
  return [text, maxFontPx, minFontPx, width, height, padding, frameBackground ? 1 : 0].join('-');
}

/** The text itself, or as much of its beginning as fits together with an ellipsis. */
export function applyEllipsis(text: string, maxWidth: number, measureWidth: (text: string) => number): string {
  if (measureWidth(text) <= maxWidth) return text;
  if (measureWidth(ELLIPSIS) > maxWidth) return '';
  const letters = Array.from(text);
  let low = 0;
  let high = letters.length;
  while (low < high) {
    const middle = Math.floor((low + high) / 2);
    if (measureWidth(letters.slice(0, middle).join('') + ELLIPSIS) <= maxWidth) low = middle + 1;
    else high = middle;
  }
  return letters.slice(0, Math.max(0, low - 1)).join('') + ELLIPSIS;
}

const ELLIPSIS = '…';
