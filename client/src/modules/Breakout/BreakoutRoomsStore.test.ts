// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import type { Peer } from '../Peers/Peer.ts';
import { logger } from '../Telemetry/logger.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import type { BreakoutRoomParams } from './BreakoutMoves.ts';
import { BreakoutRoomsStore } from './BreakoutRoomsStore.ts';

vi.mock('#ui-kit/toasts.tsx');

/**
 * Kept outside the tests so that the next one can dispose it: the event bus is one object for all
 * of them, and a store left open could still react to its events.
 */
let opened: BreakoutRoomsStore | undefined;

beforeEach(() => {
  vi.clearAllMocks();
  opened?.dispose();
  localStorage.clear();
  // Polls and delayed moves run only as far as a test advances the clock.
  vi.useFakeTimers();
  vi.spyOn(logger, 'info').mockImplementation(() => {});
});

/**
 * Takes the role first, so one role can serve several ids. The browser id is derived from the peer
 * id, which lets a test describe the same person under a new id. `role` is spread last and
 * replaces the defaults.
 */
const personWith =
  (role: Partial<Peer> = {}) =>
  (id: string) =>
    ({
      peerId: id,
      name: id,
      appData: { clientUniqueId: `browser of ${id}` },
      loginDate: new Date(0),
      ...role,
    }) as Peer;
const people = (count: number) => Array.from({ length: count }, (_, index) => personWith()(`p${index}`));

const answer = (data: unknown = {}) => Promise.resolve({ data });
const remembered = () => JSON.parse(localStorage.getItem('zk_breakout_rooms')!);

/** A moderator with the panel open. The service answers as `service` says, and holds no rooms at first. */
async function openPanel(peers: Peer[] = [], params: Partial<BreakoutRoomParams> = {}) {
  // The mocks read this object when they are called. A test changes `rooms` or `status` here and
  // the next poll brings the change.
  const service = {
    rooms: [] as { id: string; alias: string; participants?: { id: string; name: string; clientUniqueId: string }[] }[],
    status: 'ready',
  };
  const roomApi = {
    getBreakoutRooms: vi.fn((): Promise<object> =>
      answer({ items: service.rooms, session: { status: service.status } }),
    ),
    createBreakoutRooms: vi.fn(({ amount }: { amount: number }) => {
      // Numbers go on after the rooms that exist: with six of them, an amount of 1 gives room7.
      // Only the new rooms are in the answer, since the draft throws when their count differs from
      // that of its own rooms without an alias.
      const known = service.rooms.length;
      const created = Array.from({ length: amount }, (_, n) => ({
        id: `room${known + n + 1}`,
        alias: `a${known + n + 1}`,
      }));
      service.rooms = [...service.rooms, ...created];
      return answer({ items: created });
    }),
    updateBreakoutRooms: vi.fn(({ amount }: { amount: number }) => {
      // Replaces the whole list, so the numbers start at room1 again and participants set by a
      // test are gone.
      service.rooms = Array.from({ length: amount }, (_, n) => ({ id: `room${n + 1}`, alias: `a${n + 1}` }));
      return answer({ items: service.rooms });
    }),
    startBreakoutRooms: vi.fn((): Promise<object> => answer()),
    stopBreakoutRooms: vi.fn((): Promise<object> => answer()),
    deleteRoom: vi.fn(() => answer()),
    getRoomById: vi.fn(async () => ({ room: { breakoutRooms: { session: { status: service.status } } } })),
  };
  // Records the request only. Nobody changes rooms until the test calls `enter`.
  const moderator = { moveParticipant: vi.fn(async () => {}) };
  // Observable, so that the store can react when `enter` replaces the record. With `deep: false`
  // the record and the moderator mock inside it stay the same objects instead of being copied into
  // observables.
  const room = observable.box(
    {
      roomId: 'main',
      spaceId: 'space',
      roomAlias: 'main-alias',
      participantId: 'me',
      isModeratorRoomRole: true,
      breakoutRooms: { status: 'enabled', session: { status: 'ready' } },
      moderator,
      ...params,
    } as BreakoutRoomParams,
    { deep: false },
  );
  const store = new BreakoutRoomsStore({
    roomApi: roomApi as never,
    getPeers: () => peers,
    getRoomParams: () => room.get(),
    isInCall: () => true,
    getAccessLinkId: () => null,
  });
  opened = store;
  await store.init();
  // Must follow `init`: `setPeers` ignores its list while the session state is still Initializing.
  store.setPeers(peers);
  // Fields that are not given keep their values, so a move to another room needs only what
  // differs.
  const enter = (next: Partial<BreakoutRoomParams>) => runInAction(() => room.set({ ...room.get(), ...next }));
  return { store, service, roomApi, moderator, enter };
}

const sizes = ({ store }: BreakoutRoomsStore) => store.breakoutRooms.map(({ participantIds }) => participantIds.length);
/**
 * Maps each placed person to the number of their room, counted from 1: `{ p1: 5 }` means that p1
 * is in the fifth room. People are numbered from 0.
 */
const placed = ({ participantGroups }: BreakoutRoomsStore) =>
  Object.fromEntries(
    participantGroups.flatMap(({ participants }, index) => participants.map(({ id }) => [id, index + 1])),
  );
/**
 * Stands for the message of the service about a session. Without groups it names no room for
 * anybody.
 */
const tell = (action: string, groups: object[] = []) =>
  eventBus.post('breakoutRoomsSessionEvent', { action, groups: groups as never });

// A count of 0 means evenly. Seven people at two per room need ceil(7 / 2) = 4 rooms: four rooms
// give 2, 2, 2, 1, while with three nobody moves. Only sizes are compared, because the order of
// people is shuffled.
test.each([
  ['evenly', 7, 0, 3, [3, 2, 2]],
  ['by a count that leaves rooms empty', 4, 5, 3, [4, 0, 0]],
  ['by a count that leaves a rest', 7, 2, 4, [2, 2, 2, 1]],
  ['by a count for which there are too few rooms', 7, 2, 3, [0, 0, 0]],
])('people are distributed %s', async (_, count, perRoom, rooms, expected) => {
  const { store } = await openPanel(people(count));
  await store.updateBreakoutRoomsCount(rooms);
  store.distribute(perRoom);
  expect(sizes(store)).toEqual(expected);
  // True only in the last row, since the others place at least one person.
  const isShort = sizes(store).every((size) => size === 0);
  expect(store.store.distributionManager.isInsufficientRooms).toBe(isShort);
  if (!isShort) return;
  await store.createRoomsAndDistribute();
  expect(sizes(store)).toEqual([2, 2, 2, 1]);
});

test('who leads the call is distributed only when wanted, and leaves the rooms with the next shuffle', async () => {
  const boss = personWith({ isPrivilegedForDistribution: true })('boss');
  const { store } = await openPanel([boss, ...people(2)]);
  const { distributionManager } = store.store;
  store.distribute(0);
  expect(placed(store)).not.toHaveProperty('boss');
  distributionManager.setAllAdminsInDistribution(true);
  // p0 and p1 have rooms already, so only boss is left to be placed by this call.
  store.distribute(0);
  expect(placed(store)).toHaveProperty('boss');
  distributionManager.setAllAdminsInDistribution(false);
  // A shuffle starts from those who have a room, drops the privileged ones from the list, empties
  // all rooms and fills them from what remains. That is how boss loses the place.
  store.distribute(0, true);
  expect(Object.keys(placed(store)).toSorted()).toEqual(['p0', 'p1']);
});

test('a start creates the missing rooms; when it fails nobody loses their place', async () => {
  const { store, roomApi } = await openPanel(people(3));
  store.moveParticipantToRoom('p1', store.store.breakoutRooms[4]!.roomId);
  // Applies to the next call only; the second start below succeeds.
  roomApi.startBreakoutRooms.mockResolvedValueOnce({ error: 'no' });
  await store.startSession();
  expect(roomApi.createBreakoutRooms).toHaveBeenCalledWith(
    expect.objectContaining({ namePrefix: 'Breakout Room ', amount: 6, enumerationStartIdx: 1 }),
  );
  // The rooms were created although the start failed. p1 is still in the fifth one, whose id
  // changed from main/5 to room5, because created rooms are matched to the draft by position.
  expect([store.sessionState, store.isSafetyDelay, placed(store)]).toEqual(['stopped', false, { p1: 5 }]);

  // The added room has no alias yet, so the second start asks the service for this one alone,
  // numbered 7.
  store.increaseBreakoutRoomsAmount();
  await store.startSession();
  expect(roomApi.createBreakoutRooms).toHaveBeenLastCalledWith(
    expect.objectContaining({ amount: 1, enumerationStartIdx: 7 }),
  );
  const groups = roomApi.startBreakoutRooms.mock.lastCall as unknown as [{ groups: object[] }];
  expect(groups[0].groups[4]).toEqual({ roomId: 'room5', participantIds: ['p1'] });
  // The request succeeded, but no start event has been posted, so the session does not count as
  // started yet.
  expect(store.sessionState).toBe('unknown');
});

test('a start whose event comes first is started, and an older answer of a poll does not undo it', async () => {
  const { store, service, roomApi } = await openPanel(people(1));
  store.distribute(0);
  // Holds the resolvers of the start requests, so the test decides when the service answers.
  const answers: (() => void)[] = [];
  roomApi.startBreakoutRooms.mockImplementation(async () => {
    await new Promise<void>((resolve) => answers.push(resolve));
    return { data: {} };
  });
  const start = store.startSession();
  // Polls in this time still report the session as ready, which must neither end the starting
  // state nor take p0 out of the room.
  await vi.advanceTimersByTimeAsync(6000);
  expect([store.sessionState, placed(store)]).toEqual(['starting', { p0: 1 }]);
  service.status = 'started';
  tell('start');
  // The answer arrives after the event and must not set the state back from started.
  answers[0]!();
  await start;
  expect(store.sessionState).toBe('started');
  await expect(store.startSession()).rejects.toThrow('Session already started');
});

test('people who come back from a session are listed once and find their places again', async () => {
  const [anna, boris] = people(2) as [Peer, Peer];
  const { store, service } = await openPanel([anna, boris]);
  store.moveParticipantToRoom('p0', store.store.breakoutRooms[1]!.roomId);
  await store.startSession();
  tell('start');
  service.status = 'started';
  // Same browser, new participant id, as happens when somebody joins another room. room2 is the
  // second draft room, where p0 was put before the start.
  service.rooms[1]!.participants = [{ id: 'new id', name: 'Anna', clientUniqueId: 'browser of p0' }];
  store.setPeers([boris]);
  await vi.advanceTimersByTimeAsync(5200);
  // During a session the service's list decides who is in a room. p0 has left the parent room, so
  // only the new id remains.
  expect(placed(store)).toEqual({ 'new id': 2 });
  expect(store.unassignedParticipants.map(({ id }) => id)).toEqual(['p1']);

  tell('stop');
  service.status = 'stopped';
  // The service still lists the new id in room2 while its browser is back as p0. The listed entry
  // has to go, or Anna would appear twice.
  store.setPeers([boris, anna]);
  await vi.advanceTimersByTimeAsync(5200);
  expect([...store.participants.keys()]).toEqual(['p1', 'p0']);
  service.rooms[1]!.participants = [];
  await vi.advanceTimersByTimeAsync(5200);
  // The snapshot taken during the session remembers browsers, not participant ids: room2 holds
  // "browser of p0", which leads p0 back to the second room. p1 was in none and gets none.
  expect(placed(store)).toEqual({ p0: 2 });
});

test('a participant follows the session into their room and back', async () => {
  const { store, moderator, enter } = await openPanel([], { isModeratorRoomRole: false });
  const groups = [{ room: { id: 'side', alias: 'side-alias' }, participantIds: ['me'] }];
  tell('restored', groups);
  await vi.advanceTimersByTimeAsync(4500);
  // A restored event names the same groups but moves nobody; only the start does.
  expect(moderator.moveParticipant).not.toHaveBeenCalled();
  tell('start', groups);
  await vi.advanceTimersByTimeAsync(4500);
  const move = { participantId: 'me', spaceId: 'space' };
  expect(moderator.moveParticipant).toHaveBeenCalledExactlyOnceWith({ ...move, roomId: 'side' }, expect.anything());

  // Plays the part of the call, which changes rooms some time after the move was requested.
  enter({ roomId: 'side', roomAlias: 'side-alias', parentRoomId: 'main' });
  expect(store.moves.isMovedToBreakoutRoomBySessionStart()).toBe(true);
  expect(remembered()).toMatchObject({ parentRoomId: 'main', breakoutRoom: { id: 'side', alias: 'side-alias' } });
  tell('stop', groups);
  await vi.advanceTimersByTimeAsync(2500);
  expect(moderator.moveParticipant).toHaveBeenLastCalledWith({ ...move, roomId: 'main' }, expect.anything());
  // Forgotten before the move back is requested; an undefined field does not survive the JSON.
  expect(remembered().breakoutRoom).toBeUndefined();
});

test('a moderator who closes the panel right after the start goes along, and finds the session running', async () => {
  const { store, service, roomApi, moderator } = await openPanel([personWith({ isMe: true })('me')]);
  store.moveParticipantToRoom('me', store.store.breakoutRooms[0]!.roomId);
  await store.startSession();
  store.stopWatching();
  // Counted after watching stopped, so an equal number ten seconds later shows that polling has
  // ended, while events still move the moderator.
  const polls = roomApi.getBreakoutRooms.mock.calls.length;
  tell('start', [{ room: { id: 'room1', alias: 'a1' }, participantIds: ['me'] }]);
  await vi.advanceTimersByTimeAsync(10_000);
  const move = { participantId: 'me', spaceId: 'space', roomId: 'room1' };
  expect(moderator.moveParticipant).toHaveBeenCalledExactlyOnceWith(move, expect.anything());
  expect([store.isSessionRunning(), roomApi.getBreakoutRooms.mock.calls.length]).toEqual([true, polls]);

  service.status = 'started';
  await store.init();
  expect(store.sessionState).toBe('started');
});

test('a moderator who is moved to another room finds its rooms, not those of the last one', async () => {
  const { store, service, enter } = await openPanel();
  await store.updateBreakoutRoomsCount(2);
  // The mock has one list for all parent rooms, so the test empties it to make the other room a
  // new one.
  service.rooms = [];
  enter({ roomId: 'other' });
  await vi.advanceTimersByTimeAsync(0);
  // Default rooms take their ids from the parent room, so this prefix shows that the draft was
  // built anew.
  expect(store.store.breakoutRooms.map(({ roomId }) => roomId)[0]).toBe('other/1');
});

test('rooms that could not be loaded are asked for again', async () => {
  vi.spyOn(logger, 'error').mockImplementation(() => {});
  const { store, roomApi, service } = await openPanel(people(1));
  store.stopWatching();
  roomApi.getBreakoutRooms.mockResolvedValue({ error: 'forbidden' });
  await store.init();
  expect(store.error).toBe('breakoutRooms.loadRoomsError');
  service.status = 'started';
  roomApi.getBreakoutRooms.mockResolvedValue({ data: { items: [], session: { status: 'started' } } });
  // Nobody calls `init` again: the store itself repeats the failed request.
  await vi.advanceTimersByTimeAsync(5000);
  expect(store.sessionState).toBe('started');
});

// `told` lists the calls of the toast with their arguments. A conflict is explained to the
// moderator, a 403 brings no toast, and the six default rooms stay in both cases.
test.each([
  [409, [['Cannot delete breakout room with an active call']]],
  [403, []],
])('a number of rooms that is refused with %i', async (status, told) => {
  const { store, roomApi } = await openPanel();
  roomApi.updateBreakoutRooms.mockResolvedValue({ error: 'refused', errorDetails: { status } } as never);
  await store.updateBreakoutRoomsCount(1);
  expect([vi.mocked(showErrorToast).mock.calls, sizes(store).length]).toEqual([told, 6]);
});

test('who left while a distribution waits for more rooms gets none', async () => {
  const [anna, boris] = people(2) as [Peer, Peer];
  const { store } = await openPanel([anna, boris]);
  await store.updateBreakoutRoomsCount(1);
  // Two people at one per room need two rooms and there is one, so both wait for the decision.
  store.distribute(1);
  store.setPeers([anna]);
  await vi.advanceTimersByTimeAsync(200);
  await store.createRoomsAndDistribute();
  expect(placed(store)).toEqual({ p0: 1 });
  // With Boris gone one room is enough for the single person left, and none is added.
  expect(sizes(store)).toEqual([1]);
});

test.each([
  ['ended', 'stopped', 1],
  ['goes on', 'started', 0],
])('after a lost connection people come back from a session that %s', async (_, status, moves) => {
  const { service, moderator, enter } = await openPanel();
  // Names no groups and so moves nobody; the calls counted at the end can only be returns to the
  // parent room.
  tell('start');
  enter({ roomId: 'side', roomAlias: 'side-alias', parentRoomId: 'main' });
  service.status = status;
  // No stop event was posted. On reconnecting the store has to learn from the service whether the
  // session still runs.
  eventBus.post('roomCentrifugeConnected', {});
  await vi.advanceTimersByTimeAsync(2500);
  expect(moderator.moveParticipant).toHaveBeenCalledTimes(moves);
});

// No event is posted here: the page opens inside the breakout room, and the service's status,
// ready, is the only sign that no session runs.
test('nobody stays in a breakout room whose session ended before their page was loaded', async () => {
  const { moderator } = await openPanel([], { roomId: 'side', parentRoomId: 'main' });
  await vi.advanceTimersByTimeAsync(2500);
  expect(moderator.moveParticipant).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ roomId: 'main' }),
    expect.anything(),
  );
});
