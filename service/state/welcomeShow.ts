/*
 * Builds the fixed data of a sample show: the recording, the event that schedules it, and a
 * timeline of banners and chat messages. The event points to the recording through `playbackId`,
 * and both share the same name, space and join settings. The timeline is handed over as a
 * function, because its banner links need an origin that is known only to the caller.
 */
import type { Hosted } from './hosted.ts';

const second = 1000;
/**
 * Four minutes of show in a five-minute cycle: a session from 12:00 ends at 12:04, and the next
 * begins at 12:05. The offsets of banners and messages have to stay below this length; the last
 * message comes at 222 seconds.
 */
const duration = 240 * second;

/** A recorded webinar that starts anew every five minutes, so that there is always one to watch or to wait for. */
export function createWelcomeShow({ id: spaceId }: { id: string }) {
  // `fields` and `counters` are constants declared further down, so calling this while the module
  // is still loading would throw. Every show made here shares these same objects, and a change to
  // one reaches them all.
  const common = { spaceId, name: 'Meetings that people come back to', type: 'webinar', joinSettings: { fields } };
  const show = {
    ...common,
    id: 'welcome-show',
    readinessStatus: 'published',
    assetId: 'welcome-show',
    recordId: null,
    duration,
    counters,
  };
  const event = {
    ...common,
    id: 'welcome',
    alias: 'welcome',
    playbackId: show.id,
    recurrence: '*/5 * * * *',
    startDate: '2025-01-01T00:00:00.000Z',
    endDate: null,
    timezone: 'UTC',
    createdAt: '2025-01-01T00:00:00.000Z',
  };
  return { show, event, timeline };
}

/** The space that a newcomer finds. */
export const firstSpaceOf = ({ spaces }: Hosted) => [...spaces.values()][0]!;

const counters = {
  recurring: 1,
  nonRecurring: 0,
  persistent: 0,
  sessionsRunning: 0,
  sessionsCompleted: 0,
  participated: 0,
};

const fields = [
  { slug: 'userName', title: 'admin.classrooms.userName', type: 'text', enabled: true, required: true },
  { slug: 'email', title: 'admin.classrooms.email', type: 'email', enabled: true, required: false },
];

/**
 * The keys tie messages to their authors, and the type of `talk` admits no others. With the prefix
 * added on both sides, the entry at 2 seconds by 'nora' becomes offset 2000 with the user
 * 'welcome-nora'.
 */
const users = { nora: 'Nora Host', ivan: 'Ivan', mei: 'Mei', luis: 'Luis' };

/** Seconds, who, what. */
const talk: [number, keyof typeof users, string][] = [
  [2, 'nora', 'Welcome! Write your questions here, I read along.'],
  [6, 'ivan', 'Hello from Kazan'],
  [9, 'mei', 'Hi all, hello from Taipei'],
  [24, 'luis', 'Will there be a recording?'],
  [31, 'nora', 'You are watching it :)'],
  [48, 'mei', 'One sentence is harder than it sounds'],
  [70, 'ivan', 'Our invitations go out to forty people. Every week.'],
  [84, 'nora', 'Try eight, and send the rest good notes.'],
  [112, 'luis', 'What do you ask first?'],
  [121, 'nora', '“What would make this hour worth it for you?”'],
  [158, 'mei', 'Ten seconds. I counted. It works!'],
  [190, 'ivan', 'We always forget the names'],
  [222, 'nora', 'Thank you for coming. See you next week!'],
];

const offer = (origin: string, id: string, title: string, description: string) => ({
  id,
  type: 'promo_button',
  title,
  description,
  buttonText: 'Have a look',
  url: `${origin}/hosted/offer`,
});

/** Takes the origin of the service, since banners lead to whole addresses. */
const timeline = (origin: string) => ({
  duration,
  recordId: null,
  announcements: [
    { offset: 12 * second, data: offer(origin, 'guide', 'The guide to this webinar', 'All eight steps on one page.') },
    { offset: 60 * second, event: 'hide', data: {} },
    { offset: 150 * second, data: offer(origin, 'course', 'Go on with the course', 'Four evenings, in small groups.') },
    { offset: 210 * second, event: 'hide', data: {} },
  ],
  chat: {
    users: Object.entries(users).map(([id, displayName]) => ({ id: `welcome-${id}`, displayName })),
    messages: talk.map(([offset, author, text], index) => ({
      offset: offset * second,
      data: { id: `welcome-${index}`, userId: `welcome-${author}`, text },
    })),
  },
});
