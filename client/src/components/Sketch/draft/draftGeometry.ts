import type { Size } from '#shared/containedPicture.ts';
import { DraftDirection, type Point } from '#modules/Sketch/drawingModel.ts';

/** The box of something that is being placed, its frame included, in CSS pixels of the surface. */
export interface DraftGeometry extends Point, Size {
  /** From the press to the pointer; lines run so. */
  direction?: DraftDirection;
}

/** A press that moves less is a click. */
export const DRAFT_DRAG_THRESHOLD = 4;
export const DRAFT_FRAME_BORDER_WIDTH = 2;
export const DRAFT_FRAME_PADDING = 2;
/** From the edge of the box to what is placed. */
export const DRAFT_FRAME_INSET = DRAFT_FRAME_BORDER_WIDTH + DRAFT_FRAME_PADDING;

export interface DraftSizes {
  /** What a click makes. */
  defaultSize: Size;
  minSize: Size;
  /** How far inside the box the press and the pointer lie. */
  contentInset?: number;
}

/** The box for a press at `start` with the pointer at `current`, inside bounds of that size. */
export function createDraftGeometry(
  start: Point,
  current: Point,
  { bounds, defaultSize, minSize, contentInset: inset = 0 }: DraftSizes & { bounds: Size },
): DraftGeometry {
  if (getDistance(start, current) < DRAFT_DRAG_THRESHOLD) {
    return clampDraftGeometry({ ...start, ...defaultSize, direction: DraftDirection.TopLeftToBottomRight }, bounds);
  }
  const deltaX = clamp(current.x, inset, bounds.width - inset) - start.x;
  const deltaY = clamp(current.y, inset, bounds.height - inset) - start.y;
  const width = Math.max(Math.abs(deltaX), minSize.width - 2 * inset);
  const height = Math.max(Math.abs(deltaY), minSize.height - 2 * inset);
  const box = {
    x: (deltaX < 0 ? start.x - width : start.x) - inset,
    y: (deltaY < 0 ? start.y - height : start.y) - inset,
    width: width + 2 * inset,
    height: height + 2 * inset,
    direction: getDraftDirection(deltaX, deltaY),
  };
  return clampDraftGeometry(box, bounds);
}

/** Shrinks what is too large, then moves it inside. */
export function clampDraftGeometry(geometry: DraftGeometry, size: Size): DraftGeometry {
  const width = clamp(geometry.width, 0, size.width);
  const height = clamp(geometry.height, 0, size.height);
  const x = clamp(geometry.x, 0, size.width - width);
  const y = clamp(geometry.y, 0, size.height - height);
  return { ...geometry, x, y, width, height };
}

/** Carries the box over to a surface of another size. */
export function scaleDraftGeometry(geometry: DraftGeometry, from: Size, to: Size, minSize: Size): DraftGeometry {
  const [scaleX, scaleY] = [to.width / from.width, to.height / from.height];
  const scaled = {
    ...geometry,
    x: geometry.x * scaleX,
    y: geometry.y * scaleY,
    width: Math.max(geometry.width * scaleX, minSize.width),
    height: Math.max(geometry.height * scaleY, minSize.height),
  };
  return clampDraftGeometry(scaled, to);
}

/** Sides of a box that a handle moves: "n", "se" and so on. */
export type DraftHandle = 'n' | 's' | 'w' | 'e' | 'nw' | 'ne' | 'sw' | 'se';

/** Moves the sides of the handle by the given way, neither over the edge of the surface nor closer than allowed. */
export function resizeDraftGeometry(
  geometry: DraftGeometry,
  handle: DraftHandle,
  way: Point,
  size: Size,
  minSize: Size,
): DraftGeometry {
  let { x: left, y: top } = geometry;
  let [right, bottom] = [left + geometry.width, top + geometry.height];
  if (handle.includes('w')) left = clamp(left + way.x, 0, right - minSize.width);
  if (handle.includes('e')) right = clamp(right + way.x, left + minSize.width, size.width);
  if (handle.includes('n')) top = clamp(top + way.y, 0, bottom - minSize.height);
  if (handle.includes('s')) bottom = clamp(bottom + way.y, top + minSize.height, size.height);
  return { ...geometry, x: left, y: top, width: right - left, height: bottom - top };
}

export function getDraftDirection(deltaX: number, deltaY: number): DraftDirection {
  if (deltaY < 0) return deltaX < 0 ? DraftDirection.BottomRightToTopLeft : DraftDirection.BottomLeftToTopRight;
  return deltaX < 0 ? DraftDirection.TopRightToBottomLeft : DraftDirection.TopLeftToBottomRight;
}

export function getDistance(one: Point, other: Point): number {
  return Math.hypot(one.x - other.x, one.y - other.y);
}

/** The lower limit wins where the two cross. */
function clamp(value: number, low: number, high: number): number {
  return Math.max(low, Math.min(value, high));
}
