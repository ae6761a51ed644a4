/*
 * Checks the paging, removal and editing of the showings list against a fake API, with answers
 * queued in the order in which the calls are expected.
 */
import { expect, test, vi } from 'vitest';
import type { PlaybackEventsApi } from '../Api/families/PlaybackEventsApi.ts';
import { PlaybackEventsModule } from './PlaybackEventsModule.ts';

const page = (...ids: string[]) => ({ data: { items: ids.map((id) => ({ id })), total: 3 } });

test('showings are listed page by page; one that can not be removed stays', async () => {
  // The first call gets a and b, later ones c. The total of 3 tells the module when the list is
  // complete.
  const fetchPlaybackEvents = vi.fn().mockResolvedValueOnce(page('a', 'b')).mockResolvedValue(page('c'));
  const removePlaybackEvent = vi.fn().mockResolvedValueOnce({ error: 'busy' }).mockResolvedValueOnce({ data: true });
  const api = { fetchPlaybackEvents, removePlaybackEvent } as unknown as PlaybackEventsApi;
  const events = new PlaybackEventsModule(api);
  const ids = () => events.store.playbackEvents.map(({ id, isDeleting }) => (isDeleting ? `${id} goes` : id));

  // Nothing has been listed yet, so this must send no request; the offsets below would show one.
  await events.fetchPlaybackEventsMore();
  await events.fetchPlaybackEvents({ spaceId: 'S', playbackId: 'P' });
  // The end of the list may come into view twice before its next page is there.
  await Promise.all([events.fetchPlaybackEventsMore(), events.fetchPlaybackEventsMore()]);
  await events.fetchPlaybackEventsMore();
  // Both overlapping calls ask from offset 2, yet c is listed once. The last call adds no request,
  // since 3 of 3 are loaded.
  expect(fetchPlaybackEvents.mock.calls.map(([query]) => query.offset)).toEqual([undefined, 2, 2]);
  expect(ids()).toEqual(['a', 'b', 'c']);

  // Not awaited, so that the mark can be seen while the removal runs.
  const removal = events.removePlaybackEvent('b', 'S');
  expect(ids()).toEqual(['a', 'b goes', 'c']);
  await removal;
  expect([ids(), events.error]).toEqual([['a', 'b', 'c'], 'admin.playbackEvents.remove.fail']);
  await events.removePlaybackEvent('b', 'S');
  expect(ids()).toEqual(['a', 'c']);

  // Another one was planned meanwhile: it now stands third.
  fetchPlaybackEvents.mockResolvedValueOnce(page('d'));
  await events.fetchPlaybackEventsMore();
  // After the removal two are left, so the offset is 2; asking from 3 would skip d.
  expect([fetchPlaybackEvents.mock.lastCall![0].offset, ids()]).toEqual([2, ['a', 'c', 'd']]);
});

test('a list that arrives late does not close the showing that is being planned', async () => {
  const events = new PlaybackEventsModule({ fetchPlaybackEvents: async () => page() } as unknown as PlaybackEventsApi);
  const loading = events.fetchPlaybackEvents({ spaceId: 'S', playbackId: 'P' });
  events.store.setBlankPlaybackEventToEdit();
  await loading;
  expect(events.store.playbackEventToEdit).not.toBeNull();
});
