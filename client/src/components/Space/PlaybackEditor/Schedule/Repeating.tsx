/*
 * Lets the user choose between repeating every day and repeating on picked days of the week. It
 * keeps no state: the mode follows from the length of `daysOfWeek`, and each choice goes to the
 * parent as a whole new list.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { getWeekDayNumbers } from '#modules/Event/showingForm.ts';
import { ButtonSelect } from '#ui-kit/components/ButtonSelect.tsx';
import { Select } from '#ui-kit/components/Select.tsx';
import styles from './PlaybackSchedule.module.css';

interface RepeatingProps {
  /** 1 is Monday. All of them mean every day. */
  daysOfWeek: readonly number[];
  /**
   * The list can be empty, for instance right after the switch to single days.
   */
  onChange(days: readonly number[]): void;
}

export const Repeating = ({ daysOfWeek, onChange }: RepeatingProps) => {
  const { t } = useTranslation();
  const names = t('common.weekDaysShort');
  const allDays = getWeekDayNumbers(names);
  // Adding the last missing day therefore turns the mode to every day and hides the day buttons.
  // The switch to single days passes an empty list, because a full one would read as every day
  // again.
  const isEveryDay = daysOfWeek.length === allDays.length;
  const modes = [
    { value: 'EveryDay', label: t('admin.playbackEdit.everyDay') },
    { value: 'DaysOfWeek', label: t('admin.playbackEdit.daysOfWeek') },
  ];

  // Takes the day out if it is there, otherwise adds it and sorts, so the order of clicks does not
  // matter. From [1, 5], day 3 gives [1, 3, 5] and day 5 gives [1].
  const toggle = (day: number) => {
    const others = daysOfWeek.filter((other) => other !== day);
    onChange(others.length < daysOfWeek.length ? others : [...others, day].toSorted((one, other) => one - other));
  };
  return (
    <div>
      <Select
        id="is-some-days"
        label={t('common.repeating')}
        keepSpaceForError={false}
        options={modes}
        value={modes[isEveryDay ? 0 : 1]}
        onChange={({ value }) => onChange(value === 'EveryDay' ? allDays : [])}
      />
      {!isEveryDay && (
        <ButtonSelect
          size="small"
          variant="space-equal"
          isMultiSelect
          className={styles.days}
          options={names.split(' ').map((name, index) => ({
            id: String(index + 1),
            text: name.toUpperCase(),
            selected: daysOfWeek.includes(index + 1),
          }))}
          onChange={({ id }) => toggle(Number(id))}
        />
      )}
    </div>
  );
};
