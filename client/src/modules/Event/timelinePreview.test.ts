/*
 * Runs one stored timeline through readTimeline at load and checks what the chat and announcement
 * previews make of it. The last test mixes broken entries into the same data and expects an equal
 * timeline, so a change to the shared fixture reaches every expectation built on it.
 */
import { expect, test } from 'vitest';
import { readTimeline } from './readTimeline.ts';
import { buildAnnouncementsPreview, buildChatPreview } from './timelinePreview.ts';

const message = (offset: number, text: string, userId?: string) => ({ offset, data: { id: text, text, userId } });
const announcement = (offset: number, title: string) => ({ offset, data: { id: title, title } });

/**
 * The duration is 3,600,000 + 120,000 + 3,000 ms, so the last announcement ends at 01:02:03.
 */
const stored = {
  duration: 3_723_000,
  chat: {
    users: [{ id: 'n', displayName: 'Nora' }],
    messages: [message(0, 'a', 'n'), message(1, 'b', 'n'), message(2, 'c'), message(3, 'd'), message(4, 'e', 'n')],
  },
  announcements: [
    announcement(60_000, 'first'),
    { offset: 90_000, event: 'hide', data: {} },
    announcement(100_000, 'second'),
    announcement(120_000, 'last'),
  ],
};
const timeline = readTimeline(stored);

test('what one person writes in a row stands together; guests are nobody in particular', () => {
  const groups = buildChatPreview(timeline).map(({ userName, entries }) => [
    userName,
    entries.map(({ text }) => text).join(''),
  ]);
  // A group grows only by a matching user id: c and d have none and stay apart, and e follows d,
  // so Nora gets a second group.
  expect(groups).toEqual([
    ['Nora', 'ab'],
    ['Guest', 'c'],
    ['Guest', 'd'],
    ['Nora', 'e'],
  ]);
});

test('an announcement stands until it is hidden, until the next one, or until the end', () => {
  const shown = buildAnnouncementsPreview(timeline).map(({ title, startTime, endTime }) => [title, startTime, endTime]);
  // The hide entry at 90,000 ms ends the first announcement and makes no row itself.
  expect(shown).toEqual([
    ['first', '00:01:00', '00:01:30'],
    ['second', '00:01:40', '00:02:00'],
    ['last', '00:02:00', '01:02:03'],
  ]);
});

test('entries that make no sense are left out, the others stay', () => {
  const { chat, announcements } = stored;
  const odd = [{ offset: 0 }, null, { offset: 'a', data: {} }];
  const spoiled = {
    ...stored,
    announcements: [...odd, ...announcements],
    chat: { ...chat, messages: [...odd, ...chat.messages] },
  };
  expect(readTimeline(spoiled)).toEqual(timeline);
  for (const nothing of [{}, null]) {
    expect(readTimeline(nothing)).toMatchObject({ announcements: [], chat: { users: [], messages: [] } });
  }
});
