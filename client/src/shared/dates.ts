import dayjs from 'dayjs';
import { getCurrentLanguage } from './language.ts';

type DateLike = Date | string | number;

/** "09:05" */
export function formatTime(date: DateLike): string {
  return dayjs(date).format('HH:mm');
}

/** "09:05 — 10:00", or the start alone. */
export function formatTimeRange(start: DateLike, end?: DateLike | null): string {
  return end ? `${formatTime(start)} — ${formatTime(end)}` : formatTime(start);
}

/** The short date and time of the interface's language: "12/31/2025, 9:05 PM" or "31.12.2025, 21:05". */
export function formatDateTime(date: DateLike = new Date()): string {
  return dayjs(date).format(getCurrentLanguage() === 'ru' ? 'DD.MM.YYYY, H:mm' : 'MM/DD/YYYY, h:mm A');
}

/** The date in numbers, as people write it where this browser is at home. */
export function formatDate(date: DateLike): string {
  return new Date(date).toLocaleDateString(undefined, { year: 'numeric', month: 'numeric', day: 'numeric' });
}

/** Hours, minutes and seconds between the date and now: "25:03:04". */
export function formatElapsedTime(date: DateLike): string {
  return formatDuration(Math.abs(Date.now() - new Date(date).getTime()));
}

/** "25:03:04" */
export function formatDuration(milliseconds: number): string {
  const seconds = Math.floor(milliseconds / 1000);
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}

export function daysToMonths(days: number): number {
  return days <= 0 ? 0 : Math.round(days / 30);
}

/**
 * The week days of a recurrence rule, whose numbers stand behind its last star: "MON, WED". The names are one text,
 * Monday first; Sunday is 0 or 7.
 */
export function getRecurrenceWeekDays(rule: string, names: string): string | null {
  if (!rule.includes('*')) return null;

  const weekDays = names.toUpperCase().split(' ');
  const days = rule.slice(rule.lastIndexOf('*') + 1).split(',');
  const positions = new Set(days.map((day) => (Number(day) || weekDays.length) - 1));
  return weekDays.filter((_, position) => positions.has(position)).join(', ');
}
