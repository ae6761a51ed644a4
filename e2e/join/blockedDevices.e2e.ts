/* oxlint-disable no-empty-pattern -- the runner reads from the pattern what a fixture needs */
import { launchBrowser } from '../support/launchBrowser.ts';
import { check as base, expect, framesOf, idOf, join, namesOn, waitForCall } from '../support/visitor.ts';

/** Nobody answers the browser's questions here: what is not granted is denied. */
const check = base.extend('browser', { scope: 'file' }, async ({}, { onCleanup }) => {
  // The switch gives Chromium a made-up camera and microphone, so a picture can be expected on a
  // machine that has neither. It does not grant permission, which the tests give and take through
  // the browser context.
  const browser = await launchBrowser(['--use-fake-device-for-media-stream']);
  onCleanup(() => browser.close());
  return browser;
});

check.for([false, true])(
  'without devices people learn why and join all the same, on a phone: %s',
  async (isPhone, { visit, service }) => {
    const page = await visit({ isPhone, prepare: (page) => page.context().clearPermissions() });
    const goOn = page.getByTestId('continue-without-devices');

    if (isPhone) {
      await expect.poll(() => page.getByText('Access to devices is blocked').count()).toBe(1);
      expect(await goOn.count()).toBe(0);
    } else await goOn.click();

    await expect.poll(() => page.getByTestId('join').textContent()).toBe('Continue without devices');
    await join(page);
    await expect.poll(() => namesOn(page)).toEqual(['Guest']);
    await expect.poll(() => page.getByText('Access to devices is blocked').count()).toBe(0);
    // What follows presses continue-without-devices, and the phone run has just shown that this
    // button is missing there.
    if (isPhone) return;

    // In the call they say so once more, and not again after a lost line.
    await goOn.click();
    await service.control('requireRejoin', { participantId: await idOf(page) });
    await page.waitForFunction(() => room!.isRoomReJoined);
    // A count of 0 would pass at once, before a late notice had shown. The second gives it time to
    // appear.
    await page.waitForTimeout(1000);
    expect(await goOn.count()).toBe(0);
  },
);

check('a device that is allowed during the call turns on at the next press', async ({ visit }) => {
  const page = await visit({ prepare: (page) => page.context().clearPermissions() });
  await page.getByTestId('continue-without-devices').click();
  await join(page, 'Anna');
  await waitForCall(page);
  await page.context().grantPermissions(['camera', 'microphone']);
  // Nobody clicks here: the grant alone has to take the button away.
  await page.getByTestId('continue-without-devices').waitFor({ state: 'detached' });
  for (const device of ['Camera', 'Microphone']) await page.getByTestId(device).click();
  await expect.poll(() => framesOf(page, 'Anna')).toBeGreaterThan(3);
  await expect.poll(() => page.getByTestId('Microphone').getAttribute('aria-pressed')).toBe('true');
});

check.for([
  ['as they were', false],
  ['while something was plugged in', true],
] as const)(
  'devices that were allowed "this time" only are asked for again at the next press: %s',
  async ([, hasNews], { enter }) => {
    let isAsked = false;
    const page = await enter('Anna', {
      hasDevices: true,
      prepare: async (page) => {
        // The page calls answerQuestion, but the body runs here in the test, where permissions can
        // be granted. The first question grants both devices; for a later one isAsked is already
        // true and the grant is not repeated.
        await page.exposeFunction('answerQuestion', async () => {
          if (!isAsked) await page.context().grantPermissions(['camera', 'microphone']);
          isAsked = true;
        });
        await page.addInitScript(askAgainLater);
      },
    });
    const waitUntil = (device: string, isOn: boolean) =>
      page.locator(`[data-testid=${device}][aria-pressed=${isOn}]`).waitFor();
    // It waits for the opposite state first, so a click can't land while the button is still
    // changing from the press before.
    const press = async (device: string, isOn: boolean) => {
      await waitUntil(device, !isOn);
      await page.getByTestId(device).click();
      await waitUntil(device, isOn);
    };
    // Both go off while the permission still holds, so that the presses at the end have to open
    // the devices anew.
    for (const device of ['Microphone', 'Camera']) await press(device, false);
    await page.context().clearPermissions();
    // The asking version of getUserMedia is put in only now. Whatever was opened on entering went
    // straight to the browser, which is why isAsked is still false further down.
    await page.evaluate(() => dispatchEvent(new Event('permission-ran-out')));
    if (hasNews) await page.evaluate(() => navigator.mediaDevices.dispatchEvent(new Event('devicechange')));
    // The page hears of it after a moment.
    await page.waitForTimeout(1000);
    // Neither the loss of the permission nor news of a device may raise a question. That is left
    // to the press of a button.
    expect(isAsked).toBe(false);
    for (const device of ['Microphone', 'Camera']) await press(device, true);
    expect(isAsked).toBe(true);
  },
);

/** Runs in the page: once the permission has run out, whoever is asked says yes. */
function askAgainLater() {
  const { mediaDevices } = navigator;
  if (!mediaDevices) return;
  // Kept and bound before the method is replaced: the replacement would otherwise call itself, and
  // an unbound call would throw.
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  addEventListener('permission-ran-out', () => {
    mediaDevices.getUserMedia = async (wanted) => {
      await answerQuestion();
      return open(wanted);
    };
  });
}

declare global {
  var answerQuestion: () => Promise<void>;
}

check('who is signed in joins although another program holds the devices', async ({ visit }) => {
  const page = await visit({ isOwner: true, prepare: (page) => page.addInitScript(holdDevices) });
  await expect.poll(() => page.getByTestId('join').textContent()).toBe('Continue without devices');
  await join(page);
  await waitForCall(page);
  // The other program lets go of them.
  await page.evaluate(() => dispatchEvent(new Event('devices-are-free')));
  await page.getByTestId('Camera').click();
  await expect.poll(() => page.locator('[data-slot-id] video').count()).toBe(1);
});

check.for([
  ['another program held', 'NotReadableError'],
  ['nobody had allowed, as the question was closed,', 'NotAllowedError'],
])('devices that %s turn on before the call too', async ([, reason], { visit }) => {
  const page = await visit({ prepare: (page) => page.addInitScript(holdDevices, reason) });
  // Only the refused permission brings up this button in the test; devices held by another program
  // lead straight to the form.
  if (reason === 'NotAllowedError') await page.getByTestId('continue-without-devices').click();
  await expect.poll(() => page.getByTestId('join').textContent()).toBe('Continue without devices');
  await page.evaluate(() => dispatchEvent(new Event('devices-are-free')));
  for (const device of ['microphone', 'camera']) {
    await page.getByTestId(device).click();
    await page.locator(`[data-testid=${device}][aria-pressed=true]`).waitFor();
  }
  await expect.poll(() => page.getByTestId('join').textContent()).toBe('Start conference');
});

/** Runs in the page. What was never used has no names until it has been opened. */
function holdDevices(reason = 'NotReadableError') {
  const { mediaDevices } = navigator;
  if (!mediaDevices) return;
  // Two flags, set in this order: the event sets areFree, and the first getUserMedia after it sets
  // areKnown. Between the two the list still has its two nameless entries, so the page must open a
  // device without knowing its id.
  let areFree = false;
  let areKnown = false;
  addEventListener('devices-are-free', () => (areFree = true));
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  const list = mediaDevices.enumerateDevices.bind(mediaDevices);
  mediaDevices.getUserMedia = async (constraints) => {
    // The second argument becomes the name of the exception, by which a page tells a held device
    // from a refused one. The message is the same for both.
    if (!areFree) throw new DOMException('Could not start video source', reason);
    areKnown = true;
    return open(constraints);
  };
  mediaDevices.enumerateDevices = async () => {
    if (areKnown) return list();
    return ['audioinput', 'videoinput'].map((kind) => ({
      kind,
      deviceId: '',
      groupId: '',
      label: '',
    })) as MediaDeviceInfo[];
  };
}
