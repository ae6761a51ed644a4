/*
 * Checks the media client in real browser pages against the service. The `enter` fixture opens a
 * page, loads the global `call` into it and joins with a token that the service made. The checks
 * then steer `call` from outside through evaluate, read the events it has gathered, and cause
 * trouble through service.control or directly on service.hosted. Functions given to evaluate run
 * in the page, so values from here must be passed as arguments. Events arrive with a delay, hence
 * the polling; a plain expectation stands where the event must already be there.
 */
import type { Page } from 'playwright-core';
import type { Admission } from '../../service/media/signaling.ts';
import { check as base, expect } from '../support/check.ts';
import { admit, loadCall } from './person.ts';

const check = base.extend('enter', async ({ open, service }) => {
  // The id serves as the display name as well, so events and picture keys can be foretold from it.
  return async (participantId: string, fields: Partial<Admission> = {}) => {
    const page = await open('/v1/health');
    await loadCall(page);
    const token = service.hosted.media.createJoinToken(admit(participantId, fields));
    await page.evaluate(([token, name]) => call.join(token!, { name }), [token, participantId]);
    return page;
  };
});

/**
 * This is the whole list since the page loaded. toContain is therefore satisfied by an old event,
 * and a repeated one has to be counted.
 */
const eventsOf = (page: Page) => page.evaluate(() => call.events);
const publish = (page: Page, label: 'camera' | 'microphone') => page.evaluate((label) => call.publish(label), label);

check('two people hear and see each other until one leaves', async ({ enter }) => {
  const pages = { anna: await enter('anna'), boris: await enter('boris') };
  for (const [speaker, listener] of [
    ['anna', 'boris'],
    ['boris', 'anna'],
  ] as const) {
    await publish(pages[speaker], 'microphone');
    await publish(pages[speaker], 'camera');
    await expect.poll(() => eventsOf(pages[listener]), { timeout: 5000 }).toContain(`speaker ${speaker}`);
    // The fake microphones beep alike: only a single one can be the speaker.
    await pages[speaker].evaluate(() => call.own('microphone').pause());

    const framesOf = () => pages[listener].evaluate((key) => call.picture(key).frames, `${speaker}/camera`);
    // A picture that has arrived stays still until it is unmuted: no frame may have been shown
    // before the next line.
    expect(await framesOf()).toBe(0);
    await pages[listener].evaluate((key) => call.track(key).unmute(), `${speaker}/camera`);
    await expect.poll(framesOf).toBeGreaterThan(5);
  }

  const { anna, boris } = pages;
  // The preview camera is a third capture that is never published, and leaving the call must not
  // stop it.
  await anna.evaluate(async () => {
    await call.client.createCameraVideoTrack({ video: {}, isPreview: true });
    await call.client.leave();
  });
  const captures = await anna.evaluate(() => call.captured.map(({ readyState }) => readyState));
  // The order is that of capturing: microphone, camera, preview.
  expect(captures, 'only the preview goes on').toEqual(['ended', 'ended', 'live']);
  await expect.poll(() => eventsOf(boris), { timeout: 2000 }).toContain('peer-left anna');
  // The list of peers includes oneself, so one entry is left and not none.
  expect(await boris.evaluate(() => call.client.peers.map(({ id }) => id))).toEqual(['boris']);
});

check('another layer is another picture', async ({ enter, service }) => {
  const [anna, boris] = [await enter('anna'), await enter('boris')];
  await publish(anna, 'camera');
  await expect.poll(() => eventsOf(boris)).toContain('track-start camera anna');

  const widthOf = () => boris.evaluate(() => call.picture('anna/camera').width);
  await boris.evaluate(() => call.track('anna/camera').unmute());
  // Unasked, the lowest layer comes. Layers 0, 1 and 2 are 320, 640 and 1280 pixels wide here.
  await expect.poll(widthOf).toBe(320);
  await boris.evaluate(() => call.track('anna/camera').requestVideoPreferredLayers({ spatialLayer: 2 }));
  await expect.poll(widthOf, { timeout: 10_000 }).toBe(1280);
  await boris.evaluate(() => call.track('anna/camera').requestVideoPreferredLayers({ spatialLayer: 1 }));
  await expect.poll(widthOf, { timeout: 10_000 }).toBe(640);

  await service.control('refuseMedia', { what: 'layer', count: 1 });
  const ask = () => boris.evaluate(() => call.track('anna/camera').requestVideoPreferredLayers({ spatialLayer: 0 }));
  await expect(ask()).rejects.toThrow('refused');
  // The same request must work the second time: a refused layer may not be taken for one already
  // set, or the repetition would change nothing.
  await ask();
  expect(await boris.evaluate(() => call.track('anna/camera').consumer.currentSpatialLayer)).toBe(0);

  // The page is closed without leaving the call, and the others must hear of it just as quickly.
  await anna.close();
  await expect.poll(() => eventsOf(boris), { timeout: 2000 }).toContain('peer-left anna');
});

/** Runs in the page. */
const takeAgain = async () => {
  // Leaves out oneself and takes the first publication of the others, so everybody must have
  // published before this runs.
  const cameras = call.client.peers.flatMap((peer) =>
    peer.isMe ? [] : { peer, id: peer.publishedMedia[0]!.producerId },
  );
  // The peers are handled at the same time, but for each one the dropping is finished before the
  // taking begins.
  await Promise.all(
    cameras.map(async ({ peer, id }) => {
      await peer.unsubscribe(id);
      await peer.subscribe(id);
    }),
  );
};

check('everybody drops and takes every camera at once, and all pictures go on', async ({ enter }) => {
  const ids = ['anna', 'boris', 'vera'];
  const pages = await Promise.all(ids.map((id) => enter(id)));
  await Promise.all(pages.map((page) => publish(page, 'camera')));
  // The smallest count stands for all: with 40, 38 and 0 frames the answer is 0, so a single
  // frozen picture is noticed.
  const framesOf = (page: Page) =>
    page.evaluate((ids) => Math.min(...ids.map((id) => call.picture(`${id}/camera`).frames)), ids);
  for (const page of pages) {
    await expect
      .poll(async () => (await eventsOf(page)).filter((event) => event.startsWith('track-start')))
      .toHaveLength(3);
  }
  // Within a turn the three pages overlap, but the next turn waits until all are done.
  for (let turn = 0; turn < 3; turn += 1) await Promise.all(pages.map((page) => page.evaluate(takeAgain)));
  for (const page of pages) {
    // Counted after the last turn, so pictures have to move now and not just have moved earlier.
    const before = await framesOf(page);
    await expect.poll(() => framesOf(page), { timeout: 10_000 }).toBeGreaterThan(before + 5);
  }
});

check('a camera that is switched off gives its device back and comes back by itself', async ({ enter }) => {
  const [anna, boris] = [await enter('anna'), await enter('boris')];
  await publish(anna, 'camera');
  await expect.poll(() => eventsOf(boris)).toContain('track-start camera anna');
  await boris.evaluate(() => call.track('anna/camera').unmute());

  await anna.evaluate(() => call.own('camera').pause());
  // Pausing a camera stops the capture itself, so the device is free. This is read at once,
  // without polling.
  expect(await anna.evaluate(() => call.captured.map(({ readyState }) => readyState))).toEqual(['ended']);
  await expect.poll(() => eventsOf(boris)).toContain('track-paused camera anna');

  await anna.evaluate(() => call.own('camera').resume());
  const framesOf = () => boris.evaluate(() => call.picture('anna/camera').frames);
  // Boris does not unmute again: the picture has to go on by itself once the camera is back.
  const before = await framesOf();
  await expect.poll(framesOf).toBeGreaterThan(before + 5);
  // The first start came from publishing, the second from resuming, which announces the track
  // anew.
  expect((await eventsOf(anna)).filter((event) => event === 'track-start camera anna')).toHaveLength(2);
});

check('a join token is believed only when the service made it', async ({ open, service }) => {
  const page = await open('/v1/health');
  await loadCall(page);
  const token = service.hosted.media.createJoinToken(admit('anna'));
  const [header, , signature] = token.split('.');
  // The payload is replaced while header and signature stay. The expiry lies centuries ahead, so
  // the refusal cannot come from an outdated token.
  const forged = Buffer.from(JSON.stringify({ ...admit('boris'), type: 'media-join', sub: 'boris', exp: 9e9 }));

  const join = (token: string) => page.evaluate((token) => call.join(token), token);
  await expect(join(`${header}.${forged.toString('base64url')}.${signature}`)).rejects.toThrow('unauthorized');
  expect(await eventsOf(page)).toEqual(['reject-unauthorized']);
  // The refused attempt must not spoil the client: the same page joins with the genuine token.
  await join(token);
  expect(await page.evaluate(() => call.client.id)).toBe('anna');
});

check('a lost network brings the call back, with what happened meanwhile', async ({ enter, service }) => {
  const [anna, boris] = [await enter('anna'), await enter('boris')];
  // Boris is cut off first, so the new name and the microphone fall into the gap and have to be
  // made up for.
  await service.control('loseMedia', { participantId: 'boris' });
  await anna.evaluate(() => call.client.updateAppData({ name: 'Anna B.' }));
  await publish(anna, 'microphone');

  await expect.poll(() => eventsOf(boris)).toContain('connection-restored');
  await expect.poll(() => eventsOf(boris)).toContain('track-start microphone anna');
  expect(await eventsOf(boris)).toContain('app-data-updated Anna B. anna');
  // For the others a lost connection is not a departure.
  expect(await eventsOf(anna)).not.toContain('peer-left boris');
});

check.for(['notices', 'signals'])(
  '%s that went into a dead socket are told again',
  async (lost, { enter, service }) => {
    const [anna, boris] = [await enter('anna'), await enter('boris')];
    // Refusing the automatic subscription leaves it to be made below, when the socket is already
    // dead.
    await service.control('refuseMedia', { what: 'subscribe', count: 1 });
    await publish(anna, 'microphone');
    await expect.poll(() => eventsOf(boris)).toContain('refused microphone refused anna');

    // The service's own end of the connection, which can be tampered with because the service is
    // at hand in this process.
    const socket = service.hosted.media.channel('room').find('anna').socket!;
    // The signs of life that go to and fro get lost as well.
    const swallowed = new Promise<void>((resolve) => {
      // Nothing is sent to Anna any more, and the promise resolves when the notice of the new
      // consumer would have gone out.
      if (lost === 'notices') socket.send = (text: unknown) => void (/consumer-added/.test(String(text)) && resolve());
      else socket.removeAllListeners('message').on('message', (data) => /"signal"/.test(String(data)) && resolve());
    });
    // Only started, not awaited: the message has to be swallowed and the connection replaced while
    // this is under way.
    const subscribed = boris.evaluate(() => {
      const peer = call.client.peers.find(({ id }) => id === 'anna')!;
      return peer.subscribe(peer.producers[0]!.id);
    });
    await swallowed;
    // Dropping the connection makes Anna connect again, over a socket without the tampering. What
    // got lost must be repeated there for Boris to hear her.
    await service.control('loseMedia', { participantId: 'anna' });
    await subscribed;
    await expect.poll(() => eventsOf(boris)).toContain('speaker anna');
  },
);

check('the speaker is found on a machine that has slept since the page opened', async ({ enter }) => {
  const [anna, boris] = [await enter('anna'), await enter('boris')];
  await boris.evaluate(() => {
    // The original is kept aside, as a replacement that called Date.now would call itself without
    // end.
    const { now } = Date;
    // The wall clock runs an hour ahead while performance.now stays as it was, as after a sleep
    // that only the former has counted.
    Date.now = () => now() + 3_600_000;
  });
  await publish(anna, 'microphone');
  await expect.poll(() => eventsOf(boris)).toContain('speaker anna');
});

check('the service brings about what a media server does on its own', async ({ enter, service }) => {
  const anna = await enter('anna');
  const steer = (name: string, fields: object = {}) => service.control(name, { participantId: 'anna', ...fields });

  await steer('timeOutTransport', { reason: 'dtls' });
  await steer('requireRejoin');
  await steer('askForActivity', { time: 60_000 });
  await expect.poll(() => eventsOf(anna)).toContain('activity-required 60000');
  // Confirmed well within the minute, so this request ends as acquired. The next one gets 50 ms
  // and no answer, and expires.
  await anna.evaluate(() => call.client.confirmActivity());
  await steer('askForActivity', { time: 50 });
  await expect.poll(() => eventsOf(anna)).toContain('channel-activity-confirmation-expired');

  const bad = { level: 'bad', reasons: ['packet-loss'], score: 5 };
  const good = { level: 'good', reasons: [] };
  await steer('reportQuality', { report: { uplink: good, downlink: bad, device: good } });
  await expect.poll(() => anna.evaluate(() => call.client.networkQuality.downlink)).toEqual(bad);

  await steer('disconnectParticipant');
  await expect.poll(() => eventsOf(anna)).toContain('forced-disconnect');
  // Comparing the full list checks the order and that nothing else came: the quality report, for
  // one, leaves no event.
  expect(await eventsOf(anna)).toEqual([
    'channel-state-synced',
    'timeout dtls',
    'channel-rejoin-required',
    'activity-required 60000',
    'channel-activity-confirmation-acquired',
    'activity-required 50',
    'channel-activity-confirmation-expired',
    'forced-disconnect',
  ]);
});

check('a refused subscription and a hidden publication stay away until asked for again', async ({ enter, service }) => {
  const [anna, boris] = [await enter('anna'), await enter('boris')];
  // The refusal is limited to Boris and to one attempt, so later failures have another cause.
  await service.control('refuseMedia', { what: 'subscribe', count: 1, participantId: 'boris' });
  await publish(anna, 'microphone');
  await expect.poll(() => eventsOf(boris)).toContain('refused microphone refused anna');

  const subscribe = () =>
    boris.evaluate(async () => {
      // Looked up anew at each call among the producers of the peer, which still has an entry for
      // a publication that was refused or hidden.
      const peer = call.client.peers.find(({ id }) => id === 'anna')!;
      await peer.subscribe(peer.producers[0]!.id);
    });
  await service.control('hideProducer', { participantId: 'anna', label: 'microphone' });
  // Hidden is answered differently from refused: as if the publication did not exist.
  await expect(subscribe()).rejects.toThrow('not_found');
  await service.control('hideProducer', { participantId: 'anna', label: 'microphone', isHidden: false });
  await subscribe();
  // Not polled: when subscribe resolves, the event must already be in the list.
  expect(await eventsOf(boris)).toContain('track-start microphone anna');
});

check('the service closes a track and a call of 300 fits on one machine', async ({ enter, service }) => {
  const anna = await enter('anna');
  await publish(anna, 'microphone');
  await service.control('closeTrack', { participantId: 'anna', label: 'microphone' });
  await expect.poll(() => eventsOf(anna)).toContain('media-unpublished microphone anna');
  // Closing from the service's side has to free the microphone too, not just mark the track as
  // unpublished.
  expect(await anna.evaluate(() => [call.own('microphone').isPublished, call.captured[0]!.readyState])).toEqual([
    false,
    'ended',
  ]);

  // 299 and Anna herself make 300, since she is among her own peers.
  await service.control('addSimulatedPeople', { channelId: 'room', count: 299 });
  await expect.poll(() => anna.evaluate(() => call.client.peers.length)).toBe(300);
});
