/*
 * Tests how the whole page, or a single tile, fills the screen and gives it back. The page is led
 * out of that state in different ways: by the browser, by a desktop host that `fakeHost` imitates,
 * by a double click and by Escape. What counts afterwards is that the page's own state, its bars
 * and the call itself are still right.
 */
import type { Page } from 'playwright-core';
import { callsTo, fakeHost, type HostCall } from '../support/fakeHost.ts';
import { check, expect, tileOf } from '../support/visitor.ts';

const isFullScreen = (page: Page) => page.evaluate(() => room!.rootStore.uiStore.isPageFullScreen);

async function fillScreen(page: Page) {
  await page.locator('#grid-view-button-icon-button').click();
  await page.locator('#page-full-screen').click();
  await expect.poll(() => isFullScreen(page)).toBe(true);
}

check('in a browser the page fills the screen, and knows when the browser ends that', async ({ enter }) => {
  const page = await enter('Anna');
  await fillScreen(page);
  await page.evaluate(() => document.exitFullscreen());
  await expect.poll(() => isFullScreen(page)).toBe(false);
});

check('in the desktop application the host fills the screen, and tells when its window leaves', async ({ enter }) => {
  const page = await enter('Anna', { prepare: fakeHost });
  await fillScreen(page);
  expect(await callsTo(page, 'enterFullScreenMode')).toHaveLength(1);
  await page.evaluate(() => {
    const { hostCalls } = globalThis as unknown as { hostCalls: HostCall[] };
    // Takes the callback that the page registered last and calls it as the host would when its
    // window leaves the full screen.
    const [report] = hostCalls.findLast(({ name }) => name === 'onFullScreenChanged')!.args;
    (report as (isFullScreen: boolean) => void)(false);
  });
  expect(await isFullScreen(page)).toBe(false);
});

check('whoever leaves a full screen by a double click stays in the call', async ({ enter }) => {
  const prepare = (page: Page) => page.setViewportSize({ width: 1440, height: 900 });
  const page = await enter('Olga', { isOwner: true, prepare });
  await page.locator('#home').waitFor();
  await tileOf(page, 'Olga').hover();
  await page.getByTestId('slot-fullscreen').click();
  // Without the bars the button lies in the corner where the logo will be.
  const button = page.locator('[data-testid=slot-fullscreen][data-qa-enable=true]');
  await expect.poll(async () => (await button.boundingBox())?.y).toBeLessThan(20);
  // Each press lasts 200 ms, so the second click falls when the tile has already shrunk and
  // something else may lie under the pointer. It must not lead out of the call.
  await button.dblclick({ delay: 200 });
  await button.waitFor({ state: 'detached' });
  await page.waitForTimeout(1000);
  // `trial` checks that the button could be clicked without clicking it, which shows that the call
  // goes on.
  await page.locator('#leave-room-icon-button').click({ trial: true });
});

check('a tile that Escape has closed leaves the bars to the next one', async ({ enter }) => {
  const page = await enter('Anna');
  const bar = page.locator('#control-panel');
  const fillWithTile = async () => {
    await tileOf(page, 'Anna').hover();
    await page.getByTestId('slot-fullscreen').click();
    await page.locator('[data-testid=slot-fullscreen][data-qa-enable=true]').waitFor();
  };
  const isBarInView = () => bar.evaluate((element) => element.getBoundingClientRect().top < innerHeight);
  await fillWithTile();
  // The bar slides out of view by itself after a while, hence the longer timeout.
  await expect.poll(isBarInView, { timeout: 8000 }).toBe(false);
  await page.keyboard.press('Escape');
  await expect.poll(isBarInView).toBe(true);
  await fillWithTile();
  // The second tile starts its own waiting time. Were anything left over from the first, the bar
  // would be gone too early.
  await page.waitForTimeout(1500);
  expect(await isBarInView()).toBe(true);
});
