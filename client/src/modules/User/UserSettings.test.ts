// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { UserSettings } from './UserSettings.ts';

/** The browser's database: what it holds, and whether reading works. */
const database = vi.hoisted(() => ({ record: undefined as unknown, isBroken: false }));

// Copies on the way in and out, as the real database does. `structuredClone` throws on a proxy, so
// a record that is still observable can't be stored unnoticed. Only reading obeys `isBroken`.
vi.mock('idb-keyval', () => ({
  get: async () => {
    if (database.isBroken) throw new Error('the database is closed');
    return structuredClone(database.record);
  },
  update: async (_key: string, change: (record: unknown) => unknown) => {
    database.record = structuredClone(change(structuredClone(database.record)));
  },
}));

beforeEach(() => {
  database.record = undefined;
  database.isBroken = false;
  // `canAccessIndexedDB` asks only whether something stands there, so an empty object is enough.
  vi.stubGlobal('indexedDB', {});
});
afterEach(() => {
  localStorage.clear();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * Without an id the grid settings go under the guest role, `role_room_guest`.
 */
const guest = { userStore: { id: undefined } };
test('a browser that refuses its database keeps the settings in local storage', async () => {
  const refuse = () => {
    throw new DOMException('The operation is insecure', 'SecurityError');
  };
  // The getter throws as soon as the name is read, which `canAccessIndexedDB` must catch. It has
  // to be configurable, or the global could not be replaced again after the test.
  Object.defineProperty(globalThis, 'indexedDB', { configurable: true, get: refuse });
  const settings = new UserSettings(guest);
  await settings.load();
  settings.setTheme('dark');
  expect(localStorage.getItem('zk-user-settings')).toContain('dark');
});

/**
 * A timer runs after the promise callbacks that are already queued, so reads and writes that
 * nobody awaits are done by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

// None of the three is a plain object, and the local copy is cut-off JSON, so both sources count
// as empty. The database itself can be reached, which leaves one debug message, that of the
// missing record.
test.each([undefined, 'broken', ['broken']])('%j in the database gives the defaults', async (record) => {
  database.record = record;
  localStorage.setItem('zk-user-settings', '{"theme":');
  const debug = vi.spyOn(logger, 'debug');
  const settings = new UserSettings(guest);
  await settings.load();
  expect(debug).toHaveBeenCalledOnce();
  expect(settings.autoPiP).toBe(true);
  expect(settings.theme).toBeNull();
  expect(settings.hasEffects).toBe(false);
  expect(settings.gridViewSyncableSettings).toMatchObject({ slots_without_video: true, dynamic_slot: false });
  settings.setTheme('dark');
  expect(database.record).toEqual({ theme: 'dark' });
});

// The first setter starts the reading, and the later ones and `load` join it. The three changes
// wait in `pendingChanges` and are then done to the record that arrives.
test('a change made before the stored record was read keeps what is stored', async () => {
  database.record = {
    effects: { blur: 1 },
    backgroundBlurImages: ['old.png'],
    gridViewSettings: { anna: { videoFitOption: 'cover' } },
  };
  const settings = new UserSettings(guest);
  settings.setTheme('dark');
  settings.setBackgroundBlurImages(['new.png']);
  settings.setGridViewVideoFitOption('contain');
  await settings.load();
  await settled();

  // `new.png` was added to an empty list, so on the stored list it goes in front of `old.png`
  // instead of replacing it. The guest's grid entry is put beside Anna's.
  expect(database.record).toEqual({
    theme: 'dark',
    effects: { blur: 1 },
    backgroundBlurImages: ['new.png', 'old.png'],
    gridViewSettings: { anna: { videoFitOption: 'cover' }, role_room_guest: { videoFitOption: 'contain' } },
  });
});

test('a colour added while the record is read stays', async () => {
  const settings = new UserSettings(guest);
  const loading = settings.load();
  settings.setBackgroundBlurColors(['#123456']);
  await loading;
  expect(settings.backgroundBlurColors).toEqual(['#123456']);
});

// The write of `setAutoPip` stores the merged list, so the second load meets `old.png` in both
// places and must keep one.
test('pictures from local storage go behind those of the database, once', async () => {
  database.record = { backgroundBlurImages: ['b.png', 'a.png'] };
  localStorage.setItem('zk-user-settings', JSON.stringify({ backgroundBlurImages: ['old.png'] }));
  const settings = new UserSettings(guest);
  await settings.load();
  settings.setAutoPip(false);
  await settings.load();
  expect(settings.backgroundBlurImages).toEqual(['b.png', 'a.png', 'old.png']);
});

test('the pictures of somebody who signs out go, wherever they are, and the rest stays', async () => {
  database.record = {
    theme: 'dark',
    effects: { blur: 1, background: 'old.png' },
    storedEffects: { background: 'own.png' },
    backgroundBlurImages: ['own.png'],
    backgroundBlurVideos: ['own.mp4'],
  };
  localStorage.setItem('zk-user-settings', JSON.stringify({ backgroundBlurImages: ['old.png'] }));
  const settings = new UserSettings(guest);
  await settings.load();
  // Loaded before the pictures are forgotten, this one keeps them in memory like another open
  // page.
  const inCall = new UserSettings(guest);
  await inCall.load();
  await settings.forgetOwnBackgrounds();
  const expected = { theme: 'dark', effects: { blur: 1 }, storedEffects: {} };
  const lists = { backgroundBlurImages: [], backgroundBlurVideos: [] };
  expect(database.record).toEqual({ ...expected, ...lists });
  expect(settings.backgroundBlurImages).toEqual([]);

  // A page that still has them brings none back.
  inCall.setAutoPip(false);
  // This puts `own.png` back into the stored effects. The page's own list still names it, so its
  // `forgetOwnBackgrounds` takes it out again.
  inCall.setStoredEffects({ background: 'own.png' });
  await inCall.forgetOwnBackgrounds();
  expect(database.record).toEqual({ ...expected, ...lists, autoPiP: false });
});

test('a change outlives a failed reading', async () => {
  database.record = { effects: { blur: 1 } };
  database.isBroken = true;
  const error = vi.spyOn(logger, 'error').mockImplementation(() => {});
  const settings = new UserSettings(guest);
  settings.setTheme('dark');
  // The failed reading must have settled, since a change made before that would join it instead of
  // starting a new one.
  await settled();
  expect(settings.theme).toBe('dark');
  expect(error).toHaveBeenCalledOnce();
  // Nothing is written while the stored record is unknown; the theme waits in `pendingChanges`.
  expect(database.record).toEqual({ effects: { blur: 1 } });

  database.isBroken = false;
  // This change starts a second reading. It succeeds, and both waiting changes are stored
  // together.
  settings.setAutoPip(false);
  await settled();
  expect(database.record).toEqual({ effects: { blur: 1 }, theme: 'dark', autoPiP: false });
});

test('each person has grid settings of their own, guests share one record', async () => {
  const userStore = { id: undefined as string | undefined };
  const settings = new UserSettings({ userStore });
  await settings.load();
  settings.setGridViewSyncableSettings({ raised_hands: true });

  const signedIn = new UserSettings({ userStore: { id: 'anna' } });
  await signedIn.load();
  // The record holds the guests' `true` by now, but Anna has no entry under her id and gets the
  // default.
  expect(signedIn.gridViewSyncableSettings.raised_hands).toBe(false);
  expect(settings.gridViewSyncableSettings.raised_hands).toBe(true);
});
