/** For so long people still press what they saw under the pointer before. */
const reactionMs = 700;
/** In pixels. A hand that rests trembles; one that moves on aims anew. */
const tremble = 2;

/** Something else has come under the resting mouse by itself: a click that is still meant for what was there hits nothing. */
export function refuseLateClick() {
  const ending = new AbortController();
  const end = () => ending.abort();
  const options = { capture: true, signal: ending.signal };
  setTimeout(end, reactionMs);
  addEventListener('pointermove', (event) => Math.hypot(event.movementX, event.movementY) > tremble && end(), options);
  addEventListener('pointerdown', ({ pointerType }) => pointerType === 'touch' && end(), options);
  const refuse = (event: MouseEvent) => {
    const isByKey = event.detail === 0;
    if (isByKey) return;
    event.preventDefault();
    event.stopPropagation();
  };
  addEventListener('click', refuse, options);
}
