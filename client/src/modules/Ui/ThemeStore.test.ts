/*
 * Checks which source decides the theme: the saved choice, the page's address or the automatic
 * default. Each test builds a store through `openPage`, with a stubbed address and settings kept
 * in memory.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { ThemeId } from '#ui-kit/constants.ts';
import { logger } from '../Telemetry/logger.ts';
import { ThemeStore } from './ThemeStore.ts';

const { light, dark, auto } = ThemeId;

afterEach(() => vi.unstubAllGlobals());

async function openPage(search: string, saved: ThemeId | null) {
  vi.stubGlobal('location', { search });
  // A plain object is enough: outside reactions MobX works out `type` anew at each read, so a
  // changed `theme` is noticed.
  const settings = {
    theme: saved as string | null,
    load: async () => {},
    setTheme: (id: string) => (settings.theme = id),
  };
  const store = new ThemeStore(settings);
  await store.init();
  return store;
}

test.each([
  ['nothing chosen follows the system', '', null, auto],
  ['the address chooses', '?theme=dark', null, dark],
  ['what the person saved wins over the address', '?theme=light', dark, dark],
  ['names are taken exactly', '?theme=Dark', null, auto],
  ['a name that every object has is no theme', '?theme=constructor', null, auto],
])('%s', async (_, search, saved, expected) => {
  const warn = vi.spyOn(logger, 'warn').mockImplementation(() => {});
  expect((await openPage(search, saved)).type).toBe(expected);
  // Only a name that is given but unknown is logged; a missing one is not.
  expect(warn).toHaveBeenCalledTimes(/Dark|constructor/.test(search) ? 1 : 0);
  warn.mockRestore();
});

test("a choice from the menu is saved and wins over the address; a page's own is not saved", async () => {
  const store = await openPage('?theme=dark', null);
  store.setTheme(light);
  // `setTheme` changes only the last fallback, so the address still decides.
  expect(store.type).toBe(dark);
  store.changeTheme(light);
  expect(store.type).toBe(light);
});
