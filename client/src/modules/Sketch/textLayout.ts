import type { Size } from '#shared/containedPicture.ts';
import type { TextBoxData } from './drawingModel.ts';

/** The measured lines of a note, in CSS pixels. */
export interface TextLayout extends Size {
  fontSizePx: number;
  /** Between the baselines of two lines. */
  lineHeightPx: number;
  /** How far ink reaches left of where a line starts. */
  leftOverhang: number;
  /** How far the first line moves down, so that ink above it stays in the box. */
  topShift: number;
  textBaseline: 'alphabetic' | 'middle';
  /** From the top of a line to where it is drawn. */
  baselineOffset: number;
}

export const TEXT_BOX_FONT_FAMILY = 'PTRootUIWebRegular';
const MAX_TEXT_FIT_ATTEMPTS = 3;
const TEXT_LAYOUT_KEY_PRECISION = 2;
/** A note is mostly drawn at one size, or at two in turn: on the page and in a capture. */
const LAYOUTS_PER_TEXT = 2;

const textLayouts = new WeakMap<object, { key: string; layout: TextLayout }[]>();

/** The lines of this note in a box of this size. Measuring is slow, so the last layouts are kept with the note. */
export function getTextLayout(
  context: CanvasRenderingContext2D,
  entry: { readonly data: TextBoxData },
  box: Size,
  fontSizePx: number,
  lineHeightPx: number,
): TextLayout {
  const key = [fontSizePx, lineHeightPx, box.width, box.height]
    .map((size) => size.toFixed(TEXT_LAYOUT_KEY_PRECISION))
    .join('|');
  const known = textLayouts.get(entry) ?? [];
  const cached = known.find((record) => record.key === key);
  if (cached) return cached.layout;

  const layout = fitTextLayout(context, entry.data.lines, box, fontSizePx, lineHeightPx);
  textLayouts.set(entry, [...known, { key, layout }].slice(-LAYOUTS_PER_TEXT));
  return layout;
}

/** Shrinks the text until it fits the box; it never grows. */
export function fitTextLayout(
  context: CanvasRenderingContext2D,
  lines: readonly string[],
  box: Size,
  fontSizePx: number,
  lineHeightPx: number,
): TextLayout {
  let layout = measureTextLayout(context, lines, fontSizePx, lineHeightPx);
  for (let attempt = 0; attempt < MAX_TEXT_FIT_ATTEMPTS; attempt += 1) {
    const scale = Math.min(box.width / layout.width, box.height / layout.height);
    // Text without ink has no scale.
    if (!(scale < 1)) break;
    layout = measureTextLayout(context, lines, layout.fontSizePx * scale, layout.lineHeightPx * scale);
  }
  return layout;
}

function measureTextLayout(
  context: CanvasRenderingContext2D,
  lines: readonly string[],
  fontSizePx: number,
  lineHeightPx: number,
): TextLayout {
  context.font = `${fontSizePx}px ${TEXT_BOX_FONT_FAMILY}`;
  context.textBaseline = 'alphabetic';
  const { fontBoundingBoxAscent: ascent, fontBoundingBoxDescent: descent } = context.measureText('');
  const hasFontMetrics = Number.isFinite(ascent) && Number.isFinite(descent);
  const textBaseline = hasFontMetrics ? 'alphabetic' : 'middle';
  context.textBaseline = textBaseline;
  const baselineOffset = hasFontMetrics ? (lineHeightPx - (ascent + descent)) / 2 + ascent : lineHeightPx / 2;

  let [leftOverhang, lineWidth, inkTop, inkBottom] = [0, 0, 0, 0];
  lines.forEach((line, index) => {
    const metrics = context.measureText(line);
    const baseline = index * lineHeightPx + baselineOffset;
    leftOverhang = Math.max(leftOverhang, orZero(metrics.actualBoundingBoxLeft));
    lineWidth = Math.max(lineWidth, orZero(metrics.width), orZero(metrics.actualBoundingBoxRight));
    inkTop = Math.min(inkTop, baseline - orZero(metrics.actualBoundingBoxAscent));
    inkBottom = Math.max(inkBottom, baseline + orZero(metrics.actualBoundingBoxDescent));
  });

  const topShift = -inkTop;
  return {
    fontSizePx,
    lineHeightPx,
    leftOverhang,
    topShift,
    width: leftOverhang + lineWidth,
    height: topShift + inkBottom,
    textBaseline,
    baselineOffset,
  };
}

/** Not every platform tells how far ink reaches. */
function orZero(metric: number): number {
  return Number.isFinite(metric) ? metric : 0;
}
