/*
 * Drives a real ChatStore with a token service under the tests' control, and checks what it then
 * exposes, logs and sends to telemetry. A fresh store is built before each test; init() begins an
 * attempt, report() speaks for the chat package through handleChatEvent, and warnings() and sent()
 * read back what the spies recorded. Tokens are numbered by request, so a test can tell which
 * fetch won. The logger, telemetry and host bus are shared by all tests, hence the clearing before
 * and the disposing after each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ChatBusEvent, type ChannelState, type ChatEventRecord } from '#chat/boundary.ts';
import { logger } from '../Telemetry/logger.ts';
import { TelemetryCollector } from '../Telemetry/TelemetryCollector.ts';
import { toErrorReason } from './ChatJoinAttemptTracker.ts';
import { ChatStore } from './ChatStore.ts';
import { hostEventBus } from './hostEventBus.ts';

/**
 * Vitest lifts vi.mock above the imports, so the function its factory uses has to be hoisted too,
 * or it would not exist yet when ChatStore loads the client.
 */
const getToken = vi.hoisted(() => vi.fn<() => Promise<object>>());
vi.mock('../Api/PelQuintApiClient.ts', () => ({ pelQuintApiClient: { user: { getOrCreateRoomChatToken: getToken } } }));

let chat: ChatStore;
const onReady = vi.fn();
const onError = vi.fn();
const warn = vi.spyOn(logger, 'warn').mockImplementation(() => {});
vi.spyOn(logger, 'error').mockImplementation(() => {});
const pushEvent = vi.spyOn(TelemetryCollector, 'pushEvent');

beforeEach(() => {
  // Date stands still as well until a test advances it, which is why the load below takes exactly
  // '0'.
  vi.useFakeTimers();
  // Clears the recorded calls but keeps the silent logger; getToken gets its implementation anew
  // below, since a test may have replaced it.
  vi.clearAllMocks();
  vi.stubGlobal('location', new URL('https://app.example/room/demo'));
  // The running call is already counted, so the first request yields "token 1" and the second
  // "token 2".
  getToken.mockImplementation(async () => ({ userToken: `token ${getToken.mock.calls.length}` }));
  const rootStore = { uiStore: { venue: null } };
  const room = { id: 'R', roomAlias: 'demo', myPeer: { peerId: 'me', name: 'Anna', appData: {} }, rootStore };
  const participant = { id: 'me', name: 'Anna', clientUniqueId: 'C' };
  chat = new ChatStore(room as never, {} as never, participant as never, {} as never);
});

afterEach(() => {
  // Takes the store off both buses. Otherwise stores of earlier tests would go on hearing events
  // that later tests emit.
  chat.dispose();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const init = () => chat.init({ timeoutInMs: 20_000, onReady, onError });
const warnings = () => warn.mock.calls.map(([message]) => message);
const sent = (name: string) => pushEvent.mock.calls.filter(([event]) => event === name).map(([, fields]) => fields);
/** As the package reports them: with the attempt that it got and the number of its join. */
const report = (event: string, joinGeneration: number, data = {}) => {
  const chatJoinAttemptId = chat.joinAttemptTracker.getCurrentAttemptId();
  // The extra data is spread last, so a test can overwrite the attempt id and pose as another
  // attempt.
  chat.handleChatEvent({ event, data: { chatJoinAttemptId, joinGeneration, ...data } } as ChatEventRecord);
};

test('two events tell of one success, which stays whatever comes later', async () => {
  await init();
  report('ChatIsReady', 1);
  report('ChatJoinCompleted', 1);
  expect([chat.isChatReady, warnings(), sent('chat_loaded')]).toEqual([true, [], [{ duration: '0', success: 'true' }]]);

  // The attempt has succeeded, so the handler warns and returns before it gets to fail().
  chat.handleChatEvent({ event: 'ChatError', data: { message: 'x', severity: 'critical' } } as never);
  report('ChatIsReady', 2);
  expect(warnings()).toEqual([
    'Chat join: runtime error ignored after ready',
    'Chat join: duplicate completion event ignored',
  ]);
  // Returns at once because isReady is set: no reset, no second token request. The 20 seconds that
  // follow would bring out a join timeout that was still running.
  await init();
  await vi.advanceTimersByTimeAsync(20_000);
  expect([chat.isChatReady, chat.chatUserToken]).toEqual([true, 'token 1']);
  expect([onReady, onError, getToken].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 1]);
});

// Each row gives what happens after init(), then the stage and the reason that telemetry must
// receive for it.
test.each([
  ['nobody reports anything for 20 seconds', () => vi.advanceTimersByTimeAsync(20_000), 'chat_init_wait', 'timeout'],
  ['a step fails', () => report('ChatInitError', 1, { step: 'get_initial', code: 'x' }), 'get_initial', 'x'],
])('the attempt fails when %s', async (_, happen, stage, reason) => {
  await init();
  await happen();
  expect([chat.hasError, onError.mock.calls.length]).toEqual([true, 1]);
  expect(sent('chat_join_fail')).toEqual([{ stage, reason }]);
  report('ChatIsReady', 1);
  // Looks at isReady itself, because isChatReady is false anyway once hasError is set.
  expect(chat.isReady).toBe(false);
});

test('without a token the attempt fails with what the service says', async () => {
  // The request resolves here; fetchRoomToken turns the error field into an exception, and init()
  // hands its message on as the reason.
  getToken.mockResolvedValue({ error: 'no_permission' });
  await init();
  const reason = 'Failed to get chat token in room: no_permission';
  expect(sent('chat_join_fail')).toEqual([{ stage: 'token_fetch', reason }]);
});

test('what an earlier join or attempt still reports changes nothing and is logged once', async () => {
  await init();
  const log = {
    level: 'info',
    message: 'Joined',
    meta: { from_chat_sdk: true, case: 'chat_join', step: 'get_initial' },
  };
  // Only meta reaches the tracker from a join log, so generation 3 counts here and the 0 outside
  // it does not. From then on, generation 2 is an earlier join.
  report('ChatLog', 0, { ...log, meta: { ...log.meta, joinGeneration: 3, result: 'success' } });
  report('ChatInitError', 2, { step: 'get_initial' });
  report('ChatInitError', 2, { step: 'get_initial' });
  report('ChatInitError', 3, { step: 'get_initial', chatJoinAttemptId: 'another' });
  // Three errors but two warnings: the repeated one of generation 2 is logged once, and the one of
  // another attempt is logged separately although its generation is current.
  expect(warnings()).toEqual(Array(2).fill('Chat join: stale ChatInitError ignored'));
  expect(chat.hasError).toBe(false);
});

test('a changed role brings a new token: once it can be had, and only the newest one', async () => {
  const change = (participantId = 'me') => chat.handleUpdateTemporaryRoleForParticipant({ payload: { participantId } });
  // Not awaited, so the first change arrives while chatUserToken is still null. It is only
  // remembered, and init() fetches "token 2" after it has set "token 1".
  const starting = init();
  await change();
  await change('somebody else');
  await starting;
  expect(chat.chatUserToken).toBe('token 2');

  const answers: ((answer: object) => void)[] = [];
  getToken.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  // Both calls run up to their request before either is answered, so answers holds two entries
  // here. The second has the higher tokenRefreshSeq; the older answer, arriving last, no longer
  // matches it and is dropped.
  const changes = [change(), change()];
  answers[1]!({ userToken: 'newest' });
  answers[0]!({ userToken: 'older' });
  await Promise.all(changes);
  expect(chat.chatUserToken).toBe('newest');
});

test.each([
  ['a guest keeps the name that a moderator gave them', false, 'Max B.'],
  ['an account keeps its own name', true, 'Max'],
])('after a new role %s', async (_, isUser, displayName) => {
  Object.assign(chat.authStore, { isUser });
  Object.assign(chat.room.myPeer!, { name: 'Max B.', appData: { originalName: 'Max' } });
  await init();
  await chat.refreshChatUserTokenAfterRoleChange();
  // Only the last call counts: init() has already asked for a token under the participant's name,
  // Anna.
  expect(getToken).toHaveBeenLastCalledWith(expect.objectContaining({ displayName }));
});

test('what is read in the window of the chat does not count here', async () => {
  await init();
  const count = (unread: number) => {
    hostEventBus.emit(ChatBusEvent.UpdateUnreadMsgCount, { count: unread });
    return chat.chatUnreadMsgsCount;
  };
  expect(count(3)).toBe(3);
  chat.chatNewWindow = {} as Window;
  // With a separate window open, 7 is ignored and the count stays at 3, but 0 still gets through
  // and clears it.
  expect([count(7), count(0)]).toEqual([3, 0]);
  // The bare object has none of a window's methods, so it goes before afterEach closes the chat.
  chat.chatNewWindow = null;
});

test.each([
  ['while the rules of the room are not known', undefined, [false, false]],
  ['where everybody may', { moderatorStartsDirectsOnly: false }, [true, true]],
  ['where only moderators may', { moderatorStartsDirectsOnly: true }, [false, true]],
])('who may begin a talk of two %s', (_, settings, expected) => {
  // The results come in the order of this array: first for an ordinary participant, then for a
  // moderator.
  const mayBegin = [false, true].map((isModerator) => {
    chat.setChatChannelStateGetter(() => ({ settings: settings as ChannelState['settings'], isModerator }));
    chat.updateIsDirectMessageActivateInChat();
    return chat.isDirectMessageActivateInChat;
  });
  expect(mayBegin).toEqual(expected);
});

test('a menu that was opened while the chat joined offers a talk of two once it has', async () => {
  await init();
  // Has to follow init(), whose reset drops any getter set earlier.
  chat.setChatChannelStateGetter(() => ({ settings: {}, isModerator: false }));
  report('ChatJoinCompleted', 1);
  expect(chat.isDirectMessageActivateInChat).toBe(true);
  // Setting the new token withdraws the offer until the chat has joined with it. The completion of
  // join 2 restores it, although the attempt itself had already succeeded.
  await chat.refreshChatUserTokenAfterRoleChange();
  expect(chat.isDirectMessageActivateInChat).toBe(false);
  report('ChatJoinCompleted', 2);
  expect(chat.isDirectMessageActivateInChat).toBe(true);
});

/**
 * Every line comes in at level 'error', so whatever ends up at debug was lowered by the handler.
 */
const log = (message: string, meta: object) =>
  chat.handleChatEvent({ event: 'ChatLog', data: { level: 'error', message, meta } } as never);

test('a log line of the chat is as severe as what it tells', () => {
  const debug = vi.spyOn(logger, 'debug');
  log('Failed to fetch messages', { error: { status: 400 } });
  log('Lost', { case: 'chat centrifuge error handler' });
  log('Failed to fetch messages', { error: { status: 500 } });
  log('Broken', { case: 'handleInitError', errorInfo: { severity: 'critical' } });
  // The status 400 and the centrifuge case go to debug; the status 500 and the critical init error
  // stay errors.
  expect([debug.mock.calls.length, vi.mocked(logger.error).mock.calls.length]).toEqual([2, 2]);
});

// Empty text counts as no reason, in a string as in an Error, and a reason field wins over a
// message.
test.each([
  ['', 'fallback'],
  [new Error('lost'), 'lost'],
  [new Error(''), 'fallback'],
  [{ code: 'refused' }, 'refused'],
  [{ message: 'no', reason: 'why' }, 'why'],
  [undefined, 'fallback'],
])('the reason of %s is "%s"', (value, reason) => expect(toErrorReason(value, 'fallback')).toBe(reason));
