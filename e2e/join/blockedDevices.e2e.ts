/* oxlint-disable no-empty-pattern -- the runner reads from the pattern what a fixture needs */
import { launchBrowser } from '../support/launchBrowser.ts';
import { check as base, expect, framesOf, join, namesOn, waitForCall } from '../support/visitor.ts';

/** Nobody answers the browser's questions here: what is not granted is denied. */
const check = base.extend('browser', { scope: 'file' }, async ({}, { onCleanup }) => {
  const browser = await launchBrowser(['--use-fake-device-for-media-stream']);
  onCleanup(() => browser.close());
  return browser;
});

check.for([false, true])(
  'without devices people learn why and join all the same, on a phone: %s',
  async (isPhone, { visit }) => {
    const page = await visit({ isPhone, prepare: (page) => page.context().clearPermissions() });

    if (isPhone) {
      await expect.poll(() => page.getByText('Access to devices is blocked').count()).toBe(1);
      expect(await page.getByTestId('continue-without-devices').count()).toBe(0);
    } else await page.getByTestId('continue-without-devices').click();

    await expect.poll(() => page.getByTestId('join').textContent()).toBe('Continue without devices');
    await join(page);
    await expect.poll(() => namesOn(page)).toEqual(['Guest']);
    await expect.poll(() => page.getByText('Access to devices is blocked').count()).toBe(0);
  },
);

check('a device that is allowed during the call turns on at the next press', async ({ visit }) => {
  const page = await visit({ prepare: (page) => page.context().clearPermissions() });
  await page.getByTestId('continue-without-devices').click();
  await join(page, 'Anna');
  await waitForCall(page);
  await page.context().grantPermissions(['camera', 'microphone']);
  await page.getByTestId('continue-without-devices').waitFor({ state: 'detached' });
  for (const device of ['Camera', 'Microphone']) await page.getByTestId(device).click();
  await expect.poll(() => framesOf(page, 'Anna')).toBeGreaterThan(3);
  await expect.poll(() => page.getByTestId('Microphone').getAttribute('aria-pressed')).toBe('true');
});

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

check('devices that another program lets go of turn on before the call too', async ({ visit }) => {
  const page = await visit({ prepare: (page) => page.addInitScript(holdDevices) });
  await expect.poll(() => page.getByTestId('join').textContent()).toBe('Continue without devices');
  await page.evaluate(() => dispatchEvent(new Event('devices-are-free')));
  for (const device of ['microphone', 'camera']) {
    await page.getByTestId(device).click();
    await page.locator(`[data-testid=${device}][aria-pressed=true]`).waitFor();
  }
  await expect.poll(() => page.getByTestId('join').textContent()).toBe('Start conference');
});

/** Runs in the page. What was never used has no names until it can be opened. */
function holdDevices() {
  const { mediaDevices } = navigator;
  if (!mediaDevices) return;
  let areFree = false;
  addEventListener('devices-are-free', () => (areFree = true));
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  const list = mediaDevices.enumerateDevices.bind(mediaDevices);
  mediaDevices.getUserMedia = async (constraints) => {
    if (areFree) return open(constraints);
    throw new DOMException('Could not start video source', 'NotReadableError');
  };
  mediaDevices.enumerateDevices = async () => {
    if (areFree) return list();
    return ['audioinput', 'videoinput'].map((kind) => ({
      kind,
      deviceId: '',
      groupId: '',
      label: '',
    })) as MediaDeviceInfo[];
  };
}
