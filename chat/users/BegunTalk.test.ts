/*
 * Plays both sides that Anna's chat listens to while a talk is begun. `tell` says over the bus
 * what the client's page would say of a request, and `bring` has the service announce a talk over
 * the chat's line. The tests give these in different orders, then look at which channel the route
 * leads to and how many failures were reported. One service serves the whole file, while each test
 * opens chats of its own.
 */
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { startTestService } from '../../service/testService.ts';
import { type DirectChatNews, HostBusEvent, type HostEvents, PlainEmitter, type ROZivuProps } from '../boundary.ts';
import { eventually, openChat } from '../testChat.fixture.ts';

const service = await startTestService();
const opened: { close(): void }[] = [];
// Real timers come back before the chats are closed. `splice(0)` also empties the list, so no chat
// is closed again after the next test.
afterEach(() => {
  vi.useRealTimers();
  opened.splice(0).forEach((chat) => chat.close());
});
afterAll(() => service.close());

/** The line has had its time. */
const giveUpOnLine = () => vi.advanceTimersByTimeAsync(3000);

/** Anna's chat, beside which she begins talks, and what the service does with them. */
async function openBesideList(props: Partial<ROZivuProps> = {}) {
  const hostEventBus = new PlainEmitter<HostEvents>();
  const anna = await openChat(service, 'Anna', { hostEventBus, tabId: 'hers', ...props });
  const others = [await openChat(service, 'Boris'), await openChat(service, 'Clara')];
  opened.push(anna, ...others);
  const { chats } = service.hosted;
  const [own, boris, clara] = [anna, ...others].map(({ root }) => chats.personById(root.auth.me!.id)!);
  const room = chats.channelFor(own!, anna.channel.id);
  const { ui } = anna.root;
  // Faked only now, because opening the chats needs real time. From here on `eventually` moves the
  // faked timeouts on a little with each check as well.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const talkWith = (other: typeof boris) => String(chats.openDirect(own!, other!, room).id);
  return {
    ...anna,
    ui,
    room: ui.route,
    withBoris: talkWith(boris),
    withClara: talkWith(clara),
    // Without a `person` each request number stands for somebody else; two requests for the same
    // one have to name them.
    tell: (request: number, state: DirectChatNews['state'], channelId?: string | number, person = `${request}`) =>
      hostEventBus.emit(HostBusEvent.DirectChat, { request, person, state, channelId }),
    bring: (id: string) => chats.publish(room, 'trigger-direct-ui-redirect', { tabId: 'hers', id }),
    /** Words go to the channel of the route, and nowhere while there is none. */
    reader: () => anna.root.chat.channels.get(ui.route.split('/')[1]!)?.id,
    failures: () => anna.events.filter(({ event }) => event === 'DirectChatFailed').length,
  };
}

// Boris's talk arrives and is joined, but its request is no longer the latest, so the place stays
// empty until Clara's comes.
test('from the press on nothing can be written to all; the last talk that was begun takes the place', async () => {
  const { ui, room, withBoris, withClara, tell, bring, reader, root } = await openBesideList();
  tell(1, 'requested');
  expect(reader()).toBeUndefined();
  tell(1, 'created', withBoris);
  tell(2, 'requested');
  bring(withBoris);
  await eventually(() => expect(root.chat.channels.has(withBoris)).toBe(true));
  expect(reader()).toBeUndefined();
  tell(2, 'created', withClara);
  bring(withClara);
  await eventually(() => expect(reader()).toBe(withClara));
  // Nobody comes back to the empty place.
  ui.back();
  expect(ui.route).toBe(room);
});

test('the window of the chat hears no press on a page that was loaded anew, and opens what the line brings', async () => {
  const { withBoris, withClara, tell, bring, reader } = await openBesideList({ showCloseButton: false });
  tell(1, 'requested');
  tell(1, 'refused');
  // The refusal has left no request open and no answer has named this talk, so it opens without
  // waiting for one.
  bring(withBoris);
  await eventually(() => expect(reader()).toBe(withBoris));
  bring(withClara);
  await eventually(() => expect(reader()).toBe(withClara));
});

// The made-up name matches nothing that the line brings. With one person asked for and one talk
// brought, that talk is taken instead.
test.each([
  ['before the answer', true],
  ['after it', false],
])('a talk opens at once also where the service names it otherwise, and the line is there %s', async (_, isFirst) => {
  const { withBoris, tell, bring, reader, root } = await openBesideList();
  tell(1, 'requested');
  if (isFirst) bring(withBoris);
  if (isFirst) await eventually(() => expect(root.chat.channels.has(withBoris)).toBe(true));
  tell(1, 'created', 'its own name');
  if (!isFirst) bring(withBoris);
  await eventually(() => expect(reader()).toBe(withBoris));
});

// The last column counts the reported failures. A refusal gives the old chat back at once and
// reports none here; the other two keep the place empty until the line's time is up.
test.each([
  ['is refused', 'refused', undefined, 0],
  ['is not to be had after all', 'created', '404', 1],
  ['is never heard of again', 'created', undefined, 1],
] as const)('the old chat is back when the talk %s', async (_, state, channelId, told) => {
  const { ui, room, tell, reader, failures } = await openBesideList();
  tell(1, 'requested');
  tell(1, state, channelId);
  if (told) expect(reader()).toBeUndefined();
  await giveUpOnLine();
  await eventually(() => expect(ui.route).toBe(room));
  expect(failures()).toBe(told);
});

// Two people were asked for and only Boris's talk has come, under the name its own answer gave. It
// must not stand in for the second one.
test('the talk with somebody else never takes the place of one that is not to be had', async () => {
  const { ui, room, withBoris, tell, bring, reader, failures, root } = await openBesideList();
  tell(1, 'requested');
  tell(1, 'created', withBoris);
  tell(2, 'requested');
  tell(2, 'created', '404');
  bring(withBoris);
  await eventually(() => expect(root.chat.channels.has(withBoris)).toBe(true));
  await giveUpOnLine();
  await eventually(() => expect(failures()).toBe(1));
  expect([ui.route, reader()]).toEqual([room, room.split('/')[1]]);
});

// People are counted, not requests: both presses are for Boris, so a single talk is enough.
test('who presses twice for the same person gets the talk also where the service does not name it', async () => {
  const { withBoris, tell, bring, reader } = await openBesideList();
  for (const request of [1, 2]) tell(request, 'requested', undefined, 'Boris');
  for (const request of [1, 2]) tell(request, 'created', undefined, 'Boris');
  bring(withBoris);
  await eventually(() => expect(reader()).toBe(withBoris));
});

// The first talk is still owed when the second is begun, so two have to come. Boris's is one of
// two and opens nothing; with Clara's the count is full, and the last one brought is taken.
test('news of a talk that somebody has gone back from is not taken for the next one', async () => {
  const { ui, withBoris, withClara, tell, bring, reader, root } = await openBesideList();
  tell(1, 'requested');
  tell(1, 'created');
  ui.back();
  tell(2, 'requested');
  tell(2, 'created');
  bring(withBoris);
  await eventually(() => expect(root.chat.channels.has(withBoris)).toBe(true));
  expect(reader()).toBeUndefined();
  bring(withClara);
  await eventually(() => expect(reader()).toBe(withClara));
});

test('a chat that begins anew meanwhile goes on with the talk that was there before', async () => {
  const { withBoris, tell, bring, reader, root } = await openBesideList();
  tell(1, 'requested');
  tell(1, 'created', withBoris);
  bring(withBoris);
  await eventually(() => expect(reader()).toBe(withBoris));
  // This puts the empty place over Boris's talk. The talk beneath it is what must be remembered,
  // not the empty place.
  tell(2, 'requested');
  root.init();
  expect(root.interruptedTalkId).toBe(withBoris);
});

test('a talk that the line never tells of opens all the same', async () => {
  const { withBoris, tell, reader, root } = await openBesideList();
  tell(1, 'requested');
  // The chat's own ids come as numbers.
  tell(1, 'created', Number(withBoris));
  // Once the line's time is up, the chat joins the channel by the id in the answer.
  await giveUpOnLine();
  await eventually(() => expect(reader()).toBe(withBoris));
  expect(root.chat.channels.get(withBoris)!.directUsersOnly).toHaveLength(2);
});

test('no talk comes over what somebody has gone on to, also when its request is made again', async () => {
  const { ui, room, withBoris, withClara, tell, bring, reader, root } = await openBesideList();
  const isHeld = (id: string) => eventually(() => expect(root.chat.channels.has(id)).toBe(true));
  // The first answer was lost.
  tell(1, 'requested');
  bring(withBoris);
  await isHeld(withBoris);
  // Leaves the empty place with one talk brought for one person, so the next request starts its
  // count afresh and Boris's talk can't be taken for Clara's.
  ui.setRoute(room);
  tell(2, 'requested');
  tell(2, 'created', withClara);
  bring(withClara);
  await eventually(() => expect(reader()).toBe(withClara));
  bring(withBoris);
  // The answer to the repeated request comes late: request 2 is the latest by now, so this one
  // opens nothing.
  tell(1, 'created', withBoris);
  bring(withBoris);
  await giveUpOnLine();
  expect(reader()).toBe(withClara);
});
