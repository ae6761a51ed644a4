import type { Browser } from 'playwright-core';
import { buildClient } from '../../e2e/support/buildClient.ts';
import { startService } from '../../service/main.ts';
import type { Figure } from '../bench.ts';
import { fakeDevices, launchBrowser } from '../../e2e/support/launchBrowser.ts';
import { median } from '../medianTime.ts';

type RunningService = Awaited<ReturnType<typeof startService>>;

/** In a real browser: what coming into a full room costs the page. */
export async function measure(): Promise<Figure[]> {
  const client = await buildClient();
  const service = await startService({ port: 0, clientDirectory: client.directory, isSteered: true });
  const browser = await launchBrowser(fakeDevices);
  try {
    return [await loadFullRoom(service, browser)];
  } finally {
    await browser.close();
    await service.close();
    await client.remove();
  }
}

async function loadFullRoom(service: RunningService, browser: Browser): Promise<Figure> {
  const { id: channelId } = service.hosted.roomByAlias('demo')!;
  await fetch(`${service.origin}/control/addSimulatedPeople`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ channelId, count: 299 }),
  });
  const times: number[] = [];
  for (let round = 0; round < 5; round += 1) {
    const page = await openRoom(service, browser, `guest${round}`);
    times.push(await page.getByTestId('join').evaluate(clickAndMeasureLoading));
    await page.close();
  }
  return {
    what: 'loading a call of 300 people, on the thread of the page (wanted: under 100)',
    value: ms(median(times)),
  };
}

/** Runs in the page. */
function clickAndMeasureLoading(button: HTMLElement) {
  const { peers } = room!.roomCall!;
  const load = peers.loadPeers.bind(peers);
  return new Promise<number>((resolve) => {
    peers.loadPeers = () => {
      const start = performance.now();
      load();
      if (peers.peers.length === 300) resolve(performance.now() - start);
    };
    button.click();
  });
}

/** Before the join form, ready to be sent. */
async function openRoom({ origin }: RunningService, browser: Browser, name: string) {
  const page = await browser.newPage();
  await page.goto(`${origin}/room/demo?participantName=${name}`);
  await page.locator('#join-icon-button:enabled').waitFor();
  return page;
}

const ms = (time: number) => `${time.toFixed(0)} ms`;
