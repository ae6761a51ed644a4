import { join, waitForCall } from '../../e2e/support/person.ts';
import { inBrowser } from '../inBrowser.ts';
import { median } from '../medianTime.ts';

/** In a real browser: what the small window over other programs costs the page, with the own camera and 12 others. */
export const measure = inBrowser(async (browser, { origin }) => {
  const page = await browser.newPage();
  await page.goto(`${origin}/room/demo?noChat`);
  await join(page, 'anna', { hasDevices: true });
  await waitForCall(page);
  await page.evaluate(showTwelveOthers);
  await page.keyboard.press('p');
  await page.waitForFunction(() => grid!.pictureInPicture.isPiPOpen);
  const { times, pictures } = await page.evaluate(watchPictures);
  return [
    {
      what: 'of the page thread for one picture of 13 videos (wanted: under 2)',
      value: `${median(times).toFixed(1)} ms`,
    },
    { what: 'pictures a second (wanted: 10 to 12)', value: pictures.toFixed(1) },
  ];
});

/** Runs in the page. Twelve more browsers would leave nothing of the machine to measure: each camera is drawn here. */
function showTwelveOthers() {
  const others = Array.from({ length: 12 }, (_, index) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1280, height: 720 });
    const context = canvas.getContext('2d')!;
    let frame = 0;
    setInterval(() => {
      context.fillStyle = `hsl(${(frame += 5) % 360} 60% 50%)`;
      context.fillRect(0, 0, 1280, 720);
    }, 50);
    const [track] = canvas.captureStream(20).getVideoTracks();
    return {
      slotId: `other-${index}`,
      isDynamicSlot: false,
      videoTrackLabel: 'camera',
      peer: {
        name: `Person ${index}`,
        peerId: `${index}`,
        publishers: new Map([['camera', { kind: 'video', paused: false }]]),
      },
      videoTrack: { isMuted: false, track, unmute: () => Promise.resolve() },
      transformParams: { videoIncline: 0, videoFlipH: false, videoFlipV: false },
    };
  });
  Object.defineProperty(slots, 'forPiP', { value: others });
}

/** Runs in the page, for five seconds. */
async function watchPictures() {
  const { pipRenderer } = grid!.pictureInPicture;
  const render = pipRenderer!.renderFrame.bind(pipRenderer);
  const times: number[] = [];
  pipRenderer!.renderFrame = async () => {
    const start = performance.now();
    await render();
    times.push(performance.now() - start);
  };
  await new Promise((resolve) => setTimeout(resolve, 5000));
  return { times, pictures: times.length / 5 };
}
