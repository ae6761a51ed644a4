/*
 * Runs several chats against one local service, started once for all tests, and compares what each
 * person sees, logs or reports to the host. The tests steer the service in two ways: control
 * requests drop connections or prescribe answers, and service.hosted changes its state directly,
 * past the clients. Most effects arrive over realtime, so they are awaited with eventually instead
 * of being read at once. Each chat is registered when it opens, and the cleanup after a test
 * closes it and empties the demo room for the next one.
 */
import { reaction } from 'mobx';
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { signJwt } from '../service/state/jwt.ts';
import { startTestService } from '../service/testService.ts';
import { ChatBusEvent, type HostEvents } from './boundary.ts';
import { PlainEmitter } from './PlainEmitter.ts';
import { eventually, openChat } from './testChat.fixture.ts';

// Real conversations: the package's models on both sides, and the local service with its realtime channels between them.

const service = await startTestService();
/**
 * Gives back the service's response, so a test can also read from it, as with the recorded
 * requests. A prescribed answer without times serves one request, and the next one gets the real
 * answer.
 */
const control = (name: string, body: object = {}) => service.call('POST', `/control/${name}`, body);
const opened: { close(): void }[] = [];

/**
 * A chat opened here need not be closed by the test. It is registered once it has opened, so one
 * that fails to open is not in the list.
 */
async function open(displayName: string, visit: Parameters<typeof openChat>[2] = {}) {
  const chat = await openChat(service, displayName, visit);
  opened.push(chat);
  return chat;
}
/** As the input does it. */
async function write({ channel }: Awaited<ReturnType<typeof open>>, text: string) {
  const { composer } = channel.memory;
  composer.setText(text);
  // Notices are dropped here. The slow mode test submits by itself because it wants to collect
  // them.
  await composer.submit(() => {});
}
afterEach(async () => {
  // Taking the chats out of the list while closing them keeps the next cleanup from closing them a
  // second time.
  opened.splice(0).forEach((chat) => chat.close());
  await control('reset');
  const channel = service.hosted.chats.channelByExternalId(service.hosted.roomByAlias('demo')!.id)!;
  service.hosted.chats.clean(channel);
});
afterAll(() => service.close());

test('what one person writes reaches the other once, under their name, until who leads takes it back', async () => {
  const olga = await open('Olga', { isOwner: true });
  const anna = await open('Anna');

  const sent = await anna.say('Hello');
  await eventually(() => expect(olga.texts()).toEqual(['Hello']));
  await eventually(() => expect(olga.channel.lastMessage?.user?.displayName).toBe('Anna'));

  // Anna does not lead the room, so even her own message stays: the deletion is refused and
  // logged, and Olga can still pin the message afterwards.
  anna.deleteMessage(sent!.id);
  await eventually(() => expect(anna.logged('Failed to delete message')).toHaveLength(1));
  olga.pinMessage(olga.root, sent!.id);
  await eventually(() => expect(anna.channel.lastPinnedMessage?.message.text).toBe('Hello'));
  olga.deleteMessage(sent!.id);
  await eventually(() => expect(anna.texts()).toEqual([]));
  // Nobody unpins it. The deletion alone has to take the pin away on Anna's side too.
  await eventually(() => expect(anna.channel.lastPinnedMessage).toBeUndefined());
});

test('a new picture of an account shows in the chat, also later, beside the name that it has there', async () => {
  const olga = await open('Olga on stage', { isOwner: true });
  const anna = await open('Anna');
  await olga.say('Hello');
  // Reads the author from the last message, which works because Olga's is the only one in the
  // room.
  const appearsTo = ({ channel }: typeof anna) => {
    const { displayName, avatarUrl } = channel.lastMessage?.user ?? {};
    return [displayName, avatarUrl];
  };
  // These requests change the account itself, outside the chat, with the owner's credentials.
  const change = (method: string, path: string, body?: object) =>
    service.call(method, `/v1/users/me${path}`, body, service.ownerHeader());

  await change('PUT', '', { image: '/me.png', phone: '' });
  await eventually(() => expect(appearsTo(anna)).toEqual(['Olga on stage', '/me.png']));
  // Boris joins after the change and so cannot have heard of it live. The picture has to come with
  // what he loads.
  const boris = await open('Boris');
  await eventually(() => expect(appearsTo(boris)).toEqual(['Olga on stage', '/me.png']));
  await change('DELETE', '/image');
  // Removing the picture leaves null, while the name from the chat stays as it was.
  await eventually(() => expect(appearsTo(anna)).toEqual(['Olga on stage', null]));
});

test.each(['before', 'after'])('nothing is lost or doubled by a lost connection (%s joining again)', async (moment) => {
  const anna = await open('Anna');
  const boris = await open('Boris');
  // The second time the connection's first token knows the channel already.
  if (moment === 'after') await anna.start();
  await boris.say('one');
  await eventually(() => expect(anna.texts()).toEqual(['one']));

  // The service knows a realtime connection by the person's id with "chat-" in front, so id 5
  // becomes chat-5.
  const user = `chat-${anna.root.auth.me!.id}`;
  // Resetting before the break keeps requests from the opening out of the count below.
  await control('reset');
  await control('loseRealtime', { user });
  await boris.say('two');
  await boris.say('three');
  await eventually(() => expect(anna.texts()).toEqual(['one', 'two', 'three']));
  // Written after the gap has closed, this one must come over the new connection, neither missing
  // nor twice.
  await boris.say('four');
  await eventually(() => expect(anna.texts()).toEqual(['one', 'two', 'three', 'four']));
  const requests: { path: string }[] = (await control('requests')).body;
  // One request has to bring both missed messages. The pattern covers resubscribing as well as
  // fetching messages, so doing one after the other would count as 2 and fail.
  expect(requests.filter(({ path }) => /resubscribe|channels.\d+.messages/.test(path))).toHaveLength(1);

  // A connection that was ended for good gives way to a new one.
  await control('disconnectRealtime', { user });
  await boris.say('five');
  await eventually(() => expect(anna.logged('Centrifuge disconnected')).not.toEqual([]));
  await eventually(() => expect(anna.root.socket.isSocketConnected).toBe(true));
  await boris.say('six');
  await eventually(() => expect(anna.texts().slice(-2)).toEqual(['five', 'six']));
  // The new connection must not join from the start again. Opening logs this once, and the extra
  // start in the "after" case makes it 2.
  expect(anna.logged('Inital data received')).toHaveLength(moment === 'after' ? 2 : 1);
});

test.each([
  ['once', 1],
  ['always, and the line breaks again', 2],
])('a newcomer whose channel is refused after a break (%s) hears the others again', async (_, breaks) => {
  const anna = await open('Anna');
  const boris = await open('Boris');
  // A single refusal lets the next attempt through. The 100 stand for a service that keeps
  // refusing during the whole test.
  await control('answer', { path: '/v1/chat/resubscribe', status: 500, times: breaks === 1 ? 1 : 100 });
  const refusals = () => anna.logged('Failed to resubscribe').length;
  const connections = () => anna.logged('Centrifuge connected').length;
  const user = `chat-${anna.root.auth.me!.id}`;
  // The token names no channel, so the new connection does not get the room from it and depends on
  // the resubscribing that is refused.
  const token = signJwt({ type: 'realtime', sub: user, channels: [] }, 3600);
  await control('answer', { path: '/v1/chat/centrifuge-token', status: 200, body: { token } });
  for (let lost = 1; lost <= breaks; lost += 1) {
    await control('loseRealtime', { user });
    // Opening made the first connection, so the first break leads to 2 and the second to 3.
    // Waiting here keeps a break from hitting a line that is not up yet.
    await eventually(() => expect(connections()).toBe(lost + 1));
    await eventually(() => expect(refusals()).toBeGreaterThan(0));
  }
  // The first one may still come with what was missed.
  for (const text of ['one', 'two']) {
    await boris.say(text);
    await eventually(() => expect(anna.texts().at(-1)).toBe(text));
  }
  // Checked as a whole at the end, because looking at the last text alone would not show a message
  // that came twice.
  expect(anna.texts()).toEqual(['one', 'two']);
});

test('a long time without a connection leaves no gap either, not even in a channel out of sight', async () => {
  const anna = await open('Anna');
  const boris = await open('Boris');
  await boris.say('before');
  await eventually(() => expect(anna.texts()).toEqual(['before']));
  const { channel } = anna;
  // Without params the room is no longer the one on the screen, so the catching up cannot rely on
  // the open channel.
  anna.root.ui.setParams({});
  // Her file arrives, but she doesn't hear of it.
  const draft = channel.drafts.createDraft('with a file', channel.externalId, '');
  channel.drafts.sendDraft(draft.id);

  await control('loseRealtime', { user: `chat-${anna.root.auth.me!.id}` });
  const { chats } = service.hosted;
  const author = chats.personById(boris.root.auth.me!.id)!;
  // Far more than one page of 30, so a single fetch of the newest messages would leave a gap after
  // "before".
  const missed = Array.from({ length: 350 }, (_, index) => String(index));
  const randomId = draft.id;
  // All 350 carry the randomId of her draft, yet each must appear as a message of its own instead
  // of being merged into one.
  for (const text of missed) chats.write(author, chats.channelFor(author, boris.channel.id), { text, randomId });
  // Even what she asks for first thing afterwards fails.
  await control('answer', { path: '/v1/chat/channels/:id/messages', status: 500 });
  const texts = () => channel.sortedMessages.map(({ text }) => text);
  await eventually(() => expect(texts()).toEqual(['before', ...missed]));
  // Exactly one failure: the first fetch got the prescribed 500, and a later attempt filled the
  // gap.
  expect(anna.logged('Failed to fetch messages after reconnect')).toHaveLength(1);
});

test('what others did while the line was lost is there when it is back; what is on its way stays', async () => {
  // The start date lies in 1970, before anything that is written in this test.
  const anna = await open('Anna', { directChatStartDateISOString: new Date(0).toISOString() });
  const boris = await open('Boris');
  const { chats } = service.hosted;
  const [annaThere, borisThere] = [anna, boris].map(({ root }) => chats.personById(root.auth.me!.id)!);
  const room = chats.channelFor(borisThere!, boris.channel.id);
  // Writes straight into the service's state, so Boris's own client plays no part. Without a
  // second argument it goes to the room.
  const say = (text: string, channel = room) => Number(chats.write(borisThere!, channel, { text }).id);
  const loseLine = () => control('loseRealtime', { user: `chat-${anna.root.auth.me!.id}` });

  await loseLine();
  // The second id is skipped because that message is the one that must survive the deletion below.
  const [first, , third] = ['first', 'second', 'third'].map((text) => say(text));
  await eventually(() => expect(anna.texts()).toEqual(['first', 'second', 'third']));

  const { drafts, externalId } = anna.channel;
  drafts.sendDraft(drafts.createDraft('on its way', externalId, '').id);
  await loseLine();
  await write(anna, 'a slip');
  // The last message in the room is Anna's slip, since her write was awaited. Two messages she has
  // seen and one of her own thus vanish while she cannot hear of it.
  chats.deleteMessages(room, [first!, third!, Number(room.messages.at(-1)!.id)]);
  const direct = chats.openDirect(borisThere!, annaThere!, room);
  say('between us', direct);
  // "first", "third" and the slip are gone, while the draft stays although the service's list does
  // not hold it as a message.
  await eventually(() => expect(anna.texts()).toEqual(['second', 'on its way']));
  const unread = () => anna.root.chat.channels.get(String(direct.id))?.unreadMessagesCount;
  await eventually(() => expect(unread()).toBe(1));
  // The new conversation goes on over the line.
  const subscribed = () => JSON.stringify(anna.logged('Centrifuge has resubscribed to channel'));
  // The talk's channel has to be subscribed before the next message is written. Otherwise that
  // message could arrive by catching up and would prove nothing about the live line.
  await eventually(() => expect(subscribed()).toContain(`channel_${direct.id}`));
  say('and more', direct);
  await eventually(() => expect(unread()).toBe(2));
});

test('a talk that somebody begins while their line is lost has what was said there meanwhile, and goes on', async () => {
  const [anna, boris] = [await open('Anna'), await open('Boris')];
  const { chats } = service.hosted;
  const borisThere = chats.personById(boris.root.auth.me!.id)!;
  // The next connection waits for its token, which doesn't name the talk yet, and fails.
  await control('answer', { path: '/v1/chat/centrifuge-token', lateMs: 500 });
  // The first socket made from the stub puts the real class back, so exactly one attempt fails.
  // The mock counts the calls for the check below.
  const refuseOnce = vi.fn(() => vi.stubGlobal('WebSocket', WebSocket));
  vi.stubGlobal(
    'WebSocket',
    class extends WebSocket {
      constructor() {
        // Nothing is expected to listen on this port, so the attempt ends in an ordinary
        // connection error.
        super('ws://localhost:1');
        refuseOnce();
      }
    },
  );
  await control('loseRealtime', { user: `chat-${anna.root.auth.me!.id}` });
  // The first request for a token belongs to the opening, the second to the reconnect. Only now is
  // the delayed token on its way, and the talk begins in that time.
  await eventually(() => expect(anna.logged('Getting centrifuge token')).toHaveLength(2));

  await anna.openDirectWithUser(anna.root, { id: boris.root.auth.me!.id });
  const talk = anna.root.chat.directChannelsList[0]!;
  // Writes on the service's side and waits until Anna's talk shows the text as its last message.
  const hears = async (text: string) => {
    chats.write(borisThere, chats.channelFor(borisThere, talk.id), { text });
    await eventually(() => expect(talk.lastMessage?.text).toBe(text));
  };
  await hears('Yes?');
  // One refused socket shows that the failing attempt really took place, and the line counts as
  // restored. "Go on" then tests the live connection.
  expect([refuseOnce.mock.calls.length, anna.root.socket.isLineLost]).toEqual([1, false]);
  await hears('Go on');
});

test('rules and pins that changed while the line was lost are there when it is back, unless newer ones came', async () => {
  const anna = await open('Anna');
  const { chats } = service.hosted;
  const author = chats.personById(anna.root.auth.me!.id)!;
  const room = chats.channelFor(author, anna.channel.id);
  // Kept for later: it is the base of the changed settings, and at the end the value that must
  // win.
  const before = room.settings;
  const [first, second] = ['first', 'second'].map((text) => Number(chats.write(author, room, { text }).id));
  chats.pin(room, first!);
  const pinned = () => anna.channel.lastPinnedMessage?.message.text;
  await eventually(() => expect(pinned()).toBe('first'));

  // Even what she asks for first fails.
  await control('answer', { path: '/v1/chat/messages-pinned/channel/:id', status: 500 });
  await control('answer', { path: '/v1/chat/get-initial', status: 500 });
  await control('loseRealtime', { user: `chat-${anna.root.auth.me!.id}` });
  chats.pin(room, second!);
  chats.changeSettings(room, { ...before, moderatorSendsMessagesOnly: true });
  await eventually(() => expect(anna.logged('Failed to get pinned messages')).toHaveLength(1));
  // A failed request must not clear the pin. The old one stays until a later attempt brings the
  // second.
  expect(pinned()).toBe('first');
  await eventually(() => expect(pinned()).toBe('second'));
  await eventually(() => expect(anna.channel.settings).toEqual(room.settings));

  // These settings play an outdated answer: slow mode at 30 seconds, which the room itself never
  // has. The answer takes 300 ms, long enough for a real change to overtake it.
  const channels = [{ id: room.id, settings: { ...before, slowModeInSecs: 30 } }];
  await control('answer', { path: '/v1/chat/get-initial', status: 200, delayMs: 300, body: { channels } });
  await control('loseRealtime', { user: `chat-${anna.root.auth.me!.id}` });
  // One connection from opening and one after each of the two breaks. The change below is made
  // only once the third is up, so that it arrives live.
  await eventually(() => expect(anna.logged('Centrifuge connected')).toHaveLength(3));
  chats.changeSettings(room, before);
  const refreshed = () => anna.events.filter(({ event }) => event === 'ChatChannelSettingsUpdated');
  await eventually(() => expect(refreshed()).toHaveLength(3));
  // The later live change wins. Had the slow answer been applied over it, slowModeInSecs would be
  // 30.
  expect(anna.channel.settings).toEqual(before);
});

test('who writes while the line is lost sees it at once, and then what others had written before', async () => {
  const anna = await open('Anna');
  const boris = await open('Boris');
  await boris.say('before');
  await eventually(() => expect(anna.texts()).toEqual(['before']));
  // The client offers no talk of two that could not open.
  const canOpenTalk = () => Boolean(anna.root.channelState.settings);
  expect(canOpenTalk()).toBe(true);
  const { chats } = service.hosted;
  const author = chats.personById(boris.root.auth.me!.id)!;
  const room = chats.channelFor(author, boris.channel.id);

  const dead = class extends WebSocket {
    constructor() {
      super('ws://localhost:1');
    }
  };
  // Set before the break, because only new sockets use the stub. Boris keeps the connection he
  // already has and goes on writing.
  vi.stubGlobal('WebSocket', dead);
  await control('loseRealtime', { user: `chat-${anna.root.auth.me!.id}` });
  const missed = Array.from({ length: 120 }, (_, index) => String(index));
  for (const text of missed) chats.write(author, room, { text });
  await write(anna, 'hers');
  await boris.say('his');
  await write(anna, 'hers too');
  // Her own two messages show at once, but neither the 120 missed ones nor "his", which no
  // connection has brought her.
  expect([canOpenTalk(), anna.texts()]).toEqual([false, ['before', 'hers', 'hers too']]);
  // From here on nobody looks, so what is caught up later counts as unread.
  anna.root.ui.setIsVisible(false);
  // Waits for an attempt that really failed before the working class returns. Otherwise the first
  // attempt might already succeed.
  await eventually(() => expect(anna.logged('Chat centrifuge error')).not.toEqual([]));

  vi.stubGlobal('WebSocket', WebSocket);
  // The order is now that of the service: her messages move behind the missed ones, and "his"
  // falls between the two.
  await eventually(() => expect(anna.texts()).toEqual(['before', ...missed, 'hers', 'his', 'hers too']));
  // The 120 missed messages and "his" make 121. Her own two are not counted.
  expect([canOpenTalk(), anna.channel.unreadMessagesCount]).toEqual([true, missed.length + 1]);
});

test('a newcomer gets the newest page and the older ones on demand', async () => {
  const anna = await open('Anna');
  for (let number = 1; number <= 70; number += 1) await anna.say(String(number));

  const boris = await open('Boris');
  // Takes the oldest loaded message anew on each call, so every page starts where the one before
  // ended.
  const older = () => boris.fetchMessagesBefore(boris.root, boris.channel.id, boris.channel.sortedMessages[0]!.id);
  expect(boris.texts()).toHaveLength(30);
  await control('answer', { path: '/v1/chat/channels/:id/messages', status: 500 });
  // The calls run one after the other. The first meets the prescribed 500 and gives undefined,
  // then come 30 and 10, and 0 marks the beginning: with the 30 from opening that makes 70.
  expect([await older(), await older(), await older(), await older()]).toEqual([undefined, 30, 10, 0]);
  expect(boris.texts()).toEqual(Array.from({ length: 70 }, (_, index) => String(index + 1)));
});

test('unread messages are counted while nobody looks, and taken back with a deletion', async () => {
  const hostEventBus = new PlainEmitter<HostEvents>();
  const counts: number[] = [];
  // Collects every count that the host is told, so the tests below can look at the newest one.
  hostEventBus.on(ChatBusEvent.UpdateUnreadMsgCount, ({ count }) => counts.push(count));
  const anna = await open('Anna', { hostEventBus });
  const olga = await open('Olga', { isOwner: true });

  await olga.say('seen');
  // A message that arrives in plain sight reports 0, and reports it once.
  await eventually(() => expect(counts).toEqual([0]));
  anna.root.ui.setIsVisible(false);
  const { id } = (await olga.say('first'))!;
  await olga.say('second');
  await eventually(() => expect(counts.at(-1)).toBe(2));
  olga.deleteMessage(id);
  // Deleting one of two unread messages lowers the count from 2 to 1, and deleting all brings it
  // to 0.
  await eventually(() => expect(counts.at(-1)).toBe(1));
  olga.deleteAllMessage(olga.root);
  await eventually(() => expect(counts.at(-1)).toBe(0));
  await control('loseRealtime', { user: `chat-${anna.root.auth.me!.id}` });
  await olga.say('missed');
  // A message that was missed and then caught up counts just like one that came live.
  await eventually(() => expect(counts.at(-1)).toBe(1));
});

test('what is written in another room that somebody has visited is not unread here', async () => {
  const first = await open('Olga', { isOwner: true });
  const second = await open('Olga', { isOwner: true, alias: 'stage' });
  // Although Olga is in both rooms, each of her chats lists only the room it was opened for.
  expect(second.root.chat.channelsList.map(({ id }) => id)).toEqual([second.channel.id]);

  await first.say('in the first');
  await second.say('in the second');
  // Sent after the message in the other room, so that waiting for it also gives a stray one time
  // to show up.
  await first.say('in the first again');
  await eventually(() => expect(first.texts()).toEqual(['in the first', 'in the first again']));
  await eventually(() => expect(second.texts()).toEqual(['in the second']));
  for (const { root, logged } of [first, second]) {
    expect(root.totalUnreadMsgsCount).toBe(0);
    // A stray message that was received and dropped would also leave the count at 0. The log shows
    // that none arrived at all.
    expect(logged('Chat message chunk ignored, channel not found')).toEqual([]);
  }
});

test('a direct conversation opens on the other side with its first message, and nobody else sees it', async () => {
  const [anna, boris, clara] = [await open('Anna'), await open('Boris'), await open('Clara')];
  const { id } = boris.root.auth.me!;
  const { channel } = await anna.createNewDirectChannel(anna.root, { id });
  await anna.sendMessage(anna.root, String(channel.id), 'Just you', true);

  const directs = () => boris.root.chat.directChannelsList;
  // Boris does nothing for this: the talk appears in his list together with its first message.
  await eventually(() => expect(directs()[0]?.lastMessage?.text).toBe('Just you'));
  expect(
    directs()[0]!
      .directUsersOnly.map(({ displayName }) => displayName)
      .toSorted(),
  ).toEqual(['Anna', 'Boris']);
  // Boris is in every conversation of his, but none is with him.
  await expect(boris.openDirectWithUser(boris.root, { id })).rejects.toThrow();
  // Clara asks for her list explicitly. Without that, an empty list could just mean that it was
  // never loaded.
  await clara.getDirectsList(clara.root);
  expect(clara.root.chat.directChannelsList).toEqual([]);
});

test('who is spoken to alone while their chat still connects hears what follows, from all and from one', async () => {
  const anna = await open('Anna');
  const boris = await open('Boris', { directChatStartDateISOString: new Date(0).toISOString() });
  const { id } = boris.root.auth.me!;
  const talk = String((await anna.createNewDirectChannel(anna.root, { id })).channel.id);
  // It was made before others brought him into the room's channel and into theirs.
  const token = signJwt({ type: 'realtime', sub: `chat-${id}`, channels: [] }, 3600);
  await control('answer', { path: '/v1/chat/centrifuge-token', status: 200, body: { token } });
  await boris.start();
  // One subscription for the room and one for the talk, neither of which the token named. Messages
  // sent before both exist might not come over the line.
  await eventually(() => expect(boris.logged('Centrifuge has resubscribed to channel')).toHaveLength(2));
  await anna.say('Hello all');
  await anna.sendMessage(anna.root, talk, 'Just you', true);
  const heard = () => [boris.channel.id, talk].map((one) => boris.root.chat.channels.get(one)?.lastMessage?.text);
  await eventually(() => expect(heard()).toEqual(['Hello all', 'Just you']));
  expect(boris.root.isJoinInFlight).toBe(false);
});

test('of names that are pressed one after the other the last one opens, unless the person has gone on', async () => {
  const anna = await open('Anna');
  const [boris, clara, dora] = [await open('Boris'), await open('Clara'), await open('Dora')];
  const { ui, chat } = anna.root;
  const press = ({ root }: typeof anna) => anna.openDirectWithUser(anna.root, { id: root.auth.me!.id });
  // Takes the id out of a route, so "channels/7" gives the name of channel 7, or undefined if the
  // chat does not know it.
  const titleOf = (route: string) => chat.channels.get(route.split('/')[1]!)?.name;

  // Only the first request is delayed, so the answer for Boris arrives after the one for Clara,
  // although he was pressed first.
  await control('answer', { path: '/v1/chat/channels/direct', delayMs: 200 });
  await Promise.all([press(boris), press(clara)]);
  expect(titleOf(ui.route)).toBe('Anna, Clara');
  const before = ui.route;
  await control('answer', { path: '/v1/chat/channels/direct', status: 500 });
  const refused = press(dora);
  // Nothing can be written to others meanwhile.
  expect(chat.channels.has(ui.route.split('/')[1]!)).toBe(false);
  await expect(refused).rejects.toThrow();
  // After the refusal the screen returns to the talk with Clara instead of staying on one that
  // does not exist.
  expect(ui.route).toBe(before);
  const late = press(dora);
  // The person moves on while the request is under way. The talk is still created, but it must not
  // take the screen.
  ui.setRoute('direct');
  await late;
  // Boris, Clara and Dora make 3. The refused attempt has left no entry behind.
  expect([ui.route, chat.directChannelsList.length]).toEqual(['direct', 3]);
});

test('in a window that heard no press a talk is on the screen at once, and goes if it cannot be joined', async () => {
  // The redirect published below carries the same tabId, which ties it to this window.
  const anna = await open('Anna', { tabId: 'hers', showCloseButton: false });
  const [boris, clara] = [await open('Boris'), await open('Clara')];
  const { chats } = service.hosted;
  const [annaThere, ...others] = [anna, boris, clara].map(({ root }) => chats.personById(root.auth.me!.id)!);
  const room = chats.channelFor(annaThere!, anna.channel.id);
  // The talks are opened on the service alone, so Anna's client has not joined them.
  const [withBoris, withClara] = others.map((other) => chats.openDirect(annaThere!, other, room).id);
  const begin = (id: number | undefined) => chats.publish(room, 'trigger-direct-ui-redirect', { tabId: 'hers', id });
  const { ui, chat } = anna.root;
  const routes = [ui.route];
  // Records every change of route. Polling could miss the talk that is shown only until its join
  // fails.
  const stop = reaction(
    () => ui.route,
    (route) => routes.push(route),
  );
  const answered = (message: string) => eventually(() => expect(anna.logged(message)).toHaveLength(1));

  await control('answer', { path: '/v1/chat/channels/join', status: 500 });
  begin(withBoris);
  await answered('Failed to join channel');
  // The room, then the talk before its join is answered, then the room again after the failure.
  expect(routes).toEqual([`channels/${room.id}`, `channels/${withBoris}`, `channels/${room.id}`]);

  // The slower one of two doesn't open over the other.
  await control('answer', { path: '/v1/chat/channels/join', delayMs: 200 });
  begin(withBoris);
  begin(withClara);
  // Waits until the slow join has really finished. Checking the route earlier would not show
  // whether it takes the screen from Clara's talk.
  await eventually(() => expect(chat.channels.has(String(withBoris))).toBe(true));
  expect(ui.route).toBe(`channels/${withClara}`);
  stop();
});

test('the settings of a channel and a mute hold back people who do not lead it', async () => {
  const olga = await open('Olga', { isOwner: true });
  const anna = await open('Anna');
  const settings = { ...olga.channel.settings!, disallowLinks: true, slowModeInSecs: 30 };

  olga.updateSettings(olga.channel.id, settings);
  await eventually(() => expect(anna.channel.settings).toEqual(settings));
  await anna.say('see https://elsewhere.example/page');
  // The second message falls within the 30 seconds and gives undefined. Olga's two in a row pass
  // because she leads the room.
  expect(await anna.say('again')).toBeUndefined();
  await olga.say('I may');
  await olga.say('I still may');
  // The link is replaced by a text key while the rest of the message is kept, and the refused
  // "again" is absent.
  await eventually(() => expect(olga.texts()).toEqual(['see {{system.linkRemoved}}', 'I may', 'I still may']));

  // Slow mode goes off first, so that the mute alone can be what holds Anna back.
  olga.updateSettings(olga.channel.id, { ...settings, slowModeInSecs: 0 });
  olga.muteUser(anna.root.auth.me!.id);
  await eventually(() => expect(anna.root.chat.users.get(anna.root.auth.me!.id)?.isMuted).toBe(true));
  expect(await anna.say('again')).toBeUndefined();
});

test('a message that comes too early for slow mode comes back into the input with a notice', async () => {
  const anna = await open('Anna');
  await anna.say('before');
  await eventually(() => expect(anna.texts()).toEqual(['before']));
  const room = service.hosted.chats.channelByExternalId(anna.channel.externalId)!;
  const settings = { ...room.settings };
  // Changed after her first message, on the service's side. The next message then falls within 30
  // seconds of it.
  service.hosted.chats.changeSettings(room, { ...settings, slowModeInSecs: 30 });
  await eventually(() => expect(anna.channel.settings?.slowModeInSecs).toBe(30));

  const { composer } = anna.channel.memory;
  const notices: string[] = [];
  composer.setText('too early');
  await composer.submit((notice) => notices.push(notice));
  expect(notices).toEqual(['sendingError']);
  // The text is back in the input, but sending stays blocked while the delay lasts.
  expect([composer.text, composer.canSend, anna.channel.isSubmitDelayed]).toEqual(['too early', false, true]);
  service.hosted.chats.changeSettings(room, settings);
});

test('a join that fails tells why and starts again; what an older join still gets changes nothing', async () => {
  const anna = await open('Anna');
  const { root } = anna;
  // Lists the step of each failed join, in order, and leaves out all other events.
  const joinSteps = () => anna.events.flatMap(({ event, data }) => (event === 'ChatInitError' ? [data!.step] : []));

  await control('answer', { path: '/v1/chat/get-initial', status: 500 });
  const wasReset = root.toggleReset;
  // Not awaited: the outcome is read from toggleReset, and the catch keeps a rejection from
  // failing the run as unhandled.
  void anna.start().catch(() => {});
  await eventually(() => expect(root.toggleReset).not.toBe(wasReset));
  expect(joinSteps()).toEqual(['get_initial']);

  // Only the first of the two joins meets this answer. It fails after 300 ms, when the second has
  // already taken over, so neither an error event nor a log entry may follow.
  await control('answer', { path: '/v1/chat/applications/:id/settings', delayMs: 300, status: 500 });
  await Promise.all([anna.begin(), anna.begin()]);
  expect(joinSteps()).toEqual(['get_initial']);
  expect(anna.logged('Failed to get settings')).toEqual([]);
});

test('a chat that no transport reaches fails once all of them were tried', async () => {
  const anna = await open('Anna');
  const nowhere = { transport: 'websocket', endpoint: `${service.origin.replace('http', 'ws')}/nowhere` };
  const body = { socketTransportEndpoints: [nowhere, nowhere] };
  await control('answer', { path: '/v1/chat/applications/:id/settings', status: 200, body });
  // Drops the events of the successful opening, so the search below finds only what the new start
  // reports.
  anna.events.length = 0;
  void anna.start().catch(() => {});
  const failedAt = () => anna.events.findIndex(({ event }) => event === 'ChatInitError');
  await eventually(() => expect(failedAt()).toBeGreaterThan(0));
  // Cuts the list just before the failure. The one error left shows that the second endpoint was
  // tried too: giving up after the first would leave none.
  anna.events.length = failedAt();
  expect(anna.logged('Chat centrifuge error')).toHaveLength(1);
});

test('a chat opens with all its messages also where the service writes null for what is not there', async () => {
  const anna = await open('Anna');
  const { id, externalId } = anna.channel;
  // The real endpoints are kept, so that the chat can still connect while the other fields are
  // null.
  const { socketTransportEndpoints } = anna.root.settings;
  const message = { id: 1, text: 'Hello', createdAt: new Date().toISOString(), attachments: null };
  // A null one level deeper, inside meta. This message comes first in the answer although its id
  // is higher, and it must not appear among the texts.
  const system = { ...message, id: 2, type: 'system', meta: { event: 'user-joined', data: null } };
  const answers: [path: string, body: unknown][] = [
    ['get-initial', { user: { id: anna.root.auth.me!.id, displayName: 'Anna' }, publics: null, channels: null }],
    [
      'channels/join-external/:id',
      { id, externalId, type: 'public', users: null, polls: null, messages: [system, message] },
    ],
    ['channels/get-directs', null],
    ['applications/:id/settings', { socketUrl: null, socketTransportEndpoints }],
  ];
  for (const [path, body] of answers) await control('answer', { path: `/v1/chat/${path}`, status: 200, body });
  await anna.start();
  expect(anna.texts()).toEqual(['Hello']);
});

test('a server that ends every connection is asked less and less often', async () => {
  const anna = await open('Anna');
  const user = `chat-${anna.root.auth.me!.id}`;
  const connections = () => anna.logged('Start connecting to socket').length;
  const before = connections();
  // The rounds last at least 2 seconds, 100 times 20 ms. Reconnecting at once each time would give
  // far more attempts than the 3 allowed below.
  for (let round = 0; round < 100; round += 1) {
    await control('disconnectRealtime', { user });
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  // The lower bound matters as well: a client that gave up entirely would otherwise pass.
  expect(connections() - before).toBeGreaterThan(0);
  expect(connections() - before).toBeLessThan(4);
});

test('what was read stays read when the chat starts anew, and nobody has to read their own words', async () => {
  const directChatStartDateISOString = new Date(0).toISOString();
  const [anna, boris] = [await open('Anna', { directChatStartDateISOString }), await open('Boris')];
  const { channel } = await anna.createNewDirectChannel(anna.root, { id: boris.root.auth.me!.id });
  const id = String(channel.id);
  const unread = () => anna.root.chat.channels.get(id)!.unreadMessagesCount;
  // Route and params together put the talk on the screen, so the message that follows is read as
  // it arrives.
  anna.root.ui.setRoute(`channels/${id}`);
  anna.root.ui.setParams({ id });
  await boris.joinChannel(boris.root, id);
  await boris.sendMessage(boris.root, id, 'Read this', true);
  await eventually(() => expect(anna.texts()).toEqual(['Read this']));

  await anna.start();
  // What was meant for one person must not go to all.
  expect([anna.root.ui.route, unread()]).toEqual([`channels/${id}`, 0]);
  anna.root.ui.setRoute('direct');
  await anna.sendMessage(anna.root, id, 'My own words', true);
  await boris.sendMessage(boris.root, id, 'And this', true);
  // Two messages came after she left the talk, but only the one from Boris counts.
  await eventually(() => expect(unread()).toBe(1));
});

test('a token opens the chat of its own room only; a log holds neither tokens nor what people write', async () => {
  const anna = await open('Anna');
  const boris = await open('Boris Secretive');
  await boris.say('between us');
  await eventually(() => expect(anna.texts()).toEqual(['between us']));
  // The log does mention the publication, so the check below looks at entries that could have held
  // the text or the name.
  expect(anna.logged('Rececived new centrifuge publication')).not.toEqual([]);
  expect(JSON.stringify(anna.events)).not.toMatch(/between us|Secretive/);

  const other = service.hosted.roomByAlias('stage')!.id;
  // Her token belongs to the demo room, so joining the stage room must fail, and the error names
  // the step at which it did.
  await expect(anna.joinChannelByExternalId(anna.root, other, null)).rejects.toMatchObject({ step: 'join_external' });

  const { accessToken } = anna.root.auth;
  expect(accessToken).not.toBe('');
  expect(JSON.stringify(anna.events)).not.toContain(accessToken);
});
