import type { Browser } from 'playwright-core';
import { inBrowser } from '../inBrowser.ts';
import { median } from '../medianTime.ts';

/** Slow 4G: 1.6 Mbit/s down, in bytes a second, and 150 ms to an answer. */
const slowLine = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 94_000 };

/** What a new guest waits for between the link of a room and its join form, on a slow line from the local service. */
export const measure = inBrowser(
  async (browser, { origin }) => {
    const visits: Visit[] = [];
    for (let round = 0; round < 5; round += 1) visits.push(await visit(browser, `${origin}/room/demo`));
    const middle = (name: keyof Visit) => median(visits.map((one) => one[name]));
    return [
      {
        what: 'script that has arrived when the join form shows, as sent (wanted: at most 535)',
        value: `${(middle('bytes') / 1024).toFixed(0)} KB`,
      },
      { what: 'its files (wanted: at most 10)', value: String(middle('files')) },
      { what: 'from the link to the join form (wanted: at most 6)', value: `${(middle('time') / 1000).toFixed(1)} s` },
    ];
  },
  { mode: 'production', switches: [] },
);

interface Visit {
  bytes: number;
  files: number;
  time: number;
}

async function visit(browser: Browser, address: string): Promise<Visit> {
  const context = await browser.newContext();
  const page = await context.newPage();
  const line = await context.newCDPSession(page);
  await line.send('Network.enable');
  await line.send('Network.emulateNetworkConditions', slowLine);
  await page.goto(address, { waitUntil: 'commit' });
  const visit = await page.evaluate(waitForForm);
  await context.close();
  return visit;
}

/** Runs in the page: until its driver looks, files that the form asks for have arrived as well. */
async function waitForForm() {
  while (!document.querySelector('#join-icon-button')) await new Promise(requestAnimationFrame);
  const time = performance.now();
  const resources = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
  const scripts = resources.filter(
    // What comes from the cache was sent before.
    ({ name, responseEnd, transferSize }) => name.endsWith('.js') && transferSize && responseEnd && responseEnd <= time,
  );
  return { time, bytes: scripts.reduce((sum, { transferSize }) => sum + transferSize, 0), files: scripts.length };
}
