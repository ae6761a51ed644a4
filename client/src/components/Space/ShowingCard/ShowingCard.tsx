import type { ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { describeWeekDays } from '#modules/Event/showingForm.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './ShowingCard.module.css';

interface ShowingCardProps {
  title: string;
  badges?: ReactNode;
  /** The name of the time zone. */
  zone?: string;
  /** A line under the rest. */
  note?: ReactNode;
  buttons?: ReactNode;
  isRunning?: boolean;
}

/** When a recorded event is shown, and what can be done about it. */
export const ShowingCard = ({ title, badges, zone, note, buttons, isRunning = false }: ShowingCardProps) => (
  <article className={`${styles.card} ${isRunning ? styles.running : ''}`} data-testid="showing">
    <div className={styles.about}>
      <FigmaTypography size="main-text-bold" as="h3">
        {title}
      </FigmaTypography>
      {badges && <div className={styles.badges}>{badges}</div>}
      {zone && <span>{zone}</span>}
      {note && <span>{note}</span>}
    </div>
    <div className={styles.buttons}>{buttons}</div>
  </article>
);

/** The class of a button that shows only while the pointer or the focus is on the card. */
export const shownOnHover = styles.shownOnHover;

interface ScheduleBadgesProps {
  /** As the card writes it. */
  date: string;
  time: string;
  startDate: Date | null;
  recurrence?: string | null;
  timezone?: string;
}

/** How often it is shown. */
export const ScheduleBadges = ({ date, time, startDate, recurrence, timezone = '' }: ScheduleBadgesProps) => {
  const { t } = useTranslation();
  if (!recurrence) {
    return (
      <>
        <Badge variant="yellow">{t('events.recurrentOnceBadge')}</Badge>
        <Badge variant="yellow">{t('events.eventDate', { date, time })}</Badge>
      </>
    );
  }
  const weekDays = describeWeekDays({ startDate, recurrence, timezone }, t('common.weekDaysShort'));
  return (
    <>
      <Badge variant="accent">{t('events.recurrentBadge')}</Badge>
      {weekDays && <Badge variant="accent">{weekDays}</Badge>}
      <Badge variant="accent">{time}</Badge>
    </>
  );
};
