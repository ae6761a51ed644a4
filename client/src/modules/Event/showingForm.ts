import dayjs from 'dayjs';
import timezonePlugin from 'dayjs/plugin/timezone.js';
import utc from 'dayjs/plugin/utc.js';
import type { PlaybackEvent } from '../Api/families/PlaybackEventsApi.ts';
import { getRecurrenceWeekDays } from '#shared/dates.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import type { EditedPlaybackEvent } from './PlaybackEventsListStore.ts';
import { buildRecurrenceCron, parseRecurrenceWeekDays } from './recurrence.ts';

dayjs.extend(utc);
dayjs.extend(timezonePlugin);

export const PlaybackEventKind = { oneTime: 'one-time', recurrent: 'recurrent', persistent: 'constant' } as const;
export type PlaybackEventKind = (typeof PlaybackEventKind)[keyof typeof PlaybackEventKind];

/** What is asked about a showing. Dates and times are those on a clock in its time zone: "2024-05-06", "10:00". */
export interface ShowingForm {
  kind: PlaybackEventKind;
  startDate: string | null;
  startTime: string | null;
  /** The last day on which it may come again. */
  endDate: string | null;
  hasNoFinish: boolean;
  timezone: string;
  /** 1 is Monday. */
  daysOfWeek: readonly number[];
}

type Showing = Pick<PlaybackEvent, 'startDate' | 'endDate' | 'recurrence' | 'timezone'>;

export function getPlaybackEventKind({ startDate, recurrence }: Pick<Showing, 'startDate' | 'recurrence'>) {
  if (!startDate) return PlaybackEventKind.persistent;
  return recurrence ? PlaybackEventKind.recurrent : PlaybackEventKind.oneTime;
}

/** The names are one text, Monday first. */
export const getWeekDayNumbers = (names: string) => names.split(' ').map((_, index) => index + 1);

export const getDefaultTimeZone = (language: string) => (language === 'en' ? 'Europe/Berlin' : 'Europe/Moscow');

/** The moment at which a clock in the zone shows the date and the time. */
export function toZonedUtcDate(date: string | null, time: string | null, zone: string): Date | null {
  return date && time ? dayjs.tz(`${date}T${time}`, zone).toDate() : null;
}

export function createShowingForm(event: EditedPlaybackEvent, language: string, weekDayNames: string): ShowingForm {
  const timezone = event.timezone || getDefaultTimeZone(language);
  const inZone = (date: Date | null, format: string) => date && atZone(date, timezone).format(format);
  return {
    kind: event.id ? getPlaybackEventKind(event) : PlaybackEventKind.oneTime,
    startDate: inZone(event.startDate, DATE),
    startTime: inZone(event.startDate, 'HH:mm'),
    endDate: inZone(event.endDate, DATE),
    hasNoFinish: !event.endDate,
    timezone,
    daysOfWeek: event.recurrence ? getWeekDays({ ...event, timezone }) : getWeekDayNumbers(weekDayNames),
  };
}

/** Only what the kind asks for counts. */
export function isShowingComplete(form: ShowingForm): boolean {
  if (form.kind === PlaybackEventKind.persistent) return true;
  if (!form.startDate || !form.startTime || !form.timezone) return false;
  return (
    form.kind === PlaybackEventKind.oneTime || Boolean(form.daysOfWeek.length && (form.hasNoFinish || form.endDate))
  );
}

/** As the service keeps it. */
export function readShowingForm(form: ShowingForm, language: string): Showing {
  const { kind, timezone, endDate } = form;
  if (kind === PlaybackEventKind.persistent) {
    return { startDate: null, endDate: null, recurrence: null, timezone: getDefaultTimeZone(language) };
  }
  const startDate = toZonedUtcDate(form.startDate, form.startTime, timezone);
  if (kind === PlaybackEventKind.oneTime || !startDate) return { startDate, endDate: null, recurrence: null, timezone };

  const weekDays = shiftWeekDays(form.daysOfWeek, daysAheadInUtc(startDate, timezone));
  return {
    startDate,
    endDate: form.hasNoFinish ? null : toZonedUtcDate(endDate, '23:59:59.999', timezone),
    recurrence: buildRecurrenceCron(startDate, weekDays),
    timezone,
  };
}

/** "MON, WED", as the days are called in the showing's time zone. */
export function describeWeekDays(showing: Pick<Showing, 'startDate' | 'recurrence' | 'timezone'>, names: string) {
  const days = getWeekDays(showing);
  return days.length ? getRecurrenceWeekDays(`* ${days.join(',')}`, names) : null;
}

/**
 * "05/06/24", in Russian "06/05/24", and the time as the viewer's country writes it: both by a clock in the zone, or else
 * by the viewer's own.
 */
export function formatStart(start: Date, zone?: string) {
  const options = { timeZone: zone && isTimeZone(zone) ? zone : undefined };
  return {
    date: start.toLocaleDateString(getCurrentLanguage() === 'ru' ? 'en-GB' : 'en-US', {
      ...options,
      day: '2-digit',
      month: '2-digit',
      year: '2-digit',
    }),
    time: start.toLocaleTimeString([], { ...options, hour: '2-digit', minute: '2-digit' }),
  };
}

const DATE = 'YYYY-MM-DD';

function getWeekDays({ startDate, recurrence, timezone }: Pick<Showing, 'startDate' | 'recurrence' | 'timezone'>) {
  const days = recurrence ? parseRecurrenceWeekDays(recurrence) : [];
  return startDate ? shiftWeekDays(days, -daysAheadInUtc(startDate, timezone)) : days;
}

/** The rule is read in UTC: what begins on Monday at one o'clock in Moscow comes again on Sundays there. */
function daysAheadInUtc(start: Date, zone: string): number {
  const days = [start.toISOString().slice(0, DATE.length), atZone(start, zone).format(DATE)] as const;
  return Math.sign(Date.parse(days[0]) - Date.parse(days[1]));
}

const shiftWeekDays = (days: readonly number[], by: number) =>
  days.map((day) => ((day - 1 + by + 7) % 7) + 1).toSorted((one, other) => one - other);

const atZone = (date: Date, zone: string) => (isTimeZone(zone) ? dayjs(date).tz(zone) : dayjs(date));

function isTimeZone(name: string): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en', { timeZone: name }));
  } catch {
    return false;
  }
}
