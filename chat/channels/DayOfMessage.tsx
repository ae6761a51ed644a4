import { useChatTexts } from '../texts/ChatTexts.tsx';
import row from './rows.module.css';

const dayMs = 24 * 60 * 60 * 1000;

/** When a message was written: the hour of one of today, the day of an older one. */
export const DayOfMessage = ({ time }: { time: number }) => {
  const { t, language } = useChatTexts();
  const daysAgo = Math.round((startOfToday() - startOfDay(time)) / dayMs);
  const format = (options: Intl.DateTimeFormatOptions) => new Intl.DateTimeFormat(language, options).format(time);

  const text = () => {
    if (daysAgo === 0) return format({ hour: '2-digit', minute: '2-digit', hourCycle: 'h23' });
    if (daysAgo === 1) return t('time.yesterday');
    return daysAgo === 2 ? t('time.dayBefore') : format({ day: 'numeric', month: 'long' });
  };
  return <time className={row.day}>{text()}</time>;
};

const startOfToday = () => startOfDay(Date.now());
const startOfDay = (time: number) => new Date(time).setHours(0, 0, 0, 0);
