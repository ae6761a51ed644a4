/*
 * Sends pictures of a drawn person through the effects kit in a real page and times each one.
 * `measure` opens a page of the service, loads the kit there and runs `timePictures` in it once
 * for each effect. That function feeds the same pixels into a track made by script and reads the
 * processed track at the other end. It writes a picture only after the one before has come out, so
 * each time is the whole way of a single picture.
 */
import { drawnPerson } from '../../workers/effects/drawnPerson.fixture.ts';
import type { Figure } from '../bench.ts';
import { inBrowser } from '../inBrowser.ts';
import { effectsKitFile } from '../effectsKitFiles.ts';
import { median } from '../medianTime.ts';

/** In a real browser: how long the effects take to find and draw somebody, for each picture of a camera. */
export const measure = inBrowser(async (browser, { origin }) => {
  const page = await browser.newPage();
  await page.goto(`${origin}/v1/health`);
  // The address is relative, which is why the page has to be on the service's origin first.
  await page.addScriptTag({ url: `/${effectsKitFile}`, type: 'module' });
  const figures: Figure[] = [];
  for (const [what, effects] of [
    ['before another background', { backgroundColor: 0 }],
    ['before the blurred room', { blur: 1 }],
  ] as const) {
    // The function is sent to the page as text and cannot see this module's variables, so the
    // drawn person travels along as an argument.
    const times = await page.evaluate(timePictures, { effects, drawnPerson });
    figures.push({ what: `for a picture of 1280 × 720, ${what}`, value: `${median(times).toFixed(1)} ms` });
  }
  return figures;
});

/** Runs in the page. The camera always has a next picture. */
async function timePictures({ effects, drawnPerson }: { effects: object; drawnPerson: readonly Oval[] }) {
  const canvas = Object.assign(document.createElement('canvas'), { width: 1280, height: 720 });
  const context = canvas.getContext('2d')!;
  for (const { color, x, y, width, height } of drawnPerson) {
    context.fillStyle = color;
    context.beginPath();
    // `x` counts from the middle in heights of the picture: 0.1 lands at 640 + 72 = 712. Width and
    // height are halved into radii, so a width of 0.5 gives 180. The end angle of 7 is a little
    // more than a full turn and closes the oval.
    context.ellipse(640 + x * 720, y * 720, width * 360, height * 360, 0, 0, 7);
    context.fill();
  }
  const { data } = context.getImageData(0, 0, 1280, 720);
  const { MediaStreamTrackGenerator: Generator, MediaStreamTrackProcessor: Processor, tsvb } = globalThis as Kit;
  const camera = new Generator!({ kind: 'video' });
  const session = await tsvb!.process(camera, console.error);
  await session.apply(effects);
  const cameraWriter = camera.writable.getWriter();
  const shown = new Processor!({ track: session.track }).readable.getReader();
  // The canvas gives four bytes a pixel, as this format expects, but the fourth is ignored: what
  // was left transparent counts as black.
  const format = { format: 'RGBX', codedWidth: 1280, codedHeight: 720 } as const;
  const times: number[] = [];
  // Timestamps are in microseconds, so the pictures claim to be 40 ms apart, though they are sent
  // as fast as they come back.
  for (let timestamp = 0; times.length < 60; timestamp += 40_000) {
    const start = performance.now();
    await cameraWriter.write(new VideoFrame(data, { ...format, timestamp }));
    // Each frame read is closed at once, as open ones hold on to memory that the stream needs for
    // the next.
    (await shown.read()).value!.close();
    // Pictures that pass while the kit is still loading are sent but not counted.
    if (session.loadProgress === 1) times.push(performance.now() - start);
  }
  session.stop();
  // The first ten counted are left out as warming up; 50 remain.
  return times.slice(10);
}

type Oval = (typeof drawnPerson)[number];
type Kit = typeof import('../../workers/effects/messages.ts').frameApi & {
  tsvb?: import('../../media-client/effectsKit.ts').EffectsKit;
};
