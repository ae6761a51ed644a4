/*
 * Checks the way of a showing from the form to its stored rule and back, and the sessions that a
 * schedule finds from such rules. The form holds local time and week days from 1 for Monday to 7
 * for Sunday, while the stored rule is in UTC, so hours and sometimes days shift. The clock starts
 * at midnight UTC on 6 May 2024, which decides what is still to come.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import i18n from '#locales/i18n.ts';
import type { PlaybackEvent } from '../Api/families/PlaybackEventsApi.ts';
import { PlaybackScheduleBuilder, type SortOrder } from './PlaybackScheduleBuilder.ts';
import { createShowingForm, describeWeekDays, formatStart, readShowingForm, type ShowingForm } from './showingForm.ts';

const names = 'Mon Tue Wed Th Fri Sat Sun';
const everyDay = [1, 2, 3, 4, 5, 6, 7];
/**
 * Moscow is three hours ahead of UTC, so 10:00 is kept as 07:00.
 */
const form: ShowingForm = {
  kind: 'recurrent',
  startDate: '2024-05-06',
  startTime: '10:00',
  endDate: null,
  hasNoFinish: true,
  timezone: 'Europe/Moscow',
  daysOfWeek: [1, 5],
};
const mayEnds = { hasNoFinish: false, endDate: '2024-05-31' };
/**
 * New York is four hours behind in May: 21:30 is 01:30 UTC on the next day, and days 1,5 become
 * 2,6.
 */
const lateInNewYork = { timezone: 'America/New_York', startTime: '21:30' };
/**
 * 01:00 in Moscow is 22:00 UTC on the day before, so Monday becomes 7 and Sunday becomes 6.
 */
const earlyInMoscow = { startTime: '01:00', daysOfWeek: [1, 7] };

beforeEach(() => void vi.useFakeTimers({ now: new Date('2024-05-06T00:00Z') }));
afterEach(() => void vi.useRealTimers());

// Monday is 6 May 2024.
test.each<[string, Partial<ShowingForm>, start: string | null, end: string | null, rule: string | null]>([
  ['chosen days', {}, '2024-05-06T07:00:00.000Z', null, '0 7 * * 1,5'],
  ['the last day counts to its end', mayEnds, '2024-05-06T07:00:00.000Z', '2024-05-31T20:59:59.999Z', '0 7 * * 1,5'],
  ['a day that UTC begins earlier', lateInNewYork, '2024-05-07T01:30:00.000Z', null, '30 1 * * 2,6'],
  ['a day that UTC begins later', earlyInMoscow, '2024-05-05T22:00:00.000Z', null, '0 22 * * 6,7'],
  ['once', { ...mayEnds, kind: 'one-time' }, '2024-05-06T07:00:00.000Z', null, null],
  ['always', { kind: 'constant' }, null, null, null],
])('a showing is kept and edited again: %s', (_, values, start, end, recurrence) => {
  const filled = { ...form, ...values };
  const kept = readShowingForm(filled, 'en');
  expect([kept.startDate?.toISOString() ?? null, kept.endDate?.toISOString() ?? null, kept.recurrence]).toEqual([
    start,
    end,
    recurrence,
  ]);
  // Without a start there is no form to compare, and the zone chosen in the form is not kept.
  if (!start) return expect(kept.timezone).toBe('Europe/Berlin');

  const edited = createShowingForm({ ...kept, id: 'E' }, 'en', names);
  const isOnce = !recurrence;
  // A single showing keeps neither an end nor week days, so these come back as no finish and all
  // seven days.
  expect(edited).toEqual({ ...filled, ...(isOnce && { endDate: null, hasNoFinish: true, daysOfWeek: everyDay }) });
});

test.each([
  ['ru', '06/05/24'],
  ['en', '05/06/24'],
])('in the language "%s" a showing of 6 May is on %s', async (language, date) => {
  // formatStart is given no language, so the shared i18n has to switch before it runs.
  await i18n.changeLanguage(language);
  expect(formatStart(new Date('2024-05-06T07:00Z')).date).toBe(date);
});

const showing = (id: string, start: string, recurrence: string | null = null, end?: string) =>
  ({
    id,
    recurrence,
    startDate: new Date(`${start}Z`),
    endDate: end ? new Date(`${end}Z`) : null,
    timezone: 'UTC',
  }) as PlaybackEvent;
const weekly = showing('w', '2024-05-06T07:00', '0 7 * * 1,5');
/**
 * Sundays and Mondays up to 20 May: from the fixed clock on these are the 6th, 12th, 13th, 19th
 * and 20th.
 */
const untilMonday = showing('u', '2024-05-01T09:00', '0 9 * * 0,1', '2024-05-20T23:59');
/**
 * The same moment as the Friday session of the weekly showing.
 */
const once = showing('o', '2024-05-10T07:00');

test.each<[string, PlaybackEvent[], SortOrder, string[][]]>([
  [
    'the first session is at the start',
    [weekly],
    'asc',
    [
      ['w 06', 'w 10'],
      ['w 13', 'w 17'],
    ],
  ],
  [
    'a page ends between two starts',
    [weekly, once],
    'asc',
    [
      ['w 06', 'w 10', 'o 10'],
      ['w 13', 'w 17'],
    ],
  ],
  ['sessions end, Sunday is 0 too', [untilMonday], 'asc', [['u 06', 'u 12'], ['u 13', 'u 19'], ['u 20'], []]],
  ['the last one first', [untilMonday, once], 'desc', [['u 20', 'u 19'], ['u 13', 'u 12'], ['o 10', 'u 06'], []]],
  [
    'what never ends has no last one',
    [weekly],
    'desc',
    [
      ['w 06', 'w 10'],
      ['w 13', 'w 17'],
    ],
  ],
  ['what has begun is over', [showing('p', '2024-05-05T23:00')], 'asc', [[]]],
  ['a rule that nobody can read', [showing('x', '2024-05-01T00:00', '61 7 * * 1'), once], 'asc', [['o 10'], []]],
])('sessions to come: %s', (_, events, order, pages) => {
  // Two to a page, yet sessions that start together are not parted: on 10 May at 07:00 both w and
  // o begin, so that page holds three.
  const schedule = new PlaybackScheduleBuilder({ events, limit: 2 });
  const read = () =>
    schedule
      .nextSessions(order)
      .map(({ playbackEventId, startDate }) => `${playbackEventId} ${startDate!.toISOString().slice(8, 10)}`);
  // All pages are read from one schedule, each going on where the last one ended. An empty page at
  // the end shows that nothing is left.
  expect(pages.map(read)).toEqual(pages);
});

test('a range begins now at the earliest', () => {
  vi.setSystemTime(new Date('2024-05-10T12:00Z'));
  const schedule = new PlaybackScheduleBuilder({ events: [showing('d', '2024-05-01T07:00', '0 7 * * *')], limit: 9 });
  schedule.setDateRange({ startDate: new Date('2024-05-09T00:00Z'), endDate: new Date('2024-05-12T23:59Z') });
  // It is noon on the 10th, so the starts at 07:00 on the 9th and 10th are over. The limit of 9 is
  // too high to cut anything off.
  expect(schedule.nextSessions('asc').map(({ startDate }) => startDate!.getUTCDate())).toEqual([11, 12]);
});

test('week days are named as in the time zone of the showing', () => {
  const start = { startDate: new Date('2024-05-05T22:00Z'), timezone: 'Europe/Moscow' };
  // 22:00 UTC is 01:00 of the next day in Moscow, so Sunday and Tuesday in the rule are named
  // Monday and Wednesday.
  expect(describeWeekDays({ ...start, recurrence: '0 22 * * 0,2' }, names)).toBe('MON, WED');
});
