/*
 * Lets two people meet in a room, where one shares a drawn screen and the other magnifies and
 * drags it with synthetic events. The function lookClosely runs in the page of the viewer and
 * returns the gaps between frames for three phases, along with the number of nodes added or
 * removed meanwhile, and measure turns these into figures.
 */
import { drawScreen, share, sharedPicture } from '../../e2e/call/sharedScreen.ts';
import { join, waitForCall } from '../../e2e/support/person.ts';
import { inBrowser } from '../inBrowser.ts';
import { median } from '../medianTime.ts';

/** In a real browser: what it costs the page to magnify a shared screen and to move it about. */
export const measure = inBrowser(async (browser, { origin }) => {
  const enter = async (name: string) => {
    const context = await browser.newContext({ viewport: { width: 1280, height: 800 } });
    await context.addInitScript(drawScreen);
    const page = await context.newPage();
    await page.goto(`${origin}/room/demo?noChat`);
    await join(page, name);
    await waitForCall(page);
    return page;
  };
  const [anna, boris] = [await enter('anna'), await enter('boris')];
  await share(anna);
  const [x, y] = (await sharedPicture(boris)).centre;
  const { frames, changedElements } = await boris.evaluate(lookClosely, { x, y });
  // A median gap of 16.7 ms makes 60 frames a second, and a single long gap hardly changes it.
  const perSecond = (times: number[]) => `${Math.round(1000 / median(times))}`;
  return [
    { what: 'frames a second while nobody touches the picture', value: perSecond(frames.idle) },
    { what: '… while the wheel magnifies it (wanted: as many)', value: perSecond(frames.wheel) },
    { what: '… while the mouse moves it (wanted: as many)', value: perSecond(frames.move) },
    { what: 'elements that came or went meanwhile (wanted: 0)', value: String(changedElements) },
  ];
});

/** Runs in the page: one turn of the wheel for every frame, then one move of the mouse. */
async function lookClosely({ x, y }: { x: number; y: number }) {
  const at = { clientX: x, clientY: y, bubbles: true, cancelable: true };
  const target = document.querySelector('[data-is-demo-slot] video')!;
  const turn = (deltaY: number) => target.dispatchEvent(new WheelEvent('wheel', { ...at, deltaY }));
  const point = (type: string, clientX: number) =>
    target.dispatchEvent(new PointerEvent(type, { ...at, clientX, pointerId: 1, pointerType: 'mouse' }));
  const timeFrames = async (act: (frame: number) => void) => {
    const times: number[] = [];
    // The promise resolves to the timestamp of the frame, so the gaps lie between frames and not
    // between the moments when callbacks ran.
    let last = await new Promise(requestAnimationFrame);
    for (let frame = 0; frame < 120; frame += 1) {
      act(frame);
      const now = await new Promise(requestAnimationFrame);
      times.push(now - last);
      last = now;
    }
    return times;
  };

  // The buttons change when the picture is first magnified.
  turn(-30);
  // The observer starts only after this pause, so that first change isn't counted.
  await new Promise((resolve) => setTimeout(resolve, 300));
  let changedElements = 0;
  const changes = new MutationObserver((records) => {
    for (const { addedNodes, removedNodes } of records) changedElements += addedNodes.length + removedNodes.length;
  });
  changes.observe(target.closest('[data-slot-id]')!, { childList: true, subtree: true });
  const idle = await timeFrames(() => {});
  // Frames 0 to 9 turn by -4, frames 10 to 19 by 4, and so on. Over 120 frames the turns cancel
  // out.
  const wheel = await timeFrames((frame) => turn(Math.floor(frame / 10) % 2 ? 4 : -4));

  // No real mouse is pressed that could be captured.
  Element.prototype.setPointerCapture = () => {};
  // The browser knows no active pointer for events made by a script, so the real methods would
  // throw.
  Element.prototype.releasePointerCapture = () => {};
  point('pointerdown', x);
  // Two sweeps of 60 frames, each from x to 59 pixels right of it.
  const move = await timeFrames((frame) => point('pointermove', x + (frame % 60)));
  point('pointerup', x);
  changes.disconnect();
  // Without this, a drag that never took hold would pass for a smooth one.
  if (slots!.demoSlotZoom.getState(slots!.demo[0]!).panX === 0) throw new Error('The picture did not move');
  return { frames: { idle, wheel, move }, changedElements };
}
