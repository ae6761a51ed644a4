/*
 * Takes screenshots of a room in Chromium, in a desktop and a phone size, each light and dark,
 * against a service started for this run. Each pass opens the room twice in one page: through the
 * join form, for the rename dialog, then by a reload after posting autoJoinWithoutJoinForm. Page
 * errors gather in logs and are printed at the end.
 */
import { chromium } from 'playwright-core';
import { startService } from '../service/main.ts';
const service = await startService({ port: 0, clientDirectory: '/tmp/roomdist', isSteered: true, settings: { retryDelayMs: 20 } });
const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox','--use-fake-device-for-media-stream','--use-fake-ui-for-media-stream','--autoplay-policy=no-user-gesture-required'] });
const logs: string[] = [];
const flags = (v: object) => fetch(`${service.origin}/control/flags`, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(v) });
try {
  for (const [view, theme, size] of [['desktop', 'light', [1440, 900]], ['desktop', 'dark', [1440, 900]], ['phone', 'light', [390, 844]], ['phone', 'dark', [390, 844]]] as const) {
    // The passes share one service, and the pass before has posted autoJoinWithoutJoinForm to it.
    await flags({});
    const context = await browser.newContext({ baseURL: service.origin, colorScheme: theme, locale: 'en', permissions: ['camera','microphone'], viewport: { width: size[0], height: size[1] } });
    const page = await context.newPage();
    page.on('pageerror', (e) => logs.push(String(e.stack)));
    await page.goto('/room/demo?participantName=Anna');
    await page.click('#join-icon-button');
    await page.waitForSelector('#grid-desktop');
    await page.evaluate(() => room!.rootStore.uiStore.setParticipantRenameDialogPeerId(room!.rootStore.participantStore.id!));
    await page.waitForTimeout(700);
    await page.fill('#participant-rename-input', 'Anna B');
    await page.screenshot({ path: `/tmp/rename-${view}-${theme}.png` });
    await flags({ autoJoinWithoutJoinForm: true });
    // Init scripts take effect from the next navigation on, so this has to precede the reload. The
    // stream comes at least 2500 ms after the call and the hint is captured 1800 ms after the
    // load, so the devices are still pending if the call came less than 700 ms before the load
    // ended.
    await page.addInitScript(() => { const g = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices); navigator.mediaDevices.getUserMedia = async (c) => { await new Promise((r) => setTimeout(r, 2500)); return g(c); }; });
    await page.reload();
    await page.waitForTimeout(1800);
    await page.screenshot({ path: `/tmp/hint-${view}-${theme}.png` });
    await page.waitForSelector('#start-conference-icon-button:enabled', { timeout: 15000 });
    await page.waitForTimeout(600);
    await page.screenshot({ path: `/tmp/auto-${view}-${theme}.png` });
    await context.close();
  }
} catch (e) { console.log(e); }
console.log(logs.slice(0, 10).join('\n'));
await browser.close(); await service.close(); process.exit(0);
