/*
 * Tests how a call is joined, left and joined again, above all when these overlap or the
 * connection was away for long. `createCall` builds a call on fake room, client and waiting room,
 * and `enter` lets a join through once it has reached the media client. Tests hold back single
 * answers with `hold` to act at a chosen moment, then count calls on the fakes to see which steps
 * ran.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { logger } from '../Telemetry/logger.ts';
import { RoomCall } from './RoomCall.ts';
import * as notices from './joinNotices.ts';

vi.mock('./joinNotices.ts');
/**
 * Shaped like a JWT: the middle part is base64 JSON that names the participant `me`.
 */
const credentials = { signalingToken: `x.${btoa('{"sub":"me"}')}.x`, centrifugeToken: 'realtime' };

beforeEach(() => {
  // The mocks outlive a test, and so would their counts, which many expectations here rely on.
  vi.clearAllMocks();
  for (const level of ['info', 'error', 'warn'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
  // Set anew each time, because a refusal given with `mockRejectedValue` in one test would
  // otherwise last into the next.
  vi.spyOn(pelQuintApiClient.call, 'createJoinCredentials').mockResolvedValue(credentials);
});

// Runs after a failed test too, so that a faked clock does not reach the next one.
afterEach(() => void vi.useRealTimers());

/** A call in a loaded room. `releaseMedia` lets the media client's join end. */
function createCall({ username = 'Anna', isRecorder = false, isWebinar = false, hasLetIn = false } = {}) {
  // Does nothing until `client.join` is called, and each further call replaces it with the release
  // of the newest join.
  let releaseMedia = () => {};
  const client = {
    peers: [],
    join: vi.fn(() => new Promise<void>((resolve) => (releaseMedia = resolve))),
    leave: vi.fn(async () => {}),
    setMeta: vi.fn(),
    setPreferRelay: vi.fn(),
  };
  // Setting the name writes it back, so whoever reads `username` afterwards gets the new one.
  const participantInfo = { username, setUsername: vi.fn((name: string) => void (participantInfo.username = name)) };
  const participant = {
    client,
    participantInfo,
    isRecorder,
    deviceStore: { joinWithDevicesOff: vi.fn() },
    screenTrackSharing: { isDisabled: true },
    setId: vi.fn(),
    reset: vi.fn(),
    resetDevices: vi.fn(),
    setIsDrone: vi.fn(),
    setIsNoChat: vi.fn(),
  };
  const waitingRoom = {
    ticket: 'ticket',
    hasLetIn,
    handleJoinError: vi.fn(() => false),
    setJoinApproval: vi.fn(),
    setIsConnectionError: vi.fn(),
    requestApproval: vi.fn(),
    reset: vi.fn(),
  };
  // `satisfies` ties the keys to those of `RoomStore`, so a renamed member fails the type check
  // while the values stay simple fakes. `calls` has no `activeCall`, so for `Comeback` the running
  // call stays unknown here.
  const room = {
    id: 'room',
    spaceId: 'space',
    isRoomInfoLoaded: true,
    isWebinar,
    accessLinks: {},
    calls: { callId: 'call' },
    chat: { closeChatInPopupWindow: vi.fn() },
    roomStateSync: { isSynced: true },
    waitingRoom,
    setIsPeersLoaded: vi.fn(),
    setIsConnectionLost: vi.fn(),
    catchUpWithSettings: vi.fn(),
    roomEventBroker: { start: vi.fn(async () => {}), stop: vi.fn() },
    peersMedia: { audioPlayback: { resetPublishersQueue: vi.fn() } },
    rootStore: { networkQualityStore: { reset: vi.fn() } },
  } satisfies Partial<Record<keyof RoomStore, unknown>>;
  const metrics = { resetCollectedMetrics() {} };
  const call = new RoomCall(room as never, participant as never, {} as never, {} as never, metrics as never);
  // Waits for `client.join` first, as releasing earlier would do nothing and the join would hang.
  // A test that enters a second time must clear `client.join` before, or the old call satisfies
  // the wait and the wrong join is released.
  const enter = async (joining: Promise<unknown>) => {
    await vi.waitFor(() => expect(client.join).toHaveBeenCalled());
    releaseMedia();
    return joining;
  };
  return { call, client, room, participant, waitingRoom, enter };
}

/** An answer that comes when the test gives it. */
function hold<Answer>() {
  // The promise runs its callback at once, so `resolve` is set before it is returned.
  let resolve!: (answer: Answer) => void;
  const promise = new Promise<Answer>((settle) => (resolve = settle));
  return { promise, resolve };
}

test('leaving during a join waits for it and ends outside', async () => {
  const { call, client, enter } = createCall();
  const joining = call.join();
  await vi.waitFor(() => expect(client.join).toHaveBeenCalled());
  const leaving = call.leave();
  // The media client is still joining, so it must not be told to leave yet.
  expect(client.leave).not.toHaveBeenCalled();

  await enter(joining);
  await leaving;
  expect(client.leave).toHaveBeenCalledTimes(1);
  expect(call.isJoinedCall).toBe(false);
  // After leaving, a rejoin is turned down and the count of joins stays at one.
  expect(await call.reJoin()).toBe(false);
  expect(client.join).toHaveBeenCalledTimes(1);
});

test('who leaves waits for no answer, and a late one changes nothing in the next call', async () => {
  const { call, client, participant, room, enter } = createCall();
  const answer = hold<typeof credentials>();
  // Holds back the first answer alone; the second join gets the usual credentials at once.
  vi.mocked(pelQuintApiClient.call.createJoinCredentials).mockReturnValueOnce(answer.promise);
  const joining = call.join();
  await call.leave();
  expect(await joining).toBe(false);
  expect(participant.reset).toHaveBeenCalled();

  await enter(call.join());
  // Forgets the stop that came with leaving, so one counted below could come only from the late
  // answer.
  room.roomEventBroker.stop.mockClear();
  answer.resolve(credentials);
  // A timer runs after all pending promise steps, so the late answer has had its chance to do
  // harm.
  await new Promise((resolve) => setTimeout(resolve));
  // One each, for the second join: the first got no further than its request.
  expect([participant.setId.mock.calls.length, room.roomEventBroker.start.mock.calls.length]).toEqual([1, 1]);
  expect([call.isJoinedCall, client.join.mock.calls.length]).toEqual([true, 1]);
  expect(room.roomEventBroker.stop).not.toHaveBeenCalled();
});

// Unlike `leave`, `leaveForAnother` stays pending while the credentials of a join are still being
// asked for.
test('who is moved to another room waits until nothing can bring them back into this one', async () => {
  const { call } = createCall();
  const answer = hold<typeof credentials>();
  vi.mocked(pelQuintApiClient.call.createJoinCredentials).mockReturnValueOnce(answer.promise);
  void call.join();
  let hasLeft = false;
  const leaving = call.leaveForAnother().then(() => (hasLeft = true));
  await new Promise((resolve) => setTimeout(resolve));
  expect(hasLeft).toBe(false);
  answer.resolve(credentials);
  await leaving;
});

test('who leaves while the lost connection is being closed asks for no new one', async () => {
  const { call, client, enter } = createCall();
  await enter(call.join());
  // Drops the request of the first join, so that any left is the rejoin's.
  vi.mocked(pelQuintApiClient.call.createJoinCredentials).mockClear();
  const closed = hold<void>();
  client.leave.mockReturnValueOnce(closed.promise);
  const rejoining = call.reJoin();
  // Comes while the old connection is still closing, before the rejoin could ask for credentials.
  const leaving = call.leave();
  closed.resolve();
  await Promise.all([leaving, rejoining]);
  expect(pelQuintApiClient.call.createJoinCredentials).not.toHaveBeenCalled();
});

test('settings that were saved during a join are asked for once it has succeeded', async () => {
  const { call, client, room, enter } = createCall();
  const joining = call.join();
  await vi.waitFor(() => expect(client.join).toHaveBeenCalled());
  expect(room.catchUpWithSettings).not.toHaveBeenCalled();
  await enter(joining);
  expect(room.catchUpWithSettings).toHaveBeenCalledOnce();
});

test('everybody who asks for a rejoin shares one, with the relay as it was set for it', async () => {
  const { call, client, enter } = createCall();
  await enter(call.join());
  client.join.mockClear();
  // The first join may set the relay; the rejoin must leave it as it is.
  client.setPreferRelay.mockClear();

  const rejoins = Promise.all([call.reJoin(), call.reJoin()]);
  expect(await enter(rejoins)).toEqual([true, true]);
  expect(pelQuintApiClient.call.createJoinCredentials).toHaveBeenLastCalledWith(
    expect.anything(),
    expect.objectContaining({ isWayBack: true }),
  );
  // One join for both callers, and one leave, which closes the old connection.
  expect([client.join.mock.calls.length, client.leave.mock.calls.length]).toEqual([1, 1]);
  expect(client.setPreferRelay).not.toHaveBeenCalled();
});

// The numbers are, in order: whether the join counts as failed, how many toasts were shown, and
// how often the waiting room was told of a connection error.
test.each([
  ['a refused ticket shows no failure', 'waitroom_invalid_ticket', [false, 0, 0]],
  ['any other refusal does', 'forbidden', [true, 1, 1]],
])('%s', async (_, code, expected) => {
  const { call, room, waitingRoom } = createCall({ isWebinar: true });
  // `isAxiosError` of axios looks at this flag, so a plain error with it passes for a refused
  // request.
  const refusal = Object.assign(new Error(), { isAxiosError: true, response: { status: 403, data: { code } } });
  vi.mocked(pelQuintApiClient.call.createJoinCredentials).mockRejectedValue(refusal);
  waitingRoom.handleJoinError.mockReturnValue(code === 'waitroom_invalid_ticket');

  expect(await call.join()).toBe(false);
  const notified = vi.mocked(notices.showJoinFailedToast).mock.calls.length;
  expect([call.isJoinCallFailed, notified, waitingRoom.setIsConnectionError.mock.calls.length]).toEqual(expected);
  expect(room.roomEventBroker.stop).toHaveBeenCalled();
  expect(call.isJoiningCall || call.isJoinCallInProgress).toBe(false);
});

test('who comes back to a door that was closed meanwhile asks there by themselves, and no further attempt follows', async () => {
  const { call, waitingRoom, enter } = createCall();
  await enter(call.join());
  const response = { status: 403, data: { code: 'waitroom_invalid_ticket' } };
  const refusal = Object.assign(new Error(), { isAxiosError: true, response });
  vi.mocked(pelQuintApiClient.call.createJoinCredentials).mockRejectedValue(refusal);
  expect(await call.reJoin()).toBe(false);
  // The person is put back before the door, but the request to be let in is left to them.
  expect(waitingRoom.setJoinApproval).toHaveBeenLastCalledWith('NeedApprove');
  expect(waitingRoom.requestApproval).not.toHaveBeenCalled();

  vi.mocked(pelQuintApiClient.call.createJoinCredentials).mockClear();
  expect(await call.reJoin()).toBe(false);
  expect(pelQuintApiClient.call.createJoinCredentials).not.toHaveBeenCalled();
});

const MINUTE = 60_000;

// The limit lies between nine and eleven minutes and concerns those who were let in. In a webinar
// `Comeback` goes by `isWebinarHost` instead of `hasLetIn`, and the participant here is no host.
test.each([
  ['for eleven minutes, and was let in by a moderator, comes back by the form', 11, { hasLetIn: true }, false],
  ['for nine minutes is brought back', 9, { hasLetIn: true }, true],
  ['for an hour is brought back where nobody has to be let in', 60, {}, true],
  ['for an hour is brought back into a webinar', 60, { hasLetIn: true, isWebinar: true }, true],
])('who was lost %s', async (_, minutes, settings, isBroughtBack) => {
  // Faked before the call is made, so that every time it notes is on the clock that is moved
  // later.
  vi.useFakeTimers();
  const { call, client, room, waitingRoom, enter } = createCall(settings);
  await enter(call.join());
  client.join.mockClear();
  // No timer runs while the computer sleeps.
  vi.setSystemTime(Date.now() + minutes * MINUTE);
  if (isBroughtBack) {
    expect(await enter(call.reJoin())).toBe(true);
    return;
  }

  // Asked twice, since the first refusal must not clear the way for a second attempt.
  expect([await call.reJoin(), await call.reJoin()]).toEqual([false, false]);
  expect([client.join.mock.calls.length, call.isJoinedCall, call.isJoinCallFailed]).toEqual([0, false, true]);
  expect(room.roomEventBroker.stop).toHaveBeenCalled();
  expect(waitingRoom.setJoinApproval).not.toHaveBeenCalled();
  // A join by the person's own wish still works after that.
  expect(await enter(call.join())).toBe(true);
});

test('who was let in and whose computer falls asleep on the way back is not brought back either', async () => {
  vi.useFakeTimers();
  const { call, client, enter } = createCall({ hasLetIn: true });
  await enter(call.join());
  client.join.mockClear();
  const answer = hold<typeof credentials>();
  vi.mocked(pelQuintApiClient.call.createJoinCredentials).mockReturnValueOnce(answer.promise);
  const rejoining = call.reJoin();
  // Lets the rejoin get as far as its request while the absence is still short. The clock jumps
  // only then, so the length of the absence has to be looked at again once the answer is there.
  await vi.advanceTimersByTimeAsync(0);
  vi.setSystemTime(Date.now() + 11 * MINUTE);
  answer.resolve(credentials);
  expect([await rejoining, await call.reJoin(), client.join.mock.calls.length]).toEqual([false, false, 0]);
});

test('a recorder without a token does not claim to have come back', async () => {
  const { call, client } = createCall({ isRecorder: true });
  expect(await call.reJoin()).toBe(false);
  expect(client.join).not.toHaveBeenCalled();
});

// `D-` with four digits makes a drone; three or five do not. An empty name is replaced before the
// credentials are asked for.
test.each([
  ['D-1234', true, 'D-1234'],
  ['D-123', false, 'D-123'],
  ['D-12345', false, 'D-12345'],
  ['', false, 'Participant'],
])('under the name "%s" a drone joins: %s', async (username, isDrone, joinedAs) => {
  const { call, participant, enter } = createCall({ username });
  await enter(call.join());
  expect(participant.setIsDrone.mock.calls.length === 1).toBe(isDrone);
  expect(pelQuintApiClient.call.createJoinCredentials).toHaveBeenCalledWith(
    expect.objectContaining({ participantName: joinedAs, ticket: 'ticket' }),
    { signal: expect.any(AbortSignal), isWayBack: false },
  );
});
