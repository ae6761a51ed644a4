/*
 * Each check drives a participant's microphone and camera through toggles, refusals, broken
 * connections, unplugging and changed permissions, and compares the result with what the page's
 * global room holds. Small readers run inside the page and bring back plain values, which are
 * mostly polled because devices and connections settle later. Producer ids tell whether a
 * publication went on or was replaced. Where the browser's own devices are not enough, an init
 * script wraps getUserMedia or the user agent before the app loads.
 */
import type { Page } from 'playwright-core';
import { check, expect, idOf, join, leave, waitForCall } from '../support/visitor.ts';

/** What the participant's devices do, as the page and its media client have it. */
const devicesOf = (page: Page) =>
  page.evaluate(() => {
    const { participantStore } = room!.rootStore;
    // Whether a device is on comes from the store's flag, the rest from its track, so a
    // disagreement between them shows. Without a track, isSent is false and capture is undefined.
    const describe = (track: typeof participantStore.cameraTrack, isDisabled: boolean) => ({
      isOn: !isDisabled,
      isSent: Boolean(track?.isPublished && !track.isPaused),
      capture: track?.mediaStreamTrack.readyState,
    });
    return {
      microphone: describe(participantStore.microphoneTrack, participantStore.isAudioDisabled),
      camera: describe(participantStore.cameraTrack, participantStore.isVideoDisabled),
    };
  });
/**
 * Only plain fields are picked, as live producers can't leave the page. An unchanged id means the
 * same publication.
 */
const producersOf = (page: Page) =>
  page.evaluate(() => room!.myPeer!.enginePeer.producers.map(({ id, label, paused }) => ({ id, label, paused })));
const errorsOf = (page: Page) =>
  page.evaluate(() => {
    const { microphoneError, cameraError } = room!.rootStore.participantStore.deviceStore;
    return [microphoneError, cameraError];
  });
/**
 * Resolves to what the store's method returns: the checks below expect true for a switch that
 * worked, also for switching off, and false for a device that could not be opened.
 */
const toggle = (page: Page, device: 'microphone' | 'camera') =>
  page.evaluate((device) => {
    const { participantStore } = room!.rootStore;
    return device === 'camera'
      ? participantStore.toggleCameraWithoutThrottle()
      : participantStore.toggleMicrophone('button');
  }, device);

const on = { isOn: true, isSent: true, capture: 'live' };

check('devices go off and on within one publication, and a camera that is off does not run', async ({ enter }) => {
  const [anna, boris] = [await enter('Anna', { hasDevices: true }), await enter('Boris')];
  await expect.poll(() => devicesOf(anna), { timeout: 5000 }).toEqual({ microphone: on, camera: on });
  const published = await producersOf(anna);
  // Sorted, because either device may be published first.
  expect(published.map(({ label }) => label).toSorted()).toEqual(['camera', 'microphone']);
  const seenByBoris = () => boris.evaluate(() => room!.participantsWithActiveCameraPublishers.length);
  await expect.poll(seenByBoris).toBe(1);

  for (const device of ['camera', 'microphone'] as const) expect(await toggle(anna, device)).toBe(true);
  // The microphone's capture is left open here, whereas the camera's must have ended, so that it
  // doesn't run while off.
  expect(await devicesOf(anna)).toMatchObject({
    microphone: { isOn: false, isSent: false },
    camera: { isOn: false, isSent: false, capture: 'ended' },
  });
  await expect.poll(seenByBoris).toBe(0);

  for (const device of ['camera', 'microphone'] as const) expect(await toggle(anna, device)).toBe(true);
  expect(await devicesOf(anna)).toEqual({ microphone: on, camera: on });
  // Equal ids show that both devices came back within their first publications, and equal paused
  // values that they are sent as before.
  expect(await producersOf(anna)).toEqual(published);
});

check('a microphone that opens slowly and is clicked twice ends muted, with one publication', async ({ enter }) => {
  const anna = await enter('Anna', {
    prepare: (page) =>
      page.addInitScript(() => {
        // getUserMedia works only when called on its mediaDevices, so the original is bound before
        // it is replaced.
        const capture = navigator.mediaDevices?.getUserMedia.bind(navigator.mediaDevices);
        if (!capture) return;
        navigator.mediaDevices.getUserMedia = async (wanted) => {
          await new Promise((resolve) => setTimeout(resolve, 2000));
          return capture(wanted);
        };
      }),
  });
  // Both calls go out together, so the second arrives while the first still waits its two seconds
  // for the capture.
  expect(await Promise.all([toggle(anna, 'microphone'), toggle(anna, 'microphone')])).toEqual([true, true]);
  // The array must match in length too: a second producer would fail here, as would one that is
  // not paused.
  expect(await producersOf(anna)).toMatchObject([{ label: 'microphone', paused: true }]);
  expect((await devicesOf(anna)).microphone).toMatchObject({ isOn: false, isSent: false });
});

check('devices that are refused say why, with a warning, and the call goes on', async ({ enter }) => {
  // Boris brings devices so that there is something for Anna to receive at the end.
  const [anna] = [await enter('Anna'), await enter('Boris', { hasDevices: true })];
  // Replaced only once she is in the call, so the refusal meets the toggles and not her entry.
  await anna.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () =>
      Promise.reject(new DOMException('Permission denied', 'NotAllowedError'));
  });
  expect([await toggle(anna, 'microphone'), await toggle(anna, 'camera')]).toEqual([false, false]);
  expect(await errorsOf(anna)).toEqual(['Permission denied', 'Permission denied']);
  // The level of a log line is what stands before its first colon.
  const levels = () => anna.log.filter((line) => line.includes('Permission denied')).map((line) => line.split(':')[0]);
  // Each of the two refusals is expected to leave two warnings, and none of the four may be of
  // another level.
  await expect.poll(levels).toEqual(['warning', 'warning', 'warning', 'warning']);
  for (const device of ['Microphone', 'Camera']) {
    await anna.getByTestId(device).click();
    // A click takes it away, and the next one needn't wait.
    await anna.getByText(`Could not access ${device.toLowerCase()}`).click();
  }
  // Boris's sound still arrives, so the refusals did not end Anna's call.
  await expect.poll(() => anna.evaluate(() => room!.roomAudioTracks.length), { timeout: 10_000 }).toBe(1);
});

check('a device that is gone when it is asked for leaves an error', async ({ enter }) => {
  const anna = await enter('Anna');
  // No device has this id, so opening it can't succeed.
  await anna.evaluate(() => {
    const { deviceStore } = room!.rootStore.participantStore;
    return Promise.all([deviceStore.setCurrentAudioDevice('gone'), deviceStore.setCurrentVideoDevice('gone')]);
  });
  expect([await toggle(anna, 'microphone'), await toggle(anna, 'camera')]).toEqual([false, false]);
  // Here the store holds the error's standard name, where a refusal leaves the message,
  // "Permission denied".
  expect(await errorsOf(anna)).toEqual(['OverconstrainedError', 'OverconstrainedError']);
});

check('after a line that broke twice the devices are as the person last had them', async ({ enter, service }) => {
  // Lives in the test and is read by the socket's handler, so the second break can be armed at a
  // chosen moment.
  let willBreak = false;
  const anna = await enter('Anna', {
    hasDevices: true,
    prepare: (page) =>
      page.routeWebSocket(/\/channel/, (socket) => {
        const connection = socket.connectToServer();
        // With this handler in place, the page's messages go on only when sent by hand. Those of
        // the service have no handler and still pass by themselves.
        socket.onMessage((message) => {
          // Lets everything through until the break is armed and a message contains "publish" in
          // quotes. That message is dropped, and the line closes in the middle of the rejoin.
          if (!willBreak || !String(message).includes('"publish"')) return connection.send(message);
          // Disarmed before closing, so the next attempt to publish gets through.
          willBreak = false;
          void socket.close();
          void connection.close();
        });
      }),
  });
  await expect.poll(() => devicesOf(anna), { timeout: 5000 }).toEqual({ microphone: on, camera: on });
  // From here on, camera off and microphone on is what the person last had.
  await anna.evaluate(() => room!.rootStore.participantStore.disableVideo());
  const before = (await producersOf(anna)).find(({ label }) => label === 'microphone');

  // Armed before the rejoin is demanded, or the first publishing could slip through. The rejoin is
  // the first break, the closed socket the second.
  willBreak = true;
  await service.control('requireRejoin', { participantId: await idOf(anna) });
  // A microphone under a new id shows that it was published again. While there is no peer, the
  // list counts as empty and the polling goes on.
  const isBack = async () => {
    const producers = await anna.evaluate(() => room!.myPeer?.enginePeer.producers ?? []);
    return producers.some(({ id, label }) => label === 'microphone' && id !== before!.id);
  };
  await expect.poll(isBack, { timeout: 10_000 }).toBe(true);
  // Time for a camera to come back by mistake.
  await anna.waitForTimeout(500);
  expect(await devicesOf(anna)).toMatchObject({ microphone: on, camera: { isOn: false, isSent: false } });
});

/**
 * Runs in the page. There is a camera on each side, named after where it looks. Only one opens at a time, and each takes
 * a moment to close.
 */
function openOneCameraAtATime() {
  const { mediaDevices } = navigator;
  if (!mediaDevices) return;
  // Both originals are bound before they are replaced below. The cast restores the two types,
  // which map merges into one.
  const [list, capture] = [mediaDevices.enumerateDevices, mediaDevices.getUserMedia].map((ask) =>
    ask.bind(mediaDevices),
  ) as [MediaDevices['enumerateDevices'], MediaDevices['getUserMedia']];
  let camera: MediaStreamTrack | undefined;
  // With -Infinity the time since the last closing is infinite, so the first opening never has to
  // wait.
  let closedAt = -Infinity;
  globalThis.openedSides = [];
  mediaDevices.enumerateDevices = async () => [
    ...(await list()).filter(({ kind }) => kind !== 'videoinput'),
    ...['user', 'environment'].map((side) => {
      const device = { deviceId: side, groupId: side, kind: 'videoinput', label: side } as const;
      return { ...device, toJSON: () => device };
    }),
  ];
  mediaDevices.getUserMedia = async (wanted) => {
    if (!wanted?.video) return capture(wanted);
    // A camera counts as held while it is live and for 600 ms after its stop. Closed at 1000 and
    // asked for at 1500 it is refused, at 1600 it opens.
    const isHeld = camera?.readyState === 'live' || performance.now() - closedAt < 600;
    if (isHeld) throw new DOMException('Could not start video source', 'NotReadableError');
    // The wanted side is dropped, since the browser's own camera may not be able to satisfy it.
    const stream = await capture({ ...wanted, video: true });
    // Object() also accepts video: true, where both fields are then undefined.
    const { facingMode, deviceId } = Object(wanted.video) as MediaTrackConstraints;
    // As JSON, a plain string, a list, { exact } and { ideal } can all be searched alike.
    // facingMode goes before deviceId; when neither is given the text is "[null]", which means the
    // front.
    const side = JSON.stringify([facingMode ?? deviceId]).includes('environment') ? 'environment' : 'user';
    camera = stream.getVideoTracks()[0]!;
    // The track has to report the side it pretends to show, which the check reads back.
    camera.getSettings = () => ({ deviceId: side, facingMode: side });
    const stop = camera.stop.bind(camera);
    camera.stop = () => {
      // The time is taken before the real stop, after which the track is no longer live. A
      // repeated stop therefore doesn't prolong the wait.
      if (camera?.readyState === 'live') closedAt = performance.now();
      stop();
    };
    // Refused requests have thrown by now, so the list holds only sides that were really opened.
    openedSides.push(side);
    return stream;
  };
}

declare global {
  var openedSides: string[];
}

check('a phone that opens one camera at a time shows what is behind it', async ({ enter }) => {
  const prepare = (page: Page) => page.addInitScript(openOneCameraAtATime);
  const anna = await enter('Anna', { isPhone: true, hasDevices: true, prepare });
  await expect.poll(() => devicesOf(anna)).toEqual({ microphone: on, camera: on });
  // The whole path through the menus is walked for each choice.
  const press = async (side: string) => {
    for (const id of ['user-drop-down', 'change-device', 'camera-menu', `camera-${side}-menu-item`]) {
      await anna.getByTestId(id).click();
    }
  };
  await press('back');
  const side = () =>
    anna.evaluate(() => room!.rootStore.participantStore.cameraTrack?.mediaStreamTrack.getSettings().facingMode);
  // Reaching the back camera takes closing the front one and outlasting its 600 ms, as an earlier
  // request is refused.
  await expect.poll(side).toBe('environment');
  expect((await devicesOf(anna)).camera).toEqual(on);

  await press('off');
  await expect.poll(async () => (await devicesOf(anna)).camera).toMatchObject({ isOn: false });
  // Forgets the earlier openings, so that the last expectation sees only what "front" caused.
  await anna.evaluate(() => void (openedSides.length = 0));
  await press('front');
  await expect.poll(async () => (await devicesOf(anna)).camera).toEqual(on);
  // A set, because the front may be opened more than once. The back, used last before the camera
  // went off, must not be opened on the way.
  expect(new Set(await anna.evaluate(() => openedSides))).toEqual(new Set(['user']));
});

check('an unplugged camera is off and gone', async ({ enter }) => {
  const anna = await enter('Anna', { hasDevices: true });
  await expect.poll(() => devicesOf(anna), { timeout: 5000 }).toEqual({ microphone: on, camera: on });
  await anna.evaluate(() => {
    const { mediaStreamTrack } = room!.rootStore.participantStore.cameraTrack!;
    // stop() ends a track without firing "ended", which a real unplugging does fire, so the event
    // is sent by hand.
    mediaStreamTrack.stop();
    mediaStreamTrack.dispatchEvent(new Event('ended'));
  });
  await expect.poll(() => producersOf(anna)).toMatchObject([{ label: 'microphone' }]);
  // An undefined capture means that the store has no camera track any more, unlike a camera
  // switched off, whose track remains as "ended".
  expect((await devicesOf(anna)).camera).toEqual({ isOn: false, isSent: false, capture: undefined });
});

check('a camera that was forbidden stays off when it is allowed again', async ({ enter }) => {
  const anna = await enter('Anna', { isOwner: true, hasDevices: true });
  await expect.poll(() => devicesOf(anna), { timeout: 5000 }).toEqual({ microphone: on, camera: on });
  const off = { isOn: false, isSent: false, capture: 'ended' };
  await anna.evaluate(() => room!.myPeer!.enginePeer.removeProducePermission('camera'));
  await expect.poll(async () => (await devicesOf(anna)).camera).toEqual(off);
  await anna.evaluate(() => room!.myPeer!.enginePeer.addProducePermission('camera'));
  // Without this wait the next line could pass merely because the permission had not returned yet.
  await anna.waitForFunction(() => room!.myPeer!.hasCameraPermission);
  expect((await devicesOf(anna)).camera).toEqual(off);
  // Staying off is no lock: the person can still turn it on.
  expect(await toggle(anna, 'camera')).toBe(true);
});

/** The page believes that it runs on this. */
const pretend = (userAgent: string) => (page: Page) =>
  page.addInitScript((userAgent) => {
    // userAgent is a getter on the prototype, so it is replaced there. The string comes in as an
    // argument because an init script can't see the test's variables.
    Object.defineProperty(Navigator.prototype, 'userAgent', { get: () => userAgent });
  }, userAgent);

check('on Android a muted microphone is ready before the person speaks', async ({ enter }) => {
  const userAgent = 'Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 Chrome/126.0.0.0 Mobile Safari/537.36';
  const anna = await enter('Anna', { prepare: pretend(userAgent), isPhone: true });
  // A handle keeps hold of the track object in the page, so that a later check can compare
  // identity and not just equal values.
  const find = () => anna.evaluateHandle(() => room!.rootStore.participantStore.microphoneTrack);
  const isStill = async (track: Awaited<ReturnType<typeof find>>) =>
    anna.evaluate(([one, other]) => one === other, [track, await find()]);
  const isReady = async () => (await devicesOf(anna)).microphone;
  // Nobody has clicked, yet the capture is live while nothing is sent.
  await expect.poll(isReady).toEqual({ isOn: false, isSent: false, capture: 'live' });
  const first = await find();
  // Applying the state again brings another track, and that one must be ready as well.
  await anna.evaluate(() => room!.rootStore.participantStore.applyMediaDevicesState());
  await expect.poll(() => isStill(first)).toBe(false);
  await expect.poll(isReady).toEqual({ isOn: false, isSent: false, capture: 'live' });

  const before = await find();
  await toggle(anna, 'microphone');
  expect((await devicesOf(anna)).microphone).toEqual(on);
  // The waiting track itself is sent, so the first words don't wait for a new capture.
  expect(await isStill(before)).toBe(true);

  await leave(anna);
  await expect.poll(async () => (await devicesOf(anna)).microphone).toMatchObject({ isOn: false, isSent: false });
});

check('on an iPhone the call takes over the microphone of the level meter', async ({ visit }) => {
  const userAgent =
    'Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) AppleWebKit/605.1.15 Version/17.5 Mobile/15E148 Safari/604.1';
  // Only visits and doesn't join yet, so that the level meter is the first to open the microphone.
  const anna = await visit({ prepare: pretend(userAgent), isPhone: true });
  await anna.getByTestId('microphone').click();
  await anna.waitForFunction(() => room!.rootStore.participantStore.deviceStore.micAudioTrack);
  // The handle points to the wrapper, whose mediaStreamTrack may change underneath it. The check
  // relies on both: the wrapper must stay and the inner id must change.
  const metered = await anna.evaluateHandle(() => room!.rootStore.participantStore.deviceStore.micAudioTrack!);
  const soundOf = () => metered.evaluate(({ mediaStreamTrack }) => mediaStreamTrack.id);
  const captured = await soundOf();
  await join(anna, 'Anna');
  await waitForCall(anna);
  await expect.poll(async () => (await devicesOf(anna)).microphone, { timeout: 10_000 }).toEqual(on);
  expect(await metered.evaluate((track) => track === room!.rootStore.participantStore.microphoneTrack)).toBe(true);
  // Without its noise it is another sound, and the meter goes on with that one.
  await expect.poll(soundOf).not.toBe(captured);
  const level = () => anna.evaluate(() => room!.rootStore.participantStore.deviceStore.microphoneAudioLevel);
  // Waits for a quiet moment and then a loud one, which shows that the meter is still moving. The
  // short interval of 20 ms keeps a brief beep from falling between two looks.
  for (const isLoud of [false, true]) await expect.poll(async () => (await level()) > 0, { interval: 20 }).toBe(isLoud);
});

check('who speaks after a click is heard hardly later than who speaks on', async ({ enter }) => {
  const anna = await enter('Anna', {
    hasDevices: true,
    prepare: (page) =>
      page.addInitScript(() => {
        // The browser's fake microphone only beeps now and then.
        if (!navigator.mediaDevices) return;
        const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
        navigator.mediaDevices.getUserMedia = async (wanted) => {
          // Only requests for sound alone get the tone; others go to the browser.
          if (!wanted?.audio || wanted.video) return capture(wanted);
          const context = new AudioContext();
          const [tone, voice] = [context.createOscillator(), context.createGain()];
          const output = context.createMediaStreamDestination();
          tone.connect(voice).connect(output);
          tone.start();
          // A new gain is 1, so the tone sounds from the start until the first "pause".
          addEventListener('speak', () => (voice.gain.value = 1));
          addEventListener('pause', () => (voice.gain.value = 0));
          return output.stream;
        };
      }),
  });
  const boris = await enter('Boris');
  await expect.poll(() => boris.evaluate(() => room!.roomAudioTracks.length), { timeout: 10_000 }).toBe(1);

  /** How long it takes until Boris hears what begins in silence, in milliseconds. */
  const delayOf = async (begin: () => void) => {
    // Lets the sound from before fade out, or the listener would take it for the beginning.
    await boris.waitForTimeout(500);
    // Deliberately not awaited: Boris has to be listening before Anna begins.
    const heardAt = boris.evaluate(async () => {
      const context = new AudioContext();
      const analyser = context.createAnalyser();
      context.createMediaStreamSource(new MediaStream([room!.roomAudioTracks[0]!.track])).connect(analyser);
      const samples = new Float32Array(analyser.fftSize);
      for (;;) {
        analyser.getFloatTimeDomainData(samples);
        // Anything beyond 0.05 counts as sound, which leaves room for faint noise. The loop looks
        // every 5 ms, so the result is about that coarse.
        if (samples.some((sample) => Math.abs(sample) > 0.05)) return Date.now();
        await new Promise((resolve) => setTimeout(resolve, 5));
      }
    });
    await boris.waitForTimeout(500);
    // The function travels as source text and so can't use variables of the test. The comma takes
    // the time right after it was called, in the same evaluation, without waiting for a promise it
    // started.
    const begunAt = await anna.evaluate(`(${String(begin)})(), Date.now()`);
    return (await heardAt) - Number(begunAt);
  };

  await anna.evaluate(() => dispatchEvent(new Event('pause')));
  const speaking = await delayOf(() => dispatchEvent(new Event('speak')));
  // Mutes while the tone goes on, so that the second measurement depends on the click alone.
  await toggle(anna, 'microphone');
  const clicking = await delayOf(() => void room!.rootStore.participantStore.toggleMicrophone('button'));
  // A result of zero or less would mean that Boris heard something before it began.
  expect(speaking).toBeGreaterThan(0);
  // Compared with each other, the two measurements share the delay of the line, and what remains
  // is the cost of unmuting.
  expect(clicking - speaking).toBeLessThan(200);
});
