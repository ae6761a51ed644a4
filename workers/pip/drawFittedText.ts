/*
 * Draws one line of text, with an optional plate behind it, as large as its place allows. fitText
 * does the costly measuring and returns a layout, which is kept under a key so that the next frame
 * with the same text and place only has to draw. Position and colours aren't part of the layout:
 * they are worked out anew on each call.
 */
import {
  applyEllipsis,
  getRoom,
  makeLayoutKey,
  type PipTextRenderOptions,
  placeLabel,
  PLATE_RADIUS,
} from './labels.ts';
import type { Rectangle, Size } from './pipFrame.ts';

export type CanvasContext = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

export interface LabelLayout extends Size {
  font: string;
  /** As much of the text as fits. */
  text: string;
  /** From the top of the letters to the line on which they stand. */
  ascent: number;
}

/** Writes a text as large as its rectangle allows. The layouts are kept in the given map. */
export function drawFittedText(
  context: CanvasContext,
  layouts: Map<string, LabelLayout>,
  label: string,
  place: Rectangle,
  options: PipTextRenderOptions<string>,
) {
  const trimmed = label.trim();
  if (!trimmed) return;
  // The key holds the size of the place but not its x and y, and no colours. A tile that moves or
  // a theme that changes therefore still finds its layout.
  const key = makeLayoutKey(trimmed, place, options);
  const layout = layouts.get(key) ?? fitText(context, trimmed, place, options);
  layouts.set(key, layout);

  const { text, font, width, height, ascent } = layout;
  const { x, y, plate } = placeLabel({ width, height }, place, options);
  if (options.frameBackground) {
    context.fillStyle = options.frameBackground;
    context.beginPath();
    context.roundRect(plate.x, plate.y, plate.width, plate.height, PLATE_RADIUS);
    context.fill();
  }
  context.font = font;
  context.fillStyle = options.textColor;
  // `y` is the top of the letters, but fillText counts from the baseline, which lies `ascent`
  // lower.
  context.fillText(text, x, y + ascent);
}

function fitText(
  context: CanvasContext,
  text: string,
  place: Size,
  options: PipTextRenderOptions<string>,
): LabelLayout {
  const room = getRoom(place, options);
  const measure = (text: string, fontPx: number) => {
    context.font = `700 ${fontPx}px PTRootUIWebMedium`;
    const { width, actualBoundingBoxAscent: ascent, actualBoundingBoxDescent: descent } = context.measureText(text);
    // The height of these very letters, not of the font: "ace" comes out lower than "Ally".
    return { width, height: ascent + descent, ascent };
  };

  // Goes down pixel by pixel until the text fits. The smallest size is taken without a test, so
  // there the ellipsis has to make up for the width. With 48 as both limits the loop doesn't run
  // at all.
  let fontPx = options.maxFontPx;
  for (; fontPx > options.minFontPx; fontPx -= 1) {
    const { width, height } = measure(text, fontPx);
    if (width <= room.width && height <= room.height) break;
  }
  const fitted = applyEllipsis(text, room.width, (part) => measure(part, fontPx).width);
  // The order counts: measure sets the context's font, and only then is it read for the layout.
  return { text: fitted, ...measure(fitted, fontPx), font: context.font };
}
