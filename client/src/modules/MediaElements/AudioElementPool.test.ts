// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AudioElementPool } from './AudioElementPool.ts';

/**
 * Vitest moves vi.mock above the imports, so what its factory uses has to be made there too.
 */
const platform = vi.hoisted(() => ({ isAndroid: false, isWebKit: false }));
vi.mock('#shared/clientInfo.ts', async (load) => ({
  ...(await load<object>()),
  // A getter, because isAndroid is a plain export: each case sets the flag after the module has
  // loaded.
  get isAndroid() {
    return platform.isAndroid;
  },
  isWebKit: () => platform.isWebKit,
}));

let started: HTMLMediaElement[];
beforeEach(() => {
  started = [];
  // It has to return a promise, since startSpares calls catch on it.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    started.push(this);
  });
});
afterEach(() => vi.restoreAllMocks());

test.each([
  ['Safari, behind another tab', true, { isWebKit: true }, true],
  ['Safari, in front', false, { isWebKit: true }, false],
  ['Android, in front', true, { isAndroid: true }, false],
  ['other browsers, behind another tab', false, {}, true],
])('in %s, a later voice gets an element that a press has started: %j', (_, expected, found, isHidden) => {
  Object.assign(platform, { isAndroid: false, isWebKit: false }, found);
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
  const pool = new AudioElementPool();
  pool.startSpares();
  // The join form empties the pool.
  pool.dispose();
  // The pool has no elements left, so addElement runs; it takes a spare only on Android or while
  // the page is hidden, and dispose has left the spares alone.
  const voice = pool.acquireMedia('anna', { id: 'anna' } as MediaStreamTrack);
  expect(started.includes(voice)).toBe(expected);
});
