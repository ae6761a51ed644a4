// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { CallsApi } from '../Api/families/CallsApi.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import type { RootStore } from '../Root/RootStore.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import type { Announcement } from './announcement.ts';
import { AnnouncementsService } from './AnnouncementsService.ts';

/**
 * The id doubles as the title, so a banner can be told by either. Without `more` it has neither an
 * author nor a time.
 */
const banner = (id: string, more: Partial<Announcement> = {}): Announcement => ({
  id,
  auditory: 'all',
  type: 'promo_button',
  title: id,
  ...more,
});
/**
 * The hour is one digit put after a 1: 2 gives 12:00 and is newer than 1, which gives 11:00.
 */
const shownAt = (hour: number, userId: string) => ({ createdAt: `2026-01-01T1${hour}:00:00Z`, userId });

/** `active` is what the call shows when the person comes; null when the call can't be asked. */
async function open({ active = [] as Announcement[] | null, roomId = 'r', isEvent = false } = {}) {
  // Only the three calls that the service makes are faked. Posting gives the banner's own id back
  // unless a test sets another answer, so by default nothing is renamed.
  const api = {
    fetchActiveCallData: vi.fn(async () =>
      active ? { data: { activeCall: null, activeCallData: { announcements: active } } } : { error: 'unavailable' },
    ),
    postAnnouncement: vi.fn(async (_space: string, _room: string, { id }: Announcement) => ({ data: { id } })),
    deleteAnnouncement: vi.fn(async (): Promise<{ error?: string }> => ({})),
  };
  const callsApi = api as unknown as CallsApi;
  const service = new AnnouncementsService({ callsApi, room: { roomId, spaceId: 's', userId: 'me' }, isEvent });
  // The constructor starts the loading without handing out its promise, so the flag is the only
  // sign that it has ended, well or badly.
  await vi.waitFor(() => expect(service.isLoading).toBe(false));
  // `ids` is a function because the list changes after this point; a ready array would show only
  // the state after loading.
  return { api, service, store: service.store, ids: () => service.store.announcements.map(({ id }) => id) };
}

beforeEach(() => localStorage.clear());

test('somebody who comes later sees the newest banner and has the own ones on cards', async () => {
  setLocalStorageItem('zk_announcements', { s: [banner('mine'), banner('kept')], other: [banner('elsewhere')] });
  const { service, store, ids } = await open({
    active: [
      banner('undated', { userId: 'me' }),
      banner('mine', shownAt(2, 'me')),
      banner('theirs', shownAt(1, 'she')),
    ],
  });
  expect(service.announcementToShow?.id).toBe('mine');
  // The service's own-banner records come first, in their order, then the saved ones whose ids are
  // not yet listed: `mine` is in both and is listed once, `kept` is added last. `theirs` has
  // another author and stays out.
  expect(ids()).toEqual(['undated', 'mine', 'kept']);
  expect([...store.announcementsToShow]).toEqual(['undated', 'mine', 'theirs']);

  // Two own banners are left, `undated` and `mine`. Saving writes the list of space `s` over the
  // old one and carries the list of `other` along.
  store.deleteAnnouncement('kept');
  store.saveAnnouncements();
  const saved = getLocalStorageItem<Record<string, Announcement[]>>('zk_announcements');
  expect([saved!.s!.length, saved!.other!.length]).toEqual([2, 1]);
});

test('a banner that comes while the state of the call is under way stays', async () => {
  // Not awaited on purpose: the service registers with the bus in its constructor, so the event
  // below reaches it while the answer with no banners is still on its way. What was told then
  // outranks that answer.
  const opening = open({ active: [] });
  eventBus.post(RoomEvent.AnnouncementsUpdated, { activeAnnouncements: [banner('new', shownAt(1, 'she'))] });
  const { service, store } = await opening;
  expect([service.announcementToShow?.id, ...store.announcementsToShow]).toEqual(['new', 'new']);
});

test('after a failed start the first new banner joins the saved ones', async () => {
  setLocalStorageItem('zk_announcements', { s: [banner('kept')] });
  const { service, store, ids } = await open({ active: null });
  // A failed load returns before the saved list is read, so the list is empty although storage
  // holds `kept`. Saving it as it is would wipe that banner; appending loads first and so brings
  // it back.
  expect([service.error, ids()]).toEqual(['announcements.loadError', []]);
  store.appendAnnouncement(banner('new'));
  store.saveAnnouncements();
  expect(getLocalStorageItem<{ s: Announcement[] }>('zk_announcements')!.s.map(({ id }) => id)).toEqual([
    'new',
    'kept',
  ]);
});

test('a banner stays as it is while it is written, and a file that was read too late reaches no other draft', async () => {
  const { store } = await open();
  store.setAnnouncements([banner('a')]);
  store.setAnnoncementToEdit('a');
  // Held on to as the reader of a file would hold it. The draft is a copy of the listed banner, so
  // writing to it leaves the list alone.
  const given = store.draft!;
  store.changeDraft(given, { title: 'Written' });
  expect([store.draft?.title, store.findAnnouncement('a')?.title]).toEqual(['Written', 'a']);

  store.resetAnnouncementToEdit();
  store.changeDraft(given, { customHtml: '<p>Late</p>' });
  expect(store.draft).toBeNull();
  // Editing again copies the listed banner anew, so neither the title written before nor the late
  // markup shows up.
  store.setAnnoncementToEdit('a');
  expect([store.draft?.title, store.draft?.customHtml]).toEqual(['a', undefined]);
});

test('one banner takes the place of another, and only once that is gone', async () => {
  const { api, service, store } = await open();
  store.setAnnouncements([banner('a', { htmlFileName: 'a.html' }), banner('b')]);
  await service.showAnnouncement('a');
  // The file's name is set to undefined in the posted record, and JSON leaves such fields out.
  expect(JSON.stringify(api.postAnnouncement.mock.lastCall![2])).not.toContain('a.html');

  // Showing `b` first takes `a` off. When that is refused the method stops before posting, so `a`
  // stays marked and the count of posts stays at one.
  api.deleteAnnouncement.mockResolvedValueOnce({ error: 'forbidden' });
  await service.showAnnouncement('b');
  expect([service.error, [...store.announcementsToShow]]).toEqual(['announcements.deleteError', ['a']]);
  expect(api.postAnnouncement).toHaveBeenCalledTimes(1);

  // A banner that the service no longer has counts as taken off, so this time `b` is posted.
  api.deleteAnnouncement.mockResolvedValueOnce({ error: 'not_found' });
  await service.showAnnouncement('b');
  expect([...store.announcementsToShow]).toEqual(['b']);
});

type Tab = Awaited<ReturnType<typeof open>>;
// Each row makes one change in a tab that loaded only `own`, while storage has since gained
// `other`. Every one of these changes has to load before the whole list is written back, or
// `other` would be lost.
test.each<[string, (tab: Tab) => unknown, string[]]>([
  ['adds one', ({ store }) => store.appendAnnouncement(banner('new')), ['new', 'other', 'own']],
  ['changes one', ({ store }) => store.updateAnnouncement('own', { title: 'Own' }), ['other', 'own']],
  ['deletes one', ({ store }) => store.deleteAnnouncement('own'), ['other']],
  ['shows one, which gets another id', ({ service }) => service.showAnnouncement('own'), ['other', 'shown']],
])('banners that another tab has saved meanwhile are kept when this one %s', async (_, change, ids) => {
  setLocalStorageItem('zk_announcements', { s: [banner('own')] });
  const tab = await open();
  // Used only by the row that shows a banner. There the saved list is loaded before the id changes
  // from `own` to `shown`; in the opposite order `own` would no longer be found and would be added
  // a second time.
  tab.api.postAnnouncement.mockResolvedValueOnce({ data: { id: 'shown' } });
  setLocalStorageItem('zk_announcements', { s: [banner('own'), banner('other')] });
  await change(tab);
  tab.store.saveAnnouncements();
  const saved = getLocalStorageItem<{ s: Announcement[] }>('zk_announcements')!.s;
  expect(saved.map(({ id }) => id).toSorted()).toEqual(ids);
});

test("another person's banner stays while somebody shows their own", async () => {
  const { api, service, store } = await open({ active: [banner('theirs', shownAt(1, 'she'))] });
  store.setAnnouncements([banner('a'), banner('b')]);
  await service.showAnnouncement('a');
  // `theirs` is shown but not in this person's list, so nothing is deleted before `a` is posted.
  // The answer then marks `a` alone.
  expect([service.error, [...store.announcementsToShow]]).toEqual([null, ['a']]);
  await service.showAnnouncement('b');
  expect(api.deleteAnnouncement.mock.calls).toEqual([['s', 'r', 'a']]);

  // The banner over the call changes with events, not with the answers to posting, so it is this
  // empty list that clears it.
  eventBus.post(RoomEvent.AnnouncementsUpdated, { activeAnnouncements: [] });
  expect([service.announcementToShow, store.announcementsToShow.size]).toEqual([null, 0]);
});

test('what everybody sees is marked and can be taken off, though the news of it comes after the answers', async () => {
  const { api, service, store } = await open();
  store.setAnnouncements([banner('a'), banner('b')]);
  const tell = (...ids: string[]) =>
    eventBus.post(RoomEvent.AnnouncementsUpdated, { activeAnnouncements: ids.map((id) => banner(id)) });
  await service.showAnnouncement('a');
  tell('a');
  await service.showAnnouncement('b');
  // The late news that `a` is gone empties the marks although `b` is already posted; the news of
  // `b` restores them. Without that mark the next showing would find nothing to take off and leave
  // `b` in the call.
  tell();
  tell('b');
  expect([...store.announcementsToShow]).toEqual(['b']);
  await service.showAnnouncement('a');
  expect(api.deleteAnnouncement).toHaveBeenLastCalledWith('s', 'r', 'b');
});

test('after a break of the line the newest banner is shown, unless the viewer has closed that one', async () => {
  const [first, second] = [banner('first', shownAt(1, 'she')), banner('second', shownAt(2, 'she'))];
  const { service } = await open({ active: [first] });
  const comeBack = (announcements: Announcement[]) => {
    const activeCallData = { callId: 'c', callStartedAt: '2026-01-01T10:00:00Z', announcements };
    eventBus.post(RoomEvent.ActiveCallState, { activeCallData });
    return service.announcementToShow?.id;
  };
  expect(comeBack([first, second])).toBe('second');
  // Closing clears only the shown banner. The service still remembers `second` as the newest, and
  // by that it knows the same one when the line is back.
  service.setAnnouncementToShow(null);
  expect(comeBack([first, second])).toBeUndefined();
  // The newest is now `first`, not the closed `second`, so it counts as a change and is shown.
  expect(comeBack([first])).toBe('first');
  expect(comeBack([])).toBeUndefined();
});

test('a shown banner is listed once after a reload, with the name of its file', async () => {
  const markup = { customHtml: '<b>Seats</b>' };
  setLocalStorageItem('zk_announcements', { s: [banner('a', { ...markup, htmlFileName: 'a.html' })] });
  const { api, service } = await open();
  api.postAnnouncement.mockResolvedValueOnce({ data: { id: "the service's" } });
  await service.showAnnouncement('a');

  // The second opening stands for the reload. The service's record lacks the file's name; it is
  // taken from the saved banner, which is found because it was saved under the new id.
  const { store } = await open({ active: [banner("the service's", { ...markup, ...shownAt(1, 'me') })] });
  expect(store.announcements.map(({ id, htmlFileName }) => [id, htmlFileName])).toEqual([["the service's", 'a.html']]);
});

test('each room and visit of a page has its own service, and what is half written goes along between rooms', async () => {
  const { api } = await open();
  const venue: { id?: string; spaceId?: string } = {};
  const uiStore = { venue };
  const root = { uiStore, userStore: {}, pelQuintApiClient: { calls: api } } as unknown as RootStore;
  const getService = () => AnnouncementsService.getInstance(root);
  expect(getService).toThrow('Space info is not available');

  // The fields change inside the same object, which is how a move between rooms looks to the
  // service: it compares the venue by reference, and the same object means the same page.
  Object.assign(venue, { id: 'a', spaceId: 's' });
  const first = getService();
  first.store.setBlankAnnouncementToEdit();
  first.store.changeDraft(first.store.draft!, { title: 'Half written' });
  // Between two rooms there is no id, and the last service is kept instead of an error being
  // thrown.
  Object.assign(venue, { id: undefined, spaceId: undefined });
  expect(getService()).toBe(first);
  Object.assign(venue, { id: 'b', spaceId: 's' });
  expect(getService().room.roomId).toBe('b');
  await vi.waitFor(() => expect(getService().isLoading).toBe(false));
  expect(getService().store.draft?.title).toBe('Half written');
  // The service of room `a` was unregistered when `b` got its own, so the event reaches only the
  // latter.
  eventBus.post(RoomEvent.AnnouncementsUpdated, { activeAnnouncements: [banner('x')] });
  expect([first.announcementToShow, getService().announcementToShow?.id]).toEqual([null, 'x']);

  // A copy with equal fields is another object and so another visit: the service is made anew, and
  // the draft is not carried over even though the space is the same.
  uiStore.venue = { ...venue };
  expect([getService().announcementToShow, getService().store.draft]).toEqual([null, null]);
});
