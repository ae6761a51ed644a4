/*
 * Checks how a page copes with a poor connection and with a track that vanishes. The service is
 * told through `control` to report a quality or to hide a track, and `labelsReceivedBy` then shows
 * which tracks still reach the page. Anna sends camera and microphone, while Boris has no devices
 * and is the one who receives.
 */
import type { Page } from 'playwright-core';
import type { NetworkQualityEntry } from '#media-client/types.ts';
import { check as base, expect, idOf, tileOf } from '../support/visitor.ts';

/** The service judges the connections of these calls. */
const check = base.extend('enter', async ({ enter, service }) => {
  // Set in the fixture, so the flag is on before the first person enters.
  await service.control('flags', { networkQualityEnabled: true });
  return (name: string, { hasDevices = false } = {}) => enter(name, { hasDevices, room: 'demo?noChat' });
});

const entry = (level: NetworkQualityEntry['level'], score: number) => ({ level, score, reasons: ['packet-loss'] });
/**
 * Sorted, so the order in which the tracks arrive does not matter.
 */
const labelsReceivedBy = (page: Page) =>
  page.evaluate(() => [...room!.roomVideoTracks, ...room!.roomAudioTracks].map(({ label }) => label).toSorted());
/**
 * One request may carry several items, so their types are joined into one flat list.
 */
const qosTypesOf = async (service: { requests(filter: string): Promise<{ body: unknown }[]> }) =>
  (await service.requests('POST /v1/analytics/qos')).flatMap(({ body }) =>
    (body as { items: { type: string; tag?: string }[] }).items.map(({ type }) => type),
  );

check('a network that carries no videos loses them, until the person wants them back', async ({ enter, service }) => {
  const anna = await enter('Anna', { hasDevices: true });
  const boris = await enter('Boris');
  await expect.poll(() => labelsReceivedBy(boris)).toEqual(['camera', 'microphone']);

  // Only the way down to Boris is bad. His page gives up the camera of Anna and keeps her voice.
  const report = { uplink: entry('good', 90), downlink: entry('bad', 5), device: entry('good', 90) };
  await service.control('reportQuality', { participantId: await idOf(boris), report });
  const indicator = boris.getByRole('button', { name: 'Video quality has dropped' });
  await indicator.waitFor({ timeout: 10_000 });
  await expect.poll(() => labelsReceivedBy(boris), { timeout: 20_000 }).toEqual(['microphone']);
  // The others learn whose connection it is.
  await anna.getByTestId('peer-slot').getByTestId('network-quality-indicator').waitFor();

  // With the video gone the indicator goes by another name, and its panel offers the way back.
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
  const tile = tileOf(boris, 'Anna');
  const panel = tile.getByTestId('peer-debug-overlay');
  await panel.getByText('Video', { exact: true }).click();
  await panel.getByText(/^\d+x\d+$/).waitFor();

  // Looking at the statistics has not brought the voice back, so what follows is the page's own
  // doing.
  expect(await labelsReceivedBy(boris)).toEqual(['camera']);
  // No event announces the track, so the page gets up to 30 seconds to notice the gap by itself.
  await expect.poll(() => labelsReceivedBy(boris), { timeout: 30_000 }).toEqual(['camera', 'microphone']);
  const types = await qosTypesOf(service);
  expect(types).toEqual(expect.arrayContaining(['navigate_room', 'join_succeeded', 'devices_access_state']));
  // The gap is mended without being reported as an inconsistent room.
  expect(types).not.toContain('spa_room_state_inconsistent');
});
