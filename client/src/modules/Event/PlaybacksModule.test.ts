/*
 * Checks the paging of the list of recorded shows against a fake service whose four answers are
 * queued in the order of the calls.
 */
import { expect, test, vi } from 'vitest';
import { PlaybacksModule } from './PlaybacksModule.ts';

const shows = (count: number, prefix: string) => Array.from({ length: count }, (_, index) => ({ id: prefix + index }));

test('the list goes on with its search, keeps what it has and heeds no answer that comes too late', async () => {
  const fetchPlaybacks = vi.fn();
  const playbacks = new PlaybacksModule({ spaceId: 'S', playbacksApi: { fetchPlaybacks } as never });
  let answerLate: ((answer: object) => void) | undefined;
  fetchPlaybacks
    .mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
    .mockResolvedValueOnce({ data: { items: shows(100, 'a'), total: 130 } })
    .mockResolvedValueOnce({ error: 'bad_gateway' })
    .mockResolvedValueOnce({ data: { items: shows(30, 'b'), total: 130 } });

  // This request stays open until the one with a search has filled the list; its five shows must
  // then be dropped.
  const first = playbacks.fetchPlaybacks();
  await playbacks.fetchPlaybacks({ name: 'a' });
  answerLate?.({ data: { items: shows(5, 'c'), total: 5 } });
  await first;
  expect(playbacks.store.playbacks).toHaveLength(100);

  // The failed page leaves the 100 shows alone, so the next call asks for offset 100 again.
  await playbacks.fetchPlaybacksMore();
  expect([playbacks.error, playbacks.store.playbacks.length]).toEqual(['admin.playbacks.fetchPlaybacksError', 100]);
  await playbacks.fetchPlaybacksMore();
  // All 130 are there, so this call sends nothing.
  await playbacks.fetchPlaybacksMore();
  expect(playbacks.store.playbacks).toHaveLength(130);
  const query = { spaceId: 'S', limit: 100, name: 'a' };
  expect(fetchPlaybacks.mock.calls.slice(1)).toEqual([
    [{ ...query, offset: 0 }],
    [{ ...query, offset: 100 }],
    [{ ...query, offset: 100 }],
  ]);
});
