import type { Page } from 'playwright-core';
import { inject } from 'vitest';
import { localOrigins } from '../../service/http/pages.ts';
import { launchBrowser } from '../support/launchBrowser.ts';
import { press } from './application.ts';
import { check as base, expect } from './check.ts';

/** Three browsers and real pictures of a whole screen keep a small machine busy. */
const timeout = 300_000;

const screen = { width: 1440, height: 900 };
/** On the text field of the editor. */
const place = { x: 1100, y: 400 };

const editorPage = `<!doctype html>
<title>Editor</title>
<textarea style="position: fixed; inset: 0; font-size: 30px"></textarea>
<script>
  var held;
  var received = [];
  const note = ({ type }, what) => received.push(type + ' ' + what);
  for (const name of ['keydown', 'keyup']) {
    addEventListener(name, (event) => {
      note(event, event.key);
      // The browser's own shortcuts would change this page.
      if (event.ctrlKey && event.key !== 'v') event.preventDefault();
    });
  }
  addEventListener('mousemove', ({ shiftKey, buttons }) => (held = { shiftKey, buttons }));
  addEventListener('wheel', (event) => note(event, event.deltaY > 0 ? 'down' : 'up'));
</script>`;

const check = base
  /** Another program on the shared screen, which notes what the system brings it. */
  .extend('editor', async ({ display, service }, { onCleanup }) => {
    const browser = await launchBrowser(['--window-position=800,100', '--window-size=600,700'], {
      headless: false,
      env: { ...(process.env as Record<string, string>), DISPLAY: display },
    });
    onCleanup(() => browser.close());
    const context = await browser.newContext({
      viewport: null,
      permissions: ['clipboard-read', 'clipboard-write'],
    });
    const page = await context.newPage();
    // The clipboard wants an address that it trusts.
    await page.goto(`${service.origin}/v1/health`);
    await page.setContent(editorPage);
    return page;
  })
  /** Brings Olga, who shares her screen from the desktop application, and Boris into a call. */
  .extend('share', async ({ start, data, service, open }) => async () => {
    const { origin } = service;
    const client = localOrigins(origin);
    data.settings({ clientFolder: inject('clientDirectory'), webOrigin: origin, serviceOrigins: [origin], client });
    const application = await start('--use-fake-device-for-media-stream', 'vortaxel://room/demo?participantName=Olga');
    const olga = application.page;
    await loseEmulatedFocus(olga);
    await olga.locator('#join-icon-button').click();
    await olga.locator('#demo-button-icon-button').click();
    await olga.locator('#screen-screensharing').click();
    await olga.getByRole('button', { name: 'Entire screen' }).click();
    await olga.locator('#startScreensharing-icon-button').click();
    await olga.locator('#panel').waitFor();

    const boris = await open('/room/demo?participantName=Boris');
    await boris.locator('#join-icon-button').click();
    /** Boris asks, Olga agrees, and he points at the editor. */
    const takeControl = async () => {
      await boris.locator('#in-slot-take-demo-control-icon-button').click();
      await expect.poll(() => application.pages().length, { timeout: 60_000 }).toBeGreaterThan(1);
      await press(application.pages().at(-1)!, 'Accept');
      await boris.locator('#toast-remote-control-ok-icon-button').click();
      await pointAtEditor(boris);
      await boris.mouse.down();
      await boris.mouse.up();
      await expect.poll(() => olga.evaluate(() => document.hasFocus())).toBe(false);
    };
    return { olga, boris, takeControl };
  });

/** The driver makes every page believe that it has the focus, and remote keys never reach the application itself. */
async function loseEmulatedFocus(page: Page) {
  const session = await page.context().newCDPSession(page);
  for (const enabled of [true, false]) await session.send('Emulation.setFocusEmulationEnabled', { enabled });
}

async function pointAtEditor(boris: Page) {
  const video = boris.locator('[data-qa-username=Olga] video').first();
  // Before the first frame the pointer has no place on the picture.
  await expect.poll(() => video.evaluate(({ videoWidth }: HTMLVideoElement) => videoWidth)).toBeGreaterThan(0);
  const { x, y, width, height } = (await video.boundingBox())!;
  const scale = Math.min(width / screen.width, height / screen.height);
  await boris.mouse.move(
    x + width / 2 + (place.x - screen.width / 2) * scale,
    y + height / 2 + (place.y - screen.height / 2) * scale,
  );
}

interface Editor {
  received: string[];
  held?: { shiftKey: boolean; buttons: number };
}

const receivedBy = (editor: Page) => editor.evaluate(() => (globalThis as unknown as Editor).received);

/** A key of a keyboard that the driver has not. What it types may be another sign, or none. */
async function pressForeign(page: Page, key: string, keyCode: number, text = key, modifiers = 0) {
  const session = await page.context().newCDPSession(page);
  const event = { key, windowsVirtualKeyCode: keyCode, modifiers };
  await session.send('Input.dispatchKeyEvent', { ...event, type: 'keyDown', text });
  await session.send('Input.dispatchKeyEvent', { ...event, type: 'keyUp' });
}

check('what another types and scrolls arrives as meant', { timeout }, async ({ share, editor }) => {
  await editor.evaluate(() => navigator.clipboard.writeText('her own text'));
  const { boris, takeControl } = await share();
  await takeControl();
  await boris.mouse.wheel(0, 120);
  await boris.keyboard.press('Control+-');
  await pressForeign(boris, 'с', 67, '', 2);
  await expect.poll(() => receivedBy(editor)).toContain('keyup c');
  const received = await receivedBy(editor);
  for (const once of ['wheel down', 'keydown -', 'keyup -', 'keydown c', 'keyup c']) {
    expect(received.filter((event) => event === once)).toHaveLength(1);
  }

  for (const letter of 'привет') await pressForeign(boris, letter, 71);
  await boris.keyboard.press('Space');
  await pressForeign(boris, 'Dead', 219, '');
  await pressForeign(boris, 'e', 69, 'é');
  await boris.keyboard.press('!');
  await expect.poll(() => editor.locator('textarea').inputValue()).toBe('привет é!');
  await expect.poll(() => editor.evaluate(() => navigator.clipboard.readText())).toBe('her own text');
});

check('nothing stays pressed, whoever ends the control', { timeout }, async ({ share, editor }) => {
  const { olga, boris, takeControl } = await share();
  let step = 0;
  /** What the system says to be down while the pointer moves over the editor. */
  const held = async () => {
    step += 1;
    const x = (place.x + (step % 20)) / screen.width;
    await olga.evaluate(([left, top]) => desktopRemoteControlApi!.mouseMove(left!, top!), [x, place.y / screen.height]);
    return editor.evaluate(() => (globalThis as unknown as Editor).held);
  };
  const ends = {
    'her button': () => olga.locator('#finish-remote-control-icon-button').click(),
    'his button': () => boris.locator('#input-mode-icon-button').click(),
    'his reload': () => boris.reload(),
    'her reload': () => Promise.all([olga.waitForEvent('load'), olga.evaluate(() => location.reload())]),
  };
  for (const [name, end] of Object.entries(ends)) {
    await takeControl();
    // The system's input knows no such key here, which is no reason to end.
    await boris.keyboard.press('CapsLock');
    await boris.keyboard.down('Shift');
    await boris.mouse.down();
    await expect.poll(held).toEqual({ shiftKey: true, buttons: 1 });
    await end();
    await expect.poll(held, { message: name }).toEqual({ shiftKey: false, buttons: 0 });
    await boris.mouse.up();
    await boris.keyboard.up('Shift');
    if (await boris.locator('#grid-desktop').isHidden()) await boris.locator('#join-icon-button').click();
  }
});

check('she takes the keyboard back in the middle of a long text', { timeout }, async ({ share, editor, data }) => {
  const { olga, boris, takeControl } = await share();
  await takeControl();
  // A longer one would be pasted in one piece.
  const paragraph = 'All that a phone has heard comes as one text. '.repeat(50);
  await boris.evaluate(async (words) => {
    const { channelSubscription } = room!.remoteControl.remoteControlSession!;
    for (let paragraphs = 0; paragraphs < 10; paragraphs++) {
      await channelSubscription.publish({ type: 'typetext', payload: { text: words } });
      await channelSubscription.publish({ type: 'keytap', payload: { key: 'enter' } });
    }
  }, paragraph);
  const text = `${paragraph}\n`.repeat(10);
  // On a busy machine the editor answers no questions while it is typed into.
  await expect.poll(data.log).toContain('typeText()');

  await olga.locator('#finish-remote-control-icon-button').click();
  let last = '';
  const typed = () => editor.locator('textarea').inputValue();
  await expect.poll(async () => last === (last = await typed()) && last !== '', { interval: 1000 }).toBe(true);
  expect(text.startsWith(last)).toBe(true);
  expect(last.length).toBeLessThan(text.length);
});
