// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { RoomInfo } from '../Api/records.ts';
import { RoomType } from '#shared/rooms.ts';
import { RoomsModule } from './RoomsModule.ts';

/**
 * Shared by all tests as bare mocks: each test queues the answers it needs.
 */
const roomApi = {
  getRooms: vi.fn(),
  createRoom: vi.fn(),
  updateRoom: vi.fn(),
  updateJoinFields: vi.fn(),
  deleteRoom: vi.fn(),
  getRoomById: vi.fn(),
};
const getStats = vi.fn();
const trackRoomCreation = vi.fn();
const counters = { total: 40, favorites: 0, webinars: 0, conferences: 40 };
const someRooms = (count: number, prefix = 'r') =>
  Array.from({ length: count }, (_, index) => ({ id: `${prefix}${index}` }) as RoomInfo);
const page = (items: RoomInfo[]) => ({ data: { ...counters, items } });

let rooms: RoomsModule;
beforeEach(() => {
  // Drops recorded calls and queued answers, so that counts such as toHaveBeenCalledOnce start
  // from zero in each test.
  vi.resetAllMocks();
  const params = { spaceId: 'S', roomApi, spaceApi: { getStats }, metrics: { marketing: { trackRoomCreation } } };
  rooms = new RoomsModule(params as never);
});

test('the next page goes on where the filter was, until a page is not full', async () => {
  const filter = { sort: 'createdAt', order: 'desc', name: 'mo' } as const;
  // The second page holds 19 rooms: r19 again and 18 new ones. That is less than the limit of 20,
  // so the third call below sends nothing. As r19 is listed already, 20 + 18 = 38 rooms remain.
  roomApi.getRooms
    .mockResolvedValueOnce(page(someRooms(20)))
    .mockResolvedValueOnce(page([{ id: 'r19' } as RoomInfo, ...someRooms(18, 'more')]));
  await rooms.fetchRooms(filter);
  await rooms.fetchRoomsMore();
  await rooms.fetchRoomsMore();
  expect(roomApi.getRooms.mock.calls).toEqual([
    ['S', { ...filter, limit: 20 }],
    ['S', { ...filter, limit: 20, offset: 20 }],
  ]);
  // Another room was made meanwhile, and moved the last one on.
  expect(rooms.store.rooms).toHaveLength(38);

  // Without a filter the last one is repeated, with offset 0 put over the stored 39 (20 + 19). The
  // failure leaves the listed rooms alone.
  roomApi.getRooms.mockResolvedValueOnce({ error: 'down' });
  await rooms.fetchRooms();
  expect(roomApi.getRooms).toHaveBeenLastCalledWith('S', { ...filter, limit: 20, offset: 0 });
  expect([rooms.error, rooms.store.rooms.length]).toEqual(['admin.rooms.loadFail', 38]);
});

test('a late answer to an earlier filter changes nothing', async () => {
  let answerFirst!: (answer: unknown) => void;
  // Held open until the second request is answered. By then firstPagesAsked has gone from 1 to 2,
  // so the first call returns before it touches the store.
  roomApi.getRooms.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)));
  roomApi.getRooms.mockResolvedValueOnce(page(someRooms(1, 'new')));
  const first = rooms.fetchRooms({ name: 'a' });
  await rooms.fetchRooms({ name: 'ab' });
  answerFirst(page(someRooms(2, 'old')));
  await first;
  expect(rooms.store.rooms.map(({ id }) => id)).toEqual(['new0']);
});

test('join fields are saved on their own, and not after a failure', async () => {
  const joinSettings = { fields: rooms.store.getDefaultJoinFields(true) };
  // Empty changes return before any request, so no answer has to be queued yet.
  await rooms.updateRoom('R', {});
  roomApi.updateJoinFields.mockResolvedValue({});
  await rooms.updateRoom('R', { joinSettings });
  expect(roomApi.updateRoom).not.toHaveBeenCalled();
  expect(roomApi.updateJoinFields).toHaveBeenCalledExactlyOnceWith({ spaceId: 'S', roomId: 'R', ...joinSettings });

  // A refused updateRoom returns before the join fields are sent, so their count stays at the one
  // call from above.
  roomApi.updateRoom.mockResolvedValue({ error: 'refused' });
  await rooms.updateRoom('R', { name: 'New', joinSettings });
  expect(roomApi.updateJoinFields).toHaveBeenCalledOnce();
  expect(rooms.error).toBe('admin.rooms.saveFail');

  // The join fields need the id that createRoom answers with, so they are sent second, to N. The
  // error of the refused update is gone because createRoom resets it.
  roomApi.createRoom.mockResolvedValue({ data: { id: 'N', alias: 'new' } });
  await rooms.createRoom({ name: 'New', type: RoomType.Webinar, joinSettings });
  expect(roomApi.createRoom).toHaveBeenCalledWith({ spaceId: 'S', name: 'New', type: 'webinar' });
  expect(roomApi.updateJoinFields).toHaveBeenLastCalledWith({ spaceId: 'S', roomId: 'N', ...joinSettings });
  expect([rooms.error, trackRoomCreation.mock.calls]).toEqual([null, [['new']]]);
});

// Only this exact wording of the service selects the text about an active call. The caller gets
// the raw error in both cases.
test.each([
  ['Not allowed to delete room with active call', 'errors.cantDeleteActiveCallRoom'],
  ['forbidden', 'admin.rooms.deleteFail'],
])('a room that is not deleted because of "%s"', async (error, text) => {
  roomApi.deleteRoom.mockResolvedValue({ error });
  expect(await rooms.deleteRoom('R')).toEqual({ error });
  expect(rooms.error).toBe(text);
});

test('a room that is gone opens no settings', async () => {
  // findRoom turns the rejection into an error value. So fetchRoomToEdit resolves with undefined,
  // while fetchRoomById throws an error with its own message instead of not_found.
  roomApi.getRoomById.mockRejectedValue(new Error('not_found'));
  expect(await rooms.fetchRoomToEdit('R')).toBeUndefined();
  expect([rooms.store.roomToEdit, rooms.error]).toEqual([null, 'admin.rooms.roomToEditFetchError']);
  await expect(rooms.fetchRoomById('R')).rejects.toThrow('Room is not found');
});

test('rooms with people come first; a hidden page keeps its counts and a failure empties them', async () => {
  const order = () => rooms.roomsSortedByUsers.map(({ id }) => id).join('');
  rooms.store.setRooms([...'ABCD'].map((id) => ({ id }) as RoomInfo));
  // D is missing from the counts and stands at 0 like B. The sort is stable, so these two keep
  // their listed order behind C with 5 and A with 3.
  getStats.mockResolvedValueOnce({ data: { totalByRooms: { A: 3, B: 0, C: 5 } } });
  await rooms.totalUsersByRoomPoller.poll();
  expect(order()).toBe('CABD');

  // A hidden page hands back the counts it has before it would ask the service, hence still one
  // call of getStats.
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  await rooms.totalUsersByRoomPoller.poll();
  expect([order(), getStats.mock.calls.length]).toEqual(['CABD', 1]);

  visibility.mockReturnValue('visible');
  // An error empties the map of counts, so all rooms tie at 0 and the listed order returns.
  getStats.mockResolvedValueOnce({ error: 'down' });
  await rooms.totalUsersByRoomPoller.poll();
  expect(order()).toBe('ABCD');
});

test('rooms keep their places while a mouse moves over them', async () => {
  vi.useFakeTimers();
  const order = () => rooms.roomsSortedByUsers.map(({ id }) => id).join('');
  const count = (totalByRooms: object) => {
    getStats.mockResolvedValueOnce({ data: { totalByRooms } });
    return rooms.totalUsersByRoomPoller.poll();
  };
  rooms.store.setRooms([...'ABC'].map((id) => ({ id }) as RoomInfo));
  rooms.noteMouseMove();
  // The first counts get through despite the fresh mouse move, since no earlier counts are there
  // to keep.
  await count({ B: 1 });
  expect(order()).toBe('BAC');
  // This answer is fetched but not used: the last move is less than HAND_MS ago, so the shown
  // counts stay.
  await count({ B: 1, C: 2 });
  expect(order()).toBe('BAC');
  // Moves the clock that performance.now() reads. After exactly 1000 ms the time is no longer
  // below HAND_MS, so the next counts reorder the list.
  vi.advanceTimersByTime(1000);
  await count({ B: 1, C: 2 });
  expect(order()).toBe('CBA');
  vi.useRealTimers();
});
