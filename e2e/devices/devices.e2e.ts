/*
 * Checks how the page copes when cameras, microphones and speakers vanish and return, before and
 * during a call. An init script wraps the browser's media functions ahead of the page's own code
 * and leaves a global `devices` there, through which a check unplugs by label and counts what is
 * still captured. Unplugging changes the device list, ends the matching tracks and fires
 * `devicechange`; the checks then poll the page until its menus, tracks or audio elements have
 * followed.
 */
import type { Page } from 'playwright-core';
import { check, expect } from '../support/visitor.ts';

/** Runs in the page: notes every capture and audio context, and plugs devices in and out as a person would. */
function watchDevices() {
  const { mediaDevices } = navigator;
  // Bound, because these browser methods throw when called without their `mediaDevices`. They are
  // taken before the replacements below, which would otherwise call themselves.
  const [capture, list] = [mediaDevices.getUserMedia, mediaDevices.enumerateDevices].map((ask) =>
    ask.bind(mediaDevices),
  ) as [MediaDevices['getUserMedia'], MediaDevices['enumerateDevices']];
  const captures: MediaStreamTrack[] = [];
  const contexts: AudioContext[] = [];
  let unplugged: string | undefined;

  mediaDevices.getUserMedia = async (constraints) => {
    const stream = await capture(constraints);
    captures.push(...stream.getTracks());
    return stream;
  };
  mediaDevices.enumerateDevices = async () => {
    const devices = await list();
    // With nothing unplugged the whole list passes. Labels match by their beginning and by case.
    return devices.filter(({ label }) => !unplugged || !label.startsWith(unplugged));
  };
  // The class after `extends` is evaluated before the assignment, so it is still the browser's
  // own.
  globalThis.AudioContext = class extends AudioContext {
    constructor(options?: AudioContextOptions) {
      super(options);
      contexts.push(this);
    }
  };

  globalThis.devices = {
    /** How many captures of a kind deliver anything, and how many contexts are open. */
    count: () => ({
      audio: captures.filter(({ kind, readyState }) => kind === 'audio' && readyState === 'live').length,
      video: captures.filter(({ kind, readyState }) => kind === 'video' && readyState === 'live').length,
      contexts: contexts.filter(({ state }) => state !== 'closed').length,
    }),
    // Ended tracks drop out as empty arrays, and the set names a device once even if several live
    // tracks capture it.
    open: () => [...new Set(captures.flatMap(({ label, readyState }) => (readyState === 'live' ? label : [])))],
    unplug(label) {
      // Set before the event below, so that a listener which lists the devices again already
      // misses this one. Only one label is held: unplugging a second device puts the first back in
      // the list.
      unplugged = label;
      for (const track of captures) {
        // Without a label every track is skipped: plugging in restores the list but revives no
        // ended capture.
        if (!label || !track.label.startsWith(label) || track.readyState === 'ended') continue;
        track.stop();
        // `stop()` fires no `ended` event by itself, so a page listening for a lost device has to
        // be told by hand.
        track.dispatchEvent(new Event('ended'));
      }
      mediaDevices.dispatchEvent(new Event('devicechange'));
    },
  };
}

declare global {
  var devices: {
    count: () => Record<'audio' | 'video' | 'contexts', number>;
    /** Those that are captured, by their labels. */
    open: () => string[];
    /** By the beginning of their labels; without one, everything is plugged in again. */
    unplug: (label?: string) => void;
  };
}

/**
 * The function is sent to the page as source text, so it can use nothing from this module's scope.
 */
const prepare = (page: Page) => page.addInitScript(watchDevices);
const countOf = (page: Page) => page.evaluate(() => devices.count());
const optionsOf = (page: Page) => page.getByRole('option').allTextContents();
const microphone = (page: Page) => page.locator('#microphone-select');

check('devices are found, chosen, seen and heard before a call, and closed again', async ({ visit }) => {
  const page = await visit({
    prepare: async (page) => {
      await prepare(page);
      await page.addInitScript(() => localStorage.setItem('camera', '"gone"'));
    },
  });
  await page.getByTestId('device-settings').click();
  await microphone(page).click();
  // Waits for the list to fill, as the next line reads it only once.
  await expect.poll(() => optionsOf(page)).not.toEqual([]);
  const microphones = await optionsOf(page);
  const headset = microphones.at(-1)!;

  await page.evaluate((label) => devices.unplug(label), headset);
  await expect.poll(() => optionsOf(page)).toEqual(microphones.slice(0, -1));
  await page.evaluate(() => devices.unplug());
  await expect.poll(() => optionsOf(page)).toEqual(microphones);
  await page.getByRole('option', { name: headset }).click();
  await expect.poll(() => microphone(page).textContent()).toBe(headset);

  // The fake microphone beeps once a second.
  const level = () => page.getByTestId('microphone-level').evaluate(({ clientWidth }) => clientWidth);
  // The bar must both rise and fall, so one stuck at either end fails. The short interval keeps a
  // brief beep from slipping between two looks.
  await expect.poll(level, { interval: 20 }).toBeGreaterThan(200);
  await expect.poll(level, { interval: 20 }).toBeLessThan(100);
  await page.getByTestId('menu-item-Video').click();
  await page.locator('dialog video').waitFor();
  await expect.poll(() => countOf(page)).toMatchObject({ video: 1 });

  await page.getByTestId('cancel').click();
  await expect.poll(() => countOf(page)).toEqual({ audio: 0, video: 0, contexts: 0 });
});

check('in a call a device that is unplugged is off, and no other one goes on by itself', async ({ enter }) => {
  const page = await enter('Anna', { hasDevices: true, prepare });
  const state = () =>
    page.evaluate(() => {
      const { isAudioDisabled, isVideoDisabled, cameraTrack, microphoneTrack } = room!.rootStore.participantStore;
      // A missing track, an unpublished one and a paused one all count as not sending.
      const isSending = Boolean(microphoneTrack?.isPublished && !microphoneTrack.isPaused);
      return { isAudioDisabled, isVideoDisabled, hasCameraTrack: Boolean(cameraTrack), isSending };
    });
  await expect
    .poll(state, { timeout: 10_000 })
    .toEqual({ isAudioDisabled: false, isVideoDisabled: false, hasCameraTrack: true, isSending: true });

  // Takes the camera only: "Fake Audio Input 2" does not begin with "fake_device", so the
  // microphone must stay on.
  await page.evaluate(() => devices.unplug('fake_device'));
  await expect.poll(state).toMatchObject({ isVideoDisabled: true, hasCameraTrack: false, isAudioDisabled: false });
  expect((await countOf(page)).video).toBe(0);

  const chosen = () => page.evaluate(() => room!.rootStore.participantStore.deviceStore.currentAudioDeviceId);
  const before = await chosen();
  await page.evaluate(() => {
    const { deviceStore } = room!.rootStore.participantStore;
    const inUse = deviceStore.availableAudioDevices.find(
      ({ deviceId }) => deviceId === deviceStore.currentAudioDeviceId,
    );
    // This replaces "fake_device" as the unplugged label, so the camera is listed again while the
    // microphone goes.
    devices.unplug(inUse!.label);
  });
  // The choice moves to another microphone, but the lines below require that it stays off until
  // somebody switches it on.
  await expect.poll(chosen, { timeout: 3000 }).not.toBe(before);
  expect(await state()).toMatchObject({ isAudioDisabled: true, isSending: false });
  expect((await countOf(page)).audio).toBe(0);

  await page.evaluate(() => room!.rootStore.participantStore.toggleMicrophone('button'));
  expect(await state()).toMatchObject({ isAudioDisabled: false, isSending: true });

  await page.locator('#microphone-button-container').getByLabel('Device menu').click();
  await page.getByTestId('change-input-audio').click();
  await page.getByText('Fake Audio Input 2').click();
  // The exact list also proves that the microphone used before was released and that no camera
  // came on.
  await expect.poll(() => page.evaluate(() => devices.open())).toEqual(['Fake Audio Input 2']);
  await expect.poll(state).toMatchObject({ isAudioDisabled: false, isSending: true });
});

check('the voices leave a speaker that is unplugged, and come back to it', async ({ enter }) => {
  await enter('Boris', { hasDevices: true });
  const anna = await enter('Anna', { prepare });
  const speaker = () =>
    anna.evaluate(async () => {
      const { sinkId } = document.querySelector<HTMLAudioElement>('.peer-view-audio')!;
      const devices = await navigator.mediaDevices.enumerateDevices();
      // An input and an output can share an id such as "default", hence the test of the kind. An
      // unplugged speaker is filtered from the list and gives undefined.
      return devices.find(({ kind, deviceId }) => kind === 'audiooutput' && deviceId === sinkId)?.label;
    });
  // An audio element without controls is never visible, so waiting for the default state would
  // time out.
  await anna.locator('.peer-view-audio').waitFor({ state: 'attached' });
  await anna.getByTestId('user-drop-down').click();
  await anna.getByText('Devices', { exact: true }).click();
  await anna.locator('#audio-output-select').click();
  const headset = (await optionsOf(anna)).at(-1)!;
  await anna.getByRole('option', { name: headset }).click();
  await anna.getByTestId('speaker-test').click();
  await expect
    .poll(() => anna.locator('#test-audio').evaluate(({ played }: HTMLAudioElement) => played.length))
    .toBe(1);
  await anna.getByTestId('save').click();
  await expect.poll(speaker).toBe(headset);

  // A handle keeps hold of this very element, whereas a locator would find its successor after the
  // speaker is gone.
  const deaf = await anna.locator('.peer-view-audio').elementHandle();
  await anna.evaluate((label) => devices.unplug(label), headset);
  await expect.poll(speaker).toContain('Default');
  // An element whose speaker is gone plays on no other one.
  expect(await deaf!.evaluate(({ isConnected }) => isConnected)).toBe(false);
  // Nobody chooses again here: the earlier choice has to outlast the time on the default speaker.
  await anna.evaluate(() => devices.unplug());
  await expect.poll(speaker).toBe(headset);
});
