/*
 * Checks how EventStore takes the answers to fetching and joining an event: refusals, answers that
 * come too late, and a renewed video address. The API methods are replaced by spies with fixed
 * answers, so what counts is the state of the store afterwards and the error page it asks for.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { PlaybackJoinResult, PlaybackEventExtended } from '../Api/families/PlaybackEventsApi.ts';
import type { RootStore } from '../Root/RootStore.ts';
import { EventStore } from './EventStore.ts';

vi.mock('../Telemetry/logger.ts', () => ({ logger: { info: vi.fn(), warn: vi.fn(), error: vi.fn() } }));

const event = { id: 'E', alias: 'a', spaceId: 'S', type: 'webinar' } as PlaybackEventExtended;
const joined = { id: 'session', mediaUrl: 'first', source: 'file', startDate: '2026-01-01' } as PlaybackJoinResult;
const showErrorPage = vi.fn();

let store: EventStore;
beforeEach(() => {
  // The error page mock is shared by the tests and its calls are compared whole, so older ones
  // must be gone.
  vi.clearAllMocks();
  const participantStore = { clientUniqueId: 'browser', name: '' };
  store = new EventStore({ uiStore: { showErrorPage }, participantStore, userStore: {} } as unknown as RootStore);
  store.setPlaybackEvent(event);
});

// A reason of null stands for a status without a page of its own: there the join rejects. For 403
// the page depends on whether the join went by alias.
test.each([
  [401, false, 'auth_error'],
  [403, false, 'no_permission_for_room'],
  [403, true, 'no_permission_for_record'],
  [404, true, 'room not found by roomId'],
  [409, false, null],
])('a join refused with %s (by alias: %s) shows the error page of %s, or rejects', async (status, byAlias, reason) => {
  const refusal = { error: 'refused', errorDetails: { status } } as never;
  // Both ways of joining are refused alike, so the row holds whichever one the alias flag selects.
  vi.spyOn(store.playbackEventsModule, 'joinPlaybackEvent').mockResolvedValue(refusal);
  vi.spyOn(store.playbackEventsModule, 'joinPlaybackEventByAlias').mockResolvedValue(refusal);
  store.setIsJoinByAlias(byAlias);
  const join = store.joinParticipant({ clientUniqueId: 'browser' });
  if (reason) await join;
  else await expect(join).rejects.toThrow('refused');
  expect(showErrorPage.mock.calls).toEqual(reason ? [[reason]] : []);
  expect([store.isEventJoining, store.isEventJoined]).toEqual([false, false]);
});

test('what comes after the page was left changes nothing', async () => {
  vi.spyOn(store.playbackEventsModule, 'fetchPlaybackEventById').mockResolvedValue({ data: event });
  vi.spyOn(store.playbackEventsModule, 'joinPlaybackEvent').mockResolvedValue({ data: joined });
  // Started but not awaited: the answers are handled after the synchronous lines below, when the
  // store has already been reset.
  const answers = [store.fetchInfo({ id: 'E' }), store.joinParticipant({ clientUniqueId: 'browser' })];
  // Leaving ends the replay here, and the next event is not over.
  store.setEventFinished(true);
  store.resetStore();
  await Promise.all(answers);
  expect([store.event, store.joinResult, store.isEventJoined, store.eventFinished]).toEqual([null, null, false, false]);
});

test('a new address of the video changes nothing else of the join, and is asked for once at a time', async () => {
  const ask = vi.spyOn(store.playbackEventsModule, 'joinPlaybackEvent');
  // The answer also differs in its id, to show that the store takes over the address alone.
  ask.mockResolvedValue({ data: { ...joined, id: 'another', mediaUrl: 'second' } });
  store.setJoinResult(joined);
  // The second call finds the first still under way and returns false without asking.
  expect(await Promise.all([store.refreshMediaUrl(), store.refreshMediaUrl()])).toEqual([true, false]);
  expect(store.joinResult).toEqual({ ...joined, mediaUrl: 'second' });
  // This one does ask, but gets the address the store already has, which counts as no renewal. So
  // three calls make two requests.
  expect(await store.refreshMediaUrl()).toBe(false);
  expect(ask).toHaveBeenCalledTimes(2);
});
