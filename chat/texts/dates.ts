/*
 * Writes times in the reader's language and local time zone, taking the words for recent days from
 * the chat's texts.
 */
import dayjs from 'dayjs';
import 'dayjs/locale/ru';
import type { ChatTexts } from './ChatTexts.tsx';
import type { ChatTextKey } from './en.ts';

/** By the calendar: a minute after midnight is another day. */
export function daysBetween(from: number, to: number): number {
  // Two midnights are 23 or 25 hours apart where the clocks change: 23 / 24 is 0.96, which rounds
  // to 1.
  return Math.round((new Date(to).setHours(0, 0, 0, 0) - new Date(from).setHours(0, 0, 0, 0)) / dayMs);
}

const dayMs = 24 * 60 * 60 * 1000;

/** "Today", "Yesterday", "5 March", "5 March 2024". */
export function formatDay(time: number, { t, language }: ChatTexts, today: number): string {
  // Days further back, and days to come with their negative number, have no entry and are written
  // as a date.
  const recent = recentDays[daysBetween(time, today)];
  return recent
    ? t(recent)
    : dayjs(time)
        .locale(language)
        .format(`D MMMM${yearOf(time, today)}`);
}

const recentDays: Partial<Record<number, ChatTextKey>> = { 0: 'time.today', 1: 'time.yesterday', 2: 'time.dayBefore' };

/** "05 March 14:07" */
export function formatMoment(time: number, { language }: ChatTexts, today: number): string {
  return dayjs(time)
    .locale(language)
    .format(`DD MMMM${yearOf(time, today)} HH:mm`);
}

/**
 * The space belongs to the year, so that no gap is left where the year is not written.
 */
const yearOf = (time: number, today: number) =>
  new Date(time).getFullYear() === new Date(today).getFullYear() ? '' : ' YYYY';

export const formatClock = (time: number) => dayjs(time).format('HH:mm');

export const formatFullMoment = (time: number, { language }: ChatTexts) =>
  dayjs(time).format(language === 'ru' ? 'DD.MM.YYYY, HH:mm' : 'MM/DD/YYYY, HH:mm');
