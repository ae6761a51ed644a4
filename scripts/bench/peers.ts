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
    return await loadFullRoom(service, browser);
  } finally {
    await browser.close();
    await service.close();
    await client.remove();
  }
}

async function loadFullRoom(service: RunningService, browser: Browser): Promise<Figure[]> {
  await fetch(`${service.origin}/control/addSimulatedPeople`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ channelId: 'full', count: 299 }),
  });
  const times: number[] = [];
  let listChanges = 0;
  for (let round = 0; round < 5; round += 1) {
    const page = await enter(service, browser, `guest${round}`, 'full');
    await page.waitForFunction(() => benchCall.peers.peers.length === 300);
    times.push(await page.evaluate(() => benchCall.loadTime));
    listChanges = Math.max(listChanges, await page.evaluate(() => benchCall.listChanges));
    await page.evaluate(() => benchCall.client.leave());
    await page.close();
  }
  return [
    { what: 'loading a call of 300 people, on the thread of the page (wanted: under 100)', value: ms(median(times)) },
    { what: 'changes of the list of people meanwhile (wanted: 1)', value: String(listChanges) },
  ];
}

async function enter({ hosted, origin }: RunningService, browser: Browser, participantId: string, channelId: string) {
  const token = hosted.media.createJoinToken({
    participantId,
    channelId,
    role: 'host',
    producePermissions: ['camera', 'microphone'],
    isModerator: false,
  });
  const page = await browser.newPage();
  await page.goto(`${origin}/bench/Peers?token=${token}&name=${participantId}`);
  return page;
}

const ms = (time: number) => `${time.toFixed(0)} ms`;
