import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { startTestService } from '../../service/testService.ts';
import { type DirectChatNews, HostBusEvent, type HostEvents, PlainEmitter } from '../boundary.ts';
import { eventually, openChat } from '../testChat.fixture.ts';

const service = await startTestService();
const opened: { close(): void }[] = [];
afterEach(() => {
  vi.useRealTimers();
  opened.splice(0).forEach((chat) => chat.close());
});
afterAll(() => service.close());

/** The line has had its time. */
const giveUpOnLine = () => vi.advanceTimersByTimeAsync(3000);

/** Anna's chat, beside which she begins talks, and what the service does with them. */
async function openBesideList() {
  const hostEventBus = new PlainEmitter<HostEvents>();
  const anna = await openChat(service, 'Anna', { hostEventBus, tabId: 'hers' });
  const others = [await openChat(service, 'Boris'), await openChat(service, 'Clara')];
  opened.push(anna, ...others);
  const { chats } = service.hosted;
  const [own, boris, clara] = [anna, ...others].map(({ root }) => chats.personById(root.auth.me!.id)!);
  const room = chats.channelFor(own!, anna.channel.id);
  const { ui } = anna.root;
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const talkWith = (other: typeof boris) => String(chats.openDirect(own!, other!, room).id);
  return {
    ...anna,
    ui,
    room: ui.route,
    withBoris: talkWith(boris),
    withClara: talkWith(clara),
    tell: (news: DirectChatNews) => hostEventBus.emit(HostBusEvent.DirectChat, news),
    bring: (id: string) => chats.publish(room, 'trigger-direct-ui-redirect', { tabId: 'hers', id }),
    /** Words go to the channel of the route, and nowhere while there is none. */
    reader: () => anna.root.chat.channels.get(ui.route.split('/')[1]!)?.id,
    failures: () => anna.events.filter(({ event }) => event === 'DirectChatFailed').length,
  };
}

test('from the press on nothing can be written to all; the last talk that was begun takes the place', async () => {
  const { ui, room, withBoris, withClara, tell, bring, reader, root } = await openBesideList();
  tell({ state: 'requested' });
  expect(reader()).toBeUndefined();
  tell({ state: 'requested' });
  bring(withBoris);
  await eventually(() => expect(root.chat.channels.has(withBoris)).toBe(true));
  expect(reader()).toBeUndefined();
  tell({ state: 'created', channelId: withClara });
  bring(withClara);
  await eventually(() => expect(reader()).toBe(withClara));
  // Nobody comes back to the empty place.
  ui.back();
  expect(ui.route).toBe(room);
  // The window of the chat hears no press on a page that was loaded anew.
  bring(withBoris);
  await eventually(() => expect(reader()).toBe(withBoris));
});

test.each([
  ['is refused', { state: 'refused' }, 0],
  ['is not to be had after all', { state: 'created', channelId: '404' }, 1],
  ['is never heard of again', { state: 'created' }, 1],
] as const)('the old chat is back when the talk %s', async (_, news, told) => {
  const { ui, room, tell, reader, failures } = await openBesideList();
  tell({ state: 'requested' });
  tell(news);
  if (told) expect(reader()).toBeUndefined();
  await giveUpOnLine();
  await eventually(() => expect(ui.route).toBe(room));
  expect(failures()).toBe(told);
});

test('a talk that the line never tells of opens all the same, but not over what somebody has gone on to', async () => {
  const { ui, room, withBoris, withClara, tell, bring, reader, root } = await openBesideList();
  tell({ state: 'requested' });
  tell({ state: 'created', channelId: withBoris });
  await giveUpOnLine();
  await eventually(() => expect(reader()).toBe(withBoris));
  expect(root.chat.channels.get(withBoris)!.directUsersOnly).toHaveLength(2);

  tell({ state: 'requested' });
  ui.setRoute(room);
  tell({ state: 'created', channelId: withClara });
  bring(withClara);
  await eventually(() => expect(root.chat.channels.has(withClara)).toBe(true));
  expect(ui.route).toBe(room);
});
