/*
 * Two checks follow a microphone that changes under a running page. Fake media devices are
 * installed by an init script before the app loads, and the functions they leave on globalThis
 * change the hardware from the test. Plugging in or pulling out sets the system's default first
 * and then fires "devicechange", so the app sees the new list when it asks. One check listens at
 * the other participant, where the pitch tells which microphone is sent; the other reads the
 * settings dialog.
 */
import type { Page } from 'playwright-core';
import { check, expect } from '../support/visitor.ts';

/**
 * Runs in the page: a laptop with a microphone of its own, on a system that moves no capture. Its default is opened anew
 * only when nobody holds it any more. Both microphones hum, each in its own pitch.
 */
function sitAtLaptop() {
  const { mediaDevices } = navigator;
  // An init script also runs in documents where mediaDevices is undefined, such as insecure ones.
  if (!mediaDevices) return;
  const pitches = { laptop: 400, headset: 1200 };
  let system: keyof typeof pitches = 'laptop';
  let isBroken = false;
  // Each track that was handed out stays here, so that a request can tell whether the default is
  // still held.
  const openDefaults: MediaStreamTrack[] = [];

  const describe = (deviceId: string, unit: string) =>
    ({
      deviceId,
      groupId: unit,
      kind: 'audioinput',
      label: deviceId === 'default' ? `Default - ${unit}` : unit,
    }) as const;
  // The list is built from the current system on each call: with the headset in, it is default,
  // laptop, headset, and the default's label names the headset.
  mediaDevices.enumerateDevices = async () => {
    const units = system === 'headset' ? ['laptop', 'headset'] : ['laptop'];
    const devices = [describe('default', system), ...units.map((unit) => describe(unit, unit))];
    return devices.map((device) => ({ ...device, toJSON: () => device }));
  };
  // The constraints are ignored, so each request gets the default. While one track is live, a
  // request gets its clone: after plugIn that is still 400 Hz. Only when all of them have ended
  // does hum start with the new pitch, 1200 Hz.
  mediaDevices.getUserMedia = async () => {
    const held = openDefaults.find(({ readyState }) => readyState === 'live');
    // A faulty headset fails only for those who open it anew; a clone of a held track needs no
    // opening.
    if (!held && isBroken) throw new DOMException('Could not start audio source', 'NotReadableError');
    const track = held?.clone() ?? hum(pitches[system]);
    openDefaults.push(track);
    return new MediaStream([track]);
  };
  const hum = (frequency: number) => {
    const context = new AudioContext();
    const output = context.createMediaStreamDestination();
    const tone = new OscillatorNode(context, { frequency });
    tone.connect(output);
    tone.start();
    return output.stream.getTracks()[0]!;
  };

  globalThis.plugIn = (isFaulty) => {
    // Both values must be set before the event, because a listener may ask for devices at once.
    system = 'headset';
    isBroken = isFaulty;
    mediaDevices.dispatchEvent(new Event('devicechange'));
  };
  globalThis.repair = () => (isBroken = false);
  globalThis.pullOut = () => {
    system = 'laptop';
    mediaDevices.dispatchEvent(new Event('devicechange'));
  };
}

declare global {
  /** The system takes the headset at once, as systems do. */
  var plugIn: (isFaulty: boolean) => void;
  var repair: () => void;
  var pullOut: () => void;
}

/** The pitch of what somebody else sends, in hundreds of hertz; 0 in silence. */
const heardPitch = (page: Page) =>
  page.evaluate(async () => {
    const track = room!.roomAudioTracks[0]?.track;
    if (!track) return 0;
    const context = new AudioContext();
    // Without smoothing, the single reading below is not mixed with an earlier spectrum.
    const analyser = new AnalyserNode(context, { smoothingTimeConstant: 0 });
    context.createMediaStreamSource(new MediaStream([track])).connect(analyser);
    // The analyser needs some sound to have passed through before its spectrum means anything.
    await new Promise((resolve) => setTimeout(resolve, 300));
    const strengths = new Uint8Array(analyser.frequencyBinCount);
    analyser.getByteFrequencyData(strengths);
    const loudest = strengths.indexOf(Math.max(...strengths));
    // A bin's index becomes a frequency. At 48 kHz and the default fftSize of 2048, bin 17 is 17 *
    // 48000 / 2048 = 398 Hz, which rounds to 4. In silence all strengths are 0, indexOf finds bin
    // 0, and the result is 0.
    const pitch = (loudest * context.sampleRate) / analyser.fftSize;
    await context.close();
    return Math.round(pitch / 100);
  });

check.for([
  ['at once', false],
  ['at the next press where it could not be opened', true],
] as const)('a headset that is plugged in while somebody speaks is heard %s', async ([, isFaulty], { enter }) => {
  const boris = await enter('Boris');
  const anna = await enter('Anna', { prepare: (page) => page.addInitScript(sitAtLaptop) });
  const button = anna.getByTestId('Microphone');
  await button.click();
  // This is the laptop's 400 Hz, so the headset's 12 below can't have been there from the start.
  await expect.poll(() => heardPitch(boris)).toBe(4);

  await anna.evaluate((faulty) => plugIn(faulty), isFaulty);
  // The app has let go of the laptop and can't open the headset, so the microphone must show as
  // off until a press after the repair opens it.
  if (isFaulty) {
    await anna.getByText('Your microphone is off').waitFor();
    await expect.poll(() => button.getAttribute('aria-pressed')).toBe('false');
    await anna.evaluate(() => repair());
    await button.click();
  }
  // Hearing 12 proves that the old capture was stopped first, since a request beside a live track
  // would have cloned the 400 Hz.
  await expect.poll(() => heardPitch(boris)).toBe(12);
  expect(await button.getAttribute('aria-pressed')).toBe('true');
});

check('beside open settings a headset comes back and goes without being a choice', async ({ visit }) => {
  const anna = await visit({
    prepare: async (page) => {
      // The stored value is JSON, hence the inner quotes. It names a headset that is not plugged
      // in yet.
      await page.addInitScript(() => localStorage.setItem('microphone', '"headset"'));
      await page.addInitScript(sitAtLaptop);
    },
  });
  const chosen = anna.locator('#microphone-select');
  const settings = anna.getByTestId('device-settings');
  await settings.click();
  await expect.poll(() => chosen.textContent()).toBe('Default - laptop');
  await anna.evaluate(() => plugIn(false));
  await expect.poll(() => chosen.textContent()).toBe('headset');
  // The headset was selected by its arrival and not by a person, so there is nothing to save.
  expect(await anna.getByTestId('save').isEnabled()).toBe(false);
  await anna.getByTestId('cancel').click();
  // The old select must be gone, or the text read after reopening could still be its own.
  await chosen.waitFor({ state: 'detached' });
  await settings.click();
  expect(await chosen.textContent()).toBe('headset');

  await anna.evaluate(() => pullOut());
  await expect.poll(() => chosen.textContent()).toBe('Default - laptop');
  expect(await anna.getByTestId('save').isEnabled()).toBe(false);
  await chosen.click();
  // Without exact, the name would also match "Default - laptop".
  await anna.getByRole('option', { name: 'laptop', exact: true }).click();
  await expect.poll(() => anna.getByTestId('save').isEnabled()).toBe(true);
});
