/*
 * Tests the storage helpers, and the ids kept with them, against storages that work, are full,
 * throw on access or don't exist. Each test puts its own storages on the global object and then
 * imports the modules anew. That order matters because the modules hold state, such as the flag of
 * a blocked storage, which would otherwise leak from one test into the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => {
  vi.resetModules();
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('what is stored comes back, and broken text counts as nothing', async () => {
  vi.stubGlobal('localStorage', memory({ broken: '{' }));
  const { getLocalStorageItem, getLocalStorageRaw, setLocalStorageItem } = await import('./storage.ts');

  setLocalStorageItem('name', { a: [1] });
  expect(getLocalStorageItem('name')).toEqual({ a: [1] });
  expect(getLocalStorageRaw('name')).toBe('{"a":[1]}');
  expect(getLocalStorageItem('broken')).toBeNull();
  expect(getLocalStorageItem('missing')).toBeNull();
});

test('a blocked storage is asked once; the other one goes on', async () => {
  // A browser that blocks storage throws as soon as the property is read, before any method is
  // called, hence a getter.
  const reach = vi.fn(() => {
    throw new DOMException('blocked', 'SecurityError');
  });
  // Stubbing first lets vitest remember the original, so that `unstubAllGlobals` also removes the
  // getter defined next, which has to be configurable for that.
  vi.stubGlobal('localStorage', undefined);
  Object.defineProperty(globalThis, 'localStorage', { get: reach, configurable: true });
  vi.stubGlobal('sessionStorage', memory());
  const { getLocalStorageItem, getSessionStorageItem, setLocalStorageItem, setSessionStorageItem } =
    await import('./storage.ts');

  setLocalStorageItem('a', 1);
  expect(getLocalStorageItem('a')).toBeNull();
  // The write met the error, logged it and set the flag; the read then returned null without
  // touching the property.
  expect(reach).toHaveBeenCalledTimes(1);
  expect(console.error).toHaveBeenCalledTimes(1);
  expect(console.error).toHaveBeenCalledWith(
    'Get local storage error',
    expect.objectContaining({ name: 'SecurityError' }),
  );

  // Each storage has its own flag, so the blocked one doesn't affect this one.
  setSessionStorageItem('a', 1);
  expect(getSessionStorageItem('a')).toBe(1);
});

test('a full storage keeps what it had', async () => {
  // `expect.fail` throws, as a full storage does. The copied `getItem` still reads the same map,
  // so the old value can be checked.
  const full = { ...memory({ a: '1' }), setItem: () => expect.fail('no room') };
  vi.stubGlobal('localStorage', full);
  const { getLocalStorageItem, setLocalStorageItem } = await import('./storage.ts');
  setLocalStorageItem('a', 2);
  expect(getLocalStorageItem('a')).toBe(1);
});

test('ids outlive a page where storage works and hold for the page where it does not', async () => {
  const upperCase = '6F9619FF-8B86-4011-B42D-00C04FC964FF';
  vi.stubGlobal('localStorage', memory({ clientUniqueId: JSON.stringify(upperCase) }));
  vi.stubGlobal('sessionStorage', memory({ zk_ct_id: '"tab_1"' }));
  const known = await import('./identifiers.ts');
  expect([known.getClientUniqueId(), known.getTabId()]).toEqual([upperCase, 'tab_1']);

  vi.resetModules();
  // A stored id that is no UUID is replaced, and the new one is written back.
  vi.stubGlobal('localStorage', memory({ clientUniqueId: '"not-a-uuid"' }));
  const replaced = await import('./identifiers.ts');
  const id = replaced.getClientUniqueId();
  expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  expect(localStorage.getItem('clientUniqueId')).toBe(JSON.stringify(id));

  vi.resetModules();
  vi.stubGlobal('localStorage', undefined);
  vi.stubGlobal('sessionStorage', undefined);
  const blocked = await import('./identifiers.ts');
  // With nowhere to store them, the ids must stay the same for as long as the module is loaded.
  expect(blocked.getClientUniqueId()).toBe(blocked.getClientUniqueId());
  expect(blocked.getTabId()).toBe(blocked.getTabId());
  expect(blocked.getTabId()).toMatch(/^[\da-v]+_\d+$/);
});

function memory(values: Record<string, string> = {}) {
  const items = new Map(Object.entries(values));
  return {
    getItem: (key: string) => items.get(key) ?? null,
    setItem: (key: string, value: string) => void items.set(key, value),
    removeItem: (key: string) => void items.delete(key),
  };
}
