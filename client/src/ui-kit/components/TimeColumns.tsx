/*
 * Shows columns of buttons for the hour, the minute and, if asked, the half of the day. Nothing is
 * stored here: each click derives a new time from `time` and hands it to the parent, and the marks
 * follow once that comes back as the prop.
 */
import type { Dayjs } from 'dayjs';
import { useLayoutEffect, useRef } from 'react';
import styles from './TimeColumns.module.css';

interface TimeColumnsProps {
  time: Dayjs;
  /** With the two halves of the day instead of 24 hours. */
  hasHalves: boolean;
  onSelect(time: Dayjs): void;
  /** Says nothing of the half of the day. */
  onSelectMinute(time: Dayjs): void;
}

/** Hours and minutes to choose from; minutes in between are typed. */
export const TimeColumns = ({ time, hasHalves, onSelect, onSelectMinute }: TimeColumnsProps) => {
  const isAfternoon = time.hour() >= 12;
  // Values are always hours of the 24-hour day; only the texts change. In the afternoon the fourth
  // entry has the value 15 and the text "03", and the first has 12 and "12", since hour 0 of a
  // half is written as 12.
  const hours = hasHalves
    ? Array.from({ length: 12 }, (_, hour) => ({ value: hour + (isAfternoon ? 12 : 0), text: twoDigits(hour || 12) }))
    : Array.from({ length: 24 }, (_, hour) => ({ value: hour, text: twoDigits(hour) }));
  // Steps of five from 00 to 55. A typed minute such as 37 matches none, so no button is marked.
  const minutes = Array.from({ length: 12 }, (_, step) => ({ value: step * 5, text: twoDigits(step * 5) }));

  return (
    <div className={styles.columns}>
      <Column options={hours} selected={time.hour()} onSelect={(hour) => onSelect(time.hour(hour))} />
      <Column options={minutes} selected={time.minute()} onSelect={(minute) => onSelectMinute(time.minute(minute))} />
      {hasHalves && (
        <Column
          options={halves}
          selected={Number(isAfternoon)}
          onSelect={(half) => onSelect(time.hour((time.hour() % 12) + half * 12))}
        />
      )}
    </div>
  );
};

/**
 * The values are multiplied by 12 to move the hour: from 15:20, AM gives 15 % 12 + 0 = 3 and PM
 * gives 3 + 12 = 15, so choosing the current half changes nothing.
 */
const halves = [
  { value: 0, text: 'AM' },
  { value: 1, text: 'PM' },
];

const twoDigits = (value: number) => String(value).padStart(2, '0');

interface ColumnProps {
  options: readonly { value: number; text: string }[];
  selected: number;
  onSelect(value: number): void;
}

const Column = ({ options, selected, onSelect }: ColumnProps) => {
  const column = useRef<HTMLDivElement>(null);
  // Opens at the chosen time.
  useLayoutEffect(() => {
    const option = column.current!.querySelector<HTMLElement>('[aria-pressed=true]');
    // Leaves the height of two options above the chosen one; near the top the browser turns a
    // negative result into 0. Runs only on mounting, so later choices don't move the column.
    if (option) column.current!.scrollTop = option.offsetTop - option.offsetHeight * 2;
  }, []);

  return (
    <div ref={column} className={styles.column}>
      {options.map(({ value, text }) => (
        <button
          key={value}
          type="button"
          aria-pressed={value === selected}
          className={styles.option}
          onClick={() => onSelect(value)}
        >
          {text}
        </button>
      ))}
    </div>
  );
};
