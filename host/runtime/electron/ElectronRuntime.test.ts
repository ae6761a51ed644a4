import { EventEmitter } from 'node:events';
import { afterEach, expect, test, vi } from 'vitest';

const shell = vi.hoisted(() => ({ listings: 0 }));

vi.mock('electron', () => ({
  app: Object.assign(new EventEmitter(), { getVersion: () => '1.0.0', commandLine: { getSwitchValue: () => '' } }),
  desktopCapturer: {
    getSources: async () => {
      const thumbnail = { isEmpty: () => false, toDataURL: () => 'data:image/png;base64,AA==' };
      return [{ id: `screen:${++shell.listings}:0`, name: 'Screen', display_id: '', thumbnail }];
    },
  },
}));
vi.mock('electron-updater', () => ({ autoUpdater: {} }));

afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

test.each([
  ['wayland', [[], ['screen:1:0']]],
  ['x11', [['screen:1:0'], ['screen:3:0']]],
])('%s: the start and the capture find %j', async (session, found) => {
  vi.stubEnv('XDG_SESSION_TYPE', session);
  vi.stubGlobal('process', { ...process, getSystemVersion: () => '' });
  vi.resetModules();
  shell.listings = 0;
  const { ElectronRuntime } = await import('./ElectronRuntime.ts');
  const runtime = new ElectronRuntime();
  const list = (width: number) =>
    runtime.captureSources({ types: ['screen'], thumbnailSize: { width, height: width } });

  const atStart = await list(0);
  await list(640);
  const atCapture = await list(0);
  expect([atStart, atCapture].map((sources) => sources.map(({ id }) => id))).toEqual(found);
});
