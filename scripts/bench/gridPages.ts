/*
 * Lets three people with cameras and a guest into one room, in windows so small that the tiles
 * need several pages, and has the guest turn the page ten times. Each turn is timed until all its
 * pictures show. A counter put into the page before its own scripts tells how many video elements
 * have been made; if the count keeps rising with the turns, elements are not being used again.
 */
import type { Browser, Page } from 'playwright-core';
import { type Devices, join, waitForCall } from '../../e2e/support/person.ts';
import { inBrowser } from '../inBrowser.ts';
import { median } from '../medianTime.ts';

/** In a real browser: how soon the next page of tiles shows its pictures, and whether turning leaves anything behind. */
export const measure = inBrowser(async (browser, { origin }) => {
  for (const name of ['anna', 'boris', 'clara']) await enter(browser, origin, name, { hasDevices: true });
  const guest = await enter(browser, origin, 'guest');
  await waitForPictures(guest);

  const times: number[] = [];
  const elements: number[] = [];
  for (let turn = 0; turn < 10; turn += 1) {
    // The clock runs on this side, so the way to the browser and back is part of the time.
    const start = Date.now();
    await guest.evaluate(() => slots!.pagination.gotoNextPage());
    await waitForPictures(guest);
    times.push(Date.now() - start);
    elements.push(await guest.evaluate(() => countedVideos));
  }
  return [
    { what: 'from turning the page to its pictures (wanted: under 1000)', value: `${median(times)} ms` },
    { what: `video elements after ten turns (wanted: ${elements[1]}, as after two)`, value: String(elements.at(-1)) },
  ];
});

async function enter(browser: Browser, origin: string, name: string, devices?: Devices): Promise<Page> {
  // So low a window holds two tiles.
  const context = await browser.newContext({ viewport: { width: 570, height: 300 } });
  // Has to come before `goto`, since it takes effect only in documents that are loaded afterwards.
  await context.addInitScript(countVideos);
  const page = await context.newPage();
  await page.goto(`${origin}/room/demo?noChat`);
  await join(page, name, devices);
  await waitForCall(page);
  return page;
}

/** Until every camera on the page is seen. */
async function waitForPictures(page: Page) {
  await page.waitForFunction(() => {
    const cameras = slots!.pagination.page.allSlots.filter(
      (slot) => slot.isPeerSlot() && !slot.peer.isMe && slot.peer.hasActiveCameraPublishers,
    );
    const videos = [...document.querySelectorAll<HTMLVideoElement>('[data-slot-id] video')];
    const isWaiting = document.querySelector('[data-qa=video-loader]') !== null;
    // At least one camera is required, or a page whose tiles are not there yet would pass with
    // none of none. The videos must then match the cameras in number, and no loader may be left.
    return cameras.length > 0 && videos.length === cameras.length && !isWaiting;
  });
}

/** Runs in the page. */
function countVideos() {
  // Bound, because the browser's own function throws when it is called without its document.
  const create = document.createElement.bind(document);
  globalThis.countedVideos = 0;
  document.createElement = ((name: string) => {
    // Counts what is made and subtracts nothing when an element goes.
    if (name === 'video') globalThis.countedVideos += 1;
    return create(name);
  }) as typeof document.createElement;
}

declare global {
  // Has to be `var`: with `let` or `const` the name would not become a property of `globalThis`.
  var countedVideos: number;
}
