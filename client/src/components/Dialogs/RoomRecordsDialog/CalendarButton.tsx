import dayjs, { type Dayjs } from 'dayjs';
import CalendarIcon from 'lucide-react/icons/calendar';
import { useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { Calendar } from '#ui-kit/components/Calendar.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Popup } from '#ui-kit/components/Popup.tsx';
import type { DateRange } from './LeftPanel.tsx';
import styles from './CalendarButton.module.css';

interface CalendarButtonProps {
  disabled: boolean;
  dates?: DateRange;
  setDates(dates: DateRange): void;
}

/** Opens a calendar for one day or, with a second click, for all days up to another one. */
export const CalendarButton = ({ disabled, dates, setDates }: CalendarButtonProps) => {
  const { t } = useTranslation();
  const button = useRef<HTMLButtonElement>(null);
  const [isOpen, setOpen] = useState(false);
  const { dateFrom, dateTo } = dates ?? {};
  const isOneDay = dayjs(dateFrom).isSame(dateTo, 'day');
  const selected = (isOneDay ? [dateFrom] : [dateFrom, dateTo]).filter(Boolean).map((date) => dayjs(date));

  const choose = (days: Dayjs[]) => {
    setDates({ dateFrom: days[0]!.startOf('day').toDate(), dateTo: days.at(-1)!.endOf('day').toDate() });
    if (days.length === 2) setOpen(false);
  };
  return (
    <>
      <IconButton
        ref={button}
        id="calendar"
        size="small"
        icon={<Icon of={CalendarIcon} size={20} />}
        aria-label={t('common.inputPeriodLabel')}
        aria-expanded={isOpen}
        disabled={disabled}
        isSelected={isOpen}
        onClick={() => setOpen(!isOpen)}
      />
      <Popup
        isVisible={isOpen && !disabled}
        anchor={button}
        alignment="left-bottom"
        closeOnClick={false}
        className={styles.popup}
        onClose={() => setOpen(false)}
      >
        <Calendar range rangeHover firstDay={1} locale={getCurrentLanguage()} selected={selected} onSelect={choose} />
      </Popup>
    </>
  );
};
