import type { Page } from 'playwright-core';
import type { NetworkQualityEntry } from '#media-client/types.ts';
import { check as base, expect } from '../support/check.ts';

/** `enter` brings somebody through the form into the call, with camera and microphone on if wanted. */
const check = base.extend('enter', async ({ open, service }) => {
  await service.control('flags', { networkQualityEnabled: true });
  return async (name: string, { hasDevices = false, ...visit }: { hasDevices?: boolean; theme?: 'dark' } = {}) => {
    const page = await open(`/room/demo?participantName=${name}&noChat`, visit);
    await page.locator('#join-icon-button').click();
    await page.locator('#grid-desktop').waitFor();
    await page.waitForFunction(() => room!.myPeer);
    if (hasDevices) {
      await page.evaluate(async () => {
        const { participantStore } = room!.rootStore;
        await participantStore.enableVideo();
        await participantStore.enableAudio('button');
      });
    }
    return page;
  };
});

const entry = (level: NetworkQualityEntry['level'], score: number) => ({ level, score, reasons: ['packet-loss'] });
const idOf = (page: Page) => page.evaluate(() => room!.rootStore.participantStore.id!);
const labelsReceivedBy = (page: Page) =>
  page.evaluate(() => [...room!.roomVideoTracks, ...room!.roomAudioTracks].map(({ label }) => label).toSorted());
const qosTypesOf = async (service: { requests(filter: string): Promise<{ body: unknown }[]> }) =>
  (await service.requests('POST /v1/analytics/qos')).flatMap(({ body }) =>
    (body as { items: { type: string; tag?: string }[] }).items.map(({ type }) => type),
  );

check('a network that carries no videos loses them, until the person wants them back', async ({ enter, service }) => {
  const anna = await enter('Anna', { hasDevices: true });
  const boris = await enter('Boris');
  await expect.poll(() => labelsReceivedBy(boris)).toEqual(['camera', 'microphone']);

  const report = { uplink: entry('good', 90), downlink: entry('bad', 5), device: entry('good', 90) };
  await service.control('reportQuality', { participantId: await idOf(boris), report });
  const indicator = boris.getByRole('button', { name: 'Video quality has dropped' });
  await indicator.waitFor({ timeout: 10_000 });
  await expect.poll(() => labelsReceivedBy(boris), { timeout: 20_000 }).toEqual(['microphone']);
  // The others learn whose connection it is.
  await anna.getByTestId('peer-slot').getByTestId('network-quality-indicator').waitFor();

  await boris.getByRole('button', { name: 'The connection has degraded badly' }).click();
  await boris.getByText('Restore', { exact: true }).click();
  await expect.poll(() => labelsReceivedBy(boris)).toEqual(['camera', 'microphone']);
});

check('a voice that got lost on its way is found again', async ({ enter, service }) => {
  const anna = await enter('Anna', { hasDevices: true });
  const boris = await enter('Boris');
  await expect.poll(() => labelsReceivedBy(boris)).toEqual(['camera', 'microphone']);
  const target = { participantId: await idOf(anna), label: 'microphone' };
  await service.control('hideProducer', target);
  await expect.poll(() => labelsReceivedBy(boris)).toEqual(['camera']);
  // Nobody tells that it is there again.
  await service.control('hideProducer', { ...target, isHidden: false });

  await boris.keyboard.press('Control+Alt+D');
  await boris.getByRole('button', { name: 'Expand transport stats' }).click();
  await boris.getByText('iceState: connected').first().waitFor();
  const tile = boris.locator('[data-slot-id]:has([data-qa-username="Anna"])');
  const panel = tile.getByTestId('peer-debug-overlay');
  await panel.getByText('Video', { exact: true }).click();
  await panel.getByText(/^\d+x\d+$/).waitFor();

  expect(await labelsReceivedBy(boris)).toEqual(['camera']);
  await expect.poll(() => labelsReceivedBy(boris), { timeout: 30_000 }).toEqual(['camera', 'microphone']);
  const types = await qosTypesOf(service);
  expect(types).toEqual(expect.arrayContaining(['navigate_room', 'join_succeeded', 'devices_access_state']));
  expect(types).not.toContain('spa_room_state_inconsistent');
});
