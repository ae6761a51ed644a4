/*
 * Limits the sessions to a range of days picked in a calendar popup, and shows the chosen days as
 * a chip that opens the calendar or clears the range. The range lives in the `SessionsProvider`;
 * only whether the popup is open is kept here. Each choice is written to the provider and followed
 * by a load, so the list that shares the provider changes with it.
 */
import dayjs from 'dayjs';
import CalendarIcon from 'lucide-react/icons/calendar';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { SessionsProvider } from '#modules/Event/SessionsProvider.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { getDatePickerFormat } from '#ui-kit/datePickerFormat.ts';
import { DateRangePopup } from '../../Common/DateRangePopup/DateRangePopup.tsx';
import styles from './PlaybackSessions.module.css';

/** Leaves the sessions of one day or, with a second click, of all days up to another one. */
export const SessionsDateRange = observer(({ provider }: { provider: SessionsProvider }) => {
  const { t } = useTranslation();
  // The popup is anchored to the calendar button, even when the chip opened it.
  const opener = useRef<HTMLButtonElement>(null);
  const [isOpen, setOpen] = useState(false);
  const { dateRange } = provider;

  // Null lifts the limit. The range must be set before `load`, so that the request is made with
  // the new dates.
  const load = (range: typeof dateRange) => {
    provider.setDateRange(range);
    void provider.load();
  };
  // A choice of dates only loads and does not close the popup, which leaves room for a second
  // click to extend the range. The chip just opens the calendar, while the button toggles it.
  return (
    <div className={styles.range}>
      {dateRange && (
        <DatePickerButton
          value={describeDays(dateRange.startDate, dateRange.endDate)}
          openCalendar={() => setOpen(true)}
          onClose={() => load(null)}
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
      <DateRangePopup
        anchor={opener}
        isVisible={isOpen}
        range={dateRange ? [dateRange.startDate, dateRange.endDate] : undefined}
        onChange={(startDate, endDate) => load({ startDate, endDate })}
        onClose={() => setOpen(false)}
      />
    </div>
  );
});

/**
 * The days are compared as formatted text, so the `Set` merges two moments of one day. 5 March
 * 00:00 to 23:59 gives a single date, 5 to 7 March gives two with a dash between.
 */
function describeDays(first: Date, last: Date): string {
  const format = getDatePickerFormat(getCurrentLanguage());
  return [...new Set([first, last].map((day) => dayjs(day).format(format)))].join(' — ');
}

/**
 * `onClose` belongs to the chip and clears the range; it does not close the calendar.
 */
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
