import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { startTestService } from '../service/testService.ts';
import { ChatBusEvent, type HostEvents } from './boundary.ts';
import { PlainEmitter } from './PlainEmitter.ts';
import { openChat } from './testChat.ts';

// Real conversations: the package's models on both sides, and the local service with its realtime channels between them.

const service = await startTestService();
const control = (name: string, body: object = {}) => service.call('POST', `/control/${name}`, body);
const opened: { close(): void }[] = [];

async function open(displayName: string, visit: Parameters<typeof openChat>[2] = {}) {
  const chat = await openChat(service, displayName, visit);
  opened.push(chat);
  return chat;
}
afterEach(async () => {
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
  await vi.waitFor(() => expect(olga.texts()).toEqual(['Hello']));
  await vi.waitFor(() => expect(olga.channel.lastMessage?.user?.displayName).toBe('Anna'));

  anna.deleteMessage(sent!.id);
  await vi.waitFor(() => expect(anna.logged('Failed to delete message')).toHaveLength(1));
  olga.pinMessage(olga.root, sent!.id);
  await vi.waitFor(() => expect(anna.channel.lastPinnedMessage?.message.text).toBe('Hello'));
  olga.deleteMessage(sent!.id);
  await vi.waitFor(() => expect(anna.texts()).toEqual([]));
  await vi.waitFor(() => expect(anna.channel.lastPinnedMessage).toBeUndefined());
});

test.each(['before', 'after'])(
  'nothing is lost or doubled by a lost connection (%s joining again)',
  async (moment) => {
    const anna = await open('Anna');
    const boris = await open('Boris');
    // The second time the connection's token knows the channel already.
    if (moment === 'after') await anna.start();
    await boris.say('one');
    await vi.waitFor(() => expect(anna.texts()).toEqual(['one']));

    const user = `chat-${anna.root.auth.me!.id}`;
    await control('loseRealtime', { user });
    await boris.say('two');
    await boris.say('three');
    await vi.waitFor(() => expect(anna.texts()).toEqual(['one', 'two', 'three']), 5000);
    await boris.say('four');
    await vi.waitFor(() => expect(anna.texts()).toEqual(['one', 'two', 'three', 'four']), 5000);

    // A connection that was ended for good gives way to a new one.
    await control('disconnectRealtime', { user });
    await boris.say('five');
    await vi.waitFor(() => expect(anna.logged('Centrifuge disconnected')).not.toEqual([]));
    await vi.waitFor(() => expect(anna.root.socket.isSocketConnected).toBe(true));
    await boris.say('six');
    await vi.waitFor(() => expect(anna.texts().slice(-2)).toEqual(['five', 'six']), 5000);
    expect(anna.logged('Inital data received')).toHaveLength(moment === 'after' ? 2 : 1);
  },
  20_000,
);

test('a long time without a connection leaves no gap either, not even in a channel out of sight', async () => {
  const anna = await open('Anna');
  const boris = await open('Boris');
  await boris.say('before');
  await vi.waitFor(() => expect(anna.texts()).toEqual(['before']));
  const { channel } = anna;
  anna.root.ui.setParams({});
  // Her file arrives, but she doesn't hear of it.
  const draft = channel.drafts.createDraft('with a file', channel.externalId, '');
  channel.drafts.sendDraft(draft.id);

  await control('loseRealtime', { user: `chat-${anna.root.auth.me!.id}` });
  const { chats } = service.hosted;
  const author = chats.personById(boris.root.auth.me!.id)!;
  const missed = Array.from({ length: 350 }, (_, index) => String(index));
  const randomId = draft.id;
  for (const text of missed) chats.write(author, chats.channelFor(author, boris.channel.id), { text, randomId });
  const texts = () => channel.sortedMessages.map(({ text }) => text);
  await vi.waitFor(() => expect(texts()).toEqual(['before', ...missed]), 5000);
});

test('a newcomer gets the newest page and the older ones on demand', async () => {
  const anna = await open('Anna');
  for (let number = 1; number <= 70; number += 1) await anna.say(String(number));

  const boris = await open('Boris');
  const older = () => boris.fetchMessagesBefore(boris.root, boris.channel.id, boris.channel.sortedMessages[0]!.id);
  expect(boris.texts()).toHaveLength(30);
  expect([await older(), await older(), await older()]).toEqual([30, 10, 0]);
  expect(boris.texts()).toEqual(Array.from({ length: 70 }, (_, index) => String(index + 1)));
});

test('unread messages are counted while nobody looks, and taken back with a deletion', async () => {
  const hostEventBus = new PlainEmitter<HostEvents>();
  const counts: number[] = [];
  hostEventBus.on(ChatBusEvent.UpdateUnreadMsgCount, ({ count }) => counts.push(count));
  const anna = await open('Anna', { hostEventBus });
  const olga = await open('Olga', { isOwner: true });

  await olga.say('seen');
  await vi.waitFor(() => expect(counts).toEqual([0]));
  anna.root.ui.setIsVisible(false);
  const { id } = (await olga.say('first'))!;
  await olga.say('second');
  await vi.waitFor(() => expect(counts.at(-1)).toBe(2));
  olga.deleteMessage(id);
  await vi.waitFor(() => expect(counts.at(-1)).toBe(1));
  olga.deleteAllMessage(olga.root);
  await vi.waitFor(() => expect(counts.at(-1)).toBe(0));
});

test('a direct conversation opens on the other side with its first message, and nobody else sees it', async () => {
  const [anna, boris, clara] = [await open('Anna'), await open('Boris'), await open('Clara')];
  const { id } = boris.root.auth.me!;
  const { channel } = await anna.createNewDirectChannel(anna.root, { id });
  await anna.sendMessage(anna.root, String(channel.id), 'Just you', true);

  const directs = () => boris.root.chat.directChannelsList;
  await vi.waitFor(() => expect(directs()[0]?.lastMessage?.text).toBe('Just you'));
  expect(
    directs()[0]!
      .directUsersOnly.map(({ displayName }) => displayName)
      .toSorted(),
  ).toEqual(['Anna', 'Boris']);
  await clara.getDirectsList(clara.root);
  expect(clara.root.chat.directChannelsList).toEqual([]);
});

test('the settings of a channel and a mute hold back people who do not lead it', async () => {
  const olga = await open('Olga', { isOwner: true });
  const anna = await open('Anna');
  const settings = { ...olga.channel.settings!, disallowLinks: true, slowModeInSecs: 30 };

  olga.updateSettings(olga.channel.id, settings);
  await vi.waitFor(() => expect(anna.channel.settings).toEqual(settings));
  await anna.say('see https://elsewhere.example/page');
  expect(await anna.say('again')).toBeUndefined();
  await olga.say('I may');
  await olga.say('I still may');
  await vi.waitFor(() => expect(olga.texts()).toEqual(['see {{system.linkRemoved}}', 'I may', 'I still may']));

  olga.updateSettings(olga.channel.id, { ...settings, slowModeInSecs: 0 });
  olga.muteUser(anna.root.auth.me!.id);
  await vi.waitFor(() => expect(anna.root.chat.users.get(anna.root.auth.me!.id)?.isMuted).toBe(true));
  expect(await anna.say('again')).toBeUndefined();
});

test('a join that fails tells why and starts again; what an older join still gets changes nothing', async () => {
  const anna = await open('Anna');
  const { root } = anna;
  const joinSteps = () => anna.events.flatMap(({ event, data }) => (event === 'ChatInitError' ? [data!.step] : []));

  await control('answer', { path: '/v1/chat/get-initial', status: 500 });
  const wasReset = root.toggleReset;
  void anna.start().catch(() => {});
  await vi.waitFor(() => expect(root.toggleReset).not.toBe(wasReset));
  expect(joinSteps()).toEqual(['get_initial']);

  await control('answer', { path: '/v1/chat/applications/:id/settings', delayMs: 300, status: 500 });
  await Promise.all([anna.begin(), anna.begin()]);
  expect(joinSteps()).toEqual(['get_initial']);
  expect(anna.logged('Failed to get settings')).toEqual([]);
});

test('a token opens the chat of its own room only, and a log never holds one', async () => {
  const anna = await open('Anna');
  const other = service.hosted.roomByAlias('stage')!.id;
  await expect(anna.joinChannelByExternalId(anna.root, other, null)).rejects.toMatchObject({ step: 'join_external' });

  const { accessToken } = anna.root.auth;
  expect(accessToken).not.toBe('');
  expect(JSON.stringify(anna.events)).not.toContain(accessToken);
});
