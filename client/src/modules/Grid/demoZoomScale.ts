import type { Size } from '#shared/containedPicture.ts';

/** How a picture is magnified: `panX` and `panY` lead from the viewport's centre to the picture's, in CSS pixels. */
export interface DemoSlotZoomState {
  readonly scale: number;
  readonly panX: number;
  readonly panY: number;
}

export interface DemoSlotZoomLayout {
  /** The element that clips the picture. */
  readonly containerSize: Size;
  /** The picture in it before it is magnified; 0 by 0 while that is not known. */
  readonly contentSize: Size;
}

export interface Point {
  x: number;
  y: number;
}

export type ScaleResult =
  | { type: 'invalidLayout' }
  | { type: 'unchanged' }
  | { type: 'reset' }
  | { type: 'update'; state: DemoSlotZoomState };

/** With "strict" only a size that is known counts; otherwise the container stands in for it. */
export type ContentSizeMode = 'strict' | 'non-strict';

export const DEMO_ZOOM_MIN_SCALE = 1;
export const DEMO_ZOOM_MAX_SCALE = 2.5;
/** What one press of a button adds or takes away. */
export const DEMO_ZOOM_STEP = 0.25;
/** One turn of the wheel never does more than one press. */
export const DEMO_ZOOM_MAX_WHEEL_FACTOR = 1 + DEMO_ZOOM_STEP;
export const DEMO_ZOOM_MIN_WHEEL_FACTOR = 1 / DEMO_ZOOM_MAX_WHEEL_FACTOR;
/** By the unit in which the browser tells the distance: pixels, lines or pages. */
export const DEMO_ZOOM_WHEEL_SENSITIVITY = [0.012, 0.075, 0.22] as const;

export function computeScaleByFactor(
  state: DemoSlotZoomState,
  layout: DemoSlotZoomLayout,
  focalPoint: Point,
  factor: number,
): ScaleResult {
  return factor > 0 ? computeScale(state, layout, focalPoint, state.scale * factor) : { type: 'invalidLayout' };
}

export function computeScaleByStep(
  state: DemoSlotZoomState,
  layout: DemoSlotZoomLayout,
  focalPoint: Point,
  direction: 1 | -1,
): ScaleResult {
  return computeScale(state, layout, focalPoint, state.scale + direction * DEMO_ZOOM_STEP);
}

function computeScale(
  state: DemoSlotZoomState,
  layout: DemoSlotZoomLayout,
  focalPoint: Point,
  wanted: number,
): ScaleResult {
  const { width, height } = layout.containerSize;
  if (width <= 0 || height <= 0) return { type: 'invalidLayout' };
  const scale = clamp(wanted, DEMO_ZOOM_MIN_SCALE, DEMO_ZOOM_MAX_SCALE);
  if (scale === state.scale) return { type: 'unchanged' };
  if (scale <= DEMO_ZOOM_MIN_SCALE) return { type: 'reset' };

  const pan = getFocalPointPan(state.panX, state.panY, state.scale, scale, focalPoint.x, focalPoint.y, width, height);
  const bounds = getLayoutPanBounds(layout, scale);
  return { type: 'update', state: { scale, ...clampPan(pan.panX, pan.panY, bounds) } };
}

/** The picture moves until its edge meets the viewport's, and not at all where it is the smaller one. */
export function getPanBounds(
  containerWidth: number,
  containerHeight: number,
  contentWidth: number,
  contentHeight: number,
  scale: number,
) {
  const isKnown = Math.min(containerWidth, containerHeight, contentWidth, contentHeight) > 0;
  if (scale <= 1 || !isKnown) return { maxPanX: 0, maxPanY: 0 };
  return {
    maxPanX: Math.max(0, (scale * contentWidth - containerWidth) / 2),
    maxPanY: Math.max(0, (scale * contentHeight - containerHeight) / 2),
  };
}

export function getLayoutPanBounds(layout: DemoSlotZoomLayout, scale: number) {
  const { containerSize } = layout;
  const content = resolveContentSize(layout, 'non-strict') ?? containerSize;
  return getPanBounds(containerSize.width, containerSize.height, content.width, content.height, scale);
}

export function clampPan(panX: number, panY: number, { maxPanX, maxPanY }: { maxPanX: number; maxPanY: number }) {
  return { panX: clamp(panX, -maxPanX, maxPanX), panY: clamp(panY, -maxPanY, maxPanY) };
}

/** The pan after which the same point of the picture lies under the focal point. */
export function getFocalPointPan(
  panX: number,
  panY: number,
  oldScale: number,
  newScale: number,
  focalX: number,
  focalY: number,
  containerWidth: number,
  containerHeight: number,
) {
  if (containerWidth <= 0 || containerHeight <= 0 || oldScale <= 0) return { panX: 0, panY: 0 };
  const ratio = newScale / oldScale;
  return {
    panX: panX * ratio + (focalX - containerWidth / 2) * (1 - ratio),
    panY: panY * ratio + (focalY - containerHeight / 2) * (1 - ratio),
  };
}

/** The same state when nothing had to change. */
export function clampStateToLayout(state: DemoSlotZoomState, layout: DemoSlotZoomLayout): DemoSlotZoomState {
  const { panX, panY } = clampPan(state.panX, state.panY, getLayoutPanBounds(layout, state.scale));
  return panX === state.panX && panY === state.panY ? state : { ...state, panX, panY };
}

export function resolveContentSize({ containerSize, contentSize }: DemoSlotZoomLayout, mode: ContentSizeMode) {
  if (contentSize.width > 0 && contentSize.height > 0) return contentSize;
  return mode === 'strict' ? null : containerSize;
}

export function getViewportCentre({ containerSize }: DemoSlotZoomLayout): Point {
  return { x: containerSize.width / 2, y: containerSize.height / 2 };
}

/** Whether the point lies on the picture, which stands in the middle of its container. */
export function isPointInsideContent(container: Size, content: Size, { x, y }: Point): boolean {
  if (content.width <= 0 || content.height <= 0) return false;
  return isInside(x, container.width, content.width) && isInside(y, container.height, content.height);
}

const isInside = (at: number, outer: number, inner: number) => Math.abs(at - outer / 2) <= inner / 2;

/** Up magnifies, down takes back. */
export function getWheelZoomFactor(deltaY: number, deltaMode = 0): number {
  if (deltaY === 0) return 1;
  const sensitivity = DEMO_ZOOM_WHEEL_SENSITIVITY[deltaMode as 0] ?? DEMO_ZOOM_WHEEL_SENSITIVITY[0];
  return clamp(Math.exp(-deltaY * sensitivity), DEMO_ZOOM_MIN_WHEEL_FACTOR, DEMO_ZOOM_MAX_WHEEL_FACTOR);
}

/** Adding 0 turns the "-0" that a bound of 0 brings into a plain one. */
const clamp = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max) + 0;
