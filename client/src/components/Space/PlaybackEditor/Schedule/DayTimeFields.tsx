/*
 * Draws the fields for the day and time a showing starts and, for a recurring one, the day it
 * ends. The values stay with the caller: they come in as strings of the form, are shown through
 * date pickers, and go back out as strings by way of `write`. How a picker displays a value
 * depends on the language, but how it is stored does not.
 */
import dayjs, { type Dayjs } from 'dayjs';
import { useTranslation } from '#locales/useTranslation.ts';
import type { ShowingForm } from '#modules/Event/showingForm.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { DatePicker, Label } from '#ui-kit/components/DatePicker.tsx';
import { getDatePickerFormat, getDatePickerPlaceholder } from '#ui-kit/datePickerFormat.ts';
import styles from './PlaybackSchedule.module.css';

interface DayTimeFieldsProps {
  /** A showing that comes again may also end. */
  isFull: boolean;
  form: ShowingForm;
  /**
   * Gets only the fields that changed, to be merged into the form by the caller. A cleared or
   * invalid input arrives as null.
   */
  onChange(values: Partial<ShowingForm>): void;
}

export const DayTimeFields = ({ isFull, form, onChange }: DayTimeFieldsProps) => {
  const { t } = useTranslation();
  const language = getCurrentLanguage();
  // For the two pickers of a day; the picker of the time has a format and placeholder of its own.
  const dateProps = {
    currentLocale: language,
    format: getDatePickerFormat(language),
    placeholder: getDatePickerPlaceholder(language),
  };
  // A start time of 09:30 is given to its picker as today's date, "T" and 09:30, and an empty one
  // is passed on as it is. Ticking or unticking the box for no finish clears the end day in the
  // same change, so no old day stays behind the disabled picker, and after unticking it has to be
  // chosen anew.
  return (
    <>
      <div className={styles.start}>
        <Label htmlFor="start-date-date-picker">
          {t(isFull ? 'admin.playbackEdit.startDateRecurrentLabel' : 'admin.playbackEdit.startDayOneTimeLabel')}
        </Label>
        <DatePicker
          id="start-date"
          {...dateProps}
          value={form.startDate}
          onChange={(day) => onChange({ startDate: write(day, 'YYYY-MM-DD') })}
        />
        <DatePicker
          id="start-time"
          disableDayPicker
          currentLocale={language}
          format={language === 'en' ? 'hh:mm A' : 'HH:mm'}
          placeholder="__:__"
          // The picker takes a moment; which day it is on doesn't matter.
          value={form.startTime && `${dayjs().format('YYYY-MM-DD')}T${form.startTime}`}
          onChange={(time) => onChange({ startTime: write(time, 'HH:mm') })}
        />
      </div>
      {isFull && (
        <div className={styles.end}>
          <DatePicker
            id="end-time"
            label={t('admin.playbackEdit.endDateLabel')}
            {...dateProps}
            disabled={form.hasNoFinish}
            value={form.endDate}
            onChange={(day) => onChange({ endDate: write(day, 'YYYY-MM-DD') })}
          />
          <Checkbox
            id="has-no-finish"
            label={t('admin.playbackEdit.hasNoFinish')}
            checked={form.hasNoFinish}
            onChange={({ target }) => onChange({ hasNoFinish: target.checked, endDate: null })}
          />
        </div>
      )}
    </>
  );
};

/**
 * Five past two in the afternoon is stored as "14:05", also where the picker shows "02:05 PM".
 */
const write = (moment: Dayjs | null, format: string) => (moment?.isValid() ? moment.format(format) : null);
