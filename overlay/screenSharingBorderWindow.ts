/*
 * Keeps the look of the frame and its click-through in step with one shared record of three flags.
 * Button clicks and reports of the host go through the same function, which merges the change,
 * redraws the classes and decides anew about clicks. Pointer moves only repeat that decision.
 */
import { letsClicksThrough } from './letsClicksThrough.ts';

/** The frame around the shared region, and its two buttons. */
const { overlay } = globalThis;
const controls = document.getElementById('controls')!;
const toggleMax = document.getElementById('toggle-max')!;
const togglePin = document.getElementById('toggle-pin')!;

const frame = { isPinned: false, isMaximized: false, isDrawing: false };
let isClickThrough = false;

function show(change: Partial<typeof frame>, pointer?: MouseEvent) {
  Object.assign(frame, change);
  document.body.classList.toggle('unpinned', !frame.isPinned);
  document.body.classList.toggle('maximized', frame.isMaximized);
  document.body.classList.toggle('drawing', frame.isDrawing);
  toggleMax.classList.toggle('maximized', frame.isMaximized);
  togglePin.classList.toggle('pinned', frame.isPinned);
  togglePin.setAttribute('aria-pressed', String(frame.isPinned));
  decideClicks(pointer);
}

function decideClicks(pointer?: MouseEvent) {
  const isNow = letsClicksThrough(frame, controls.getBoundingClientRect(), pointer);
  // The pointer moves often, so the host is told only when the answer differs from the last one
  // sent.
  if (isNow === isClickThrough) return;
  isClickThrough = isNow;
  overlay?.setClickThrough(isNow);
}

toggleMax.addEventListener('click', () => overlay?.toggleMaximize());
// The event carries the pointer: it is on the button, so the frame just pinned goes on taking
// clicks there.
togglePin.addEventListener('click', (event) => show({ isPinned: !frame.isPinned }, event));
addEventListener('mousemove', decideClicks);

if (overlay) {
  // These reports bring no pointer, so a maximised frame lets clicks through until the next move
  // is seen.
  const showMaximized = (isMaximized: boolean) => show({ isMaximized });
  const showDrawing = (isDrawing: boolean) => show({ isDrawing });
  // Listening starts before the present values are asked for, so that no change in between is
  // missed.
  const endings = [overlay.onWindowMaximizedChanged(showMaximized), overlay.onDrawingChanged(showDrawing)];
  addEventListener('pagehide', () => endings.forEach((end) => end()));
  void overlay.isMaximized().then(showMaximized);
  void overlay.isDrawing().then(showDrawing);
}
