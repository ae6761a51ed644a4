/*
 * Drives a real RoomStateSync against a hand-made room, with events posted on the shared bus and
 * fake time, and checks what it calls on the room and what it posts itself. The room object, its
 * peer and the three load mocks live through the whole file, so a test that changes a flag has to
 * put it back. The sync is built anew before each test and taken off the bus afterwards.
 */
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import { RoomRole } from '#shared/roles.ts';
import { logger } from '../Telemetry/logger.ts';
import { RoomStateSync } from './RoomStateSync.ts';

let sync: RoomStateSync;
const loads = [vi.fn(), vi.fn(), vi.fn()] as const;
/**
 * Observable, because the sync learns of a new role through a MobX reaction; a plain object would
 * change without its notice.
 */
const myPeer = observable({ peerId: 'me', appData: { roleInRoom: RoomRole.Guest, isTemporaryRole: false } });
const room = {
  id: 'room',
  myPeer,
  updateRoom: vi.fn(),
  room: { id: 'room', spaceId: 'space' },
  calls: { fetchActiveCallData: loads[0] },
  recordBroadcast: { loadCurrentBroadcastInfo: loads[1] },
  setParticipantsInRoom: vi.fn(),
  isRoomJoined: false,
  catchUpWithSettings: vi.fn(),
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  vi.spyOn(logger, 'warn').mockImplementation(() => {});
  vi.spyOn(logger, 'error').mockImplementation(() => {});
  sync = new RoomStateSync(room as never, { loadCurrentRecord: loads[2] } as never);
});
afterEach(() => {
  // Without this the sync of an earlier test would still hear the bus, and one event would reach
  // the shared room twice.
  sync.dispose();
  vi.useRealTimers();
});

test('the state is loaded only when the service does not send it in time, whatever fails', async () => {
  eventBus.post('roomCentrifugeConnected', {});
  // The limit is 5000 ms, so at 4900 the state is just in time. The 5000 ms after it carry the
  // clock past the limit, to show that no late load follows.
  await vi.advanceTimersByTimeAsync(4900);
  eventBus.post('currentStateSent', {});
  await vi.advanceTimersByTimeAsync(5000);
  expect([sync.isSynced, loads[0].mock.calls.length]).toEqual([true, 0]);

  // One load fails, yet the other two must still run and the sync must still end as synced.
  loads[1].mockRejectedValueOnce(new Error());
  eventBus.post('roomCentrifugeConnected', {});
  expect(sync.isSynced).toBe(false);
  await vi.advanceTimersByTimeAsync(5000);
  expect(loads.map((load) => load.mock.calls.length)).toEqual([1, 1, 1]);
  expect(sync.isSynced).toBe(true);
});

test('settings of the room before a move do not come over the new one', () => {
  // With the room's id being 'room', the first change is dropped. The last has no id and counts as
  // meant for the present room.
  const changes = [{ id: 'before', name: 'Before' }, { id: 'room', name: 'Now' }, { isPublic: true }];
  for (const change of changes) eventBus.post('roomUpdated', { room: change });
  expect(room.updateRoom.mock.calls.flat()).toEqual(changes.slice(1));
});

test('the settings are asked for again when the line of a joined call is back, not while it is joined', () => {
  // False has to come first: the calls add up over both turns, 0 and then 1.
  for (const isRoomJoined of [false, true]) {
    room.isRoomJoined = isRoomJoined;
    eventBus.post('roomCentrifugeConnected', {});
    expect(room.catchUpWithSettings).toHaveBeenCalledTimes(Number(isRoomJoined));
  }
  room.isRoomJoined = false;
});

test('a role that changed while the line was lost is told afterwards, any other only by the service', async () => {
  const topic = 'updateTemporaryRoleForParticipant';
  const post = vi.spyOn(eventBus, 'post');
  const change = async (roleInRoom: RoomRole) => {
    // Who joins again still tells of a temporary role that was taken meanwhile.
    runInAction(() => Object.assign(myPeer.appData, { roleInRoom, isTemporaryRole: true }));
    // As long as the sync waits for the service's own word before it tells of the role itself.
    await vi.advanceTimersByTimeAsync(3000);
  };
  eventBus.post(topic, { participantId: 'me', role: RoomRole.CoModerator });
  await change(RoomRole.CoModerator);
  // The one call is the post above. It made CoModerator the told role, so the same role on the
  // peer gives no news.
  expect(post).toHaveBeenCalledTimes(1);
  await change(RoomRole.Guest);
  expect(post).toHaveBeenLastCalledWith(topic, { participantId: 'me', role: null, originalRoomRole: RoomRole.Guest });
  await change(RoomRole.Speaker);
  const given = { participantId: 'me', role: RoomRole.Speaker, originalRoomRole: RoomRole.Speaker };
  expect(post).toHaveBeenLastCalledWith(topic, given);
  // One post by the test and two by the sync, for Guest and Speaker. The spy lets posts through,
  // so the sync hears its own and remembers the role.
  expect(post).toHaveBeenCalledTimes(3);
  post.mockRestore();
});

test('an event without a count of people changes nothing', () => {
  // 0 is a count like 3 and must get through; a check for truthiness would lose it.
  for (const participantsCountInRoom of [undefined, 3, 0]) {
    eventBus.post('updateRoomParticipantsCount', { participantsCountInRoom });
  }
  expect(room.setParticipantsInRoom.mock.calls).toEqual([[3], [0]]);
});
