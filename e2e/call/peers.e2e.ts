import type { Page } from 'playwright-core';
import { check as base, expect } from '../support/check.ts';
import { admit } from '../media/person.ts';

const check = base.extend('enter', async ({ open, service }) => {
  return async (name: string, publish = '') => {
    const token = service.hosted.media.createJoinToken(admit(name));
    const page = await open(`/bench/Peers?token=${token}&name=${name}&publish=${publish}`);
    await expect.poll(() => namesOn(page)).toContain(name);
    return page;
  };
});

const namesOn = async (page: Page) => (await page.getByTestId('peer').allTextContents()).map((text) => text.trim());
const framesOf = (page: Page, name: string) =>
  page.evaluate((slotId) => {
    const video = document.querySelector<HTMLVideoElement>(`[data-testid=${slotId}] video`);
    return video?.getVideoPlaybackQuality().totalVideoFrames ?? 0;
  }, `${name}_camera`);
/** The sound energy that has arrived from everybody. */
const heardOn = (page: Page) =>
  page.evaluate(() => {
    const energies = benchCall.roomAudioTracks.map(
      ({ peerTrack }) => peerTrack.audioWebRTCStats?.totalAudioEnergy ?? 0,
    );
    return Math.max(0, ...energies);
  });

check('two people see and hear each other until one leaves', async ({ enter }) => {
  const anna = await enter('anna', 'microphone,camera');
  const boris = await enter('boris', 'microphone,camera');
  for (const [page, other] of [
    [anna, 'boris'],
    [boris, 'anna'],
  ] as const) {
    await expect.poll(() => namesOn(page)).toEqual(['anna', 'boris']);
    await expect.poll(() => framesOf(page, other), { timeout: 10_000 }).toBeGreaterThan(5);
    await expect.poll(() => heardOn(page), { timeout: 5000 }).toBeGreaterThan(0);
  }

  await anna.getByText('Leave').click();
  await expect.poll(() => namesOn(boris), { timeout: 2000 }).toEqual(['boris']);
  const states = () => anna.evaluate(() => benchCall.own.map(({ mediaStreamTrack }) => mediaStreamTrack.readyState));
  await expect.poll(states).toEqual(['ended', 'ended']);
});

check('a larger tile asks once for a larger picture, and gets it', async ({ enter }) => {
  await enter('anna', 'camera');
  const boris = await enter('boris');
  const widthOf = () => boris.evaluate(() => document.querySelector('video')?.videoWidth);
  const resize = (width: number) => boris.evaluate((width) => benchCall.setTileWidth(width), width);
  await resize(640);
  await expect.poll(widthOf, { timeout: 15_000 }).toBe(640);

  const requests = await boris.evaluateHandle(() => {
    const asked: number[] = [];
    const { peerTrack } = benchCall.roomVideoTracks[0]!;
    const request = peerTrack.requestVideoPreferredLayers.bind(peerTrack);
    peerTrack.requestVideoPreferredLayers = (layers) => {
      asked.push(layers.spatialLayer);
      return request(layers);
    };
    return asked;
  });
  await resize(1280);
  await expect.poll(widthOf, { timeout: 15_000 }).toBe(1280);
  expect(await requests.jsonValue()).toEqual([2]);
});

check('a raised hand and a new name in one moment both reach the others', async ({ enter }) => {
  const [anna, boris] = [await enter('anna'), await enter('boris')];
  await anna.evaluate(() => {
    void benchCall.myPeer!.setIsHandRaised(true);
    void benchCall.myPeer!.setName('Anna B.');
  });
  await expect.poll(() => namesOn(boris)).toEqual(['Anna B. ✋', 'boris']);
});

check('a voice goes on when the listener changes the speaker', async ({ enter }) => {
  await enter('anna', 'microphone');
  const boris = await enter('boris');
  const voice = () =>
    boris.evaluate(() => {
      const element = document.querySelector('audio');
      const [track] = (element?.srcObject as MediaStream | undefined)?.getAudioTracks() ?? [];
      return { isPlaying: element?.paused === false, id: track?.id, state: track?.readyState, on: element?.sinkId };
    });
  await expect.poll(voice).toMatchObject({ isPlaying: true, state: 'live' });
  const before = await voice();

  const speaker = await boris.evaluate(async () => {
    const devices = await navigator.mediaDevices.enumerateDevices();
    const { deviceId } = devices.findLast(({ kind }) => kind === 'audiooutput')!;
    benchCall.chooseSpeaker(deviceId);
    return deviceId;
  });
  expect(speaker).not.toBe(before.on);
  await expect.poll(voice).toEqual({ ...before, on: speaker });
  const energy = await heardOn(boris);
  await expect.poll(() => heardOn(boris), { timeout: 5000 }).toBeGreaterThan(energy);
});

check('a refused video stays off until its page shows again', async ({ enter, service }) => {
  const boris = await enter('boris');
  await service.control('refuseMedia', { what: 'subscribe', count: 1, participantId: 'boris' });
  await enter('anna', 'camera');

  await expect.poll(() => boris.log.some((line) => line.includes('RoomCall: Error subscribe media'))).toBe(true);
  expect(await framesOf(boris, 'anna')).toBe(0);
  await boris.getByText('Next page').click();
  // Quick turns there and back count as none.
  await boris.waitForTimeout(200);
  await boris.evaluate(() => (benchCall.pageNumber = 0));
  await expect.poll(() => framesOf(boris, 'anna'), { timeout: 10_000 }).toBeGreaterThan(0);
});
