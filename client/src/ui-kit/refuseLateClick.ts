/** For so long people still press what they saw under the pointer before. */
const reactionMs = 700;
/** In pixels. A hand that rests trembles; one that moves on aims anew. */
const tremble = 3;

/**
 * Something else has come under the resting mouse by itself: a click in this place that is still meant for what was there
 * hits nothing else. `meant` is what was under the mouse, if it is still there.
 */
export function refuseLateClick(place: Element, meant?: Element | null) {
  const ending = new AbortController();
  const end = () => ending.abort();
  const options = { capture: true, signal: ending.signal };
  setTimeout(end, reactionMs);

  let x = 0;
  let y = 0;
  const follow = ({ movementX, movementY }: PointerEvent) => {
    x += movementX;
    y += movementY;
    if (Math.hypot(x, y) > tremble) end();
  };
  addEventListener('pointermove', follow, options);
  addEventListener('wheel', end, { ...options, passive: true });
  addEventListener('pointerdown', ({ pointerType }) => pointerType !== 'mouse' && end(), options);

  const refuse = (event: MouseEvent) => {
    const target = event.target as Element;
    const isByKey = event.detail === 0;
    if (isByKey || !place.contains(target) || meant?.contains(target)) return;
    event.preventDefault();
    event.stopPropagation();
  };
  addEventListener('click', refuse, options);
}
