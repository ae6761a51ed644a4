import { beforeEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { logger } from '../Telemetry/logger.ts';
import { WaitingRoomManagement } from './WaitingRoomManagement.ts';

/**
 * The manager calls its requests on this same object, so a spy set here is what it reaches.
 */
const { room: api } = pelQuintApiClient;

beforeEach(() => {
  vi.restoreAllMocks();
  // The manager looks up the logger's method at each call, so these spies silence it although its
  // log helpers were built on import.
  for (const level of ['info', 'debug', 'warn'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
});

const record = (waitId: string) => JSON.stringify({ waitId, name: waitId });
/**
 * Unless a test names a connection, the person's id serves as its id too, which gives one
 * connection per person.
 */
const presence = (waitId: string, client = waitId) => ({ info: { client, user: record(waitId) } });

/** A room whose realtime connection takes a channel once, as the real one does. */
function createRoom(settings: object = {}) {
  const channels = new Map<string, object>();
  const createSubscription = vi.fn(({ channel }: { channel: string }) => {
    // Makes a new subscription fail unless the ended one of that channel was removed first.
    if (channels.has(channel)) throw new Error('already exists');
    // Handlers given to `on` are dropped, so no join or leave reaches the manager through the
    // subscription.
    const subscription = { channel, on() {}, ready: async () => {}, unsubscribe: vi.fn(), removeAllListeners() {} };
    channels.set(channel, subscription);
    return subscription;
  });
  const centrifuge = {
    getSubscription: (channel: string) => channels.get(channel) ?? null,
    removeSubscription: ({ channel }: { channel: string }) => channels.delete(channel),
  };
  const room = { id: 'R', spaceId: 'S', parentRoomId: null, roomEventBroker: { createSubscription, centrifuge } };
  Object.assign(room, settings);
  return { room, createSubscription, management: new WaitingRoomManagement(room as never) };
}

test('the list follows who comes and goes, and a fetch replaces it', async () => {
  const { management } = createRoom();
  const come = (waitId: string) => management.joinWaitingRoomListener(presence(waitId));
  for (const waitId of ['anna', 'boris', 'anna']) come(waitId);
  // '42' parses but holds no person, so it adds nothing. The second record comes by the connection
  // boris already has and rewrites his row in place, with the unusable name turned into an empty
  // one.
  for (const user of ['42', JSON.stringify({ waitId: 'boris', name: { a: 1 }, email: 7 })]) {
    management.joinWaitingRoomListener({ info: { client: 'boris', user } });
  }
  expect(management.waitingUsers).toEqual([
    { waitId: 'anna', name: 'anna' },
    { waitId: 'boris', name: '' },
  ]);
  management.leaveWaitingRoomListener(presence('boris'));
  expect(management.waitingUsersIds).toEqual(['anna']);

  // Only the record of vera yields a person. The others are a bare number, broken JSON and an
  // object without a `waitId`.
  const users = { a: { user: '17' }, b: { user: record('vera') }, c: { user: '{broken' }, d: { user: '{"name":"A"}' } };
  vi.spyOn(api, 'getWaitingRoomPresence').mockResolvedValueOnce({ data: { presence: users } } as never);
  await management.fetchUsersList('test');
  expect(management.waitingUsersIds).toEqual(['vera']);
  vi.spyOn(api, 'getWaitingRoomPresence').mockResolvedValueOnce({ error: 'refused' } as never);
  await management.fetchUsersList('test');
  expect(management.waitingUsersIds).toEqual(['vera']);

  // Whoever is on the screen stays in their place.
  come('boris');
  // On the screen are vera at 0 and boris at 1. Zoe and anna are new and both get place 2, so the
  // stable sort leaves them in the order of the answer.
  const presenceNow = Object.fromEntries(['zoe', 'boris', 'anna', 'vera'].map((id) => [id, { user: record(id) }]));
  vi.spyOn(api, 'getWaitingRoomPresence').mockResolvedValueOnce({ data: { presence: presenceNow } } as never);
  await management.fetchUsersList('test');
  expect(management.waitingUsersIds).toEqual(['vera', 'boris', 'zoe', 'anna']);
});

test('whoever waits on by a new connection has one row, in its place, until they leave', async () => {
  vi.useFakeTimers();
  const { management } = createRoom();
  const come = (client: string, waitId = 'anna') => management.joinWaitingRoomListener(presence(waitId, client));
  const rowsAfterLeave = (client: string) => {
    management.leaveWaitingRoomListener(presence('anna', client));
    return management.waitingUsersIds;
  };
  const rowsAfterFetch = async (...clients: string[]) => {
    const answer = { data: { presence: Object.fromEntries(clients.map((id) => [id, { user: record('anna') }])) } };
    vi.spyOn(api, 'getWaitingRoomPresence').mockResolvedValueOnce(answer as never);
    await management.fetchUsersList('test');
    return management.waitingUsersIds;
  };

  come('old');
  come('his', 'boris');
  // Anna's connection 'old' now counts as replaced for 60 seconds, while her row stays ahead of
  // boris.
  come('new');
  expect(management.waitingUsersIds).toEqual(['anna', 'boris']);
  // This answer was on its way when the new one came.
  expect(await rowsAfterFetch('old')).toEqual(['anna']);
  expect(await rowsAfterFetch('new', 'old')).toEqual(['anna']);
  expect(rowsAfterLeave('new')).toEqual([]);
  // The service has yet to notice that this line is dead.
  expect(await rowsAfterFetch('old')).toEqual([]);
  // The mark on 'old' runs out at exactly this time, so the next fetch takes it for a living
  // connection again.
  vi.advanceTimersByTime(60_000);
  expect(await rowsAfterFetch('old')).toEqual(['anna']);

  // Who comes in between can't know which one is dead.
  expect(await rowsAfterFetch('first', 'second')).toEqual(['anna']);
  // Both connections were recorded by the fetch, so 'second' still holds the row.
  expect(rowsAfterLeave('first')).toEqual(['anna']);
  // Its event may come after the list that has it.
  come('second');
  expect(await rowsAfterFetch('second')).toEqual(['anna']);
  // Had the repeated join marked 'second' as replaced by itself, this leave would be swallowed and
  // the row would stay.
  expect(rowsAfterLeave('second')).toEqual([]);
  vi.useRealTimers();
});

test.each([[true], [false]])('after a new connection the list is asked for by those who may: %s', (mayManage) => {
  const ask = vi.spyOn(api, 'getWaitingRoomPresence').mockResolvedValue({ error: 'refused' } as never);
  const roomPermissions = { canUseWaitingRoomManagement: mayManage };
  // The handler doesn't wait for the fetch, but the request goes out before the first await, so it
  // can be counted at once.
  createRoom({ rootStore: { participantStore: { roomPermissions } } }).management.handleRoomCentrifugeConnected();
  expect(ask).toHaveBeenCalledTimes(mayManage ? 1 : 0);
});

test('a list that arrives after a move to another room is dropped', async () => {
  const { management, room } = createRoom();
  const answer = { data: { presence: { a: { user: record('anna') } } } };
  vi.spyOn(api, 'getWaitingRoomPresence').mockImplementation(async () => {
    // The manager holds this same object, so after its await it finds an id other than the one it
    // asked for.
    room.id = 'other';
    return answer as never;
  });
  await management.fetchUsersList('test');
  expect(management.waitingUsersIds).toEqual([]);
});

test('one subscription at a time, a new one after its end, and none when given up meanwhile', async () => {
  const { management, createSubscription } = createRoom();
  const token = vi.spyOn(api, 'getWaitingRoomAdminJoinToken').mockResolvedValue({ data: { token: 'T' } } as never);
  const subscribe = () => management.subscribeToWaitingRoomLeaveJoinEvent();
  await subscribe();
  await subscribe();
  expect(createSubscription).toHaveBeenCalledOnce();
  expect(createSubscription).toHaveBeenCalledWith(expect.objectContaining({ channel: 'waitroom:R', subscribe: true }));
  management.unsubscribe();
  await subscribe();
  expect(createSubscription).toHaveBeenCalledTimes(2);
  management.unsubscribe();

  // Runs up to the token request and pauses there. The unsubscribe that follows clears the wish,
  // so the token arrives to no use.
  const late = subscribe();
  management.unsubscribe();
  await late;
  token.mockResolvedValueOnce({ error: 'refused' } as never);
  await subscribe();
  expect(createSubscription).toHaveBeenCalledTimes(2);
});

test('decisions go to the room that was split, and nowhere without one', async () => {
  const allow = vi.spyOn(api, 'allowParticipantEnterRoom').mockResolvedValue(undefined);
  const allowAll = vi.spyOn(api, 'allowEverybodyEnterRoom').mockResolvedValue(undefined);
  const { management } = createRoom({ parentRoomId: 'P' });
  await management.allowParticipantEnterRoom('anna');
  await management.allowParticipantEnterRoom('');
  await management.allowEverybodyEnterRoom();
  // With neither a parent room nor an id there is no room to decide for, so `allowAll` keeps its
  // single call.
  await createRoom({ id: null }).management.allowEverybodyEnterRoom();
  expect(allow.mock.calls).toEqual([[{ spaceId: 'S', roomId: 'P', waitId: 'anna' }]]);
  expect(allowAll.mock.calls).toEqual([[{ spaceId: 'S', roomId: 'P' }]]);
});
