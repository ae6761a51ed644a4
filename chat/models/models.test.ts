/*
 * Plays scenes through the one `chatRoot` of the page and checks the outcome: the list of a
 * channel, its counts, the text left in the input, the route. Messages enter through the event
 * bus, the socket queue or the channel itself, and spies on `chatHttp.send` or `axios.request`
 * play the back end. Time stands still at `start` until a test moves it. Before each test
 * `root.init()` renews the parts but keeps the memories, `historyEnd` and the reset counter, so
 * that state carries over from one test to the next.
 */
import axios, { AxiosError } from 'axios';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { chatHttp } from '../api/ChatHttp.ts';
import { fetchMessagesBefore } from '../api/messages.ts';
import type { Composer } from '../drafts/Composer.ts';
import { handlePublication } from '../realtime/publications.ts';
import { takeChatPopupHandoff, writeChatPopupHandoff } from '../start/popupHandoff.ts';
import { type ChannelRecord, type ChannelSettings, ChannelType } from './records.ts';
import { chatRoot as root } from './Root.ts';

const hour = 60 * 60 * 1000;
const start = Date.parse('2030-01-01T12:00:00Z');
const at = (time: number) => new Date(time).toISOString();
const room: ChannelRecord = { id: 7, name: 'Room', type: ChannelType.Public, externalId: 'room', messages: [] };

beforeEach(() => {
  // The fake clock has to come first: `init` starts an interval for the present day, which would
  // otherwise run on real time.
  vi.useFakeTimers({ now: start });
  root.init();
  root.chat.addChannels([room]);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});
const channel = () => root.chat.channels.get('7')!;
/** What people have left in a channel outlives a new start. */
const composerOf = (id: number) => {
  // Memories are kept under user and channel, such as "4/7", and outlast `init`. A test that takes
  // a user id of its own therefore gets a composer that no other test has written in.
  root.auth.setMe({ id, displayName: 'Anna' });
  root.chat.addChannels([room]);
  return channel().memory.composer;
};
const write = (id: number, userId: number, time = start) => ({ id, userId, text: 'Hi', createdAt: at(time) });

test('a replay hides what it has not come to, and nothing that people write now or to one another', () => {
  root.chat.addChannels([{ ...room, id: 8, type: ChannelType.Direct }]);
  const written = [1, 2, 3].map((id) => ({ id: `${id}`, text: `${id}`, createdAt: at(start + id * hour) }));
  eventBus.post('chat.messages', written);
  channel().addMessages([{ id: 9, text: 'live', createdAt: at(start + 4 * hour) }]);
  const texts = () => channel().sortedMessages.map(({ text }) => text);

  // Of the recorded messages, 1 and 2 are shown, the one exactly at two hours included, and 3 is
  // hidden. The live one at four hours stays, because the time line holds back recorded messages
  // only. The count is still 4, as it includes the hidden one.
  eventBus.post('chat.setTimeLine', start + 2 * hour);
  expect([texts(), channel().messagesCount]).toEqual([['1', '2', 'live'], 4]);
  eventBus.post('chat.setTimeLine', -1);
  expect(texts()).toEqual(['1', '2', '3', 'live']);
  // The recorded messages name no channel. The public one took them, the conversation of two did
  // not.
  expect(root.chat.channels.get('8')!.messagesCount).toBe(0);
});

test.each([
  ['the last page has come', async () => []],
  ['older ones are refused', () => Promise.reject(new AxiosError('', '', undefined, null, { status: 403 } as never))],
])('recorded messages wait for those that people wrote before, until %s', async (_, answerLast) => {
  const send = vi.spyOn(chatHttp, 'send');
  const texts = () => channel().sortedMessages.map(({ text }) => text);
  root.chat.addChannels([{ ...room, messages: [{ ...write(20, 4, start + 4 * hour), text: 'live' }] }]);
  eventBus.post(
    'chat.messages',
    [1, 3, 5].map((id) => ({ ...write(id, 4, start + id * hour), text: `${id}` })),
  );
  // The oldest message loaded so far is from hour four. Number 5 is later and can be shown; 1 and
  // 3 are earlier and wait, since older pages might still put something between them.
  expect(texts()).toEqual(['live', '5']);

  send.mockResolvedValueOnce([{ ...write(10, 4, start + 2 * hour), text: 'older' }]);
  await fetchMessagesBefore(root, '7', 20);
  // The page reaches back to hour two, which frees 3 from hour three. Number 1 from hour one still
  // waits.
  expect(texts()).toEqual(['older', '3', 'live', '5']);
  // An empty page and a refusal with 403 both mean that nothing older will come, so 1 takes its
  // place at the top.
  send.mockImplementationOnce(answerLast);
  await fetchMessagesBefore(root, '7', 10);
  expect(texts()).toEqual(['1', 'older', '3', 'live', '5']);
});

test('when all messages are deleted, those of a recorded event stay, also the ones that are still to come', () => {
  root.chat.addChannels([{ ...room, messages: [write(9, 4, start + 4 * hour)] }]);
  eventBus.post('chat.messages', [write(1, 4, start + hour), write(2, 4, start + 3 * hour)]);
  eventBus.post('chat.setTimeLine', start + 2 * hour);
  channel().cleanAllMessages();
  const shown = () => channel().sortedMessages.map(({ id }) => id);
  // The live message 9 is gone. Number 2 was not deleted: it lies at hour three, and the time line
  // stands at hour two.
  expect(shown()).toEqual([1]);
  eventBus.post('chat.setTimeLine', -1);
  expect(shown()).toEqual([1, 2]);
});

test('of a recorded event nothing is unread, and who has wound it on misses nothing that people write now', () => {
  root.endHistory();
  eventBus.post('chat.messages', [write(1, 4, start + hour), write(2, 4, start + 3 * hour)]);
  channel().markRead();
  // By its time, one second after `start`, this message is older than both recorded ones. If
  // reading had moved the mark to the newest message shown, at hour three, it would wrongly count
  // as read.
  channel().addMessages([write(9, 4, start + 1000)]);
  expect(channel().unreadMessagesCount).toBe(1);
  // Taking away a recorded message must not lower the count, since it was never part of it.
  channel().deleteMessages([2]);
  expect(channel().unreadMessagesCount).toBe(1);
});

test('on a computer whose clock is ahead, what comes after the last look is unread', () => {
  channel().addMessages([write(1, 4)]);
  // Has an effect only while `historyEnd` is still infinite. After an earlier call in the same run
  // it changes nothing, and the result here is the same either way.
  root.endHistory();
  vi.setSystemTime(start + hour);
  channel().markRead();
  // Number 2 is one second younger than the last message read, yet almost an hour behind the clock
  // of the page. It counts as unread only if the mark comes from the messages and not from that
  // clock. Number 1 comes a second time and is not counted again.
  channel().addMessages([write(1, 4), write(2, 4, start + 1000)]);
  expect(channel().unreadMessagesCount).toBe(1);
});

test('another file takes over a caption, but not that of a file on its way', () => {
  // The answer never comes, so the file stays on its way to the end of the test, and `submit` must
  // not be awaited.
  vi.spyOn(chatHttp, 'send').mockReturnValue(new Promise(() => {}));
  const { composer } = channel().memory;
  const choose = (name: string) => composer.setFile(new File(['The minutes'], name));
  composer.setText('As promised');
  choose('plan.txt');
  choose('minutes.txt');
  expect(composer.text).toBe('As promised');
  void composer.submit(vi.fn());
  expect(composer.isSendingFile).toBe(true);
  choose('picture.png');
  // The new file starts with an empty caption, and the one message in the channel is the draft
  // that is still being sent.
  expect([composer.text, channel().messagesCount]).toEqual(['', 1]);
});

test.each([
  ['on its way goes to nobody, also after a new start of the chat', 10, ['As promised', 'draft-canceled']],
  ['that has gone out whole arrives with its caption', 11, ['', 'draft-uploaded']],
])('a file %s when it is taken from the input', (_, loaded, expected) => {
  vi.spyOn(chatHttp, 'send').mockReturnValue(new Promise(() => {}));
  // Taken before the new start, to show that the old draft and the composer still work together
  // after it.
  const { drafts, memory } = channel();
  const { composer } = memory;
  composer.setText('As promised');
  composer.setFile(new File(['The minutes'], 'minutes.txt'));
  void composer.submit(vi.fn());
  const draft = drafts.getDraft(String(channel().sortedMessages[0]!.id))!;
  // "The minutes" has 11 bytes. With 10 of them out the upload can still be called off, and the
  // caption returns to the input; with 11 the back end has the whole file, so the message counts
  // as sent and the input stays empty.
  draft.attachments[0]!.handleUploadProgress({ loaded, total: 11 });
  root.init();
  root.chat.addChannels([room]);
  composer.removeFile();
  expect([composer.text, draft.status]).toEqual(expected);
  expect([composer.file, composer.isSendingFile]).toEqual([null, false]);
});

test.each([
  ['has arrived all the same', true, ['', []]],
  ['has not arrived', false, ['Yes', ['sendingError']]],
])('a text whose answer never comes %s', async (_, hasArrived, expected) => {
  const composer = composerOf(4);
  // An equal text from before the sending must not pass for the arrival of the new one.
  channel().addMessages([{ ...write(1, 4), text: 'Yes' }]);
  vi.spyOn(chatHttp, 'send').mockImplementation(async () => {
    // The message is queued before the request fails, as when the socket is quicker than the
    // answer. From user 4 it proves the arrival; the same text from user 5 proves nothing, so
    // "Yes" returns to the input with a notice.
    const message = { ...write(2, hasArrived ? 4 : 5), text: 'Yes' };
    root.socket.queueMessage({ channelId: '7', message });
    throw new Error('Network Error');
  });
  const notices: string[] = [];
  composer.setText('Yes');
  await composer.submit((notice) => notices.push(notice));
  expect([composer.text, notices]).toEqual(expected);
});

test('in slow mode the second of two equal texts stays in the input when the answer to the first is lost', async () => {
  const composer = composerOf(8);
  channel().setSettings({ slowModeInSecs: 5 } as ChannelSettings);
  vi.spyOn(chatHttp, 'send').mockImplementation(async () => {
    root.socket.queueMessage({ channelId: '7', message: { ...write(1, 8), text: 'Yes' } });
    throw new Error('Network Error');
  });
  // Both texts are submitted without waiting for the first. Message 1 equals either of them but
  // can vouch for only one, so the other has to stay.
  const written = ['Yes', 'Yes'].map((text) => {
    composer.setText(text);
    return composer.submit(vi.fn());
  });
  await Promise.all(written);
  expect(composer.text).toBe('Yes');
});

test.each<[string, (composer: Composer) => void, string]>([
  ['leaves the input', () => {}, 'Two'],
  ['stays there when something was changed', (composer) => composer.setText('One, Two'), 'One, Two'],
  ['stays there beside a file', (composer) => composer.setFile(new File(['noon'], 'plan.txt')), 'One\nTwo'],
])('a text that was not sent, and arrives after all, %s', async (_, change, expected) => {
  const said = (id: number) => ({ ...write(id, 7), text: 'One' });
  // Only the first "One" gets an answer. The second "One" and "Two" fail and return to the input,
  // joined by a line break.
  vi.spyOn(chatHttp, 'send').mockResolvedValueOnce(said(1)).mockRejectedValue(new Error('Network Error'));
  const composer = composerOf(7);
  const written = ['One', 'One', 'Two'].map((text) => {
    composer.setText(text);
    return composer.submit(vi.fn());
  });
  await Promise.all(written);
  // Message 1 already answers for the first "One". Coming again, it must not take the second one
  // out of the input.
  channel().addMessages([said(1)]);
  expect(composer.text).toBe('One\nTwo');
  change(composer);
  // This is the second "One" arriving late. Its line is removed only from an input that is just as
  // the failure left it; after an edit or beside a file the text belongs to the user and is kept
  // whole.
  channel().addMessages([said(2)]);
  expect(composer.text).toBe(expected);
});

test('a file that seemed lost leaves the input with its caption when it arrives after all', async () => {
  vi.spyOn(chatHttp, 'send').mockRejectedValue(new Error('Network Error'));
  const { composer } = channel().memory;
  composer.setText('As promised');
  composer.setFile(new File(['The minutes'], 'minutes.txt'));
  await composer.submit(vi.fn());
  expect([composer.text, composer.file?.name]).toEqual(['As promised', 'minutes.txt']);
  // The failed draft is still the last message of the channel. Its id, coming back as `randomId`,
  // ties the late message to the file in the input.
  channel().addMessages([{ ...write(1, 4), randomId: String(channel().lastMessage!.id) }]);
  expect([composer.text, composer.file]).toEqual(['', null]);
});

test('on a line that stalls what was written stands in the input again, in its order', async () => {
  // Rejects when the request's own time limit runs out on the fake clock. A request without a
  // limit would never settle, and the texts would not come back.
  vi.spyOn(axios, 'request').mockImplementation(
    ({ timeout }) => new Promise((_, reject) => timeout && setTimeout(reject, timeout)),
  );
  const composer = composerOf(6);
  const notify = vi.fn();
  for (const text of ['one', 'two', 'three']) {
    composer.setText(text);
    void composer.submit(notify);
  }
  composer.setText('half');
  // The async variant lets promise callbacks run between the timers, which the requests that
  // follow a failed one need.
  await vi.advanceTimersByTimeAsync(25_000);
  // What was being typed meanwhile stays last, and three failures lead to a single notice.
  expect(composer.text).toBe('one\ntwo\nthree\nhalf');
  expect(notify.mock.calls).toEqual([['sendingError']]);
});

test('unknown authors are asked for together, and every message of theirs gets the name', async () => {
  const send = vi.spyOn(chatHttp, 'send').mockResolvedValue([{ id: 4, displayName: 'Anna' }]);
  channel().addMessages([write(1, 4), write(2, 5), write(3, 4)]);
  const names = () => channel().sortedMessages.map(({ user }) => user?.displayName);

  // No timer has run yet, so the request is still being collected and the names are placeholders.
  expect(names()).toEqual(['Loading...', 'Loading...', 'Loading...']);
  await vi.advanceTimersByTimeAsync(100);
  expect(send).toHaveBeenCalledOnce();
  // Three messages have two authors: 4 is asked for once, and the ids go out as strings.
  expect(send).toHaveBeenCalledWith('POST', 'users/fetch', { data: { ids: ['4', '5'] } });
  // The answer leaves out 5, whose placeholder stays. Both messages of 4 change without being
  // added again.
  expect(names()).toEqual(['Anna', 'Loading...', 'Anna']);
});

test('names without end are cut, and nobody is refused for one', () => {
  const endless = 'A'.repeat(1_000_000);
  root.chat.addUsers([{ id: 4, displayName: endless }]);
  const meta = { event: 'user-changed', data: { oldDisplayName: endless, newDisplayName: endless } };
  channel().addMessages([{ ...write(1, 4), type: 'system', meta }]);
  // The default lets an empty list fail at the expectation below instead of throwing here.
  const [{ user, systemData } = {}] = channel().sortedMessages;
  const names = [user?.displayName, systemData?.oldDisplayName, systemData?.newDisplayName];
  expect(names.map((name) => name?.length)).toEqual([200, 200, 200]);
});

test('a file on its way is shown until the back end has the message', () => {
  const { drafts } = channel();
  const draft = drafts.createDraft('The plan', 'room', 'app');
  // An empty file is turned down with undefined and leaves no attachment in the draft.
  expect(draft.addAttachment(new File([], 'empty.txt'))).toBeUndefined();
  const attachment = draft.addAttachment(new File(['noon'], 'plan.txt'))!;
  drafts.sendDraft(draft.id);
  expect(channel().sortedMessages).toMatchObject([{ id: draft.id, text: 'The plan' }]);

  // The `randomId` makes this message take the place of the draft, so the list holds one entry and
  // not two.
  const message = { id: 1, randomId: draft.id, text: 'The plan', createdAt: at(start) };
  root.socket.queueMessage({ channelId: '7', message });
  vi.advanceTimersByTime(300);
  expect(channel().sortedMessages).toMatchObject([{ id: 1 }]);
  expect(drafts.getDraft(draft.id)).toBeNull();

  attachment.cancelUpload();
  // Progress can still be reported after a cancel. It must neither revive the upload nor set its
  // progress to half.
  attachment.handleUploadProgress({ loaded: 2, total: 4 });
  expect(attachment).toMatchObject({ status: 'draft-canceled', progress: 0 });
});

test.each([
  ['delete-messages', { channelId: 7, ids: [1] }],
  ['clean-channel-messages', { channelId: 7 }],
])('"%s" also takes away what still waits to be shown', (event, payload) => {
  // Queued, but not yet in the channel when the publication arrives. Deleting from the channel
  // alone would let the message appear 300 ms later.
  root.socket.queueMessage({ channelId: '7', message: write(1, 4) });
  handlePublication(root, { channel: 'channel_7', data: { event, payload }, isStale: false });
  vi.advanceTimersByTime(300);
  expect(channel().messagesCount).toBe(0);
});

test('a message that overtakes its channel waits for it', () => {
  // The attempt is never completed, so the join is in flight for the whole test.
  root.beginJoinAttempt(root.createJoinScope('attempt'));
  root.socket.queueMessage({ channelId: '8', message: write(1, 4) });
  // Far longer than the 300 ms in which a message reaches a known channel, so it must be kept and
  // not dropped when its channel is missing.
  vi.advanceTimersByTime(1000);
  root.chat.addChannels([{ ...room, id: 8 }]);
  vi.advanceTimersByTime(300);
  expect(root.chat.channels.get('8')!.messagesCount).toBe(1);
});

// In the first case the history is "users", "channels/7", and dropping the newest leaves the
// channel. In the second nothing is left, and in the third only the sign-in, so both fall back to
// the list of channels.
test.each([
  [['channels/7', 'users'], 'channels/7'],
  [['channels/7'], 'channels'],
  [['login', 'channels/7'], 'channels'],
])('after %j the way back leads to %s', (routes, expected) => {
  for (const route of routes) root.ui.setRoute(route);
  root.ui.back();
  expect(root.ui.route).toBe(expected);
});

test('a failed join is repeated at once, then a second later each time', () => {
  // The counter behind the delays outlasts `init`, so the first wait is 0 only as long as no
  // earlier test has scheduled a reset.
  const waits = [1, 2, 3].map(() => {
    const scope = root.createJoinScope('attempt');
    root.beginJoinAttempt(scope);
    const before = { isFlipped: root.toggleReset, time: Date.now() };
    root.scheduleJoinReset(scope);
    // Returns early, because a reset for this scope is already pending. Otherwise it would replace
    // the first timer of 0 ms by one of 1000 ms.
    root.scheduleJoinReset(scope);
    // The interval that follows the days ticks on the same clock, so the next timer need not be
    // the reset; the loop goes on until the flip.
    while (root.toggleReset === before.isFlipped) vi.advanceTimersToNextTimer();
    return Date.now() - before.time;
  });
  expect(waits).toEqual([0, 1000, 2000]);
});

test.each([
  ['at once', 0, 'direct'],
  ['too late', 15_001, undefined],
  ['from the future', -1, undefined],
])('what is left for the window of the chat is taken once: %s', (_, age, route) => {
  const stored = new Map<string, string>();
  // Holds just the three methods that are needed, over a map that is new for each case.
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
    removeItem: (key: string) => stored.delete(key),
  });
  writeChatPopupHandoff({ route: 'direct', directChatStartDateISOString: null });
  // The entry carries the time of writing, `start`. At an age of 0 it is valid; 15,001 ms is
  // beyond the limit, and -1 means it was written later than now.
  vi.setSystemTime(start + age);
  expect(takeChatPopupHandoff()?.route).toBe(route);
  // The first call has used the entry up, whether it was valid or not.
  expect(takeChatPopupHandoff()).toBeUndefined();
  // Restoring the mocks after each test does not bring back stubbed globals.
  vi.unstubAllGlobals();
});
