import { observer } from 'mobx-react-lite';
import { useChatRoot } from '../models/Root.ts';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import { daysBetween, formatClock, formatDay } from '../texts/dates.ts';
import row from './rows.module.css';

/** When a message was written: the hour of one of today, the day of an older one. */
export const DayOfMessage = observer(({ time }: { time: number }) => {
  const { today } = useChatRoot().ui;
  const texts = useChatTexts();
  const isOfToday = daysBetween(time, today) === 0;
  return <time className={row.day}>{isOfToday ? formatClock(time) : formatDay(time, texts, today)}</time>;
});
