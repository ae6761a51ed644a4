/*
 * Puts a button next to a popup for a range of days. The button owns whether the popup is open,
 * while the range belongs to the parent: it comes in as dates and goes back through setDates.
 */
import CalendarIcon from 'lucide-react/icons/calendar';
import { useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { DateRangePopup } from '../../Common/DateRangePopup/DateRangePopup.tsx';
import type { DateRange } from './LeftPanel.tsx';

interface CalendarButtonProps {
  disabled: boolean;
  /**
   * Without dates the popup gets an undefined range instead of a pair.
   */
  dates?: DateRange;
  setDates(dates: DateRange): void;
}

/** Chooses the days whose records are listed. */
export const CalendarButton = ({ disabled, dates, setDates }: CalendarButtonProps) => {
  const { t } = useTranslation();
  const button = useRef<HTMLButtonElement>(null);
  // Kept when the button is disabled: the popup is hidden meanwhile and comes back once the button
  // is enabled, unless it was closed.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <IconButton
        ref={button}
        id="calendar"
        size="small"
        icon={<Icon of={CalendarIcon} />}
        aria-label={t('common.inputPeriodLabel')}
        aria-expanded={isOpen}
        disabled={disabled}
        isSelected={isOpen}
        onClick={() => setOpen(!isOpen)}
      />
      <DateRangePopup
        anchor={button}
        isVisible={isOpen && !disabled}
        range={dates && [dates.dateFrom, dates.dateTo]}
        onChange={(dateFrom, dateTo) => setDates({ dateFrom, dateTo })}
        onClose={() => setOpen(false)}
      />
    </>
  );
};
