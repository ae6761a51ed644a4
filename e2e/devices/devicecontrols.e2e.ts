/*
 * Checks how camera, microphone and speaker behave before a call, in the settings and after
 * joining, with the browser's fake devices. Init scripts wrap `navigator.mediaDevices` before the
 * page uses it: one records the opened tracks, others hide devices, hold captures back or let them
 * fail. The checks then compare three things that can drift apart: what the buttons show, what the
 * page's store holds and which tracks are really live. Events sent to the page, such as
 * "plugged-in" or "allowed", switch the wrapped devices from one state to the next.
 */
import type { Page } from 'playwright-core';
import { check as base, describe, expect, join, leave, waitForCall } from '../support/visitor.ts';

interface Door {
  /** Touch, and no capture of the screen. */
  isPhone?: boolean;
  /** Runs in the page before anything else. */
  prepare?: () => void;
}

/** `stand` brings somebody to the form before a call, where camera and microphone are chosen. */
const check = base.extend('stand', async ({ visit }) => {
  return async ({ isPhone, prepare }: Door = {}) => {
    const page = await visit({
      isPhone,
      prepare: async (page) => {
        await page.addInitScript(watchCaptures);
        if (prepare) await page.addInitScript(prepare);
      },
    });
    await page.getByTestId('camera').waitFor();
    // Waits for the list of devices, so that no check presses a button while the page is still
    // looking for them.
    await page.waitForFunction(() => room!.rootStore.participantStore.deviceStore.isDevicesLoaded);
    return page;
  };
});

/** Opening a device takes as long as it does in life. */
function watchCaptures() {
  const { mediaDevices } = navigator;
  // Browsers refuse getUserMedia when it is called without its object, hence the bind.
  const capture = mediaDevices.getUserMedia.bind(mediaDevices);
  globalThis.captures = [];
  mediaDevices.getUserMedia = async (constraints) => {
    await new Promise((resolve) => setTimeout(resolve, 150));
    // Without a gate this awaits undefined and goes straight on. The gate is read after the delay,
    // so it also holds a capture that began up to 150 ms before it was set.
    await globalThis.captureGate;
    const stream = await capture(constraints);
    // Tracks are added and not taken out when they stop. The length therefore tells how many were
    // ever opened since the page loaded, and readyState which of them still run.
    captures.push(...stream.getTracks());
    return stream;
  };
}

declare global {
  var captures: MediaStreamTrack[];
  /** Holds every capture back until a check opens it. */
  var captureGate: Promise<void> | undefined;
  // Set together with the gate: it is the resolve function of that promise.
  var openCaptureGate: () => void;
}

/**
 * Counts the tracks of one kind that nobody has stopped. A button may show "off" while the device
 * still runs, and this is what tells the difference.
 */
const liveCaptures = (page: Page, wanted: string) =>
  page.evaluate(
    (kind) => captures.filter((track) => track.kind === kind && track.readyState === 'live').length,
    wanted,
  );
const camera = (page: Page) => page.getByTestId('camera');
/**
 * Gives the attribute's text, so checks compare with 'true' and 'false' and not with booleans.
 */
const isPressed = (page: Page, id: string) => page.getByTestId(id).getAttribute('aria-pressed');
/**
 * What the store means to do with the camera after the join, which can differ from what the button
 * shows now.
 */
const isCameraWished = (page: Page) =>
  page.evaluate(() => room!.rootStore.participantStore.deviceStore.shouldEnableCameraAfterJoin);
/**
 * Returns once the camera is really on. The way "joined while it was opening" uses the bare click
 * instead, to get into the call before that.
 */
const turnCameraOn = async (page: Page) => {
  await camera(page).click();
  await expect.poll(() => isPressed(page, 'camera')).toBe('true');
};
const enterCall = async (page: Page) => {
  await join(page, 'Boris');
  await waitForCall(page);
};

describe('the call starts with the camera as the person saw it', () => {
  // The number is how many live video tracks are expected after the join, on the person's own page
  // and in the room as Anna sees it.
  const ways: [name: string, cameras: number, door: Door, act: (page: Page) => Promise<unknown>][] = [
    ['on', 1, {}, turnCameraOn],
    ['joined while it was opening', 1, {}, (page) => camera(page).click()],
    [
      'off again by its button',
      0,
      {},
      async (page) => {
        await turnCameraOn(page);
        await camera(page).click();
        await expect.poll(() => isPressed(page, 'camera')).toBe('false');
      },
    ],
    [
      "off again in a phone's menu",
      0,
      { isPhone: true },
      async (page) => {
        await turnCameraOn(page);
        await page.getByTestId('mobile-settings').click();
        await page.getByTestId('camera-menu').click();
        await page.getByTestId('camera-off-menu-item').click();
        await expect.poll(() => isPressed(page, 'camera')).toBe('false');
        await page.getByTestId('close-dialog').click();
        // The dialog has to be gone before the form behind it is used to join.
        await page.getByTestId('close-dialog').waitFor({ state: 'detached' });
      },
    ],
    [
      'seen in the settings only',
      0,
      {},
      async (page) => {
        await page.getByTestId('device-settings').click();
        await page.getByTestId('menu-item-Video').click();
        // Waits for the picture, so that the camera has been opened. Otherwise no live capture at
        // the end would prove nothing.
        await page.locator('dialog video').waitFor();
        await page.getByTestId('cancel').click();
        await expect.poll(() => liveCaptures(page, 'video')).toBe(0);
      },
    ],
  ];
  check.for(ways)('%s', async ([, cameras, door, act], { stand, enter }) => {
    const anna = await enter('Anna');
    const boris = await stand(door);
    await act(boris);
    await enterCall(boris);
    // The camera is started a moment after the join.
    await expect.poll(() => liveCaptures(boris, 'video')).toBe(cameras);
    // Where 0 is expected the poll above passes at its first look. The pause leaves time for a
    // camera that starts late, and the second count would find it.
    await boris.waitForTimeout(400);
    expect(await liveCaptures(boris, 'video')).toBe(cameras);
    // Anna is in the call from the beginning, so her page tells what was really sent and not just
    // what was opened.
    await expect.poll(() => anna.evaluate(() => room!.roomVideoTracks.length)).toBe(cameras);
  });

  check('turned on just before the settings show it, it stays on', async ({ stand }) => {
    const page = await stand();
    // `void` matters here: if the promise were returned, evaluate would wait for a gate that is
    // opened only further down.
    await page.evaluate(
      () => void (globalThis.captureGate = new Promise((open) => (globalThis.openCaptureGate = open))),
    );
    // This capture hangs at the gate while the settings open, so both the button and the picture
    // in the settings wait for the camera at the same time.
    await camera(page).click();
    await page.getByTestId('device-settings').click();
    await page.getByTestId('menu-item-Video').click();
    await page.getByText('Video settings').waitFor();
    await page.evaluate(() => openCaptureGate());
    await page.locator('dialog video').waitFor();
    await page.getByTestId('cancel').click();
    await page.getByTestId('save').waitFor({ state: 'detached' });
    // The settings must let go of just what they themselves opened. The camera was turned on by
    // its button before them, so Cancel leaves it on.
    expect(await isPressed(page, 'camera')).toBe('true');
    expect(await isCameraWished(page)).toBe(true);
  });

  check('failed and started again by the settings, it goes off with them', async ({ stand }) => {
    const page = await stand();
    await turnCameraOn(page);
    await page.getByTestId('device-settings').click();
    await page.getByTestId('menu-item-Video').click();
    // The error stops the camera that the button had started. Taking it back makes the settings
    // open the camera anew for their picture, and it then ends with them.
    await page.evaluate(() => room!.rootStore.participantStore.deviceStore.setCameraError('DeviceIsBusy'));
    await expect.poll(() => liveCaptures(page, 'video')).toBe(0);
    await page.evaluate(() => room!.rootStore.participantStore.deviceStore.resetCameraError());
    await page.locator('dialog video').waitFor();
    await page.getByTestId('cancel').click();
    await expect.poll(() => liveCaptures(page, 'video')).toBe(0);
    // Both are compared in one go, so a failure shows the button and the wish side by side.
    expect([await isPressed(page, 'camera'), await isCameraWished(page)]).toEqual(['false', false]);
  });

  check('left on in the call before, it is off at the next door', async ({ stand }) => {
    const page = await stand();
    await turnCameraOn(page);
    await enterCall(page);
    await expect.poll(() => liveCaptures(page, 'video')).toBe(1);
    await leave(page);
    // Leaving has to be finished before the next address is opened, or the two navigations would
    // get in each other's way.
    await page.waitForURL(({ pathname }) => !pathname.startsWith('/room/'));
    // A full load starts the page's script anew, so what it still knows of the camera can only
    // come from what was stored.
    await page.goto('/room/demo');
    await camera(page).waitFor();
    expect(await isPressed(page, 'camera')).toBe('false');
    expect(await isCameraWished(page)).toBe(false);
  });
});

check('a device that another program held goes on at the next press', async ({ stand }) => {
  const page = await stand();
  // Until "devices-are-free" each capture fails as browsers do when a device cannot be started.
  // `capture` is the recording function that `stand` installed, so after the event the opened
  // tracks are counted again.
  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    const capture = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async () => {
      throw new DOMException('Could not start the source', 'NotReadableError');
    };
    addEventListener('devices-are-free', () => (mediaDevices.getUserMedia = capture));
  });
  const errorOf = (device: 'camera' | 'microphone') =>
    page.evaluate((device) => room!.rootStore.participantStore.deviceStore[`${device}Error`], device);
  // Both devices are made to fail before the event, so each has an error behind it when it is
  // pressed again.
  for (const device of ['microphone', 'camera'] as const) {
    await page.getByTestId(device).click();
    await expect.poll(() => errorOf(device)).toBe('Could not start the source');
  }

  await page.evaluate(() => dispatchEvent(new Event('devices-are-free')));
  for (const device of ['microphone', 'camera']) {
    await page.getByTestId(device).click();
    await expect.poll(() => isPressed(page, device)).toBe('true');
  }
  // A pressed button alone would not do: there must be a live audio track, whose label is then not
  // empty.
  await expect.poll(() => heard(page)).not.toBe('');
});

check('a camera that is still opening when its picture is closed goes off', async ({ stand }) => {
  const page = await stand();
  await page.getByTestId('device-settings').click();
  // The sections change faster than a camera opens, which takes at least 150 ms here, so a picture
  // can be closed while its capture is still under way.
  for (const section of ['Video', 'Audio', 'Video']) await page.getByTestId(`menu-item-${section}`).click();
  await page.locator('dialog video').waitFor();
  await page.getByTestId('menu-item-Audio').click();
  await expect.poll(() => liveCaptures(page, 'video')).toBe(0);

  await page.getByTestId('menu-item-Video').click();
  await page.getByTestId('cancel').click();
  // More than one capture must have come in over the whole check; a count of live tracks alone
  // could not tell a stopped camera from one that was not opened.
  await expect.poll(() => page.evaluate(() => captures.length)).toBeGreaterThan(1);
  // Longer than the 150 ms that watchCaptures adds, so a capture begun just before Cancel has
  // arrived by the time of the last count.
  await page.waitForTimeout(500);
  expect(await liveCaptures(page, 'video')).toBe(0);
});

check(
  "a headset that comes while a phone's menu is open appears in it, and no device is opened for that",
  async ({ stand }) => {
    const page = await stand({
      isPhone: true,
      // The second microphone is filtered out of the list until `isPlugged` exists in the page.
      prepare: () => {
        const { mediaDevices } = navigator;
        const list = mediaDevices.enumerateDevices.bind(mediaDevices);
        mediaDevices.enumerateDevices = async () =>
          (await list()).filter(({ label }) => 'isPlugged' in globalThis || label !== 'Fake Audio Input 2');
      },
    });
    await page.getByTestId('mobile-settings').click();
    await page.getByTestId('mic-menu').click();
    await page.getByText('Fake Audio Input 1').waitFor();
    const opened = await page.evaluate(() => captures.length);
    // No devicechange event goes with it, so the open menu has to list the devices again by
    // itself.
    await page.evaluate(() => Object.assign(globalThis, { isPlugged: true }));
    await page.getByText('Fake Audio Input 2').click();
    await expect.poll(() => page.locator('li[data-selected="1"][id]').textContent()).toBe('Fake Audio Input 2');
    // The new microphone was chosen as well as shown, and still the number of opened tracks is the
    // same as before.
    expect(await page.evaluate(() => captures.length)).toBe(opened);
  },
);

/** Runs in the page: there is no device of the kind until "plugged-in", and the browser hides it until it is opened. */
function missDevice(kind: 'audio' | 'video') {
  const { mediaDevices } = navigator;
  // A page without a secure origin, such as the blank one at the start, has no mediaDevices. Init
  // scripts run there too and would throw.
  if (!mediaDevices) return;
  // Goes one way: "missing" until "plugged-in", "hidden" until the device is opened, then "known".
  // Devices of the other kind are listed as they are throughout.
  let state: 'missing' | 'hidden' | 'known' = 'missing';
  const list = mediaDevices.enumerateDevices.bind(mediaDevices);
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.enumerateDevices = async () => {
    const devices = await list();
    if (state === 'known') return devices;
    const others = devices.filter((device) => device.kind !== `${kind}input`);
    // Before access is granted browsers tell only that there is such a device, with an empty id
    // and name.
    const hidden = { kind: `${kind}input`, deviceId: '', groupId: '', label: '' } as MediaDeviceInfo;
    return state === 'hidden' ? [...others, hidden] : others;
  };
  globalThis.asked = [];
  mediaDevices.getUserMedia = async (wanted) => {
    // Noted before the outcome is known, so a request that fails counts as well.
    asked.push(...(['audio', 'video'] as const).filter((name) => wanted?.[name]));
    if (wanted?.[kind]) {
      if (state === 'missing') throw new DOMException('Requested device not found', 'NotFoundError');
      // From now on the real list is given, with names, as after a granted access.
      state = 'known';
    }
    return open(wanted);
  };
  addEventListener('plugged-in', () => {
    state = 'hidden';
    mediaDevices.dispatchEvent(new Event('devicechange'));
  });
}

declare global {
  /** For what the page wanted access. */
  var asked: string[];
}

check.for([
  ['camera', 'video'],
  ['microphone', 'audio'],
] as const)('a %s that comes once the page is open can be turned on', async ([id, kind], { visit }) => {
  // The function is sent to the page as text and cannot see variables of the check, so the kind is
  // handed over as its argument.
  const page = await visit({ prepare: (page) => page.addInitScript(missDevice, kind) });
  await page.waitForFunction(() => room!.rootStore.participantStore.deviceStore.isDevicesLoaded);
  // One device will do.
  await expect.poll(() => page.getByTestId('join').textContent()).toBe('Start conference');
  // splice(0) returns the list and empties it, so each call tells what was asked since the one
  // before. The next line uses this to drop what the page asked while loading.
  const askedFor = () => page.evaluate(() => asked.splice(0));
  await askedFor();
  await page.getByTestId(id).click();
  // The press looks for devices a few times, one after the other: the next one is not to come in between.
  await page.evaluate(async () => {
    // Ten looks one after the other take longer than the few of the page, which run at the same
    // time, so the press is over when this returns.
    for (let look = 0; look < 10; look++) await navigator.mediaDevices.enumerateDevices();
  });
  // With no such device in the list, the press must not even ask the browser for it.
  expect([await askedFor(), await isPressed(page, id)]).toEqual([[], 'false']);

  await page.evaluate(() => dispatchEvent(new Event('plugged-in')));
  await page.getByTestId(id).click();
  await expect.poll(() => isPressed(page, id)).toBe('true');
  // A set, because the page may ask more than once; what counts is that it asks for nothing but
  // this kind.
  expect(new Set(await askedFor())).toEqual(new Set([kind]));
});

const stored = (page: Page) => page.evaluate(() => localStorage.getItem('microphone'));
const speaker = (page: Page) =>
  page.evaluate(() => room!.rootStore.participantStore.deviceStore.usedAudioOutputDeviceId);
const isNoiseSuppressed = (page: Page) => page.evaluate(() => room!.rootStore.roomStore.effectsSDK.isDenosierEnabled);
/**
 * The name of the microphone opened last and still running, or an empty string when none is.
 * findLast matters while an old track has not yet been stopped.
 */
const heard = (page: Page) =>
  page.evaluate(
    () => captures.findLast(({ kind, readyState }) => kind === 'audio' && readyState === 'live')?.label ?? '',
  );
const isSaveEnabled = (page: Page) => page.getByTestId('save').isEnabled();
/**
 * Waits until the chosen microphone is really open, so that whatever follows does not run into the
 * change.
 */
const choose = async (page: Page, label: string) => {
  await page.locator('#microphone-select').click();
  await page.getByRole('option', { name: label }).click();
  await expect.poll(() => heard(page)).toBe(label);
};

describe('the settings of the devices', () => {
  const closings: [string, (page: Page) => Promise<unknown>][] = [
    ['Cancel', (page) => page.getByTestId('cancel').click()],
    ['the cross', (page) => page.getByTestId('dialog-close').click()],
    ['a click beside it', (page) => page.mouse.click(5, 5)],
  ];
  check.for(closings)('%s brings back what was found', async ([, close], { stand }) => {
    const page = await stand();
    await page.getByTestId('microphone').click();
    await expect.poll(() => heard(page)).not.toBe('');
    // Four readings in a fixed order, so that the lists of two moments can be compared place by
    // place.
    const look = () => Promise.all([stored, heard, speaker, isNoiseSuppressed].map((read) => read(page)));
    const before = await look();

    await page.getByTestId('device-settings').click();
    await choose(page, 'Fake Audio Input 2');
    await page.locator('#audio-output-select').click();
    await page.getByRole('option').last().click();
    await page.locator('dialog').getByText('Noise suppresion').click();
    // Each of the four must have changed first. One that stayed the same would make the comparison
    // after closing worthless.
    for (const [index, value] of (await look()).entries()) expect(value).not.toBe(before[index]);
    await close(page);
    await page.getByTestId('save').waitFor({ state: 'detached' });
    // Polled, since going back to the former microphone means opening it again.
    await expect.poll(look).toEqual(before);
  });

  check('are saved only when something has changed', async ({ stand }) => {
    const page = await stand();
    await page.getByTestId('device-settings').click();
    const first = await page.locator('#microphone-select').textContent();
    expect(await isSaveEnabled(page)).toBe(false);
    await choose(page, 'Fake Audio Input 2');
    expect(await isSaveEnabled(page)).toBe(true);
    // Going back to what was found counts as no change, so Save is off again although something
    // was chosen twice.
    await choose(page, first!);
    expect(await isSaveEnabled(page)).toBe(false);

    await choose(page, 'Fake Audio Input 1');
    // The choice is in the storage before Save is pressed, which is why Cancel has to bring the
    // old one back. Saving must leave this value as it is.
    const chosen = await stored(page);
    await page.getByTestId('save').click();
    await page.getByText('Changes saved successfully').waitFor();
    expect(await stored(page)).toBe(chosen);
  });
});

check('who allows the devices while the settings are open keeps the chosen headphones', async ({ visit }) => {
  const page = await visit({
    prepare: async (page) => {
      await page.addInitScript(waitForYes);
      // The storage holds JSON, hence the quotation marks inside the string.
      await page.evaluate(() => localStorage.setItem('audiooutput', '"headphones"'));
    },
  });
  await page.getByTestId('device-settings').click();
  await page.evaluate(() => dispatchEvent(new Event('allowed')));
  await expect.poll(() => page.locator('#audio-output-select').textContent()).toBe('headphones');
  // The speaker could not be listed before the access, but finding it again is no change by the
  // person, so there is nothing to save.
  expect(await isSaveEnabled(page)).toBe(false);
  await page.getByTestId('cancel').click();
  await page.getByTestId('cancel').waitFor({ state: 'detached' });
  expect(await page.evaluate(() => localStorage.getItem('audiooutput'))).toBe('"headphones"');
});

/** Runs in the page: a browser that lists no default speaker, and nothing by name before "allowed". */
function waitForYes() {
  const { mediaDevices } = navigator;
  if (!mediaDevices) return;
  let isAllowed = false;
  // The flag is set within the promise itself, so a capture that waits for `answer` goes on only
  // when the lists already show names.
  const answer = new Promise((resolve) => addEventListener('allowed', resolve)).then(() => (isAllowed = true));
  const capture = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted) => {
    await answer;
    return capture(wanted);
  };
  const list = mediaDevices.enumerateDevices.bind(mediaDevices);
  mediaDevices.enumerateDevices = async () => {
    // The browser's own speakers are left out in both states; the two named below replace them
    // once access is allowed.
    const inputs = (await list()).filter(({ kind }) => kind !== 'audiooutput');
    const describe = (kind: MediaDeviceKind, name: string) =>
      ({ kind, deviceId: name, groupId: '', label: name }) as MediaDeviceInfo;
    // Before the answer there are inputs without names and no speaker at all, so the stored
    // "headphones" match nothing yet.
    if (!isAllowed) return inputs.map(({ kind }) => describe(kind, ''));
    return [...inputs, ...['laptop', 'headphones'].map((name) => describe('audiooutput', name))];
  };
}

check('who is in the call without devices is shown how to allow them, until both are', async ({ stand }) => {
  const page = await stand();
  const context = page.context();
  const button = page.getByTestId('continue-without-devices');
  // What is not granted is denied.
  await context.clearPermissions();
  // Needed although the check does not read the clipboard: granting one permission is what turns
  // the others from "ask" into "denied".
  await context.grantPermissions(['clipboard-read']);
  await button.click();
  await enterCall(page);
  await button.waitFor();
  await context.grantPermissions(['camera']);
  // The button is visible already, so the next line would pass at once. The pause gives it time to
  // vanish wrongly after the camera alone.
  await page.waitForTimeout(200);
  expect(await button.isVisible()).toBe(true);
  // Grants add up, so the camera stays allowed and now both are.
  await context.grantPermissions(['microphone']);
  await button.waitFor({ state: 'detached' });
});
