import type { Size } from '#shared/containedPicture.ts';
import {
  DraftDirection,
  LineBoxArrowheads,
  type ContentPlace,
  type DrawingEntry,
  type FigureBoxData,
  type FigureType,
  type LabelAnchor,
  type LineData,
  type NormalizedBox,
} from './drawingModel.ts';

/** The part of the canvas that the content covers, in CSS pixels. */
export interface ContentRect {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

export interface PixelRect extends Size {
  left: number;
  top: number;
}

export interface LinePoints {
  x1: number;
  y1: number;
  x2: number;
  y2: number;
}

export const LINE_BOX_ARROWHEAD_ANGLE = Math.PI / 6;
export const LINE_BOX_ARROWHEAD_LENGTH_RATIO = 3;
export const LINE_BOX_MIN_ARROWHEAD_LENGTH = 12;

export function toContentRect({ offsetX, offsetY, imageWidth, imageHeight }: ContentPlace): ContentRect {
  return { left: offsetX, top: offsetY, right: offsetX + imageWidth, bottom: offsetY + imageHeight };
}

/** The box of a primitive; other entries have none. */
export function getEntryBounds(entry: DrawingEntry): NormalizedBox | undefined {
  return entry.type === 'textBox' || entry.type === 'figureBox' || entry.type === 'line' ? entry.data : undefined;
}

export function toPixelRect(box: NormalizedBox, { left, top, right, bottom }: ContentRect): PixelRect {
  return {
    left: left + box.x * (right - left),
    top: top + box.y * (bottom - top),
    width: box.width * (right - left),
    height: box.height * (bottom - top),
  };
}

export function toStrokeWidthPx(strokeWidth: number, { left, right }: ContentRect): number {
  return strokeWidth * (right - left);
}

/** Whether the box can be drawn. Only a line may have an empty side: it is then vertical or horizontal. */
export function isValidRect({ left, top, width, height }: PixelRect, isEmptySideAllowed: boolean): boolean {
  const isSide = (length: number) => (isEmptySideAllowed ? length >= 0 : length > 0);
  return [left, top, width, height].every(Number.isFinite) && isSide(width) && isSide(height);
}

export function isPositive(value: number): boolean {
  return Number.isFinite(value) && value > 0;
}

/** The ends of a line in a box of this size. An inset wider than the box leaves a point, never a reversed line. */
export function getLinePoints({ width, height }: Size, inset: number, direction: DraftDirection): LinePoints {
  const [left, top] = [inset, inset];
  const right = Math.max(inset, width - inset);
  const bottom = Math.max(inset, height - inset);
  switch (direction) {
    case DraftDirection.TopRightToBottomLeft:
      return { x1: right, y1: top, x2: left, y2: bottom };
    case DraftDirection.BottomLeftToTopRight:
      return { x1: left, y1: bottom, x2: right, y2: top };
    case DraftDirection.BottomRightToTopLeft:
      return { x1: right, y1: bottom, x2: left, y2: top };
    default:
      return { x1: left, y1: top, x2: right, y2: bottom };
  }
}

export function getArrowheadLength(strokeWidth: number): number {
  return Math.max(LINE_BOX_MIN_ARROWHEAD_LENGTH, LINE_BOX_ARROWHEAD_LENGTH_RATIO * strokeWidth);
}

/** SVG path data of two barbs that meet at the tip of a line. */
export function getArrowheadPath(tipX: number, tipY: number, fromX: number, fromY: number, length: number): string {
  const angle = Math.atan2(tipY - fromY, tipX - fromX);
  const barbEnd = (turn: number) =>
    `${tipX - length * Math.cos(angle + turn)} ${tipY - length * Math.sin(angle + turn)}`;
  return `M ${barbEnd(-LINE_BOX_ARROWHEAD_ANGLE)} L ${tipX} ${tipY} L ${barbEnd(LINE_BOX_ARROWHEAD_ANGLE)}`;
}

/** SVG path data of a line. Its arrowheads shrink with a short line, so that two of them never cross. */
export function getLinePath(
  { x1, y1, x2, y2 }: LinePoints,
  strokeWidth: number,
  arrowheads: LineBoxArrowheads,
): string {
  const lineLength = Math.hypot(x2 - x1, y2 - y1);
  const room = arrowheads === LineBoxArrowheads.Both ? lineLength / 2 : lineLength;
  const headLength = Math.min(getArrowheadLength(strokeWidth), room);

  const pieces = [`M ${x1} ${y1} L ${x2} ${y2}`];
  if (arrowheads !== LineBoxArrowheads.None) pieces.push(getArrowheadPath(x2, y2, x1, y1, headLength));
  if (arrowheads === LineBoxArrowheads.Both) pieces.push(getArrowheadPath(x1, y1, x2, y2, headLength));
  return pieces.join(' ');
}

export function getLinePathInRect(
  { direction, arrowheads }: Pick<LineData, 'direction' | 'arrowheads'>,
  rect: PixelRect,
  strokeWidthPx: number,
): string {
  return getLinePath(moveLine(getLinePoints(rect, 0, direction), rect.left, rect.top), strokeWidthPx, arrowheads);
}

/** How far the ink of a line may reach beyond its box. */
export function getLineExtentPx({ arrowheads }: Pick<LineData, 'arrowheads'>, strokeWidthPx: number): number {
  const headLength = arrowheads === LineBoxArrowheads.None ? 0 : getArrowheadLength(strokeWidthPx);
  return strokeWidthPx / 2 + headLength;
}

/** The width of a figure's outline: none on a filled one, and never so much that nothing is left inside. */
export function getFigureStrokeWidthPx(
  { fillColor }: Pick<FigureBoxData, 'fillColor'>,
  { width, height }: Size,
  strokeWidthPx: number,
): number {
  if (fillColor) return 0;
  const side = Math.min(width, height);
  return Math.min(strokeWidthPx, Math.max(side / 2, side - 1));
}

/** Adds a figure's outline, so far inside the box that the stroke's outer edge touches the box. */
export function traceFigurePath(target: CanvasPath, figureType: FigureType, rect: PixelRect, strokeWidthPx: number) {
  const inset = strokeWidthPx / 2;
  const { left, top, width, height } = rect;
  const [centreX, centreY] = [left + width / 2, top + height / 2];
  switch (figureType) {
    case 'rectangle':
      target.rect(left + inset, top + inset, width - strokeWidthPx, height - strokeWidthPx);
      return;
    case 'ellipse':
      target.ellipse(centreX, centreY, width / 2 - inset, height / 2 - inset, 0, 0, 2 * Math.PI);
      return;
    case 'rhombus':
      target.moveTo(centreX, top + inset);
      target.lineTo(left + width - inset, centreY);
      target.lineTo(centreX, top + height - inset);
      target.lineTo(left + inset, centreY);
      target.closePath();
      return;
    default:
      // A peer may have sent it.
      throw new Error(`Unknown figure type: ${String(figureType)}`);
  }
}

/** Where the drawer's name goes, as fractions of the content: at a line's start, under the corner of a box. */
export function getPrimitiveLabelAnchor(entry: DrawingEntry): LabelAnchor | undefined {
  const box = getEntryBounds(entry);
  if (!box) return undefined;
  if (entry.type !== 'line') return { x: box.x + box.width, y: box.y + box.height, align: 'right', valign: 'top' };

  const { direction } = entry.data;
  const { x1, y1 } = moveLine(getLinePoints(box, 0, direction), box.x, box.y);
  const isLeftwards =
    direction === DraftDirection.TopRightToBottomLeft || direction === DraftDirection.BottomRightToTopLeft;
  const isUpwards =
    direction === DraftDirection.BottomLeftToTopRight || direction === DraftDirection.BottomRightToTopLeft;
  return {
    x: x1,
    y: y1,
    align: isLeftwards && box.width !== 0 ? 'right' : 'left',
    valign: isUpwards ? 'top' : 'bottom',
  };
}

function moveLine({ x1, y1, x2, y2 }: LinePoints, x: number, y: number): LinePoints {
  return { x1: x1 + x, y1: y1 + y, x2: x2 + x, y2: y2 + y };
}
