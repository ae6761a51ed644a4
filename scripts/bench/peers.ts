/*
 * Puts 299 people into a room and lets a guest join it five times, reporting the median time of
 * loading the list of people. The time is taken inside the page, by a wrapper around `loadPeers`
 * that is in place before the click. Each guest's page is closed before the next opens.
 */
import type { Browser } from 'playwright-core';
import { addPeople, inBrowser } from '../inBrowser.ts';
import { median } from '../medianTime.ts';

/** In a real browser: what coming into a full room costs the page. */
export const measure = inBrowser(async (browser, service) => {
  await addPeople(service, 299);
  const times: number[] = [];
  for (let round = 0; round < 5; round += 1) {
    const page = await openRoom(browser, service.origin, `guest${round}`);
    times.push(await page.getByTestId('join').evaluate(clickAndMeasureLoading));
    await page.close();
  }
  return [
    {
      what: 'loading a call of 300 people, on the thread of the page (wanted: under 100)',
      value: `${median(times).toFixed(0)} ms`,
    },
  ];
});

/** Runs in the page. */
function clickAndMeasureLoading(button: HTMLElement) {
  const { peers } = room!.roomCall!;
  // Kept with its object, since the wrapper calls it as a plain function.
  const load = peers.loadPeers.bind(peers);
  return new Promise<number>((resolve) => {
    peers.loadPeers = () => {
      const start = performance.now();
      load();
      // Loads that end with fewer people are carried out but not reported; 300 is the 299 and the
      // guest.
      if (peers.peers.length === 300) resolve(performance.now() - start);
    };
    button.click();
  });
}

/** Before the join form, ready to be sent. */
async function openRoom(browser: Browser, origin: string, name: string) {
  const page = await browser.newPage();
  await page.goto(`${origin}/room/demo?participantName=${name}`);
  await page.locator('#join-icon-button:enabled').waitFor();
  return page;
}
