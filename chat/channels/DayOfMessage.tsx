import { useChatTexts } from '../texts/ChatTexts.tsx';
import { daysBetween, formatClock, formatDay } from '../texts/dates.ts';
import row from './rows.module.css';

/** When a message was written: the hour of one of today, the day of an older one. */
export const DayOfMessage = ({ time }: { time: number }) => {
  const texts = useChatTexts();
  return <time className={row.day}>{isToday(time) ? formatClock(time) : formatDay(time, texts)}</time>;
};

const isToday = (time: number) => daysBetween(time, Date.now()) === 0;
