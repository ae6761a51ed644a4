/* oxlint-disable no-empty-pattern -- the runner reads from the pattern what a fixture needs */
import { launchBrowser } from '../support/launchBrowser.ts';
import { check as base, expect } from '../support/check.ts';

/** Nobody answers the browser's questions here: what is not granted is denied. */
const check = base.extend('browser', { scope: 'file' }, async ({}, { onCleanup }) => {
  const browser = await launchBrowser(['--use-fake-device-for-media-stream']);
  onCleanup(() => browser.close());
  return browser;
});

check.for([false, true])(
  'without devices people learn why and join all the same, on a phone: %s',
  async (isPhone, { open }) => {
    const page = await open('/v1/health', { isPhone });
    await page.context().clearPermissions();
    if (isPhone) {
      await page.addInitScript(() => {
        const userAgent = 'Mozilla/5.0 (Linux; Android 14; Pixel 8) Chrome/140.0.0.0 Mobile Safari/537.36';
        Object.defineProperty(navigator, 'userAgent', { value: userAgent });
      });
    }
    await page.goto('/bench/JoinForm?room=demo');

    if (isPhone) {
      await expect.poll(() => page.getByText('Access to devices is blocked').count(), { timeout: 5000 }).toBe(1);
      expect(await page.getByTestId('continue-without-devices').count()).toBe(0);
      await page.getByText('Access to devices is blocked').click();
    } else await page.getByTestId('continue-without-devices').click();

    const join = page.getByTestId('join');
    await expect.poll(() => join.textContent()).toBe('Continue without devices');
    await join.click();
    await expect.poll(() => page.getByTestId('peer').allTextContents(), { timeout: 10_000 }).toEqual(['Guest']);
  },
);
