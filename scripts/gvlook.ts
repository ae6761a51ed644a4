/*
 * Starts the service with a browser, puts three participants into the room "demo" and takes
 * screenshots of the tiles and their menus for somebody to look at. Olga shares a drawn screen,
 * Boris watches it on a dark desktop, and a third person on a phone. The steps run in order on the
 * same three pages, so a later one finds what an earlier one left, such as Olga's running share.
 * It compares nothing: failures are only printed. The client must already stand built in
 * /tmp/gv-client.
 */
import { chromium, type Page } from 'playwright-core';
import { startService } from '../service/main.ts';
import { becomeOwner } from '../e2e/shell/person.ts';

const service = await startService({ port: 0, clientDirectory: '/tmp/gv-client', isSteered: true });
const browser = await chromium.launch({
  executablePath: '/usr/bin/chromium',
  args: ['--no-sandbox', '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream', '--autoplay-policy=no-user-gesture-required'],
});
/**
 * Playwright sends the text of this function to the page, so it can use nothing from this module.
 */
function fakeScreen() {
  navigator.mediaDevices.getDisplayMedia = async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1600, height: 900 });
    const c = canvas.getContext('2d')!;
    let n = 0;
    // A canvas stream gives a new frame only when something is drawn. The block falls from 100 to
    // 690 in 60 steps, about four seconds, and begins again.
    setInterval(() => {
      c.fillStyle = '#f4f6fb'; c.fillRect(0, 0, 1600, 900);
      c.fillStyle = '#20304f'; c.font = '28px sans-serif';
      for (let y = 0; y < 15; y++) c.fillText(`${y + 1}  Quarterly plan: line of text number ${y + 1}, ${(y * 37) % 91} %`, 60, 80 + y * 54);
      c.fillStyle = '#e8590c'; c.fillRect(1200, 100 + (n++ % 60) * 10, 220, 60);
    }, 66);
    return canvas.captureStream(15);
  };
}
/**
 * A context for each person keeps their cookies and storage apart. The screen must be replaced
 * before the page opens, because init scripts run only at navigation.
 */
async function enter(name: string, o: { isOwner?: boolean; theme?: 'light' | 'dark'; phone?: boolean } = {}) {
  const context = await browser.newContext({ baseURL: service.origin, colorScheme: o.theme ?? 'light', locale: 'en', viewport: o.phone ? { width: 390, height: 844 } : { width: 1280, height: 800 }, hasTouch: o.phone, isMobile: o.phone, permissions: ['camera', 'microphone'] });
  if (!o.phone) await context.addInitScript(fakeScreen);
  const page = await context.newPage();
  page.on('pageerror', (e) => console.log(name, 'uncaught', e.stack?.slice(0, 600)));
  await page.goto('/v1/health');
  if (o.isOwner) await becomeOwner(page, service);
  await page.goto(`/room/demo?participantName=${name}`);
  await page.locator('#join-icon-button').click();
  await page.locator('#grid-desktop, #grid-mobile').waitFor();
  return page;
}
const shot = (page: Page, name: string) => page.screenshot({ path: `/tmp/gv-${name}.png` });
const share = async (page: Page) => {
  // With `void` the call doesn't wait until the share runs, so callers wait for its effect
  // themselves.
  await page.evaluate(() => void room!.rootStore.participantStore.screenTrackSharing.enable('screen' as never));
};
/**
 * Prints the error instead of passing it on, so that the next steps still run and the browser gets
 * closed.
 */
const step = async (name: string, what: () => Promise<unknown>) => {
  try { await what(); } catch (error) { console.log('FAILED', name, String(error).slice(0, 700)); }
};
const olga = await enter('Olga', { isOwner: true });
const boris = await enter('Boris', { theme: 'dark' });
const phone = await enter('Phone', { phone: true });
await share(olga);
await boris.locator('[data-is-demo-slot] video').waitFor({ timeout: 20000 }).catch((e) => console.log(String(e)));
await boris.waitForTimeout(1500);
await step('boris', async () => {
  await shot(boris, 'b1');
  await boris.locator('[data-is-demo-slot] #slot-fullscreen-icon-button').click();
  await boris.waitForTimeout(900);
  // The box is null while the video isn't visible. Reading `v.x` then throws, and `step` prints
  // it.
  const v = (await boris.locator('[data-is-demo-slot] video').boundingBox())!;
  await boris.mouse.move(v.x + 500, v.y + 400);
  await boris.waitForTimeout(400);
  await shot(boris, 'b2');
  await boris.mouse.wheel(0, -30);
  await boris.waitForTimeout(300);
  await boris.locator('[data-is-demo-slot] #slot-view-settings-icon-button').first().click();
  await boris.waitForTimeout(500);
  await shot(boris, 'b3');
  await boris.mouse.click(5, 400);
  await boris.locator('[data-is-demo-slot] #slot-fullscreen-icon-button').click();
});
await step('phone', async () => {
  await shot(phone, 'p1');
  await phone.locator('[data-is-demo-slot] #slot-view-settings-icon-button').first().tap({ timeout: 3000 });
  await phone.waitForTimeout(900);
  await shot(phone, 'p2');
});
await step('olga', async () => {
  // Both limits are overridden inside the pages, and before Boris shares too, while Olga's share
  // is still on.
  await olga.evaluate(() => { Object.defineProperty(room, 'isDemoCountLimitExceed', { get: () => false }); });
  await boris.evaluate(() => { Object.defineProperty(room, 'demoCountLimit', { get: () => 3 }); });
  await share(boris);
  await olga.waitForTimeout(3000);
  const tile = olga.locator('[data-slot-id]:not([data-is-demo-slot])').last();
  await tile.hover();
  await tile.locator('#slot-view-settings-icon-button').click();
  await olga.locator('#slot-preview-big-secondary').hover({ position: { x: 30, y: 30 } });
  await olga.waitForTimeout(400);
  await shot(olga, 'o1');
  await olga.mouse.click(5, 400);
  await olga.waitForTimeout(300);
  await olga.locator('[data-is-demo-slot] button[id^=peer-settings]').last().click();
  await olga.waitForTimeout(400);
  await shot(olga, 'o2');
});
await browser.close();
await service.close();
process.exit(0);
