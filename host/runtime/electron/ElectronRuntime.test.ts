/*
 * Runs the runtime on a mocked shell to check what differs by platform: Wayland against X11 on
 * Linux, and the restart for an update on macOS. The hoisted `shell` object counts listings and
 * collects shortcuts, and the tests reset the part they use. Each test loads the module anew
 * through `startOn`, since the session type is read once, at import.
 */
import { EventEmitter } from 'node:events';
import { afterEach, expect, test, vi } from 'vitest';

/**
 * Hoisted because the mock factories are moved above the imports and need this object there.
 */
const shell = vi.hoisted(() => ({ listings: 0, shortcuts: [] as string[] }));

vi.mock('electron', () => ({
  app: Object.assign(new EventEmitter(), { getVersion: () => '1.0.0', commandLine: { getSwitchValue: () => '' } }),
  autoUpdater: new EventEmitter(),
  desktopCapturer: {
    getSources: async () => {
      const thumbnail = { isEmpty: () => false, toDataURL: () => 'data:image/png;base64,AA==' };
      // The id carries the number of the listing, so an assertion can tell a fresh listing from a
      // remembered one.
      return [{ id: `screen:${++shell.listings}:0`, name: 'Screen', display_id: '', thumbnail }];
    },
  },
  globalShortcut: { register: (accelerator: string) => shell.shortcuts.push(accelerator) },
}));
vi.mock('electron-updater', () => ({ autoUpdater: {} }));
vi.mock('../nativeModules.ts', () => ({
  NativeModules: class {
    input = 'reached';
  },
}));

afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

async function startOn(platform: NodeJS.Platform, session = '') {
  vi.stubEnv('XDG_SESSION_TYPE', session);
  vi.stubGlobal('process', { ...process, platform, getSystemVersion: () => '' });
  // Without the reset, the second case would get the module of the first, with that case's session
  // type.
  vi.resetModules();
  const { ElectronRuntime } = await import('./ElectronRuntime.ts');
  return { runtime: new ElectronRuntime(), electron: await import('electron') };
}

test.each([
  ['wayland', [[], ['screen:1:0']]],
  ['x11', [['screen:1:0'], ['screen:3:0']]],
])('%s: the start and the capture find %j', async (session, found) => {
  shell.listings = 0;
  const { runtime } = await startOn('linux', session);
  const list = (width: number) =>
    runtime.captureSources({ types: ['screen'], thumbnailSize: { width, height: width } });

  // On X11 all three calls list anew, so the first and third give screen:1 and screen:3. On
  // Wayland the first finds nothing remembered, the second makes listing 1, and the third gives
  // that one back.
  const atStart = await list(0);
  await list(640);
  const atCapture = await list(0);
  expect([atStart, atCapture].map((sources) => sources.map(({ id }) => id))).toEqual(found);
});

test.each([
  ['wayland', undefined, []],
  ['x11', 'reached', ['F1']],
])('%s: the input of the system is %s, and the shortcuts %j are taken', async (session, input, shortcuts) => {
  shell.shortcuts = [];
  const { runtime } = await startOn('linux', session);
  runtime.blockShortcuts(['F1']);
  expect([runtime.input, shell.shortcuts]).toEqual([input, shortcuts]);
});

test('on macOS the windows that an update closes don’t end the application, and after a failed one they do', async () => {
  const { runtime, electron } = await startOn('darwin');
  const onAllClosed = vi.fn();
  runtime.on('windowAllClosed', onAllClosed);
  const update = () => {
    electron.autoUpdater.emit('before-quit-for-update');
    electron.app.emit('window-all-closed');
    return onAllClosed.mock.calls.length;
  };
  // The first round uses up both the one-time listener and the flag, so its closing is held back.
  // In the second nothing sets the flag again, and the event gets through once.
  expect([update(), update()]).toEqual([0, 1]);
});
