/* oxlint-disable no-empty-pattern -- the runner reads from the pattern what a fixture needs */
import { launchBrowser } from '../support/launchBrowser.ts';
import { check as base, expect, join, namesOn } from '../support/visitor.ts';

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
      await page.getByText('Access to devices is blocked').click();
    } else await page.getByTestId('continue-without-devices').click();

    await expect.poll(() => page.getByTestId('join').textContent()).toBe('Continue without devices');
    await join(page);
    await expect.poll(() => namesOn(page)).toEqual(['Guest']);
  },
);
