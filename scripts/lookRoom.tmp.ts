/*
 * Brings two participants into one room, or six with SIX set, and takes screenshots of the call
 * from several of them. Each participant comes through come(), which opens the room, waits until
 * it can be joined and joins from inside the page. Then Boris leaves, and the script prints where
 * that took him and whom Anna still sees. Console errors and uncaught ones from every page share
 * one list, printed at the end.
 */
import { chromium } from 'playwright-core';
import { startService } from '../service/main.ts';
import { cookieNames } from '../service/tokens.ts';
const dir = process.env.DIST ?? '/tmp/roomdist';
const service = await startService({ port: 0, clientDirectory: dir, isSteered: true, settings: { retryDelayMs: 20 } });
const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox','--use-fake-device-for-media-stream','--use-fake-ui-for-media-stream','--autoplay-policy=no-user-gesture-required'] });
const views = { desktop: { viewport: { width: 1440, height: 900 } }, tablet: { viewport: { width: 820, height: 1180 }, hasTouch: true, isMobile: true, userAgent: 'Mozilla/5.0 (iPad; CPU OS 17_0 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.0 Mobile/15E148 Safari/604.1' }, phone: { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true, userAgent: 'Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/126.0 Mobile Safari/537.36' } };
const logs: string[] = [];
/**
 * Each participant gets a browser context of their own, so cookies and storage are not shared
 * between them. The contexts stay open after the return, which keeps everybody in the call until
 * the browser closes.
 */
async function come(name: string, view: keyof typeof views = 'desktop', theme: 'light'|'dark' = 'light', camera = true) {
  const context = await browser.newContext({ baseURL: service.origin, colorScheme: theme, locale: 'en', permissions: ['camera','microphone'], ...views[view] });
  const page = await context.newPage();
  page.on('console', (m) => { if (m.type() === 'error' || process.env.ALL) logs.push(`${name} ${m.type()}: ${m.text().slice(0,300)}`); });
  page.on('pageerror', (e) => logs.push(`${name} uncaught: ${e.stack?.slice(0,600)}`));
  await page.goto(`/room/demo?participantName=${name}`);
  // The room may not exist yet when the page has loaded: the optional chaining then gives
  // undefined, and the polling goes on for up to 8 seconds. The null fills the place of the
  // argument, since the options come third.
  await page.waitForFunction(() => globalThis.room?.isInitialRoomInfoFetched && globalThis.room.accessLinks.roomAccessLink !== undefined, null, { timeout: 8000 });
  if (process.env.FORM) { await page.waitForTimeout(600); await page.screenshot({ path: `/tmp/room-form-${view}.png` }); }
  // The function runs in the page and can't see variables of this script, so camera is handed over
  // as an argument. Returning the promise of joinCall makes evaluate wait for it.
  await page.evaluate((camera) => { const s = room!.rootStore.participantStore; s.deviceStore.setShouldEnableCameraAfterJoin(camera); s.deviceStore.setShouldEnableMicrophoneAfterJoin(true); return room!.joinCall(s.participantInfo); }, camera);
  return page;
}
try {
  const a = await come('Anna', 'desktop', 'light');
  const b = await come('Boris', 'desktop', 'dark');
  // Without SIX both stay null, and the optional calls below skip their screenshots.
  const p = process.env.SIX ? await come('Phil', 'phone', 'light') : null;
  const t = process.env.SIX ? await come('Tom', 'tablet', 'dark') : null;
  if (process.env.SIX) { await come('Eve', 'desktop', 'light', false); await come('Fay', 'phone', 'dark', false); }
  await a.waitForTimeout(2500);
  const tag = process.env.SIX ? '6' : '2';
  await a.screenshot({ path: `/tmp/room-${tag}-desktop-light.png` });
  await b.screenshot({ path: `/tmp/room-${tag}-desktop-dark.png` });
  await p?.screenshot({ path: `/tmp/room-${tag}-phone.png` });
  await t?.screenshot({ path: `/tmp/room-${tag}-tablet.png` });
  console.log(await a.title(), a.url());
  // Anna's list is read only after this and the pause of 800 ms, so that the departure has time to
  // reach her page.
  await b.evaluate(() => room!.rootStore.uiStore.leaveRoom('Left'));
  await b.waitForTimeout(800);
  console.log(b.url(), JSON.stringify(await b.evaluate(() => history.state)));
  console.log('tiles at a:', await a.evaluate(() => room!.participantPeers.map((x) => x.name)));
} catch (e) { console.log(e); }
console.log(logs.slice(0, 30).join('\n'));
await browser.close(); await service.close(); process.exit(0);
