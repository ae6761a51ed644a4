// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { loadScriptWithRetries, tryLoadScript } from './loadScript.ts';

afterEach(() => vi.restoreAllMocks());

/** Every script that is added ends as planned, the rest like the last one. */
function plan(...ends: ('load' | 'error')[]) {
  // Nothing is fetched: the element only gets its planned event, in a microtask, after append has
  // returned.
  const added = vi.spyOn(document.head, 'append').mockImplementation((script) => {
    // The last end is never taken off the list: 'error', 'error', 'load' fails twice and then
    // loads however often it is asked.
    const end = ends.length > 1 ? ends.shift()! : ends[0]!;
    queueMicrotask(() => (script as Element).dispatchEvent(new Event(end)));
  });
  return { added, log: vi.spyOn(logger, 'error').mockImplementation(() => undefined) };
}

// The columns after the ends are the allowed tries, the expected answer, the scripts added and the
// errors logged. With 0 tries the loop is never entered and nothing throws, hence true with 0
// requests.
test.each([
  ['loads at once', ['load'], 3, true, 1, 0],
  ['loads with the last try', ['error', 'error', 'load'], 3, true, 3, 0],
  ['never loads', ['error'], 3, false, 3, 1],
  ['is not to be tried', ['error'], 0, true, 0, 0],
] as const)('a script that %s', async (_, ends, tries, isLoaded, requests, errors) => {
  const { added, log } = plan(...ends);
  // A pause of 1 ms keeps the real timers short.
  expect(await tryLoadScript('https://kit.example/a.js', tries, 1)).toBe(isLoaded);
  expect([added.mock.calls.length, log.mock.calls.length]).toEqual([requests, errors]);
});

test('the error of the last try tells why', async () => {
  plan('error');
  await expect(loadScriptWithRetries('https://kit.example/a.js', 1)).rejects.toThrow('https://kit.example/a.js');
});
