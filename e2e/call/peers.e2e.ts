/*
 * Runs calls between browser pages and judges them mostly from the receiving side: names, frames,
 * arrived sound energy, picture width and hand signs. Pages come from the `enter` fixture, and
 * much is read from the page's global `room` through `evaluate`. What depends on the network is
 * polled; a plain `expect` follows where an earlier poll or wait has settled the state. Where
 * timing matters, a test puts itself in the way before it acts: it wraps a method, holds back
 * socket messages or has the service refuse a request.
 */
import type { Page } from 'playwright-core';
import { check, expect, framesOf, idOf, leave, namesOn, said, tileOf } from '../support/visitor.ts';

/** The tiles have the whole window. */
const withoutChat = 'demo?noChat';
/** The sound energy that has arrived from everybody. */
const heardOn = (page: Page) =>
  page.evaluate(() => {
    // A track without statistics counts as 0, and the 0 given to `Math.max` covers an empty list,
    // which would otherwise give -Infinity. The result is the largest single total, not a sum.
    const energies = room!.roomAudioTracks.map(({ peerTrack }) => peerTrack.audioWebRTCStats?.totalAudioEnergy ?? 0);
    return Math.max(0, ...energies);
  });

check('two people see and hear each other until one leaves', async ({ enter }) => {
  const anna = await enter('Anna', { hasDevices: true });
  const boris = await enter('Boris', { hasDevices: true });
  for (const [page, other] of [
    [anna, 'Boris'],
    [boris, 'Anna'],
  ] as const) {
    await expect.poll(() => namesOn(page)).toEqual(['Anna', 'Boris']);
    await expect.poll(() => framesOf(page, other)).toBeGreaterThan(5);
    await expect.poll(() => heardOn(page)).toBeGreaterThan(0);
  }

  // The handle keeps the two track objects themselves, so their state can still be read after the
  // call, whatever the store holds by then. A track that was just muted would stay `live`; `ended`
  // means that the capture has stopped.
  const captures = await anna.evaluateHandle(() => {
    const { cameraTrack, microphoneTrack } = room!.rootStore.participantStore;
    return [cameraTrack!.mediaStreamTrack, microphoneTrack!.mediaStreamTrack];
  });
  await leave(anna);
  await expect.poll(() => namesOn(boris)).toEqual(['Boris']);
  await expect
    .poll(() => captures.evaluate((tracks) => tracks.map(({ readyState }) => readyState)))
    .toEqual(['ended', 'ended']);
});

check('a larger tile asks once for a larger picture, and gets it', async ({ enter }) => {
  await enter('Anna', { hasDevices: true });
  const boris = await enter('Boris', { room: withoutChat });
  const video = tileOf(boris, 'Anna').locator('video');
  const widthOf = () => video.evaluate((element: HTMLVideoElement) => element.videoWidth);
  await expect.poll(widthOf).toBe(640);

  // The wrapper goes in before the window grows, so the request caused by the resize is noted and
  // still passed on. The handle refers to the living array: `jsonValue` below reads what it holds
  // by then, and a repeated request would show as [2, 2].
  const requests = await boris.evaluateHandle(() => {
    const asked: number[] = [];
    const { peerTrack } = room!.roomVideoTracks[0]!;
    const request = peerTrack.requestVideoPreferredLayers.bind(peerTrack);
    peerTrack.requestVideoPreferredLayers = (layers) => {
      asked.push(layers.spatialLayer);
      return request(layers);
    };
    return asked;
  });
  await boris.setViewportSize({ width: 1920, height: 1080 });
  await expect.poll(widthOf).toBe(960);
  expect(await requests.jsonValue()).toEqual([2]);
});

check('a raised hand and a new name in one moment both reach the others', async ({ enter }) => {
  const boris = await enter('Boris');
  let release = () => {};
  let isHeld = false;
  const anna = await enter('Anna', {
    prepare: (page) =>
      page.routeWebSocket(/v1\/channel/, (socket) => {
        const service = socket.connectToServer();
        const held: (string | Buffer)[] = [];
        // Messages from the service are queued while `isHeld` is true; what the page sends still
        // goes straight through. So both changes leave the page, but no answer comes back in
        // between.
        service.onMessage((message) => (isHeld ? void held.push(message) : socket.send(message)));
        release = () => {
          // The flag falls first and the queue is then sent in one go, in the order of arrival, so
          // no newer message can overtake a held one.
          isHeld = false;
          for (const message of held) socket.send(message);
        };
      }),
  });
  // The second change is made before the service has answered to the first.
  isHeld = true;
  await anna.locator('#raise-hand-icon-button').click();
  await anna.getByTestId('user-drop-down').click();
  await anna.getByText('Profile', { exact: true }).click();
  await anna.locator('#user-name-input').fill('Anna B.');
  await anna.getByTestId('save-username').click();
  release();
  await expect.poll(() => namesOn(boris)).toEqual(['Anna B.', 'Boris']);
  await tileOf(boris, 'Anna B.').locator('#hand-icon').waitFor();
  // What a screen reader says of the button.
  await anna.getByRole('button', { name: 'Raise hand', pressed: true }).waitFor();
});

check('a voice goes on when the listener changes the speaker', async ({ enter }) => {
  await enter('Anna', { hasDevices: true });
  const boris = await enter('Boris');
  const voice = () =>
    boris.evaluate(() => {
      // Elements that play a sound file have a `src` and no stream; this picks the one that
      // carries a call.
      const isVoice = ({ srcObject }: HTMLMediaElement) => srcObject instanceof MediaStream;
      const element = [...document.querySelectorAll('audio')].find(isVoice);
      // Without such an element the track is undefined and `isPlaying` is false, so the poll goes
      // on instead of failing with an error.
      const [track] = (element?.srcObject as MediaStream | undefined)?.getAudioTracks() ?? [];
      return { isPlaying: element?.paused === false, id: track?.id, state: track?.readyState, on: element?.sinkId };
    });
  await expect.poll(voice).toMatchObject({ isPlaying: true, state: 'live' });
  const before = await voice();

  await boris.getByTestId('user-drop-down').click();
  await boris.getByText('Devices', { exact: true }).click();
  await boris.locator('#audio-output-select').click();
  await boris.getByRole('option').last().click();
  await expect.poll(async () => (await voice()).on).not.toBe(before.on);
  // The same track id shows that the output was switched under the running track, not by
  // subscribing anew.
  expect(await voice()).toMatchObject({ isPlaying: true, state: 'live', id: before.id });
  const energy = await heardOn(boris);
  // The energy is a running total, so growth after the switch proves that sound still arrives.
  await expect.poll(() => heardOn(boris)).toBeGreaterThan(energy);
});

check('a refused video stays off until its page shows again', async ({ enter, service }) => {
  const anna = await enter('Anna');
  const boris = await enter('Boris', { room: withoutChat, isPhone: true });
  const channelId = await boris.evaluate(() => room!.id);
  // A phone holds four tiles.
  await service.control('addSimulatedPeople', { channelId, count: 3 });
  // Anna, Boris and three simulated people are five, one more than a page holds, so there is a
  // second page to swipe to.
  await boris.locator('#pagination-indicator-1').waitFor();
  const touch = await boris.context().newCDPSession(boris);
  const swipe = async (from: number, to: number) => {
    // `touchEnd` has no place, which gives an empty `touchPoints` list: no finger is left on the
    // screen.
    for (const [type, ...places] of [['touchStart', from], ['touchMove', to], ['touchEnd']] as const) {
      await touch.send('Input.dispatchTouchEvent', { type, touchPoints: places.map((x) => ({ x, y: 400 })) });
    }
  };
  expect(await tileOf(boris, 'Anna').count()).toBe(1);

  // The refusal is set up before the camera goes on, because the new video is what makes Boris
  // subscribe. With `count: 1` a later attempt gets through.
  await service.control('refuseMedia', { what: 'subscribe', count: 1, participantId: await idOf(boris) });
  await anna.getByTestId('Camera').click();
  // Without waiting for the logged refusal, zero frames could just mean that the video had not
  // come yet.
  await expect.poll(() => said(boris, 'RoomCall: Error subscribe media')).toBe(1);
  expect(await framesOf(boris, 'Anna')).toBe(0);
  await swipe(300, 100);
  await tileOf(boris, 'Anna').waitFor({ state: 'detached' });
  // Quick turns there and back count as none.
  await boris.waitForTimeout(200);
  await swipe(100, 300);
  await expect.poll(() => framesOf(boris, 'Anna')).toBeGreaterThan(0);
});
