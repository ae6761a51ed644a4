// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { reloadPage } from '#shared/address.ts';
import { importInTries, importWithRetry, keepPage } from './importWithRetry.ts';

// Without a factory the module's functions become empty mocks: reloadPage is counted and the test
// page stays.
vi.mock('#shared/address.ts');

test('a missing chunk reloads the page, but never during a call', async () => {
  vi.useFakeTimers();
  const load = () => Promise.reject(new Error('404'));
  const allowReload = keepPage();
  // The catch is attached before the timers run, so the rejection never stands unhandled.
  const failure = importWithRetry(load).catch((error: Error) => error.message);
  await vi.runAllTimersAsync();
  expect(await failure).toBe('404');
  expect(reloadPage).not.toHaveBeenCalled();

  allowReload();
  // Not awaited, because once the reload has begun the promise stays pending for good.
  void importWithRetry(load);
  await vi.runAllTimersAsync();
  expect(reloadPage).toHaveBeenCalledOnce();
  vi.useRealTimers();
});

test('without a network a chunk is waited for, however often the line breaks', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const load = vi.fn<() => Promise<string>>().mockResolvedValue('panel');
  // These four failures come before the standing answer 'panel'. Four is more than the default 3
  // attempts, so the test passes only if offline failures use none up.
  for (let loss = 0; loss < 4; loss += 1) load.mockRejectedValueOnce(new Error('Offline'));
  const coming = importInTries(load);
  for (let loss = 1; loss <= 4; loss += 1) {
    await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(loss));
    // The call is counted before its rejection is handled. This turn lets importInTries start
    // listening for 'online'; an event sent sooner would be lost.
    await Promise.resolve();
    dispatchEvent(new Event('online'));
  }
  expect(await coming).toBe('panel');
});
