/** When a showing of a recorded show runs. */
export interface Schedule {
  /** A cron rule in UTC, for a showing that comes again. */
  recurrence?: string | null;
  startDate?: string | null;
  endDate?: string | null;
  /** It was never shown before. */
  createdAt?: string;
}

/** The session that runs now, or else the next one, or else the last one. Without a schedule it begins when somebody comes. */
export function findSession({ recurrence, startDate, endDate }: Schedule, duration: number, now = Date.now()) {
  const firstStart = startDate ? Date.parse(startDate) : now;
  const lastEnd = endDate ? Date.parse(endDate) : Infinity;
  let start = recurrence ? findOccurrence(recurrence, Math.max(now - duration, firstStart - 1)) : firstStart;
  if (recurrence && start >= lastEnd) start = findOccurrence(recurrence, lastEnd, -minute);
  const end = start + duration;
  return { start, end, isRunning: start <= now && now < end && now < lastEnd };
}

/** When the sessions of the last week began, the earliest first. */
export function findPastStarts({ recurrence, startDate, endDate, createdAt }: Schedule, now = Date.now()): number[] {
  if (!startDate) return [];
  const firstStart = Date.parse(startDate);
  if (!recurrence) return firstStart <= now ? [firstStart] : [];

  const last = Math.min(now, endDate ? Date.parse(endDate) : now);
  const starts: number[] = [];
  const fields = recurrence.trim().split(/\s+/);
  const from = Math.max(firstStart, Date.parse(createdAt ?? startDate), now - 7 * 24 * 60 * minute);
  for (let time = Math.ceil(from / minute) * minute; time <= last; time += minute) {
    if (isOccurrence(fields, time)) starts.push(time);
  }
  return starts;
}

const minute = 60_000;

/** The first minute after a moment that fits the rule, or with a negative step the last one before it. */
function findOccurrence(rule: string, moment: number, step = minute): number {
  const fields = rule.trim().split(/\s+/);
  const first = step > 0 ? (Math.floor(moment / minute) + 1) * minute : (Math.ceil(moment / minute) - 1) * minute;
  // A rule with a week day comes again within a week, any other one that the editor writes within a day.
  for (let time = first; Math.abs(time - first) < 8 * 24 * 60 * minute; time += step) {
    if (isOccurrence(fields, time)) return time;
  }
  return first;
}

function isOccurrence(fields: readonly string[], time: number): boolean {
  const date = new Date(time);
  const parts = [date.getUTCMinutes(), date.getUTCHours(), date.getUTCDate(), date.getUTCMonth() + 1, date.getUTCDay()];
  return fields.every((field, index) => fits(field, parts[index]!, index === 4));
}

/** A star, a star with a step, or a list of numbers. Sunday is 0 or 7. */
function fits(field: string, value: number, isWeekDay: boolean): boolean {
  if (field === '*') return true;
  if (field.startsWith('*/')) return value % Number(field.slice(2)) === 0;
  return field.split(',').some((part) => Number(part) === value || (isWeekDay && value === 0 && part === '7'));
}
