// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { importInTries } from './importWithRetry.ts';

test('without a network a chunk is waited for, however often the line breaks', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const load = vi.fn<() => Promise<string>>().mockResolvedValue('panel');
  for (let loss = 0; loss < 4; loss += 1) load.mockRejectedValueOnce(new Error('Offline'));
  const coming = importInTries(load);
  for (let loss = 1; loss <= 4; loss += 1) {
    await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(loss));
    await Promise.resolve();
    dispatchEvent(new Event('online'));
  }
  expect(await coming).toBe('panel');
});
