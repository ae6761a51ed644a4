import { inject } from 'vitest';
import { localOrigins } from '../../service/http/pages.ts';
import { check, expect } from './check.ts';

/** The application, a browser and real pictures of a whole screen keep a small machine busy. */
const timeout = 120_000;

check(
  'the real client: signed in through the browser, a share from a maximised window, and back',
  { timeout },
  async ({ start, data, service, open }) => {
    const { origin, owner } = service;
    const client = localOrigins(origin);
    data.settings({ clientFolder: inject('clientDirectory'), webOrigin: origin, serviceOrigins: [origin], client });
    const application = await start('--use-fake-device-for-media-stream');
    const { page } = application;

    await page.locator('#browser-auth-icon-button').click();
    await expect.poll(data.openedOutside).toHaveLength(1);
    const browser = await open(data.openedOutside()[0]!);
    const handOver = browser.waitForRequest((request) => request.url().startsWith('vortaxel:'));
    await browser.getByTestId('sign-in').click();
    await browser.getByLabel('E-mail').fill(owner.email);
    await browser.getByLabel('Password').fill(owner.password);
    await browser.getByRole('button').click();
    await start((await handOver).url());
    const me = () =>
      page.evaluate(async (url) => (await fetch(url, { credentials: 'include' })).text(), `${origin}/v1/users/me`);
    await expect.poll(() => me().catch(String)).toContain(owner.email);

    await start('vortaxel://room/demo');
    await page.locator('#join-icon-button').click();
    await page.locator('#grid-desktop').waitFor();
    const place = await application.bounds();
    await application.place({ windowState: 'maximized' });
    await expect.poll(data.state).toMatchObject({ isMaximized: true });

    await page.locator('#demo-button-icon-button').click();
    await page.locator('#screen-screensharing').click();
    await page.getByRole('button', { name: 'Entire screen' }).click();
    await page.locator('#startScreensharing-icon-button').click();
    await expect.poll(async () => (await application.bounds()).height).toBeLessThan(300);

    await page.locator('#toolbar #demo-button-icon-button').click();
    await page.locator('#screen-screensharing').click();
    await page.locator('#panel').waitFor({ state: 'detached' });
    // Longer than the window takes to follow the page's last wishes.
    await page.waitForTimeout(1000);
    await expect.poll(() => application.bounds()).toMatchObject({ windowState: 'maximized' });
    await application.place({ windowState: 'normal' });
    await expect.poll(() => application.bounds()).toEqual(place);
  },
);
