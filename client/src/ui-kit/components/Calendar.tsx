/*
 * Shows one month as a grid of days and reports the days that are clicked. The parent owns the
 * selection, while this component keeps the focused day, which also decides the month in view, and
 * the hovered day, from which an unfinished range is previewed. The header's buttons and the
 * keyboard move the focused day without selecting it; a click on a day goes through `choose` to
 * `onSelect`, and the result returns as `selected`.
 */
import { clsx } from 'clsx';
import ChevronLeft from 'lucide-react/icons/chevron-left';
import ChevronRight from 'lucide-react/icons/chevron-right';
import ChevronsLeft from 'lucide-react/icons/chevrons-left';
import ChevronsRight from 'lucide-react/icons/chevrons-right';
import dayjs, { type Dayjs } from 'dayjs';
import type { LucideIcon } from 'lucide-react';
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react';
import { type CalendarLocale, calendarLocales } from '../calendarLocales.ts';
import styles from './Calendar.module.css';
import { Icon } from './Icon.tsx';
import { IconButton } from './IconButton.tsx';

interface CalendarProps {
  /** The chosen day, or the first and the last of a range. */
  selected: readonly Dayjs[];
  /** With `range` one day after the first click and two, in order, after the second. */
  onSelect(days: Dayjs[]): void;
  range?: boolean;
  /** Shows the range that a click would complete. */
  rangeHover?: boolean;
  locale?: keyof typeof calendarLocales;
  /** Of the week, 0 for Sunday; that of the locale unless given. */
  firstDay?: CalendarLocale['firstDay'];
}

/** A month of days to choose from. */
export const Calendar = ({
  selected,
  onSelect,
  range = false,
  rangeHover = false,
  locale = 'en',
  firstDay = calendarLocales[locale].firstDay,
}: CalendarProps) => {
  const names: CalendarLocale = calendarLocales[locale];
  const [first, last] = selected;
  // Opens at the end of a range, else at the single chosen day, else at today.
  const [focused, setFocused] = useState(() => (last ?? first ?? dayjs()).startOf('day'));
  const [hovered, setHovered] = useState<Dayjs | null>(null);
  const grid = useRef<HTMLDivElement>(null);

  // What is typed or chosen elsewhere comes into sight.
  const shownKey = selected.map((day) => day.valueOf()).join();
  const [key, setKey] = useState(shownKey);
  // The key is made of the days' times, so a new array with the same days does not pull the view
  // back from a month that the user has turned to. When the selection is emptied, the month in
  // view stays.
  if (key !== shownKey) {
    setKey(shownKey);
    if (first) setFocused((last ?? first).startOf('day'));
  }

  const isOpenRange = range && selected.length === 1;
  // While the second day is missing, the hovered one stands in for it.
  const end = isOpenRange && rangeHover && hovered ? hovered : last;
  // Puts the ends in order for drawing: with the 10th chosen and the 6th hovered, the range runs
  // from the 6th to the 10th.
  const [from, to] = first && end && end.isBefore(first) ? [end, first] : [first, end];

  const choose = (day: Dayjs) => {
    // A click starts anew without `range`, with nothing chosen yet, or when the range already has
    // both ends.
    if (!isOpenRange || !first) return onSelect([day]);
    // Compared by day, not by time, so clicking the 10th twice gives a range of one day, and the
    // 6th after the 10th gives the 6th and the 10th.
    onSelect(day.isBefore(first, 'day') ? [day, first] : [first, day]);
  };

  // Tells the effect below that the coming render was caused by a key. It is a ref because setting
  // it must not cause a render itself.
  const isMovedByKey = useRef(false);
  const moveByKey = (event: KeyboardEvent) => {
    const target = moveFocus(focused, event.key);
    // Other keys pass untouched, so Tab still leaves the grid and Enter still clicks the focused
    // button.
    if (!target) return;
    event.preventDefault();
    event.stopPropagation();
    isMovedByKey.current = true;
    setFocused(target);
  };
  // Runs after every render, as the button to focus may belong to a month that was not drawn
  // before. Without the flag, turning the month by mouse or typing a date elsewhere would drag the
  // focus into the grid. The query finds a button because the grid is built around the focused
  // day, which alone has tab index 0.
  useLayoutEffect(() => {
    if (isMovedByKey.current) grid.current!.querySelector<HTMLElement>('[tabindex="0"]')!.focus();
    isMovedByKey.current = false;
  });

  const monthTitle = (month: Dayjs) => `${names.months[month.month()]![0]} ${month.year()}`;
  // The button's name is the month it leads to. Day.js shortens the day where needed: a month back
  // from 31 March is the last day of February.
  const turnTo = (icon: LucideIcon, month: Dayjs) => (
    <IconButton
      size="tiny"
      subVariant="clear"
      icon={<Icon of={icon} size={18} />}
      aria-label={monthTitle(month)}
      onClick={() => setFocused(month)}
    />
  );

  return (
    <div className={styles.calendar}>
      <div className={styles.header}>
        {turnTo(ChevronsLeft, focused.subtract(1, 'year'))}
        {turnTo(ChevronLeft, focused.subtract(1, 'month'))}
        <span aria-live="polite" className={styles.month}>
          {monthTitle(focused)}
        </span>
        {turnTo(ChevronRight, focused.add(1, 'month'))}
        {turnTo(ChevronsRight, focused.add(1, 'year'))}
      </div>
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- moves the focus between the days */}
      <div ref={grid} className={styles.grid} onKeyDown={moveByKey} onMouseLeave={() => setHovered(null)}>
        {Array.from({ length: 7 }, (_, column) => {
          // The names start with Saturday, hence the added one. With Monday first, column 0 gives
          // index 2, Monday, and column 6 gives 8 % 7 = 1, Sunday.
          const [full, short] = names.weekDays[(column + firstDay + 1) % 7]!;
          return (
            <abbr key={full} title={full} className={styles.weekDay}>
              {short}
            </abbr>
          );
        })}
        {listDays(focused, firstDay).map((day) => {
          const isEnd = Boolean(from?.isSame(day, 'day') || to?.isSame(day, 'day'));
          const isBetween = from && to && day.isAfter(from, 'day') && day.isBefore(to, 'day');
          const look = [
            styles.day,
            day.month() !== focused.month() && styles.outside,
            day.isSame(dayjs(), 'day') && styles.today,
            isEnd && styles.selected,
            isBetween && styles.between,
          ];
          return (
            <button
              key={day.format('YYYY-MM-DD')}
              type="button"
              aria-pressed={isEnd}
              aria-label={`${day.date()} ${monthTitle(day)}`}
              data-date={day.format('YYYY-MM-DD')}
              tabIndex={day.isSame(focused, 'day') ? 0 : -1}
              className={clsx(look)}
              onMouseEnter={() => setHovered(day)}
              onClick={() => choose(day)}
            >
              {day.date()}
            </button>
          );
        })}
      </div>
    </div>
  );
};

/** The weeks that hold the month, six of them, so that its height never changes. */
function listDays(month: Dayjs, firstDay: number) {
  const first = month.startOf('month');
  // Steps back to the start of the week; adding 7 keeps the remainder from being negative. A month
  // that begins on Sunday in a week from Monday gives (0 - 1 + 7) % 7 = 6 days back. Even then 6 +
  // 31 = 37 days fit into the 42.
  const start = first.subtract((first.day() - firstDay + 7) % 7, 'day');
  return Array.from({ length: 42 }, (_, index) => start.add(index, 'day'));
}

/**
 * Undefined means that the key is not for the calendar. Up and down move by a week because the
 * grid has seven columns.
 */
function moveFocus(day: Dayjs, key: string): Dayjs | undefined {
  switch (key) {
    case 'ArrowLeft':
      return day.subtract(1, 'day');
    case 'ArrowRight':
      return day.add(1, 'day');
    case 'ArrowUp':
      return day.subtract(7, 'day');
    case 'ArrowDown':
      return day.add(7, 'day');
    case 'PageUp':
      return day.subtract(1, 'month');
    case 'PageDown':
      return day.add(1, 'month');
    default:
      return undefined;
  }
}
