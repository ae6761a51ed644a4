/*
 * Drives the started application from outside and compares what its pages, log, saved window state
 * and opened addresses show. Each check calls `start`, some several times with the same `data`, so
 * that a later start meets the running first one or finds what an earlier one saved. Settings are
 * written before the start that should read them. What arrives with a delay is polled, while the
 * absence of something is tested after a step that would have brought it. `serve` gives local
 * servers that play the service or a foreign site.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Frame } from 'playwright-core';
import { onTestFinished } from 'vitest';
import { press } from './application.ts';
import { check, expect } from './check.ts';

const origin = 'https://app.vortaxel.example';

check('the first start shows the client from the application’s own files', async ({ start, data }) => {
  data.settings({ client: { apiOrigin: 'http://localhost:1' } });
  const { page } = await start();
  expect(page.url()).toBe(`${origin}/`);
  await expect.poll(() => page.locator('body').getAttribute('data-client')).toBe('runs');
  expect(await page.evaluate(() => [innerWidth, innerHeight])).toEqual([1080, 720]);
  // The page gets the API origin from the settings, while its own origin stays the application's.
  expect(await page.locator('#settings').textContent()).toBe(
    `{"webOrigin":"${origin}","apiOrigin":"http://localhost:1"}`,
  );
  expect(await page.evaluate(() => navigator.userAgent)).toMatch(/Vortaxel\/\d+\.\d+\.\d+ .*Electron\//);

  // Gives the status and the first 15 characters, exactly the length of `<!doctype html>`.
  const answer = (path: string) =>
    page.evaluate(async (address) => {
      const response = await fetch(address);
      return `${response.status} ${(await response.text()).slice(0, 15)}`;
    }, path);
  // An unknown path gets the start page, so that the client can show a room by its address. A
  // missing asset gets 404 instead, and a path with encoded dots that climbs out of the folder
  // gets the start page, not the file.
  expect(await answer('/room/abc')).toBe('200 <!doctype html>');
  expect(await answer('/assets/client.js')).toBe('200 document.body.d');
  expect(await answer('/assets/gone.js')).toBe('404 ');
  expect(await answer('/%2e%2e%2fsecret.txt')).toBe('200 <!doctype html>');
});

check('a second start ends, and the first window comes forward and follows its link', async ({ start, data }) => {
  const first = await start();
  await first.place({ windowState: 'minimized' });
  // The link is given to the second process, but the first window has to follow it.
  const second = await start('vortaxel://room/abc?accessLink=private');

  expect(await second.exit).toBe(0);
  expect(data.log()).toContain('[warn] Can not get single instance log lock. Quit()');
  await expect.poll(() => first.page.url()).toBe(`${origin}/room/abc?accessLink=private`);
  await expect.poll(async () => (await first.bounds()).windowState).toBe('normal');
  expect(first.pages()).toHaveLength(1);

  // Neither a link to a space nor a word that is no link may move the window. Each start is
  // awaited to its end before the address is compared.
  await (
    await start('vortaxel://space/1')
  ).exit;
  await (
    await start('no link')
  ).exit;
  expect(first.page.url()).toContain('/room/abc');
  expect(data.log()).toContain('[warn] (MainWindowComponent) Invalid deep link url');
  // The room's link carried `private` as its access link, which must not reach the log.
  expect(data.log()).not.toContain('private');
});

check('the window stands where it was left', async ({ start, data }) => {
  // One rectangle in two notations: `left` and `top` for the window's bounds, `x` and `y` for the
  // saved file.
  const place = { left: 130, top: 90, width: 900, height: 600 };
  const saved = { x: 130, y: 90, width: 900, height: 600 };
  const first = await start();
  await first.place(place);
  await expect.poll(data.state).toEqual({ isMaximized: false, bounds: saved });
  await first.place({ windowState: 'maximized' });
  // While maximized, the file keeps the bounds from before. Otherwise the second start would have
  // nothing to restore to.
  await expect.poll(data.state).toEqual({ isMaximized: true, bounds: saved });
  await first.close();
  expect(await first.exit).toBe(0);

  const second = await start();
  await expect.poll(async () => (await second.bounds()).windowState).toBe('maximized');
  await second.place({ windowState: 'normal' });
  await expect.poll(() => second.bounds()).toEqual({ ...place, windowState: 'normal' });
  await second.close();
  await second.exit;

  // A place far off the screen. The size of 800 by 500 is kept and the window is moved back: left
  // 640 plus width 800 puts its right edge at 1440.
  data.write('Vortaxel/main-window-state.json', '{"bounds":{"x":5000,"y":-900,"width":800,"height":500}}');
  const third = await start();
  await expect.poll(() => third.bounds()).toMatchObject({ left: 640, width: 800, height: 500 });
  await third.close();
  await third.exit;

  // A file cut off in the middle leads to the default size. The comparison with a list of one also
  // demands that this is the only error line in the log.
  data.write('Vortaxel/main-window-state.json', '{"bounds":');
  const fourth = await start();
  expect(await fourth.page.evaluate(() => [innerWidth, innerHeight])).toEqual([1080, 720]);
  expect(data.log().match(/\[error\].*/g)).toEqual([expect.stringContaining('Failed to load state from file')]);
});

check('closing asks in a meeting only', async ({ start }) => {
  const meeting = await start('vortaxel://room/abc');
  await meeting.page.evaluate(() =>
    desktopApi!.setUserLanguage('en', {
      desktop: { closeApp: 'Are you sure?' },
      common: { no: 'No', yes: 'Yes' },
    }),
  );
  // The question is a page of its own, the second one beside the meeting.
  const answer = async (name: string) => {
    await expect.poll(() => meeting.pages()).toHaveLength(2);
    const box = meeting.pages()[1]!;
    expect(await box.locator('h1').textContent()).toBe('Are you sure?');
    await press(box, name);
  };

  await meeting.close();
  // `No` closes just the box. The next `close` has to ask again.
  await answer('No');
  await expect.poll(() => meeting.pages()).toHaveLength(1);
  await meeting.close();
  await answer('Yes');
  expect(await meeting.exit).toBe(0);

  // Started without a room, so the application ends without a question.
  const space = await start();
  await space.close();
  expect(await space.exit).toBe(0);
});

check('the sharing panel gives the window back as it was', async ({ start, data }) => {
  const application = await start();
  const { page } = application;
  await application.place({ left: 100, top: 100, width: 900, height: 600 });
  // Waits for the save before maximizing, because the later comparisons rest on these bounds.
  await expect.poll(data.state).toMatchObject({ bounds: { x: 100 } });
  const state = async () => (await application.bounds()).windowState;

  await application.place({ windowState: 'maximized' });
  await expect.poll(data.state).toMatchObject({ isMaximized: true });
  const before = data.state();
  await page.evaluate(() => desktopApi!.openScreenSharingPanel());
  await expect.poll(state).toBe('normal');
  await application.place({ left: 5, top: 30, width: 500, height: 300 });
  // Polling would succeed at once here, as nothing has changed yet. The pause gives a wrong save
  // of the panel's bounds time to show up.
  await page.waitForTimeout(600);
  expect(data.state()).toEqual(before);
  await page.evaluate(() => desktopApi!.closeScreenSharingPanel());
  await expect.poll(state).toBe('maximized');
  // Restoring must lead to 100, 100 at 900 by 600, not to the 5, 30 at 500 by 300 that the panel
  // had.
  await application.place({ windowState: 'normal' });
  await expect.poll(() => application.bounds()).toMatchObject({ left: 100, top: 100, width: 900, height: 600 });

  // The title collects the changes in order, so one missing or reported twice makes the text
  // differ.
  await page.evaluate(() =>
    desktopApi!.onFullScreenChanged((isFullScreen) => (document.title += isFullScreen ? ' in' : ' out')),
  );
  await page.evaluate(() => desktopApi!.enterFullScreenMode());
  await expect.poll(() => page.title()).toBe('Client in');
  // Opening the panel leaves full screen and closing it enters again, which adds ` out` and then `
  // in`.
  await page.evaluate(() => desktopApi!.openScreenSharingPanel());
  await expect.poll(() => page.title()).toBe('Client in out');
  await page.evaluate(() => desktopApi!.closeScreenSharingPanel());
  await expect.poll(() => page.title()).toBe('Client in out in');
  await application.place({ windowState: 'normal' });
  await expect.poll(() => page.title()).toBe('Client in out in out');
});

check('links leave the application, small windows stay without the bridge', async ({ start, data }) => {
  const application = await start();
  const { page } = application;
  for (const name of ['program', 'plans']) await page.getByRole('link', { name }).click();
  // Two links are clicked, but just the address of the plans is handed to the system. No click may
  // leave a new window behind.
  await expect.poll(data.openedOutside).toEqual([`${origin}/plans`]);
  await expect.poll(() => application.pages()).toHaveLength(1);

  await page.evaluate(() => void window.open('/chat/abc', '', 'width=400,height=500'));
  await expect.poll(() => application.pages()).toHaveLength(2);
  const chat = application.pages()[1]!;
  await chat.waitForURL('**/chat/abc');
  // The small window shows the same origin as the main one, and still has no bridge.
  expect(await chat.evaluate(() => typeof desktopApi)).toBe('undefined');
  // Going to this path closes the small window, so one page is left.
  await chat.evaluate(() => location.assign('/from-app'));
  await expect.poll(() => application.pages()).toHaveLength(1);
});

check('signing in through the browser takes the code of its own sign-in only', async ({ start, data }) => {
  const { page } = await start();
  // No sign-in has been started yet, so this code must change nothing. The address compared
  // further down is still the start page.
  await (
    await start('vortaxel://auth/signin?code=stranger')
  ).exit;

  await page.evaluate(() => desktopApi!.openBrowserAuth({ path: '/auth/signin' }));
  await expect.poll(data.openedOutside).toHaveLength(1);
  // The return address is taken from the opened one, and just the code is added. Whatever else it
  // carries comes back unchanged, as it would from a real sign-in.
  const back = new URL(new URL(data.openedOutside()[0]!).searchParams.get('redirect_uri')!);
  expect(page.url()).toBe(`${origin}/`);
  back.searchParams.set('code', 'own-code');
  await (
    await start(back.href)
  ).exit;
  await expect.poll(() => page.url()).toBe(`${origin}/auth/signin?code=own-code`);
  expect(data.log()).not.toMatch(/stranger|own-code/);

  // The path starts with a slash, but two slashes make a browser read `other.example` as the host.
  const failure = page.evaluate(() => desktopApi!.openBrowserAuth({ path: '//other.example/auth/signin' }));
  await expect(failure).rejects.toThrow('AuthService: path must be relative, got "//other.example/auth/signin"');
});

check('the page speaks to the service, other sites neither to it nor to the host', async ({ start, data }) => {
  // Two equal servers. The one difference is that the first is named in the settings.
  const service = await serve();
  const stranger = await serve();
  data.settings({ serviceOrigins: [service] });
  const application = await start();
  const { page } = application;
  const ask = (address: string) =>
    page.evaluate(async (url) => {
      // The method and the extra header make the browser ask with OPTIONS first, which `serve`
      // answers with 405. An answer arrives only if the application lets the origin through.
      const headers = { 'x-tr-id': '1' };
      const response = await fetch(url, { method: 'PUT', credentials: 'include', headers }).catch(() => null);
      return response && [await response.text(), response.headers.get('content-disposition')];
    }, address);

  // The server sent `filename="a b.xlsx"`. The page reads the encoded form, with the space as
  // `%20`.
  expect(await ask(`${service}/report`)).toEqual(['PUT', "attachment; filename*=UTF-8''a%20b.xlsx"]);
  expect(await ask(stranger)).toBeNull();

  const cookiesAfter = (address: string) =>
    page.evaluate(
      async ([setting, asking]) => {
        // `no-cors` lets the request to the foreign server go out without failing. The second
        // request then tells which cookies the service receives.
        await fetch(setting!, { credentials: 'include', mode: 'no-cors' });
        return (await fetch(asking!, { credentials: 'include' })).text();
      },
      [address, `${service}/cookies`],
    );
  // Cookies don't distinguish ports, so one kept from the other server on localhost could turn up
  // at the service too.
  expect(await cookiesAfter(`${stranger}/set?other=1`)).toBe('');
  expect(await cookiesAfter(`${service}/set?token=1;Max-Age=60`)).toBe('token=1');
  expect(await cookiesAfter(`${service}/set?token=;Max-Age=0`)).toBe('');

  await page.evaluate((address) => location.assign(address), stranger);
  await page.waitForURL(`${stranger}/`);
  expect(await page.evaluate(() => [typeof desktopApi, 'sendToHost' in globalThis])).toEqual(['undefined', false]);
});

check('the board in its wrapper has cookies, another site’s frame does not', async ({ start }) => {
  const server = await serve();
  const { page } = await start();
  const open = async (parentPath: string) => {
    await page.evaluate((path) => {
      document.body.append(Object.assign(document.createElement('iframe'), { src: path }));
    }, parentPath);
    const wrapper = () => page.frames().find((other) => other.url() === origin + parentPath);
    await expect.poll(wrapper).toBeDefined();
    // The wrapper has to be loaded before the inner frame is put into its body.
    await wrapper()!.waitForLoadState();
    await wrapper()!.evaluate(async (address) => {
      const frame = Object.assign(document.createElement('iframe'), { src: address });
      document.body.append(frame);
      await new Promise((resolve) => frame.addEventListener('load', resolve));
    }, `${server}${parentPath}`);
    return page.frames().find((other) => other.url() === `${server}${parentPath}`)!;
  };
  const cookiesIn = (frame: Frame) =>
    frame.evaluate(() => {
      document.cookie = 'tool=pencil; Max-Age=60';
      // A cookie that ends at once must not show up in what is read back.
      document.cookie = 'gone=1; Max-Age=0';
      return [document.cookie, localStorage.length];
    });
  // The cookie text is left open here. What counts is that nothing was put into local storage,
  // whereas the board's frame has one entry.
  expect(await cookiesIn(await open('/other'))).toEqual([expect.anything(), 0]);
  const board = await open('/iframewrapper');
  // On Chromium they may come a moment after the page.
  await expect.poll(() => cookiesIn(board)).toEqual(['tool=pencil', 1]);
});

check('a first page that can’t load is told in the log', async ({ start, data }) => {
  data.settings({ clientFolder: null, webOrigin: 'http://localhost:1' });
  await start();
  await expect.poll(data.log).toContain('[error] (AppService) onReady failed');
});

/** A server that allows no origin, as the service does for one that it doesn't know. */
async function serve() {
  const server = createServer((request, response) => {
    response.statusCode = request.method === 'OPTIONS' ? 405 : 200;
    if (request.url === '/report') response.setHeader('content-disposition', 'attachment; filename="a b.xlsx"');
    response.setHeader('content-type', 'text/html');
    // The cookie is whatever follows the question mark: `/set?token=1;Max-Age=60` sets `token=1`
    // for a minute.
    if (request.url!.startsWith('/set?')) response.setHeader('set-cookie', request.url!.slice('/set?'.length));
    response.end(request.url === '/cookies' ? request.headers.cookie : request.method);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => {
    // Connections kept alive would hold the server open after `close`.
    server.closeAllConnections();
    server.close();
  });
  return `http://localhost:${(server.address() as AddressInfo).port}`;
}
