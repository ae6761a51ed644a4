import type { Size } from '#shared/containedPicture.ts';
import {
  DraftDirection,
  type FigureType,
  type LineBoxArrowheads,
  type Primitive,
} from '#modules/Sketch/drawingModel.ts';
import { getArrowheadLength, isPositive, LINE_BOX_ARROWHEAD_ANGLE } from '#modules/Sketch/primitiveGeometry.ts';
import { DRAFT_FRAME_INSET, type DraftGeometry } from './draftGeometry.ts';

/** What stands in the box and waits to be placed, in CSS pixels of the surface. */
export type DraftState = FigureDraft | LineDraft | TextDraft;

interface FigureDraft {
  type: 'figureBox';
  geometry: DraftGeometry;
  figureType: FigureType;
  strokeColor: string;
  strokeWidth: number;
  /** On filled figures. */
  fillColor?: string;
}

interface LineDraft {
  type: 'line';
  geometry: DraftGeometry;
  color: string;
  strokeWidth: number;
  arrowheads: LineBoxArrowheads;
}

interface TextDraft {
  type: 'textBox';
  geometry: DraftGeometry;
  fontSize: number;
  lineHeight: number;
  /** As they are broken on the screen. */
  lines: readonly string[];
  color: string;
  bgColor: string;
}

/** What is stored and sent: everything as fractions of the content. Null when there is nothing to be seen of it. */
export function convertDraftToPrimitive(state: DraftState, bounds: Size): Primitive | null {
  if (!isPositive(bounds.width) || !isPositive(bounds.height)) return null;
  switch (state.type) {
    case 'figureBox':
      return convertFigure(state, bounds);
    case 'line':
      return convertLine(state, bounds);
    case 'textBox': {
      const { geometry, fontSize, lineHeight, lines, color, bgColor } = state;
      const box = toFractions(geometry, DRAFT_FRAME_INSET, bounds);
      const text = { fontSize: fontSize / bounds.height, lineHeight: lineHeight / bounds.height, lines };
      return { type: 'textBox', data: { ...box, ...text, color, bgColor, rotation: 0 } };
    }
  }
}

function convertFigure({ geometry, strokeWidth, ...look }: FigureDraft, bounds: Size): Primitive | null {
  const box = toFractions(geometry, DRAFT_FRAME_INSET, bounds);
  if (!isPositive(strokeWidth) || !isPositive(box.width) || !isPositive(box.height)) return null;
  const { figureType, strokeColor, fillColor } = look;
  const data = { figureType, ...box, strokeColor, strokeWidth: strokeWidth / bounds.width };
  return { type: 'figureBox', data: fillColor ? { ...data, fillColor } : data };
}

/** Its box spans exactly from end to end: one side of it may be 0. */
function convertLine({ geometry, color, strokeWidth, arrowheads }: LineDraft, bounds: Size): Primitive | null {
  const box = toFractions(geometry, DRAFT_FRAME_INSET + getLineBoxInset(strokeWidth, arrowheads), bounds);
  if (!isPositive(strokeWidth) || !Object.values(box).every(Number.isFinite)) return null;
  const { direction = DraftDirection.TopLeftToBottomRight } = geometry;
  return { type: 'line', data: { ...box, color, strokeWidth: strokeWidth / bounds.width, direction, arrowheads } };
}

function toFractions({ x, y, width, height }: DraftGeometry, inset: number, bounds: Size) {
  return {
    x: (x + inset) / bounds.width,
    y: (y + inset) / bounds.height,
    width: Math.max(0, width - 2 * inset) / bounds.width,
    height: Math.max(0, height - 2 * inset) / bounds.height,
  };
}

/** Room around the ends of a line. */
const LINE_BOX_HIT_PADDING = 2;

/** How far the ends of a line lie inside the frame, so that nothing of it is cut off. */
export function getLineBoxInset(strokeWidth: number, arrowheads: LineBoxArrowheads): number {
  const headLength = arrowheads === 'none' ? 0 : getArrowheadLength(strokeWidth);
  return headLength * Math.sin(LINE_BOX_ARROWHEAD_ANGLE) + strokeWidth / 2 + LINE_BOX_HIT_PADDING;
}
