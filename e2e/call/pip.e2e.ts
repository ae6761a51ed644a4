/*
 * Checks what the small window really draws: each person's camera gives one flat colour, and
 * pixels read from the window's video are turned back into names. `showColor` replaces the camera
 * before the page's own scripts run, and `shownPeople` does the reading, so both rest on the same
 * `colors` table. The first test runs once for each way of drawing, with its own way of opening
 * the window. The other test records what the page tells `MediaSession`, since the browser offers
 * no way to read it back.
 */
import type { Page } from 'playwright-core';
import { check, expect } from '../support/visitor.ts';
import { place, tileOf } from './gridViewCheck.ts';

/** What everybody's camera sees. */
const colors = { Anna: '#c80000', Boris: '#00c800', Clara: '#0000c8' };
type Name = keyof typeof colors;

check.for([
  ['a worker with the graphics card', '', (page: Page) => page.keyboard.press('p')],
  ['the page without both', 'noWorkerPip&forceCanvasPip&noVideoFrameProvider', toggleByMenu],
] as const)('the small window shows everybody, drawn by %s', async ([, query, toggle], { enter }) => {
  const come = async (name: Name) => {
    const page = await enter(name, {
      room: `demo?${query}`,
      prepare: (page) => page.addInitScript(showColor, colors[name]),
    });
    await page.getByTestId('Camera').click();
    return page;
  };
  const [anna, boris] = [await come('Anna'), await come('Boris')];
  await come('Clara');
  // Both other people must have their slot before the window opens.
  await expect.poll(() => anna.evaluate(() => slots!.forPiP.length)).toBe(2);
  const failures: string[] = [];
  anna.on('console', (message) => {
    // On a busy machine the worker may be late; the page then draws in its place.
    if (/renderer failed(?!.*did not answer)/s.test(message.text())) failures.push(message.text());
  });

  await toggle(anna);
  // Who stands where is still open here, hence the sorting. After Clara is placed, the order
  // counts: top, lower left, lower right.
  await expect.poll(async () => (await shownPeople(anna))?.toSorted()).toEqual(['Anna', 'Boris', 'Clara']);
  expect(failures).toEqual([]);

  await place(tileOf(anna, 'Clara'), '#slot-preview-big');
  await expect.poll(() => shownPeople(anna)).toEqual(['Anna', 'Clara', 'Boris']);
  await boris.getByTestId('Camera').click();
  // With Boris's camera off, Clara's picture fills the lower half, so both lower points hit her.
  await expect.poll(() => shownPeople(anna)).toEqual(['Anna', 'Clara', 'Clara']);

  await toggle(anna);
  await expect.poll(() => shownPeople(anna)).toBeNull();
  expect(await anna.locator('#pip-output-video').count()).toBe(0);
});

async function toggleByMenu(page: Page) {
  await page.locator('#grid-view-button-icon-button').click();
  await page.locator('#pip').click();
  await page.mouse.click(4, 400);
}

check('the window that the browser itself lays over one picture knows what is on', async ({ enter }) => {
  const page = await enter('Anna', { prepare: (page) => page.addInitScript(keepWhatIsTold) });
  const told = () => page.evaluate(() => toldBrowser);
  await expect.poll(told).toEqual({ Microphone: false, Camera: false });
  for (const device of ['Microphone', 'Camera']) await page.getByTestId(device).click();
  await expect.poll(told).toEqual({ Microphone: true, Camera: true });
  await page.getByTestId('Microphone').click();
  await expect.poll(told).toEqual({ Microphone: false, Camera: true });
});

/** Runs in the page: nothing but that window shows what the browser has been told. */
function keepWhatIsTold() {
  // The record starts empty, so `false` in the expected values means that the page has really said
  // so, not that it has kept silent.
  globalThis.toldBrowser = {};
  const session = MediaSession.prototype as unknown as Record<string, (isActive: boolean) => unknown>;
  for (const device of ['Microphone', 'Camera']) {
    // Set on the prototype, this catches the calls whichever session object they go through. The
    // real setter is not called.
    session[`set${device}Active`] = (isActive) => (toldBrowser[device] = isActive);
  }
}

declare global {
  var toldBrowser: Record<string, boolean>;
}

/** Whose pictures stand in the upper half of the small window, and in the lower half on the left and on the right. */
const shownPeople = (page: Page) =>
  page.evaluate((colors) => {
    const video = document.pictureInPictureElement as HTMLVideoElement | null;
    if (!video) return null;
    const { videoWidth: width, videoHeight: height } = video;
    // The copy has the size of the video itself, so the three points keep their places whatever
    // size the window has.
    const context = new OffscreenCanvas(width, height).getContext('2d')!;
    context.drawImage(video, 0, 0);
    const points = [
      [width / 2, height / 4],
      [width / 4, height * 0.75],
      [width * 0.75, height * 0.75],
    ] as const;
    return points.map((point) => {
      // Whose colour it is, if it is a clear one.
      const strengths = context.getImageData(...point, 1, 1).data.slice(0, 3);
      // The position of a name in `colors` is also the number of its channel: 200,0,0 has only
      // part 0 above 120, which is Anna. The keys must therefore stay in the order red, green,
      // blue.
      const strong = Object.keys(colors).filter((_, part) => strengths[part]! > 120);
      // A grey or mixed point has no strong part or several, and then the bare numbers are
      // returned, to be seen in the failure.
      return strong.length === 1 ? strong[0] : [...strengths].join();
    });
  }, colors);

/** Runs in the page: its camera sees nothing but one colour. */
function showColor(color: string) {
  const { mediaDevices } = navigator;
  // Pages outside a secure context have no `mediaDevices`.
  if (!mediaDevices) return;
  const capture = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted) => {
    if (!wanted?.video) return capture(wanted);
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 });
    const context = canvas.getContext('2d')!;
    // A canvas stream gives a new frame when the canvas is painted, so the same colour is painted
    // again every 50 ms.
    setInterval(() => {
      context.fillStyle = color;
      context.fillRect(0, 0, 640, 480);
    }, 50);
    return canvas.captureStream(20);
  };
}
