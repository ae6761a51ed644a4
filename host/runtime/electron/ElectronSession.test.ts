/*
 * Checks who is granted which permission, with the real `permissionRule` behind the session. The
 * mocked shell has two sessions that store the handler they are given: the application's own and
 * one of an embedded site. Each case calls the stored handler as the shell would and looks at the
 * one answer it gives.
 */
import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import { permissionRule } from '../../web/permissions.ts';
import { ElectronSession } from './ElectronSession.ts';

type Answer = (contents: object, permission: string, callback: (isGranted: boolean) => void, details: object) => void;

/**
 * Hoisted so that the mock factory below can use it. `app` is filled in only there, because an
 * imported `EventEmitter` isn't available yet when this runs.
 */
const shell = vi.hoisted(() => {
  const [own, embedded] = [1, 2].map(() => ({
    answer: undefined as unknown,
    setPermissionRequestHandler(answer: unknown) {
      this.answer = answer;
    },
    // Accepted and dropped: the cases go through the request handler alone.
    setPermissionCheckHandler() {},
  }));
  const page = { getURL: () => 'app://client.example/room/a' };
  return { own: own!, embedded: embedded!, page, app: undefined as unknown as EventEmitter };
});

vi.mock('electron', async () => {
  const events = await import('node:events');
  shell.app = new events.EventEmitter();
  const window = Object.assign(new events.EventEmitter(), {
    webContents: Object.assign(shell.page, new events.EventEmitter(), { on() {} }),
  });
  return {
    app: shell.app,
    session: { defaultSession: shell.own },
    // The shell names the same window for a site embedded in its page.
    BrowserWindow: { fromWebContents: () => window },
  };
});

const client = 'app://client.example';
const session = new ElectronSession();
// Has to come after the constructor, which adds the listener for new sessions. It may come before
// the rule, because the rule is looked up at each question and not when the handler is set.
shell.app.emit('session-created', shell.embedded);
session.rulePermissions(
  permissionRule([client], ({ window, isTopFrame, origin }) => !!window && isTopFrame && origin === client),
);

const room = { requestingUrl: `${client}/room/a?b`, isMainFrame: true };
const board = { requestingUrl: 'https://board.example/', isMainFrame: false };

test.each([
  ['the client', 'media', room, true],
  ['the client', 'display-capture', room, true],
  ['a frame of the client', 'display-capture', { ...room, isMainFrame: false }, false],
  ['another site’s frame', 'media', board, false],
  ['another site’s frame', 'display-capture', board, false],
  ['another site’s frame', 'clipboard-read', board, true],
  ['another site’s frame', 'geolocation', board, false],
  ['the client', 'openExternal', { ...room, externalURL: 'mailto:a@b.example' }, true],
  ['another site’s frame', 'openExternal', { ...board, externalURL: 'other-program://run' }, false],
  ['an embedded site', 'media', room, false],
  ['an embedded site', 'display-capture', room, false],
  ['an embedded site', 'clipboard-read', room, false],
  ['an embedded site', 'notifications', room, false],
  ['an embedded site', 'openExternal', { ...board, externalURL: 'other-program://run' }, false],
])('%s asks for %s', (asker, permission, details, isGranted) => {
  const isEmbedded = asker === 'an embedded site';
  const answer = (isEmbedded ? shell.embedded : shell.own).answer as Answer;
  const callback = vi.fn();
  // The embedded site reports the client's own address here and is still refused, because its
  // session decides and not the address it names.
  answer(isEmbedded ? { getURL: () => `${client}/` } : shell.page, permission, callback, details);
  // Once exactly, since the shell expects a single answer to each request.
  expect(callback).toHaveBeenCalledExactlyOnceWith(isGranted);
});
