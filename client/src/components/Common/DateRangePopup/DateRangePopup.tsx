import dayjs, { type Dayjs } from 'dayjs';
import type { RefObject } from 'react';
import { getCurrentLanguage } from '#shared/language.ts';
import { Calendar } from '#ui-kit/components/Calendar.tsx';
import { Popup } from '#ui-kit/components/Popup.tsx';
import styles from './DateRangePopup.module.css';

interface DateRangePopupProps {
  /** The button that it opens at. */
  anchor: RefObject<HTMLElement | null>;
  isVisible: boolean;
  /** The beginning of the first day and the end of the last one. */
  range?: readonly [Date, Date];
  onChange(first: Date, last: Date): void;
  onClose(): void;
}

/** A calendar for one day or, with a second click, for all days up to another one. */
export const DateRangePopup = ({ anchor, isVisible, range, onChange, onClose }: DateRangePopupProps) => {
  const days = range?.map((date) => dayjs(date)) ?? [];
  const selected = days[0]?.isSame(days[1], 'day') ? days.slice(0, 1) : days;

  const choose = (chosen: Dayjs[]) => {
    onChange(chosen[0]!.startOf('day').toDate(), chosen.at(-1)!.endOf('day').toDate());
    if (chosen.length === 2) onClose();
  };
  return (
    <Popup
      isVisible={isVisible}
      anchor={anchor}
      alignment="left-bottom"
      closeOnClick={false}
      className={styles.popup}
      onClose={onClose}
    >
      <Calendar range rangeHover firstDay={1} locale={getCurrentLanguage()} selected={selected} onSelect={choose} />
    </Popup>
  );
};
