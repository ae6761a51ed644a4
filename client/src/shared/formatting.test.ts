/*
 * Pins down the exact results of the helpers for names, dates, records and page styles. Tables run
 * one case per row; the other tests call a helper on fixed values. The clock and the language of
 * i18n are shared by all tests here, so one that changes either relies on the reset that follows
 * it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import i18n from '#locales/i18n.ts';
import { formatDateTime, formatElapsedTime, formatTimeRange, getRecurrenceWeekDays } from './dates.ts';
import { getCurrentLanguage } from './language.ts';
import { cutParticipantName, getInitials, isChangedIgnoringCase, pickColor } from './names.ts';
import { buildWindowFeatures, getVideoTransformCss } from './page.ts';
import { isShallowDifferent, parseJsonObject } from './records.ts';

// Runs after a failed test too, so neither a frozen clock nor another language reaches the next
// one.
afterEach(async () => {
  vi.useRealTimers();
  await i18n.changeLanguage('en');
});

// Capitals are made only when no initial is an emoji: "anna 🚀" has one in second place, so its
// first letter comes back as typed.
test.each([
  ['anna maria smith', 'AM'],
  ['  bob ', 'B'],
  ['👩‍🚀 anna', '👩‍🚀'],
  ['anna 🚀', 'a'],
  ['élodie', 'É'],
  ['  ', ''],
  ['', ''],
])('the initials of %j are %j', (name, expected) => expect(getInitials(name)).toBe(expected));

test.each([
  [39, 39],
  [38, 40],
])('after %i letters an emoji of a long name ends it at %i', (count, length) => {
  // The emoji takes two UTF-16 units. After 39 letters the cut at 40 splits it and the half is
  // dropped; after 38 it just fits.
  expect(cutParticipantName(`${'x'.repeat(count)}🚀 Smith`)).toHaveLength(length);
});

test('the colour follows the length of the name', () => {
  const palette = [...'0123456789'];
  const pick = (length: number) => pickColor(palette, 'x'.repeat(length));
  // Up to the palette's size the index is the length minus one, beyond it the remainder: 3 gives
  // 2, 11 gives 1, 20 gives 0.
  expect([3, 10, 11, 20].map(pick)).toEqual(['2', '9', '1', '0']);
  expect([pick(0), pickColor([], 'x')]).toEqual(['#fff', '#fff']);
});

test('a typed name differs by its letters, not by case or blanks around it', () => {
  expect(isChangedIgnoringCase(' Anna', 'anna')).toBe(false);
  // Blanks are trimmed from the first text only.
  expect(isChangedIgnoringCase('anna', ' anna')).toBe(true);
  expect(isChangedIgnoringCase('', 'anna')).toBe(false);
});

test('dates and texts follow the language, a regional one too', async () => {
  const evening = new Date(2025, 11, 31, 21, 5);
  expect(formatDateTime(evening)).toBe('12/31/2025, 9:05 PM');
  await i18n.changeLanguage('ru-RU');
  expect([getCurrentLanguage(), formatDateTime(evening)]).toEqual(['ru', '31.12.2025, 21:05']);
  await i18n.changeLanguage('de');
  expect(getCurrentLanguage()).toBe('en');
});

test('times are shown as spans', () => {
  vi.useFakeTimers({ now: new Date(2025, 0, 2, 10, 3, 4) });
  // Hours run on past a full day instead of starting again at 0.
  expect(formatElapsedTime(new Date(2025, 0, 1, 9, 0, 0))).toBe('25:03:04');
  expect(formatTimeRange(new Date(2025, 0, 1, 9, 5), new Date(2025, 0, 1, 10, 0))).toBe('09:05 — 10:00');
});

// Both 0 and 7 stand for Sunday, and the days come out Monday first whatever their order in the
// rule.
test.each([
  ['0 9 * * 0,1', 'MON, SUN'],
  ['0 9 * * 7,3', 'WED, SUN'],
  ['every day', null],
])('the rule %j repeats on %j', (rule, expected) => {
  expect(getRecurrenceWeekDays(rule, 'Mon Tue Wed Th Fri Sat Sun')).toBe(expected);
});

test('records are compared and read by their fields', () => {
  expect(isShallowDifferent({ a: 1, b: 2 }, { b: 2, a: 1 })).toBe(false);
  expect(isShallowDifferent({ a: undefined }, { b: 1 })).toBe(false);
  expect(isShallowDifferent({ a: 1 }, { a: 1, b: 2 })).toBe(true);
  expect(['{"a":1}', '[1]', 'null', '7', '{'].map(parseJsonObject)).toEqual([{ a: 1 }, [1], null, null, null]);
});

test('pictures turn and windows open as asked', () => {
  expect(getVideoTransformCss({ videoIncline: 90, videoFlipH: true })).toBe('rotate(90deg) scaleX(-1)');
  // An angle of 0 is falsy, so no rotate() is written.
  expect(getVideoTransformCss({ videoIncline: 0, videoFlipV: false })).toBe('');
  expect(buildWindowFeatures({ width: 800, toolbar: true })).toBe('width=800,toolbar=yes');
});
