const MINUTE_MS = 60_000;
const DAY_MS = 24 * 60 * MINUTE_MS;

/** When something comes again, in UTC. */
export interface RecurrenceRule {
  /** Minutes since midnight, ascending. */
  times: readonly number[];
  /** 1 is Monday, 7 is Sunday. */
  weekDays: readonly number[];
}

/** Milliseconds since the epoch; the end is outside. */
export interface Stretch {
  from: number;
  to: number;
}

/** The text that the service keeps: minute and hour of the start in UTC, any date, and the week days. */
export function buildRecurrenceCron(start: Date | null, weekDays: readonly number[] | null): string | null {
  if (!start || !weekDays) return null;
  return `${start.getUTCMinutes()} ${start.getUTCHours()} * * ${weekDays.join(',')}`;
}

/** Null for a text that is no rule of times and week days. */
export function parseRecurrence(text: string): RecurrenceRule | null {
  const fields = text.trim().split(/\s+/);
  if (fields.length !== 5 || fields[2] !== '*' || fields[3] !== '*') return null;

  const minutes = parseField(fields[0]!, 0, 59);
  const hours = parseField(fields[1]!, 0, 23);
  const days = parseField(fields[4]!, 0, 7);
  if (!minutes || !hours || !days) return null;

  const weekDays = [...new Set(days.map((day) => day || 7))].toSorted((one, other) => one - other);
  return { times: hours.flatMap((hour) => minutes.map((minute) => hour * 60 + minute)), weekDays };
}

export const parseRecurrenceWeekDays = (text: string) => parseRecurrence(text)?.weekDays ?? [];

/** The starts within a stretch of time; the last one comes first when descending. Without an end they never stop. */
export function* findOccurrences({ times, weekDays }: RecurrenceRule, { from, to }: Stretch, isDescending = false) {
  const firstDay = startOfDay(isDescending ? to : from);
  const timesInOrder = isDescending ? times.toReversed() : times;
  const isInside = (day: number) => (isDescending ? day + DAY_MS > from : day < to);

  for (let day = firstDay; isInside(day); day += isDescending ? -DAY_MS : DAY_MS) {
    if (!weekDays.includes(new Date(day).getUTCDay() || 7)) continue;
    for (const time of timesInOrder) {
      const start = day + time * MINUTE_MS;
      if (start >= from && start < to) yield start;
    }
  }
}

const startOfDay = (time: number) => Math.floor(time / DAY_MS) * DAY_MS;

/** A list of numbers, ranges and stars, each perhaps with a step. */
function parseField(field: string, least: number, most: number): number[] | null {
  const values = new Set<number>();
  for (const part of field.split(',')) {
    const [, range, first, last, step = '1'] = /^(\*|(\d+)(?:-(\d+))?)(?:\/(\d+))?$/.exec(part) ?? [];
    if (!range || step === '0') return null;
    const from = range === '*' ? least : Number(first);
    const to = range === '*' ? most : Number(last ?? first);
    if (from < least || to > most || from > to) return null;
    for (let value = from; value <= to; value += Number(step)) values.add(value);
  }
  return [...values].toSorted((one, other) => one - other);
}
