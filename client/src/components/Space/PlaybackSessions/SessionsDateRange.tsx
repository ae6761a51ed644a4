import dayjs, { type Dayjs } from 'dayjs';
import CalendarIcon from 'lucide-react/icons/calendar';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { SessionsProvider } from '#modules/Event/SessionsProvider.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { Calendar } from '#ui-kit/components/Calendar.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Popup } from '#ui-kit/components/Popup.tsx';
import { getDatePickerFormat } from '#ui-kit/datePickerFormat.ts';
import styles from './PlaybackSessions.module.css';

/** Leaves the sessions of one day or, with a second click, of all days up to another one. */
export const SessionsDateRange = observer(({ provider }: { provider: SessionsProvider }) => {
  const { t } = useTranslation();
  const opener = useRef<HTMLButtonElement>(null);
  const [isOpen, setOpen] = useState(false);
  const { dateRange } = provider;
  const [first, last] = dateRange ? [dayjs(dateRange.startDate), dayjs(dateRange.endDate)] : [];
  const selected = first && last ? (first.isSame(last, 'day') ? [first] : [first, last]) : [];
  const language = getCurrentLanguage();

  const load = (days: readonly Dayjs[]) => {
    const [start = null, end = start] = days;
    provider.setDateRange(
      start && end && { startDate: start.startOf('day').toDate(), endDate: end.endOf('day').toDate() },
    );
    void provider.load();
  };
  const choose = (days: Dayjs[]) => {
    load(days);
    if (days.length === 2) setOpen(false);
  };
  return (
    <div className={styles.range}>
      {selected.length > 0 && (
        <DatePickerButton
          value={selected.map((day) => day.format(getDatePickerFormat(language))).join(' — ')}
          openCalendar={() => setOpen(true)}
          onClose={() => load([])}
        />
      )}
      <IconButton
        ref={opener}
        id="sessions-date"
        size="large"
        icon={<Icon of={CalendarIcon} />}
        aria-label={t('common.inputPeriodLabel')}
        aria-expanded={isOpen}
        isSelected={isOpen}
        onClick={() => setOpen(!isOpen)}
      />
      <Popup
        isVisible={isOpen}
        anchor={opener}
        alignment="left-bottom"
        closeOnClick={false}
        className={styles.calendar}
        onClose={() => setOpen(false)}
      >
        <Calendar range rangeHover firstDay={1} locale={language} selected={selected} onSelect={choose} />
      </Popup>
    </div>
  );
});

interface DatePickerButtonProps {
  value: string;
  openCalendar(): void;
  onClose(): void;
}

/** The chosen dates, which can be changed and cleared. */
const DatePickerButton = ({ value, openCalendar, onClose }: DatePickerButtonProps) => {
  const { t } = useTranslation();
  return (
    <div className={styles.chip}>
      <button type="button" onClick={openCalendar}>
        {value}
      </button>
      <IconButton
        id="date-picker-close"
        size="tiny"
        subVariant="clear"
        icon={<Icon of={X} size={16} />}
        aria-label={t('common.clear')}
        onClick={onClose}
      />
    </div>
  );
};
