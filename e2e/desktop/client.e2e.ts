/*
 * Walks once through the whole product as a person would, with the application on one side and the
 * browser that the system opens for links on the other. The `readme` fixture starts the
 * application, puts a browser script in place for its links and connects to that browser only when
 * the check asks for it. From then on control goes back and forth: the sign-in page opens in the
 * browser, the application carries on, and the invitation travels through the clipboard to a
 * guest. The steps build on each other, so their order can't be changed.
 */
import { writeFileSync } from 'node:fs';
import { chromium, type Browser, type Page } from 'playwright-core';
import { findChromium } from '../../scripts/chromium.mjs';
import { fakeDevices } from '../support/launchBrowser.ts';
import { submitSignIn } from '../support/person.ts';
import { Application, type DataFolder } from './application.ts';
import { check as base, expect } from './check.ts';

/** Two builds, two browsers and real pictures of a whole screen keep a small machine busy. */
const timeout = 360_000;

/** `follow` starts the application as the README says. `browser` is the one that the system opens for its links. */
const check = base.extend('readme', async ({ display, data }, { onCleanup }) => {
  // The script has to be in place before the application starts, since any link opened later goes
  // through it.
  const port = useOwnBrowser(data);
  // Effects need a graphics card. In a window the browser emulates none by itself.
  const switches = ['--remote-debugging-port=0', '--enable-unsafe-swiftshader', ...fakeDevices.slice(0, 1)];
  // The lone `--` ends npm's own options, so the switches reach the started script.
  const command = ['npm', 'run', 'desktop', '--', ...switches];
  const application = await Application.start(command, display, data, 120_000);
  let browser: Browser | undefined;
  // Playwright only disconnects from a browser that it reached over CDP. `Browser.close` ends the
  // process itself, if a connection was ever made.
  onCleanup(async () => {
    const session = await browser?.newBrowserCDPSession();
    await session?.send('Browser.close');
    await application.end();
  });
  return {
    application,
    async browser() {
      // There is no port until the first link has started the browser, so this waits for one.
      await expect.poll(port).toBeTruthy();
      browser ??= await chromium.connectOverCDP(`http://127.0.0.1:${port()}`);
      return browser;
    },
  };
});

check(
  'whoever follows the README signs in, invites, shares their screen and reloads',
  { timeout },
  async ({ readme }) => {
    const { application } = readme;
    const { page, output } = application;
    // Without that sentence in the output the match is null, and the check fails right here.
    const [, email = '', password = ''] = /Sign in as (\S+) with the password (\S+)\./.exec(output)!;

    await page.locator('#browser-auth-icon-button').click();
    const browser = await readme.browser();
    const [context] = browser.contexts();
    await expect.poll(() => context!.pages().some((other) => other.url().includes('redirect_uri'))).toBe(true);
    const signIn = context!.pages().find((other) => other.url().includes('redirect_uri'))!;
    await signIn.getByTestId('sign-in').click();
    await submitSignIn(signIn, { email, password });

    await page.getByTestId('space-card').click();
    const room = page.locator('[data-qa-alias="demo"]');
    await room.locator('[id^=share-link]').click();
    const invitation = await paste(await context!.newPage());
    await room.getByText('Start conference').click();

    await page.getByTestId('camera').click();
    await page.getByTestId('effects').click();
    const dialog = page.locator('dialog');
    await dialog.getByText('Background', { exact: true }).click();
    await dialog.getByText('Color', { exact: true }).click();
    await dialog.getByLabel('#F2623E').click();
    await dialog.getByTestId('apply-video-effects').click();
    await page.locator('#join-icon-button').click();
    await page.locator('#grid-desktop').waitFor();

    await expect.poll(() => cornerOf(page.locator('#grid-desktop video').first())).toBe('orange');

    // A new context shares no cookies with the one that signed in, so the invitation alone has to
    // lead to the join button.
    const guest = await (await browser.newContext()).newPage();
    await guest.goto(invitation);
    await guest.locator('#join-icon-button').waitFor();
    await guest.close();

    // Taken before maximizing, as these are the bounds that must come back after sharing,
    // reloading and restoring.
    const place = await application.bounds();
    await application.place({ windowState: 'maximized' });
    await page.locator('#demo-button-icon-button').click();
    await page.locator('#screen-screensharing').click();
    await page.getByRole('button', { name: 'Entire screen' }).click();
    await page.locator('#startScreensharing-icon-button').click();
    // A height below 300 shows that the maximized window has shrunk to the sharing panel.
    await expect.poll(async () => (await application.bounds()).height).toBeLessThan(300);
    // A window over the screen would hide it from everybody here.
    await page.locator('#annotations-icon-button').click();
    await page.getByText('Drawing on the screen').waitFor();
    expect(application.pages()).toHaveLength(1);
    await page.locator('#panel').waitFor();

    // Reloads while the panel is still open. The window has to become maximized again without
    // anybody closing the panel.
    await page.evaluate(() => location.reload());
    await page.locator('#join-icon-button').waitFor();
    await expect.poll(() => application.bounds()).toMatchObject({ windowState: 'maximized' });
    await application.place({ windowState: 'normal' });
    await expect.poll(() => application.bounds()).toEqual(place);
  },
);

/** The system opens links in a browser of this check's own. Answers how to find its port. */
function useOwnBrowser(data: DataFolder) {
  const folder = `${data.path}/browser`;
  // Chromium doesn't start as root with its sandbox on. `getuid` is missing on Windows, hence the
  // optional call.
  const rights = process.getuid?.() === 0 ? '--no-sandbox' : '';
  // With port 0 the browser picks a free port and writes it to `DevToolsActivePort` in its data
  // folder, on the first line.
  const switches = `${rights} --user-data-dir='${folder}' --remote-debugging-port=0 --no-first-run`;
  writeFileSync(`${data.path}/bin/xdg-open`, `#!/bin/sh\nexec '${findChromium()}' ${switches} "$1"\n`);
  return () => data.read('browser/DevToolsActivePort').split('\n')[0];
}

/** What the person has copied last, in whatever program. */
async function paste(page: Page) {
  await page.setContent('<textarea></textarea>');
  const field = page.locator('textarea');
  await field.click();
  await expect
    .poll(async () => {
      // Emptied before each try, or repeated pastes would pile up in the field.
      await field.fill('');
      await page.keyboard.press('Control+V');
      return field.inputValue();
    })
    .toMatch(/^http/);
  return field.inputValue();
}

const cornerOf = (video: ReturnType<Page['locator']>) =>
  video.evaluate((element: HTMLVideoElement) => {
    // Scaled to 100 by 100, so the pixel at 4, 4 lies near the top left corner whatever the size
    // of the video.
    const context = new OffscreenCanvas(100, 100).getContext('2d')!;
    context.drawImage(element, 0, 0, 100, 100);
    const [red = 0, green = 0, blue = 0] = context.getImageData(4, 4, 1, 1).data;
    // The picked #F2623E is 242, 98, 62 and passes with room for what video coding changes.
    // Another colour comes back as its numbers, which then show in the failure.
    return red > 200 && green > 60 && green < 130 && blue < 100 ? 'orange' : `${red} ${green} ${blue}`;
  });
