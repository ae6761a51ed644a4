/*
 * Runs the replay on a fake clock and notes what it posts on the real event bus. A Listener takes
 * the part of the page and the chat, and join() starts a replay of a 60 second timeline some
 * seconds after its beginning. The tests then move the clock or the player and compare the whole
 * record of what was shown.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { UserRecord } from '#chat/boundary.ts';
import type { PlaybackEventType } from '../Api/families/PlaybackEventsApi.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { Autowebinar } from './Autowebinar.ts';
import type { EventStore } from './EventStore.ts';
import { readTimeline } from './readTimeline.ts';

const start = Date.UTC(2026, 0, 1);
const second = 1000;

/** Hears what the page gets to see. */
class Listener {
  shown: string[] = [];
  chat: unknown[] = [];
  users: UserRecord[] = [];
  @subscribe('chat.users')
  handleUsers({ payload }: BusEvent<'chat.users'>) {
    this.users = payload;
  }
  @subscribe('announcementsUpdated')
  handleAnnouncements({ payload }: BusEvent<'announcementsUpdated'>) {
    // Hiding posts an empty list, which is noted as 'none'.
    this.shown.push(payload.activeAnnouncements[0]?.id ?? 'none');
  }
  @subscribe('chat.messages')
  handleMessages({ payload }: BusEvent<'chat.messages'>) {
    // The chat draws none without an author.
    const authors = payload.map(({ userId }) => this.users.find(({ id }) => id === userId)?.displayName);
    // Holds only if the users are posted ahead of the messages; the messages of the timeline name
    // no author and get the guest.
    expect(new Set(authors)).toEqual(new Set(['Guest']));
    // Noted as an offset from the start, which shows that the createdAt 'long ago' gave way to the
    // time worked out from the offset.
    this.chat.push(payload.map(({ id, createdAt }) => [id, Date.parse(createdAt) - start]));
  }
  @subscribe('chat.setTimeLine')
  handleTime({ payload }: BusEvent<'chat.setTimeLine'>) {
    this.chat.push(payload);
  }
}

const store = {
  // Follows the faked Date, so moving the timers moves the event's clock too.
  now: () => Date.now(),
  setEventFinished: vi.fn(),
  rootStore: {
    uiStore: { setIsAutowebinarChatReady: vi.fn() },
    roomStore: { chat: { postToPopupChatWindow: vi.fn() } },
  },
} as unknown as EventStore;

const timeline = readTimeline({
  duration: 60 * second,
  announcements: [
    { offset: 10 * second, data: { id: 'first' } },
    { offset: 20 * second, event: 'hide', data: {} },
    // Between two ticks: what falls on one belongs to both of its windows.
    { offset: 30 * second - 10, data: { id: 'second' } },
  ],
  chat: {
    users: [],
    messages: [
      { offset: 5 * second, data: { id: 'a', text: 'Hi', createdAt: 'long ago' } },
      { offset: 40 * second, data: { id: 'b', text: 'Bye' } },
    ],
  },
});

let replay: Autowebinar;
let page: Listener;

beforeEach(() => {
  // Must come before the replay starts, so that its interval is a fake one and runs only when a
  // test advances it.
  vi.useFakeTimers({ now: start });
  vi.clearAllMocks();
  replay = new Autowebinar();
  page = new Listener();
  eventBus.register(page);
});
afterEach(() => {
  // Stops the interval while the timers are still fake. It also calls setEventFinished, which is
  // cleared before the next test.
  replay.stop();
  replay.dispose();
  eventBus.unregister(page);
  vi.useRealTimers();
});

/**
 * Being late moves just the clock. The start stays where it was, so the first tick of a webinar
 * covers everything from offset 0 up to now.
 */
function join(eventType: PlaybackEventType, secondsLate: number) {
  vi.setSystemTime(start + secondsLate * second);
  const endDate = new Date(start + timeline.duration);
  replay.startEventLoop({ timeline, startDate: new Date(start), endDate, eventType, store });
}

test('who comes late to a webinar gets what was announced so far, and then the rest in time', () => {
  join('webinar', 25);
  vi.advanceTimersByTime(50);
  // The first tick, at 25.05 s, looks at 0 to 25.05 s and finds the announcement at 10 s and the
  // hiding at 20 s, in that order.
  expect(page.shown).toEqual(['first', 'none']);
  vi.advanceTimersByTime(5 * second);
  expect(page.shown).toEqual(['first', 'none', 'second']);
  // The end comes by the clock on the wall.
  vi.advanceTimersByTime(31 * second);
  // The clock has reached 61.05 s. The tick at 60.05 s was the first past the end and cleared the
  // interval, hence a single call.
  expect(store.setEventFinished).toHaveBeenCalledExactlyOnceWith(true);
  // This chat never said it was ready, so all it hears is the -1 with which stop() lifts the time
  // limit.
  expect(page.chat).toEqual([-1]);
});

test('a conference follows the player of its viewer: nothing new on the way back or in a pause', () => {
  join('conference', 25);
  vi.advanceTimersByTime(second);
  // The wall clock is at 26 s, but the player has not moved, so the window is 0 to 0.
  expect(page.shown).toEqual([]);
  // To 35 s passes all three announcements; 35 to 2 is a window that holds nothing, as is 2 to 2;
  // from 2 to 15 s the first comes again.
  for (const position of [35, 2, 2, 15]) {
    replay.setPlayerTime(position * second);
    vi.advanceTimersByTime(second);
  }
  expect(page.shown).toEqual(['first', 'none', 'second', 'first']);
});

test('the chat gets the messages once it is ready, until it confirms them, also from a paused player', () => {
  join('webinar', 1);
  replay.setPlayerTime(2 * second);
  vi.advanceTimersByTime(100);
  expect(page.chat).toEqual([]);
  eventBus.post('chat.isReady', true);
  vi.advanceTimersByTime(50);
  const messages = [
    ['a', 5 * second],
    ['b', 40 * second],
  ];
  // Readiness repeats the stored player time first, and the next tick brings both messages, even
  // the one at 40 s that lies ahead of the player.
  expect(page.chat).toEqual([start + 2 * second, messages]);
  eventBus.post('chat.messages.response', ['a']);
  vi.advanceTimersByTime(50);
  expect(page.chat.at(-1)).toEqual([messages[1]]);
  eventBus.post('chat.messages.response', ['b']);
  vi.advanceTimersByTime(second);
  // The time, both messages, and the one left over after the first confirmation; with both
  // confirmed, a further second of ticks adds nothing.
  expect(page.chat).toHaveLength(3);

  // Another chat takes its place, and begins with nothing.
  eventBus.post('chat.isReady', true);
  vi.advanceTimersByTime(50);
  // The confirmations of the former chat no longer count: the time is told again and both messages
  // are sent anew.
  expect(page.chat.slice(3)).toEqual([start + 2 * second, messages]);
});
