/*
 * Holds the scale and pan of one tile and turns buttons, wheel, mouse and touch into changes of
 * them. Scaling goes through applyScaleResult, which either returns to the initial state or stores
 * the new one and starts following the size of the viewport and the video; dragging goes through
 * setPan, which clamps. The mouse comes in by pointer events and fingers by touch events, and both
 * share one drag. Points are measured from the viewport's corner, so the viewport should be bound
 * before input arrives. dispose takes off the listeners and the resize observer.
 */
import { action, computed, observableRef } from 'mobx';
import { getContainedContentSize, type Size } from '#shared/containedPicture.ts';
import {
  clampPan,
  clampStateToLayout,
  computeScaleByFactor,
  computeScaleByStep,
  DEMO_ZOOM_MAX_SCALE,
  DEMO_ZOOM_MIN_SCALE,
  type DemoSlotZoomLayout,
  type DemoSlotZoomState,
  getLayoutPanBounds,
  getViewportCentre,
  getWheelZoomFactor,
  isPointInsideContent,
  type Point,
  resolveContentSize,
  type ScaleResult,
} from './demoZoomScale.ts';

/** How one tile's picture is magnified, and the wheel, mouse and fingers that change it. */
export class DemoSlotZoomSession {
  /** Replaced as a whole by every change. */
  @observableRef accessor state: DemoSlotZoomState = INITIAL_ZOOM_STATE;
  /** The mouse or finger that moves the picture. */
  @observableRef accessor drag: Drag | null = null;

  private viewportElement: HTMLElement | null = null;
  private pointerZoneElement: HTMLElement | null = null;
  /**
   * The last measured sizes. Tracking keeps them current while the picture is magnified; otherwise
   * they are as old as the last zoom-in, wheel turn or pinch.
   */
  private layout: DemoSlotZoomLayout = UNKNOWN_LAYOUT;
  private activePointers: readonly ActivePointer[] = [];
  private pinchGesture: { lastDistance: number } | null = null;
  private stopWheel = () => {};
  private stopPointers = () => {};
  /**
   * Set only while tracking runs, which keeps startLayoutTracking from observing twice.
   */
  private stopTracking: (() => void) | null = null;

  @computed get isZoomed() {
    return this.state.scale > DEMO_ZOOM_MIN_SCALE;
  }
  /**
   * A plain getter, because pinchGesture isn't observable and a cached computed would not notice
   * it change.
   */
  get isGestureActive() {
    return this.pinchGesture !== null || this.drag !== null;
  }
  canZoomIn() {
    return this.state.scale < DEMO_ZOOM_MAX_SCALE;
  }
  canZoomOut() {
    return this.isZoomed;
  }

  zoomIn() {
    // At the smallest scale nothing follows the layout, so it is measured here. zoomOut takes the
    // stored one, which tracking has kept current.
    const layout = this.measureLayoutOnce();
    this.applyScaleResult(computeScaleByStep(this.state, layout, getViewportCentre(layout), 1));
  }
  zoomOut() {
    const { layout } = this;
    this.applyScaleResult(computeScaleByStep(this.state, layout, getViewportCentre(layout), -1));
  }

  /**
   * The wheel and pointer listeners stay bound, so the next gesture can magnify again; only the
   * drag and the layout tracking end.
   */
  @action
  reset() {
    this.state = INITIAL_ZOOM_STATE;
    this.endDrag();
    this.stopLayoutTracking();
  }

  dispose() {
    this.bindWheel(null, false);
    this.bindPointerZone(null, false);
    this.reset();
    this.viewportElement = null;
    this.layout = UNKNOWN_LAYOUT;
  }

  /** The element that clips the picture. */
  bindViewport(element: HTMLElement | null) {
    if (element === this.viewportElement) return;
    this.stopLayoutTracking();
    this.viewportElement = element;
    // The scale outlives the element: a new viewport for a magnified picture is measured and
    // followed at once, and the pan is clamped to it.
    if (element && this.isZoomed) this.startLayoutTracking();
  }

  hasConnectedViewport() {
    return this.viewportElement?.isConnected ?? false;
  }

  /** Over the whole of the element the wheel belongs to the picture: the page never scrolls. */
  bindWheel(element: HTMLElement | null, isEnabled: boolean) {
    this.stopWheel();
    this.stopWheel = () => {};
    if (!element || !isEnabled) return;
    const listen = (event: WheelEvent) => {
      event.preventDefault();
      event.stopPropagation();
      this.handleWheel(event);
    };
    // In a passive listener preventDefault has no effect, and the page would scroll along.
    element.addEventListener('wheel', listen, { passive: false });
    this.stopWheel = () => element.removeEventListener('wheel', listen);
  }

  bindPointerZone(element: HTMLElement | null, isEnabled: boolean) {
    this.stopPointers();
    // Has to run while pointerZoneElement is still set, or the old element would keep the dragging
    // class.
    this.endDrag();
    this.pinchGesture = null;
    this.activePointers = [];
    this.pointerZoneElement = null;
    if (!element || !isEnabled) return;

    this.pointerZoneElement = element;
    // One signal removes all eight listeners together. Capture lets them run before the handlers
    // of elements inside the zone.
    const listening = new AbortController();
    const early = { capture: true, signal: listening.signal };
    element.addEventListener('pointerdown', this.handlePointerDown, early);
    element.addEventListener('pointermove', this.handlePointerMove, early);
    element.addEventListener('pointerup', this.handlePointerEnd, early);
    element.addEventListener('pointercancel', this.handlePointerEnd, early);
    const touch = { ...early, passive: false };
    element.addEventListener('touchstart', this.handleTouchStart, touch);
    element.addEventListener('touchmove', this.handleTouchMove, touch);
    element.addEventListener('touchend', this.handleTouchEnd, touch);
    element.addEventListener('touchcancel', this.handleTouchEnd, touch);
    this.stopPointers = () => listening.abort();
  }

  private handleWheel(event: WheelEvent) {
    if (event.deltaY === 0) return;
    const layout = this.measureLayoutOnce();
    const focalPoint = this.toViewportPoint(event, event.currentTarget as Element | null);
    const content = resolveContentSize(layout, 'strict');
    // The wheel zooms around the spot under the mouse. Over the empty bands beside the picture the
    // scale stays, though the listener has already kept the page from scrolling.
    if (!focalPoint || !content || !isPointInsideContent(layout.containerSize, content, focalPoint)) return;
    const factor = getWheelZoomFactor(event.deltaY, event.deltaMode);
    this.applyScaleResult(computeScaleByFactor(this.state, layout, focalPoint, factor));
  }

  private readonly handlePointerDown = (event: PointerEvent) => {
    // Fingers raise pointer events too; those are left to the touch handlers, so that a touch
    // isn't handled twice. At the smallest scale there is nothing to move, and the press passes on
    // to the page.
    if (event.pointerType !== 'mouse' || event.button !== 0 || !this.isZoomed || isIgnored(event)) return;
    // Capture keeps the moves and the release coming here after the mouse has left the zone.
    this.pointerZoneElement?.setPointerCapture(event.pointerId);
    this.startDrag(event.pointerId, event);
    claim(event);
  };
  private readonly handlePointerMove = (event: PointerEvent) => {
    if (event.pointerType !== 'mouse' || event.pointerId !== this.drag?.pointerId) return;
    this.moveDrag(event);
    claim(event);
  };
  private readonly handlePointerEnd = (event: PointerEvent) => {
    if (event.pointerType !== 'mouse' || event.pointerId !== this.drag?.pointerId) return;
    this.endDrag();
    this.pointerZoneElement?.releasePointerCapture(event.pointerId);
  };

  private readonly handleTouchStart = (event: TouchEvent) => {
    if (isIgnored(event)) return;
    this.followFingers(event);
    // One finger on an unmagnified picture starts no gesture, so the event stays unclaimed and the
    // page can scroll.
    if (this.isGestureActive) claim(event);
  };
  /**
   * The event lists the fingers still down. When one of two lifts, the other begins a fresh drag
   * from where it is, so the picture doesn't jump.
   */
  private readonly handleTouchEnd = (event: TouchEvent) => this.followFingers(event);
  private readonly handleTouchMove = (event: TouchEvent) => {
    this.activePointers = listPointers(event);
    const [first, second] = this.activePointers;
    if (second) {
      // Fingers that came down beside the picture have no gesture yet; each move tries again until
      // their middle lies on it.
      if (this.pinchGesture) this.movePinch();
      else this.startPinchGesture();
    } else if (first && first.pointerId === this.drag?.pointerId) {
      this.moveDrag(first);
    }
    if (this.isGestureActive) claim(event);
  };

  /** Two fingers pinch, one moves what is magnified. */
  private followFingers(event: TouchEvent) {
    this.activePointers = listPointers(event);
    const [first, second] = this.activePointers;
    this.pinchGesture = null;
    if (second) {
      this.startPinchGesture();
      return;
    }
    if (first && this.isZoomed) this.startDrag(first.pointerId, first);
    else this.endDrag();
  }

  private startPinchGesture() {
    this.endDrag();
    this.measureLayoutOnce();
    const pinch = this.readPinch();
    this.pinchGesture = pinch && { lastDistance: pinch.distance };
  }

  private movePinch() {
    const pinch = this.readPinch();
    if (!pinch || !this.pinchGesture) return;
    // Each step is relative to the one before: fingers that go from 100 to 120 and then to 150
    // pixels apart give 1.2 and 1.25, together 1.5.
    const ratio = pinch.distance / this.pinchGesture.lastDistance;
    this.pinchGesture = { lastDistance: pinch.distance };
    this.applyScaleResult(computeScaleByFactor(this.state, this.layout, pinch.focalPoint, ratio));
  }

  /** Null while the fingers don't lie on the picture. */
  private readPinch() {
    const [first, second] = this.activePointers;
    if (!first || !second) return null;
    const middle = { clientX: (first.clientX + second.clientX) / 2, clientY: (first.clientY + second.clientY) / 2 };
    const distance = Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY);
    const focalPoint = this.toViewportPoint(middle);
    const { containerSize } = this.layout;
    const content = resolveContentSize(this.layout, 'non-strict');
    // A distance of zero is refused because the next move divides by it.
    if (!focalPoint || !content || distance <= 0) return null;
    return isPointInsideContent(containerSize, content, focalPoint) ? { focalPoint, distance } : null;
  }

  @action
  private startDrag(pointerId: number, { clientX, clientY }: ClientPoint) {
    const { panX, panY } = this.state;
    this.drag = { pointerId, startX: clientX, startY: clientY, originPanX: panX, originPanY: panY };
    addDraggingStyles();
    this.markDragging(true);
  }

  private moveDrag({ clientX, clientY }: ClientPoint) {
    const { drag } = this;
    // Counted from the start of the drag, not from the last move: with a pan of 10 and a press at
    // 200, the mouse at 230 asks for a pan of 40. Going past an edge and back therefore adds up no
    // error.
    if (drag) this.setPan(drag.originPanX + clientX - drag.startX, drag.originPanY + clientY - drag.startY);
  }

  @action
  private endDrag() {
    if (!this.drag) return;
    this.drag = null;
    this.markDragging(false);
  }

  private markDragging(isDragging: boolean) {
    for (const element of [document.body, this.pointerZoneElement]) {
      element?.classList.toggle(DRAGGING_CLASS, isDragging);
    }
  }

  @action
  private setPan(panX: number, panY: number) {
    const { scale } = this.state;
    if (!this.isZoomed) return;
    this.state = { scale, ...clampPan(panX, panY, getLayoutPanBounds(this.layout, scale)) };
  }

  @action
  private applyScaleResult(result: ScaleResult) {
    // A result that is neither a reset nor an update leaves everything as it is. On an update the
    // state is stored first, because starting to track clamps it to the fresh layout at once.
    if (result.type === 'reset') this.reset();
    if (result.type !== 'update') return;
    this.state = result.state;
    this.startLayoutTracking();
  }

  private measureLayoutOnce(): DemoSlotZoomLayout {
    const { viewportElement } = this;
    // Without a viewport the last layout is returned unchanged. A video whose size isn't known, as
    // before its metadata has loaded, gives NO_SIZE for the content.
    if (!viewportElement) return this.layout;
    const { width, height } = viewportElement.getBoundingClientRect();
    const video = this.findVideo();
    const isKnown = video && video.videoWidth > 0 && video.videoHeight > 0;
    this.layout = {
      containerSize: { width, height },
      contentSize: isKnown ? getContainedContentSize(width, height, video.videoWidth, video.videoHeight) : NO_SIZE,
    };
    return this.layout;
  }

  private findVideo() {
    const { viewportElement } = this;
    // The video may lie inside the viewport element or elsewhere under the same parent.
    return viewportElement?.querySelector('video') ?? viewportElement?.parentElement?.querySelector('video') ?? null;
  }

  /** While magnified, the picture keeps to the edges of a window or a video that changes its size. */
  private startLayoutTracking() {
    if (this.stopTracking || !this.viewportElement) return;
    this.handleLayoutChange();
    const resizing = new ResizeObserver(this.handleLayoutChange);
    resizing.observe(this.viewportElement);
    // Held by the closure below, so the listeners come off this same video even if findVideo would
    // return another one by then.
    const video = this.findVideo();
    for (const change of VIDEO_SIZE_EVENTS) video?.addEventListener(change, this.handleLayoutChange);
    this.stopTracking = () => {
      resizing.disconnect();
      for (const change of VIDEO_SIZE_EVENTS) video?.removeEventListener(change, this.handleLayoutChange);
    };
  }
  private stopLayoutTracking() {
    this.stopTracking?.();
    this.stopTracking = null;
  }
  /**
   * One function for the whole life of the session, since removeEventListener needs the same
   * reference that was added.
   */
  private readonly handleLayoutChange = action(() => {
    this.state = clampStateToLayout(this.state, this.measureLayoutOnce());
  });

  private toViewportPoint({ clientX, clientY }: ClientPoint, fallback: Element | null = null): Point | null {
    // A clientX of 300 with the viewport's left edge at 100 gives an x of 200. Only the wheel
    // passes a fallback, for when no viewport is bound.
    const corner = (this.viewportElement ?? fallback)?.getBoundingClientRect();
    return corner ? { x: clientX - corner.left, y: clientY - corner.top } : null;
  }
}

/**
 * Shared by the sessions and by tiles without one, so it must not be changed in place.
 */
export const INITIAL_ZOOM_STATE: DemoSlotZoomState = { scale: DEMO_ZOOM_MIN_SCALE, panX: 0, panY: 0 };

/** For an element whose presses are its own: none of them moves or magnifies the picture. */
export const gestureIgnoreProps = { 'data-demo-slot-zoom-gesture-ignore': true } as const;
/** What takes presses for itself. */
export const GESTURE_IGNORE_SELECTOR =
  'button, a[href], input, textarea, select, [role="button"], [data-demo-slot-zoom-gesture-ignore="true"]';

interface ClientPoint {
  readonly clientX: number;
  readonly clientY: number;
}
interface ActivePointer extends ClientPoint {
  readonly pointerId: number;
}
interface Drag {
  readonly pointerId: number;
  readonly startX: number;
  readonly startY: number;
  readonly originPanX: number;
  readonly originPanY: number;
}

const NO_SIZE: Size = { width: 0, height: 0 };
const UNKNOWN_LAYOUT: DemoSlotZoomLayout = { containerSize: NO_SIZE, contentSize: NO_SIZE };
const VIDEO_SIZE_EVENTS = ['resize', 'loadedmetadata'] as const;

/**
 * The touch identifier serves as pointerId, which lets a finger and the mouse fit the same Drag.
 */
const listPointers = ({ touches }: TouchEvent): ActivePointer[] =>
  Array.from(touches, ({ identifier, clientX, clientY }) => ({ pointerId: identifier, clientX, clientY }));

function claim(event: Event) {
  event.preventDefault();
  event.stopPropagation();
}

/**
 * The search climbs from the target, so a press on an icon inside a button counts as one on the
 * button.
 */
const isIgnored = ({ target }: Event) => target instanceof Element && target.closest(GESTURE_IGNORE_SELECTOR) !== null;

const DRAGGING_CLASS = 'demo-slot-zoom-dragging';
const DRAGGING_STYLES = 'data-demo-slot-zoom-dragging';

/** Whatever lies under the mouse meanwhile, it holds the picture. */
function addDraggingStyles() {
  // The style is added once and stays in the document; it acts only while the class is set.
  if (document.querySelector(`style[${DRAGGING_STYLES}]`)) return;
  const style = document.createElement('style');
  style.setAttribute(DRAGGING_STYLES, 'true');
  const held = `.${DRAGGING_CLASS}`;
  // The last selector, with !important, also overrides cursors that inner elements set for
  // themselves.
  style.textContent = `body${held}, ${held}, ${held} * { cursor: grabbing !important; }`;
  document.head.append(style);
}
