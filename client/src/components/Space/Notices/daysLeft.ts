import dayjs from 'dayjs';

/** Calendar days until the date, as people count them: 0 on the day itself, -1 without a date or after it. */
export function getDaysLeft(endsAt: string | null | undefined): number {
  if (!endsAt || dayjs(endsAt).isBefore(dayjs())) return -1;
  return dayjs(endsAt).startOf('day').diff(dayjs().startOf('day'), 'day');
}
