import type { Point } from '../drawingModel.ts';

/** Gives the canvas one pixel for each of the screen's. Answers the ratio, or 0 while the canvas is not seen. */
export function fitToPixels(canvas: HTMLCanvasElement): number {
  const { clientWidth, clientHeight } = canvas;
  if (clientWidth <= 0 || clientHeight <= 0) return 0;

  const ratio = globalThis.devicePixelRatio || 1;
  const width = Math.round(clientWidth * ratio);
  const height = Math.round(clientHeight * ratio);
  // Also the same size would clear it.
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
  return ratio;
}

type ClientPoint = Pick<PointerEvent, 'clientX' | 'clientY'>;

/** From the element's upper left corner. */
export function pointOn(element: Element, { clientX, clientY }: ClientPoint): Point {
  const { left, top } = element.getBoundingClientRect();
  return { x: clientX - left, y: clientY - top };
}

/** Where the pointer was since the last event: more often than pages hear of it. */
export function samplesOf(event: PointerEvent): PointerEvent[] {
  const samples = event.getCoalescedEvents?.() ?? [];
  return samples.length > 0 ? samples : [event];
}

export type PointerIdentity = Pick<PointerEvent, 'pointerId' | 'pointerType'>;

/** Browsers take the palm that rests beside a pen for a first finger. */
export function isPalmBesidePen(palm: PointerIdentity, pen: PointerIdentity): boolean {
  return palm.pointerType === 'touch' && pen.pointerType === 'pen';
}

let isPenUsed = false;

/** The system ends a touch that it finds to be the palm's. Where nobody has a pen it had other reasons. */
export function isPalmSentAway({ type, pointerType }: PointerEvent): boolean {
  return isPenUsed && type === 'pointercancel' && pointerType === 'touch';
}

/** For an element that is drawn on: what the system would make of a pen or finger there is left to the one who draws. */
export function takeOverPens(surface: HTMLElement, signal: AbortSignal) {
  let lastType = 'mouse';
  let isPenDown = false;
  const release = ({ pointerType }: PointerEvent) => (isPenDown &&= pointerType !== 'pen');
  const isForText = ({ target }: Event) => target instanceof HTMLTextAreaElement;

  surface.addEventListener('pointerover', ({ pointerType }) => void (isPenUsed ||= pointerType === 'pen'), { signal });
  surface.addEventListener(
    'pointerdown',
    ({ pointerType }) => {
      lastType = pointerType;
      isPenDown ||= pointerType === 'pen';
    },
    { signal },
  );
  for (const type of ['pointerup', 'pointercancel'] as const) document.addEventListener(type, release, { signal });

  // An iPad would take every second short stroke of its pen for handwriting that it has to read.
  const keepFromHandwriting = (event: TouchEvent) => isPenDown && !isForText(event) && event.preventDefault();
  surface.addEventListener('touchmove', keepFromHandwriting, { signal, passive: false });
  // A pen or finger that is held still goes on drawing. What asks for the menu may look like a mouse then.
  const keepFromMenu = (event: Event) => lastType !== 'mouse' && !isForText(event) && event.preventDefault();
  surface.addEventListener('contextmenu', keepFromMenu, { signal });
}
