/*
 * Checks paging against a mocked api: a reload begun during a request, offsets that follow the
 * loaded items, and failures that end a list. One provider goes through all the steps, so each
 * step builds on the list the one before has left.
 */
import { expect, test, vi } from 'vitest';
import { SessionsProvider } from './SessionsProvider.ts';

const page = (from: number, count: number, total: number) => ({
  data: { items: Array.from({ length: count }, (_, index) => ({ id: String(from + index) })), total },
});

test('sessions come page by page; a page of an earlier list is dropped', async () => {
  const fetchPlaybackEventSessions = vi.fn();
  const fetchPlaybackEvents = vi.fn();
  const sessions = new SessionsProvider({
    spaceId: 'S',
    playbackId: 'P',
    playbackEventsApi: { fetchPlaybackEvents, fetchPlaybackEventSessions },
  });
  sessions.setSource('sessions-completed');

  const range = { startDate: new Date(1), endDate: new Date(2) };
  // The range changes while this request is pending, so its ids from 900 on belong to an earlier
  // list. They are dropped, and the loop in loadMore asks again and gets ids 0 to 99.
  fetchPlaybackEventSessions.mockImplementationOnce(async () => {
    await Promise.resolve();
    sessions.setDateRange(range);
    void sessions.load();
    return page(900, 100, 900);
  });
  fetchPlaybackEventSessions.mockResolvedValueOnce(page(0, 100, 150)).mockResolvedValueOnce(page(100, 50, 150));
  await sessions.load();
  expect(sessions.items.map(({ id }) => id)).toEqual(page(0, 100, 150).data.items.map(({ id }) => id));
  await sessions.loadMore();
  expect(sessions.items).toHaveLength(150);
  expect(fetchPlaybackEventSessions.mock.lastCall![0]).toMatchObject({ offset: 100, dateFrom: range.startDate });

  fetchPlaybackEventSessions.mockResolvedValueOnce({ error: 'offline' });
  await sessions.loadMore();
  expect([sessions.items.length, sessions.error, sessions.hasMoreItems]).toEqual([
    150,
    'events.failedToFetchSessions',
    false,
  ]);
  // The failure has cleared hasMoreItems, so no request is made: two came from load and one from
  // each of the two loadMore calls before.
  await sessions.loadMore();
  expect(fetchPlaybackEventSessions).toHaveBeenCalledTimes(4);

  // A schedule that did not come is no empty one: it is asked for again.
  const tomorrow = new Date(Date.now() + 86_400_000);
  fetchPlaybackEvents.mockResolvedValueOnce({ error: 'offline' });
  fetchPlaybackEvents.mockResolvedValueOnce({ data: { items: [{ id: 'once', startDate: tomorrow }], total: 1 } });
  sessions.setSource('schedule');
  // The range set above ended in 1970 and would leave out a showing of tomorrow.
  sessions.setDateRange(null);
  await sessions.load();
  expect([sessions.items.length, sessions.isFailed]).toEqual([0, true]);
  await sessions.load();
  expect([sessions.items.length, sessions.isFailed]).toEqual([1, false]);
});
