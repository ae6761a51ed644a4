/** When a showing of a recorded show runs. */
export interface Schedule {
  /** A cron rule in UTC, for a showing that comes again. */
  recurrence?: string | null;
  startDate?: string | null;
  endDate?: string | null;
}

/** The session that runs now, or else the next one. Without a schedule it begins when somebody comes. */
export function findSession({ recurrence, startDate, endDate }: Schedule, duration: number, now = Date.now()) {
  const firstStart = startDate ? Date.parse(startDate) : now;
  const start = recurrence ? findOccurrence(recurrence, Math.max(now - duration, firstStart - 1)) : firstStart;
  const end = start + duration;
  return { start, end, isRunning: start <= now && now < end && !(endDate && Date.parse(endDate) <= now) };
}

const minute = 60_000;

/** The first minute after a moment that fits the rule. */
function findOccurrence(rule: string, after: number): number {
  const fields = rule.trim().split(/\s+/);
  const first = (Math.floor(after / minute) + 1) * minute;
  // A rule with a week day comes again within a week, any other one that the editor writes within a day.
  for (let time = first; time < first + 8 * 24 * 60 * minute; time += minute) {
    const date = new Date(time);
    const parts = [
      date.getUTCMinutes(),
      date.getUTCHours(),
      date.getUTCDate(),
      date.getUTCMonth() + 1,
      date.getUTCDay(),
    ];
    if (fields.every((field, index) => fits(field, parts[index]!, index === 4))) return time;
  }
  return first;
}

/** A star, a star with a step, or a list of numbers. Sunday is 0 or 7. */
function fits(field: string, value: number, isWeekDay: boolean): boolean {
  if (field === '*') return true;
  if (field.startsWith('*/')) return value % Number(field.slice(2)) === 0;
  return field.split(',').some((part) => Number(part) === value || (isWeekDay && value === 0 && part === '7'));
}
