/*
 * Plays a guest's way through the waiting room against a mocked service, from asking to be let in
 * to joining, being refused or going back. `comeToRoom` builds the room and catches the handlers
 * that the waiting room passes to its connection; through them `tell`, `lose` and `sleep` act as
 * the service and the network. These three need a connection, so `requestApproval` has to come
 * first. Time is faked, and tickets land in a map that stands for local storage, so limits of
 * seconds or minutes are tested without waiting.
 */
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { CentrifugeConnection, type ConnectOptions } from '../Realtime/CentrifugeConnection.ts';
import { RoomRole } from '#shared/roles.ts';
import { JoinApprovalStatus } from '#shared/rooms.ts';
import { logger } from '../Telemetry/logger.ts';
import { WaitingRoom } from './WaitingRoom.ts';

const stored = new Map<string, string>();
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, value: string) => void stored.set(key, value),
  removeItem: (key: string) => void stored.delete(key),
});

beforeEach(() => {
  stored.clear();
  // The clock stands 400 ms past a full second. `ticketFor` rounds down to the second, so a ticket
  // for 1500 seconds really has 1499.6 left.
  vi.useFakeTimers({ now: 1_700_000_000_400 });
  for (const level of ['info', 'error', 'debug', 'warn'] as const) {
    vi.spyOn(logger, level).mockImplementation(() => {});
  }
});
afterEach(() => void vi.useRealTimers());

/** A guest at the door of a room, and the service's side of the waiting connection. */
function comeToRoom(settings: object = {}, answer: object = { data: { token: 'waiting' } }) {
  const room = observable({
    id: 'room',
    spaceId: 'space',
    roomAlias: null as string | null,
    parentRoomId: null,
    roleInRoom: RoomRole.Guest,
    waitingRoomAudience: 'all',
    isBreakoutRoom: false,
    isWebinar: false,
    ...settings,
  });
  const joinCall = vi.fn(async () => {});
  const reloadRoomInfo = vi.fn(async () => {});
  const identity = { username: 'Anna' };
  const waitingRoom = new WaitingRoom(
    Object.assign(room, { joinCall, reloadRoomInfo }) as never,
    { participantInfo: identity, deviceStore: { joinWithDevicesOff: vi.fn() } } as never,
  );
  // The alias turns from null to a name only once the waiting room exists, so it arrives as a
  // change of the observable room and not as a starting value.
  runInAction(() => (room.roomAlias = 'demo'));

  let connection: ConnectOptions | undefined;
  vi.spyOn(pelQuintApiClient.room, 'getWaitingRoomUserJoinToken').mockResolvedValue(answer as never);
  // Keeps the handlers for the test and reports the line as connected at once. Tests that need a
  // slow or failing connection replace this mock after calling `comeToRoom`, which would otherwise
  // overwrite theirs.
  vi.spyOn(CentrifugeConnection.prototype, 'connect').mockImplementation(async (options) => {
    connection = options;
    options.connectedEventsHandler?.({ client: 'c', transport: 'websocket' });
    return undefined as never;
  });
  // Before `connect` has been called there are no handlers, and this throws.
  const tell = (event: string, payload?: object | null) =>
    connection!.publicationEventsHandler!({ data: { event, payload }, channel: 'waiting' });
  return {
    room,
    waitingRoom,
    joinCall,
    reloadRoomInfo,
    identity,
    tell,
    lose: () => connection!.disconnectedEventsHandler!({} as never),
    /** No timer runs while the computer sleeps. */
    sleep(minutes: number) {
      // Setting the time moves the clock without firing the timers that fall due in between. The
      // two handlers then act out the line coming back after the computer wakes.
      vi.setSystemTime(Date.now() + minutes * 60_000);
      connection!.connectingEventsHandler!({} as never);
      connection!.connectedEventsHandler!({} as never);
    },
  };
}

/**
 * Has the three parts of a JSON Web Token, of which only the middle one has content: `exp`, the
 * expiry in whole seconds since 1970.
 */
const ticketFor = (seconds: number) => `x.${btoa(JSON.stringify({ exp: Math.floor(Date.now() / 1000) + seconds }))}.x`;

// Waiting depends on the audience setting, the role and the kind of room: with the same settings a
// guest waits and a speaker does not.
test.each([
  ['a guest waits', {}, RoomRole.Guest, true],
  ['nobody waits for "everybody"', { waitingRoomAudience: 'everybody' }, RoomRole.Guest, false],
  ['a speaker goes in', {}, RoomRole.Speaker, false],
  ['a breakout room has no door of its own', { isBreakoutRoom: true, parentRoomId: 'main' }, RoomRole.User, false],
])('%s', (_, settings, role, mustWait) => {
  const { waitingRoom } = comeToRoom({ ...settings, roleInRoom: role });
  waitingRoom.setInitialJoinApproval(role);
  expect([waitingRoom.isJoinApprovalNeeded, waitingRoom.hasLetIn]).toEqual([mustWait, false]);
  // It may be from a time when they had to wait.
  waitingRoom.setTicket('ticket');
  // A ticket counts as being let in only for somebody who has to wait; for the others it changes
  // nothing.
  expect(waitingRoom.hasLetIn).toBe(mustWait);
});

// The limit lies between these two: a ticket with 1499.6 seconds left no longer spares its holder
// the wait, one with 1500.6 does.
test.each([
  [1500, true],
  [1501, false],
])('with a stored ticket for %i more seconds waiting is %s', (seconds, mustWait) => {
  // The key ends in the room's id, and the ticket is stored as JSON, so in quotes.
  stored.set('waiting-room-ticket-room', JSON.stringify(ticketFor(seconds)));
  const { waitingRoom } = comeToRoom();
  waitingRoom.setInitialJoinApproval(RoomRole.Guest);
  expect(waitingRoom.isJoinApprovalNeeded).toBe(mustWait);
});

test('whoever is let in joins with the ticket, and a refused ticket is forgotten', async () => {
  const { waitingRoom, joinCall, identity, tell } = comeToRoom();
  await waitingRoom.requestApproval('Anna');
  // Neither message may lead in: the first brings no ticket, and the second leaves the audience
  // that has to wait as it was.
  tell('waitroomJoinRoom', {});
  tell('roomUpdated', { waitingRoomAudience: 'all' });
  expect(joinCall).not.toHaveBeenCalled();

  const ticket = ticketFor(3600);
  tell('waitroomJoinRoom', { ticket });
  expect(joinCall).toHaveBeenCalledExactlyOnceWith(identity);
  expect([waitingRoom.ticket, waitingRoom.getTicketFromLS()]).toEqual([ticket, ticket]);
  // Coming to the door again with the ticket needs no second approval.
  waitingRoom.setInitialJoinApproval(RoomRole.Guest);
  expect(waitingRoom.isJoinApprovalNeeded).toBe(false);

  const refusal = Object.assign(new Error(), {
    isAxiosError: true,
    response: { data: { code: 'waitroom_invalid_ticket' } },
  });
  // The array is filled from left to right, so the unknown error is handled first and must leave
  // the ticket to the refusal. Only the refusal is reported as handled; it clears the ticket in
  // memory and in storage and puts the guest back to needing approval.
  expect([waitingRoom.handleJoinError(new Error()), waitingRoom.handleJoinError(refusal)]).toEqual([false, true]);
  expect([waitingRoom.ticket, stored.size, waitingRoom.joinApproval]).toEqual([null, 0, 'NeedApprove']);
});

// An absence of nine minutes still joins by itself and one of eleven does not, unless the person
// has been back for three seconds when the decision comes, or the room is a webinar.
test.each([
  ['during eleven minutes of sleep finds the form, and one press leads in', 11, 0, {}, false],
  ['during nine minutes of sleep joins', 9, 0, {}, true],
  ['soon after a long sleep joins', 11, 3, {}, true],
  ['to a webinar during a long sleep joins', 11, 0, { isWebinar: true }, true],
])('who is let in %s', async (_, minutes, secondsAwake, settings, joinsAtOnce) => {
  const { waitingRoom, joinCall, sleep, tell } = comeToRoom(settings);
  await waitingRoom.requestApproval('Anna');
  await vi.advanceTimersByTimeAsync(60_000);
  sleep(minutes);
  await vi.advanceTimersByTimeAsync(secondsAwake * 1000);
  tell('waitroomJoinRoom', { ticket: ticketFor(3600) });
  // A webinar spreads its joins over 5.75 seconds, so by now a join that was due has happened.
  await vi.advanceTimersByTimeAsync(5750);
  expect([joinCall.mock.calls.length === 1, waitingRoom.isWaiting]).toEqual([joinsAtOnce, joinsAtOnce]);
  // Even where nobody joined at once the ticket was kept, so the next attempt goes in without
  // asking.
  waitingRoom.setInitialJoinApproval(RoomRole.Guest);
  expect(waitingRoom.isJoinApprovalNeeded).toBe(false);
});

/** What becomes of each look at the room since: an answer after some seconds, or none. */
test.each<[string, number, (number | 'lost')[], string | undefined, boolean]>([
  ['for nine minutes joins', 9, [1], undefined, true],
  ['for an hour finds the form, however late the answer', 60, [5], undefined, false],
  ['for an hour finds the form, also after a lost answer', 60, ['lost', 1], undefined, false],
  ['and is refused stays outside', 9, [1], 'waitroomExitWait', false],
])('who is away when the waiting room is turned off %s', async (_, minutes, answers, decision, joins) => {
  const { room, waitingRoom, joinCall, reloadRoomInfo, sleep, tell } = comeToRoom();
  waitingRoom.setInitialJoinApproval(RoomRole.Guest);
  await waitingRoom.requestApproval('Anna');
  await vi.advanceTimersByTimeAsync(60_000);
  // A minute with a standing line gives no reason to look at the room again; coming back from
  // sleep does.
  expect(reloadRoomInfo).not.toHaveBeenCalled();
  for (const [index, seconds] of answers.entries()) {
    // The answer has to be prepared before `sleep`, because the line coming back is what asks for
    // it. With 5 seconds the audience changes only that long after the waking.
    reloadRoomInfo.mockImplementationOnce(async () => {
      if (seconds === 'lost') throw new Error('No answer');
      await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
      runInAction(() => (room.waitingRoomAudience = 'nobody'));
    });
    // Only the first round is a real absence. After a lost answer the line comes back once more
    // with no time passed, and the hour away must still count.
    sleep(index ? 0 : minutes);
    // The refusal arrives while the look at the room is still under way, so the later news that
    // nobody has to wait must not lead in.
    if (decision) tell(decision);
    await vi.advanceTimersByTimeAsync(10_000);
  }
  expect([joinCall.mock.calls.length, waitingRoom.isUndecided]).toEqual([joins ? 1 : 0, false]);
  // The name stays given for those who joined or were refused; the others find the form again.
  expect(waitingRoom.hasUsernameToJoinRoom).toBe(joins || Boolean(decision));
});

// The refusal comes after the line was lost and has to replace the connection error, also when the
// message carries no payload.
test.each([undefined, null])('a refused person sees no connection error, with the payload %s', async (payload) => {
  const { waitingRoom, tell, lose } = comeToRoom();
  await waitingRoom.requestApproval('Anna');
  lose();
  expect(waitingRoom.isConnectionError).toBe(true);
  tell('waitroomExitWait', payload);
  expect([waitingRoom.joinApproval, waitingRoom.isConnectionError]).toEqual([JoinApprovalStatus.Denied, false]);
});

// Each entry is one way for the waiting to end. A `roomUpdated` without an audience lets everybody
// in, whereas one with 'all' keeps guests waiting.
test.each<[string, (door: ReturnType<typeof comeToRoom>) => void]>([
  ['they are let in', ({ tell }) => tell('waitroomJoinRoom', { ticket: ticketFor(3600) })],
  ['everybody may come in', ({ tell }) => tell('roomUpdated', {})],
  ['they are refused', ({ tell }) => tell('waitroomExitWait')],
  ['they go back', ({ waitingRoom }) => waitingRoom.reset()],
  ['their line is gone', ({ lose }) => lose()],
])('who asks to be let in is undecided until %s, whatever happens to the room later', async (_, end) => {
  const door = comeToRoom();
  const { waitingRoom } = door;
  waitingRoom.setInitialJoinApproval(RoomRole.Guest);
  expect(waitingRoom.isUndecided).toBe(false);
  // The press, long before the service answers.
  waitingRoom.setHasUsernameToJoinRoom(true);
  expect(waitingRoom.isUndecided).toBe(true);
  await waitingRoom.requestApproval('Anna');
  expect(waitingRoom.isUndecided).toBe(true);
  end(door);
  expect(waitingRoom.isUndecided).toBe(false);
  // Needing approval again does not bring the undecided state back, since the request has already
  // ended.
  waitingRoom.setJoinApproval(JoinApprovalStatus.NeedApprove);
  expect(waitingRoom.isUndecided).toBe(false);
});

// A plus sign is kept. An address with a space in it, or an empty one, is left out, and the
// request goes ahead with the name alone.
test.each([
  ['anna+news@example.org', 'anna+news@example.org'],
  ['anna news@example.org', undefined],
  ['', undefined],
])('who comes with the address %j asks with %s', async (given, email) => {
  const { waitingRoom } = comeToRoom();
  await waitingRoom.requestApproval('Anna', given);
  const asked = vi.mocked(pelQuintApiClient.room.getWaitingRoomUserJoinToken);
  expect(asked).toHaveBeenLastCalledWith({ spaceId: 'space', roomId: 'room', name: 'Anna', email });
});

test('a line that breaks off once it stood is left to come back by itself', async () => {
  const { waitingRoom } = comeToRoom();
  await waitingRoom.requestApproval('Anna');
  // The line already stands here, so the 7 seconds after which a failed request shows as an error
  // must pass without the connection being given up.
  const giveUp = vi.spyOn(CentrifugeConnection.prototype, 'disconnect');
  await vi.advanceTimersByTimeAsync(7000);
  expect(giveUp).not.toHaveBeenCalled();
});

test.each([
  ['has seven seconds more to be connected', false, [false, true]],
  ['sees no connection error after going back', true, [false, false]],
])('who waits six seconds for the answer to their request %s', async (_, goesBack, expected) => {
  const { waitingRoom } = comeToRoom();
  // The connection never comes about, so only the time limit can end the attempt. For the same
  // reason the request below is not awaited.
  vi.mocked(CentrifugeConnection.prototype.connect).mockReturnValue(new Promise(() => {}));
  vi.mocked(pelQuintApiClient.room.getWaitingRoomUserJoinToken).mockImplementation(
    () => new Promise((resolve) => setTimeout(() => resolve({ data: { token: 'waiting' } } as never), 6000)),
  );
  void waitingRoom.requestApproval('Anna');
  if (goesBack) waitingRoom.reset();
  const errorAfter = async (milliseconds: number) => {
    await vi.advanceTimersByTimeAsync(milliseconds);
    return waitingRoom.isConnectionError;
  };
  // The 7 seconds count from the service's answer and not from the press: 6 + 7 = 13, so there is
  // no error at 12.9 seconds and one at 13.1. After going back there is none at either time.
  expect([await errorAfter(12_900), await errorAfter(200)]).toEqual(expected);
});

test('who goes back while the connection is being made sees no connection error', async () => {
  const { waitingRoom } = comeToRoom();
  // Going back in the middle of connecting makes this failure belong to an attempt that was
  // already given up, so it must not show.
  vi.mocked(CentrifugeConnection.prototype.connect).mockImplementation(async () => {
    waitingRoom.reset();
    throw new Error('The connection was given up before it was made');
  });
  await waitingRoom.requestApproval('Anna');
  expect(waitingRoom.isConnectionError).toBe(false);
});

test('fifty who are let into a webinar together join one after another within 5.75 s', async () => {
  const random = vi.spyOn(Math, 'random');
  const audience = Array.from({ length: 50 }, (_, place) => {
    const { waitingRoom, joinCall } = comeToRoom({ isWebinar: true });
    waitingRoom.setJoinApproval(JoinApprovalStatus.Approved);
    // Gives the fifty evenly spaced draws from 0.01 to 0.99. Over 5750 ms that is one join every
    // 115 ms, so ten more in each step of 1150 ms below. The draw has to be set before
    // `startJoinCall`, and the real `Math.random` returns only when all have started.
    random.mockReturnValue((place + 0.5) / 50);
    void waitingRoom.startJoinCall();
    return joinCall;
  });
  random.mockRestore();

  for (const joined of [10, 20, 30, 40, 50]) {
    await vi.advanceTimersByTimeAsync(1150);
    expect(audience.filter(({ mock }) => mock.calls.length === 1)).toHaveLength(joined);
  }
});

test('who goes back while a webinar lets its audience in stays outside', async () => {
  const { waitingRoom, joinCall, tell } = comeToRoom({ isWebinar: true });
  await waitingRoom.requestApproval('Anna');
  // Everybody may come in now, but in a webinar the join is put off, which leaves time to go back.
  // The 5.75 seconds below cover the longest delay.
  tell('roomUpdated', {});
  waitingRoom.reset();
  await vi.advanceTimersByTimeAsync(5750);
  expect(joinCall).not.toHaveBeenCalled();
});

// Both failures come as an answer with an `error` in it, not as a rejected call. Status 400 puts
// the guest back at the form with the address marked as invalid; with 500 the name stays given and
// the connection error appears.
test.each([
  ['an address that the service refuses is asked for again', 400, [false, true, false]],
  ['any other failure shows after 7 seconds', 500, [true, false, true]],
])('%s', async (_, status, expected) => {
  const { waitingRoom } = comeToRoom({}, { error: 'failed', errorDetails: { status } });
  await waitingRoom.requestApproval('Anna', 'anna@example.org');
  await vi.advanceTimersByTimeAsync(7000);
  const { hasUsernameToJoinRoom, hasInvalidJoinEmail, isConnectionError } = waitingRoom;
  expect([hasUsernameToJoinRoom, hasInvalidJoinEmail, isConnectionError]).toEqual(expected);
});
