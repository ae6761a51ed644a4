/*
 * Runs fetchWithProgress against a faked `fetch` and checks the content, the progress calls and
 * the refusal of an empty file.
 */
import { expect, test, vi } from 'vitest';
import { fetchWithProgress } from './files.ts';

const answer = (headers: Record<string, string>) =>
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('The minutes', { headers })));

// The text has 11 bytes. A missing length counts as 0, and 11 is more than 0 or 7, so only the
// first case reports progress.
test.each([
  ['says how far it is', { 'content-length': '11' }, [[11, 11]]],
  ['comes also without a length, as proxies pass it on', {}, []],
  ['is not more than whole where it was packed on its way', { 'content-length': '7' }, []],
])('a file %s', async (_, headers, progress) => {
  answer(headers);
  const handleProgress = vi.fn();
  const { download } = await fetchWithProgress('/minutes.txt', handleProgress);
  expect(await (await download()).text()).toBe('The minutes');
  expect(handleProgress.mock.calls).toEqual(progress);
});

// The faked body still holds text: the header alone makes it fail.
test('an empty file is a failure: nobody can have sent one', async () => {
  answer({ 'content-length': '0' });
  await expect(fetchWithProgress('/minutes.txt', () => {})).rejects.toThrow('Invalid fetch response');
});
