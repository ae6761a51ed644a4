import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { IpcAppNames, IpcWaitingRoomNames } from './bridge/channels.ts';
import { checkCookies } from './web/checkCookies.ts';
import { Container } from './container.ts';
import { FakeRuntime } from './runtime/fakeRuntime.ts';
import { type HostSettings, readHostSettings } from './settings.ts';

const pageOrigin = 'app://app.vortaxel.example';

afterEach(() => void vi.useRealTimers());

/** The host on a system of the test's choice, with its main window open when `isReady`. */
async function startHost(traits: Partial<FakeRuntime> = {}, isReady = true, settings: Partial<HostSettings> = {}) {
  const runtime = Object.assign(new FakeRuntime(), traits);
  const defaults = readHostSettings({ resourcesFolder: '/nowhere', isPackaged: true });
  const container = new Container(runtime, { ...defaults, ...settings });
  container.AppService.run();
  runtime.emit('willFinishLaunching');
  const { mainWindow } = container.WindowComponent;
  const becomeReady = async () => {
    runtime.emit('ready');
    await vi.waitFor(() => expect(mainWindow.window?.address).toBeTruthy());
  };
  if (isReady) await becomeReady();
  const log = () => readFileSync(join(runtime.userDataFolder, 'logs/main.log'), 'utf8');
  return { runtime, container, mainWindow, becomeReady, log, window: () => runtime.openWindows[0]! };
}

test.each([
  ['win32', 'vortaxel://room/abc', '/room/abc'],
  ['linux', 'vortaxel://room/abc', '/room/abc'],
  ['darwin', 'vortaxel://room/abc', ''],
  ['win32', 'vortaxel://room/', ''],
  ['win32', 'vortaxel://room/abc?accessToken=stranger', '/room/abc'],
  ['win32', 'vortaxel://auth/signin?code=stranger', ''],
] as const)('on %s a start with %s shows "%s"', async (platform, link, path) => {
  const { window } = await startHost({ platform, launchArguments: ['.', link] });
  expect(window().address).toBe(pageOrigin + path);
});

test('a sign-in from the sources comes back to this machine, and nothing else can', async () => {
  const { runtime, container, window } = await startHost({}, true, { isLoopbackSignInAllowed: true });
  container.IpcMainService.initIpcHandlers();
  const sender = { window: window(), isTopFrame: true, origin: pageOrigin };
  await runtime.request(sender, IpcAppNames.openBrowserAuth, { path: '/auth/signin' });
  const back = new URL(new URL(runtime.openedOutside[0]!).searchParams.get('redirect_uri')!);
  expect(back.href).toMatch(/^http:\/\/127\.0\.0\.1:\d+\/auth\/signin\?state=/);

  expect((await fetch(`${back.origin}/auth/signin?code=stranger`)).status).toBe(204);
  expect((await fetch(`${back.origin}/room/abc`)).status).toBe(204);
  expect(window().address).toBe(pageOrigin);
  await fetch(`${back.href}&code=own`);
  await vi.waitFor(() => expect(window().address).toBe(`${pageOrigin}/auth/signin?code=own`));
});

test.each([
  ['darwin', 0],
  ['win32', 1],
] as const)('%s: a build that runs translated opens %d windows', async (platform, windows) => {
  const { runtime } = await startHost({ platform, isTranslatedOnArm: true }, false);
  runtime.quit = vi.fn();
  runtime.emit('ready');
  await vi.waitFor(() => expect(windows ? runtime.openWindows : vi.mocked(runtime.quit).mock.calls).toHaveLength(1));
  expect(runtime.openWindows).toHaveLength(windows);
});

test('the cookie check tells the claims of our tokens, never a value', async () => {
  const runtime = new FakeRuntime();
  expect((await checkCookies(runtime)).slice(2)).toEqual(['No Cookies file found.']);

  writeFileSync(join(runtime.userDataFolder, 'Cookies'), '');
  const token = `a.${Buffer.from('{"sub":"7","email":"a@b.example"}').toString('base64url')}.c`;
  const cookies = async () => [
    { name: 'accessToken', value: token, domain: '.vortaxel.example' },
    { name: 'refresh_token', value: 'secret', domain: 'skarnovetic.example' },
    { name: 'lang', value: 'en', domain: '.vortaxel.example' },
    { name: 'token', value: token, domain: 'elsewhere.example' },
  ];
  const result = await checkCookies({ ...runtime, session: { ...runtime.session, cookies } });
  expect(result.slice(4)).toEqual([
    "Decoded JWT token for cookie 'accessToken':",
    { sub: '7' },
    "Decoded JWT token for cookie 'refresh_token':",
    expect.stringMatching(/^Failed to decode JWT token for cookie 'refresh_token': (?!.*secret)/),
  ]);
});

test('macOS: a link before the window is its first page, a web link that leads nowhere goes to the browser', async () => {
  const { runtime, window, becomeReady } = await startHost({ platform: 'darwin' }, false);
  runtime.emit('openLink', 'vortaxel://invite/1/2/3');
  await becomeReady();
  expect(window().address).toBe(`${pageOrigin}/invite/1/2/3`);

  runtime.emit('continueActivity', 'NSUserActivityTypeBrowsingWeb', 'https://app.vortaxel.example/room/a');
  await vi.waitFor(() => expect(window().address).toBe(`${pageOrigin}/room/a`));
  runtime.emit('continueActivity', 'NSUserActivityTypeBrowsingWeb', 'https://app.vortaxel.example/help');
  await vi.waitFor(() => expect(runtime.openedOutside).toEqual(['https://app.vortaxel.example/help']));
});

test('macOS: a web link that starts the application opens one window', async () => {
  const { runtime, window, becomeReady } = await startHost({ platform: 'darwin' }, false);
  const isReady = becomeReady();
  runtime.emit('continueActivity', 'NSUserActivityTypeBrowsingWeb', 'https://app.vortaxel.example/room/a');
  runtime.emit('activate');
  await isReady;
  await vi.waitFor(() => expect(window().address).toBe(`${pageOrigin}/room/a`));
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(runtime.openWindows).toHaveLength(1);
});

test.each([
  [`${pageOrigin}/plans?a=1`, 'https://app.vortaxel.example/plans?a=1'],
  ['https://elsewhere.example/', 'https://elsewhere.example/'],
  ['mailto:a@b.example', 'mailto:a@b.example'],
  ['file:///etc/passwd', undefined],
  ['ms-msdt:/id', undefined],
  ['app://other/x', 'https://other/x'],
])('a new tab for %s opens %s in the browser', async (address, opened) => {
  const { runtime, window } = await startHost();
  expect(runtime.allowsWindow({ opener: window(), address, isTab: true })).toBe(false);
  expect(runtime.openedOutside).toEqual(opened ? [opened] : []);
  expect(runtime.allowsWindow({ opener: window(), address, isTab: false })).toBe(true);
});

test('a foreign page opens no window of the application, and of the browser not one after another', async () => {
  const { runtime, window } = await startHost();
  const chat = runtime.openWindow(`${pageOrigin}/chat/1`);
  expect(runtime.allowsWindow({ opener: chat, address: 'https://a.example/', isTab: true })).toBe(false);
  for (const opener of [undefined, runtime.openWindow('https://app.vortaxel.example.elsewhere.example/'), window()]) {
    if (opener === window()) await opener.load('https://elsewhere.example/');
    expect(runtime.allowsWindow({ opener, address: 'https://b.example/', isTab: false })).toBe(false);
  }
  expect(runtime.openedOutside).toEqual(['https://a.example/', 'https://b.example/']);
});

test('only the client itself in the main window is answered', async () => {
  const { runtime, container, window, mainWindow } = await startHost();
  container.IpcMainService.initIpcHandlers();
  const sender = { window: window(), isTopFrame: true, origin: pageOrigin };
  const ask = (difference: object) =>
    runtime.request({ ...sender, ...difference }, IpcAppNames.enterFullScreenMode).then(
      () => 'answered',
      () => 'refused',
    );

  expect(await ask({ origin: 'https://elsewhere.example' })).toBe('refused');
  expect(await ask({ isTopFrame: false })).toBe('refused');
  expect(await ask({ window: runtime.openWindow(`${pageOrigin}/chat/1`) })).toBe('refused');
  expect(mainWindow.window?.isFullScreen).toBe(false);
  expect(await ask({})).toBe('answered');
  expect(mainWindow.window?.isFullScreen).toBe(true);
});

test('the close question: in meetings, never again when the application is to be updated', async () => {
  const { runtime, mainWindow, window } = await startHost();
  await window().load(`${pageOrigin}/ROOM/abc`);
  window().close();
  await vi.waitFor(() => expect(runtime.boxes).toHaveLength(1));
  expect(runtime.boxes[0]).toMatchObject({ defaultButton: 1, cancelButton: 0, parent: window() });
  expect(mainWindow.window).toBeDefined();

  mainWindow.disableAppExitConfirmation();
  window().close();
  expect(mainWindow.window).toBeUndefined();
  expect(runtime.boxes).toHaveLength(1);
});

test('a page whose process has ended is loaded again, but not over and over', async () => {
  const { window } = await startHost();
  await window().load(`${pageOrigin}/room/abc`);
  const load = vi.spyOn(window(), 'load');
  window().emit('pageCrashed');
  window().emit('pageCrashed');
  expect(load.mock.calls).toEqual([[`${pageOrigin}/room/abc`]]);
});

test('a panel opened from full screen gets its fixed size after the window has left it', async () => {
  const { mainWindow, window } = await startHost();
  const page = window();
  vi.useFakeTimers();
  page.setFullScreen(true);
  mainWindow.openScreenSharingPanel(false);
  expect([page.isFullScreen, page.floats, page.isResizable]).toEqual([false, true, true]);
  vi.advanceTimersByTime(100);
  expect(page.isResizable).toBe(false);

  mainWindow.closeScreenSharingPanel();
  expect([page.isFullScreen, page.floats, page.isResizable]).toEqual([true, false, true]);
});

test.each([
  ['moved there', true],
  ['placed there by the system', false],
])('after a share a window that was %s comes back onto a display that is left', async (_, isMoved) => {
  const { runtime, mainWindow, window } = await startHost();
  const laptop = runtime.display;
  const area = { x: 1920, y: 0, width: 2560, height: 1440 };
  runtime.display = { ...laptop, bounds: area, workArea: area };
  const place = { x: 2200, y: 100, width: 2100, height: 1200 };
  if (isMoved) window().setBounds(place);
  else window().bounds = window().normalBounds = place;
  mainWindow.openScreenSharingPanel(false);
  runtime.display = laptop;
  mainWindow.closeScreenSharingPanel();
  expect(window().bounds).toEqual(laptop.workArea);

  const resize = vi.spyOn(window(), 'setContentSize');
  mainWindow.setSize(2100, 1170, true);
  expect(resize).not.toHaveBeenCalled();
});

test.each([
  ['beside another one, by the system,', false],
  ['over the whole screen', true],
])('after a share a window that stood %s stands there again', async (_, isMaximized) => {
  const { mainWindow, window } = await startHost();
  const dragged = { x: 300, y: 80, width: 900, height: 600 };
  window().setBounds(dragged);
  const place = { x: 960, y: 0, width: 960, height: 1040 };
  window().bounds = place;
  if (isMaximized) window().maximize();
  mainWindow.openScreenSharingPanel(false);
  window().setBounds({ x: 400, y: 400, width: 300, height: 60 });
  mainWindow.closeScreenSharingPanel();
  expect([window().isMaximized, window().bounds]).toEqual([isMaximized, isMaximized ? dragged : place]);
});

test('the end of a share without a panel leaves the window as it is', async () => {
  const { mainWindow, window } = await startHost();
  window().setFullScreen(true);
  mainWindow.openScreenSharingPanel(false);
  mainWindow.closeScreenSharingPanel();
  window().setFullScreen(false);
  const moved = { x: 40, y: 50, width: 800, height: 500 };
  window().setBounds(moved);

  mainWindow.closeScreenSharingPanel();
  expect([window().isFullScreen, window().bounds]).toEqual([false, moved]);
});

test('the newest of two windows with the same plans stays, and a chat floats during sharing', async () => {
  const { runtime, mainWindow } = await startHost();
  const open = (address: string) => {
    const window = runtime.openWindow(address);
    window.emit('loaded');
    return window;
  };
  const [older, other, newer] = ['/plans?a', '/plans?b', '/plans?a'].map((path) => open(pageOrigin + path));
  expect([older, other, newer].map((window) => window?.isClosed)).toEqual([true, false, false]);

  expect(open(`${pageOrigin}/chat/1`).floats).toBe(false);
  mainWindow.openScreenSharingPanel(false);
  expect(open(`${pageOrigin}/chat/2`).floats).toBe(true);
});

test('join requests: the answer goes to the page, a box that the page closes gives none', async () => {
  const { runtime, container, window } = await startHost();
  const { IpcMainServiceWaitingRoom: service } = container;
  service.initIpcHandlers();
  const sender = { window: window(), isTopFrame: true, origin: pageOrigin };
  const ask = (name: keyof typeof IpcWaitingRoomNames, ...values: unknown[]) =>
    runtime.request(sender, IpcWaitingRoomNames[name], ...values);
  const answers = () =>
    window()
      .sent.splice(0)
      .map(([, ...values]) => values);

  await ask('showJoinRequest', 'anna', 'Anna');
  runtime.pressedButton = 1;
  await ask('showJoinRequest', 'boris', 'Boris');
  await ask('showCrowdJoinRequest', true);
  expect(answers()).toEqual([
    ['anna', true],
    ['boris', false],
    ['crowd', false, true],
  ]);

  runtime.pressedButton = undefined;
  const [anna, boris] = ['anna', 'boris'].map((id) => ask('showJoinRequest', id, id));
  const crowd = ask('showCrowdJoinRequest', false);
  await ask('hideJoinRequest', 'anna');
  await anna;
  expect(runtime.boxes.slice(-3).map(({ signal }) => signal?.aborted)).toEqual([true, false, false]);
  await ask('hideJoinRequest');
  await Promise.all([boris, crowd]);

  const left = ask('showJoinRequest', 'vera', 'Vera');
  await window().load(`${pageOrigin}/room/a`);
  await left;
  expect(answers()).toEqual([]);
});
