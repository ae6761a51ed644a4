import dayjs, { type ConfigType, type Dayjs } from 'dayjs';
import customParseFormat from 'dayjs/plugin/customParseFormat.js';
import {
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  useCallback,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { getDatePickerFormat } from '../datePickerFormat.ts';
import { colors } from '../palettes.ts';
import { Calendar } from './Calendar.tsx';
import styles from './DatePicker.module.css';
import { FigmaTypography, type FigmaTypographyProps } from './FigmaTypography.tsx';
import { Popup } from './Popup.tsx';
import { TimeColumns } from './TimeColumns.tsx';

dayjs.extend(customParseFormat);

interface CommonProps {
  /** The input gets this id with "-date-picker" behind it, its label with "-label". */
  id?: string;
  label?: ReactNode;
  currentLocale?: 'en' | 'ru';
  /** Of the shown and typed text; with "A" in it a time has two halves of the day. */
  format?: string;
  placeholder?: string;
  disabled?: boolean;
  /** Only a time is chosen. */
  disableDayPicker?: boolean;
  className?: string;
  containerClassName?: string;
  inputClass?: string;
  'aria-describedby'?: string;
  'aria-invalid'?: boolean;
}

interface OneDate extends CommonProps {
  range?: false;
  value?: ConfigType;
  /** An invalid day when the text is no date, null when it is empty. */
  onChange?(day: Dayjs | null): void;
}

interface DateRange extends CommonProps {
  range: true;
  value?: readonly ConfigType[] | null;
  /** One day after the first click in the calendar, two after the second. */
  onChange?(days: Dayjs[]): void;
  /** Shows the range that a click would complete. */
  rangeHover?: boolean;
  dateSeparator?: string;
}

type DatePickerProps = OneDate | DateRange;

const REPORT_DELAY = 500;
/** In pixels, for the calendar and its gap. With less below the field, the popup would be pushed up over it. */
const POPUP_ROOM = 320;

/**
 * A field for a date, a range of dates or a time, typed or chosen. It reports half a second after the last change, or as
 * soon as the person turns to something else.
 */
export const DatePicker = (props: DatePickerProps) => {
  const {
    id = '',
    label,
    currentLocale = 'en',
    format = getDatePickerFormat(currentLocale),
    placeholder,
    disabled = false,
    disableDayPicker = false,
    className = '',
    containerClassName = '',
    inputClass = '',
  } = props;
  const separator = (props.range && props.dateSeparator) || ' ~ ';

  const given = readValue(props.value);
  const givenKey = keyOf(given);
  /** What the person chose or typed; `text` only while it is being typed. */
  const [draft, setDraft] = useState({ givenKey, days: given, text: null as string | null });
  if (draft.givenKey !== givenKey) {
    // The owner's answer to a report leaves the text alone.
    const isEcho = givenKey === keyOf(draft.days);
    setDraft(isEcho ? { ...draft, givenKey } : { givenKey, days: given, text: null });
  }

  const { reportLater, reportNow, isPending } = useReport(props);
  const change = (days: Dayjs[], text: string | null = null) => {
    setDraft({ givenKey, days: days.filter((day) => day.isValid()), text });
    reportLater(days);
  };
  const type = (typed: string) => change(parse(typed, format, draft.days[0]), typed);

  const frame = useRef<HTMLDivElement>(null);
  const popup = useRef<HTMLElement>(null);
  const isEntering = useRef(false);
  const receivePopup = useCallback((element: HTMLElement | null) => {
    popup.current = element;
    if (isEntering.current) enter(element);
    isEntering.current = false;
  }, []);
  const input = useRef<HTMLInputElement>(null);
  const [isOpen, setOpen] = useState(false);
  const [isAbove, setAbove] = useState(false);

  const open = () => {
    setAbove(window.innerHeight - frame.current!.getBoundingClientRect().bottom < POPUP_ROOM);
    setOpen(true);
  };
  const leave = ({ relatedTarget }: FocusEvent) => {
    if (frame.current!.contains(relatedTarget) || popup.current?.contains(relatedTarget)) return;
    setOpen(false);
    reportNow();
    if (draft.days.length) setDraft({ ...draft, text: null });
  };
  const close = () => {
    // The focus opens it again, so it comes first.
    input.current!.focus();
    setOpen(false);
  };
  const pressKey = (event: KeyboardEvent) => {
    // It may send the form.
    if (event.key === 'Enter') reportNow();
    if (event.key === 'Escape' && isOpen) {
      event.stopPropagation();
      close();
    } else if (event.key === 'ArrowDown' && event.target === input.current) {
      event.preventDefault();
      open();
      isEntering.current = !popup.current;
      enter(popup.current);
    }
  };

  const text = draft.text ?? draft.days.map((day) => day.format(format)).join(separator);
  /** Typed as "7:30" where a time has two halves of the day: which one is meant is still open. */
  const halfOpenTime = draft.days[0] ? undefined : parse(`${text} AM`, format).find((time) => time.isValid());
  // Not while it is being typed.
  const isWrong = !isPending && draft.days.length === 0 && text.trim() !== '';
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- hears the field and its popup together
    <div className={`${styles.layout} ${className}`} onBlur={leave} onKeyDown={pressKey}>
      {label && (
        <Label id={`${id}-label`} htmlFor={`${id}-date-picker`}>
          {label}
        </Label>
      )}
      <div ref={frame} className={`${styles.frame} ${containerClassName}`}>
        <input
          ref={input}
          id={`${id}-date-picker`}
          type="text"
          autoComplete="off"
          // A phone's keyboard would cover the calendar.
          inputMode={disableDayPicker ? undefined : 'none'}
          aria-haspopup="dialog"
          aria-describedby={props['aria-describedby']}
          aria-invalid={props['aria-invalid'] || isWrong || undefined}
          placeholder={placeholder}
          disabled={disabled}
          readOnly={props.range}
          value={text}
          className={`${styles.input} ${inputClass}`}
          onFocus={open}
          onClick={open}
          onChange={(event) => type(event.target.value)}
        />
      </div>
      <Popup
        isVisible={isOpen && !disabled}
        anchor={frame}
        alignment={isAbove ? 'top-right' : 'left-bottom'}
        withBackdrop={false}
        className={styles.popup}
        setPortalDivRef={receivePopup}
        onClick={(event) => event.stopPropagation()}
        // The field keeps the focus.
        onMouseDown={(event) => event.preventDefault()}
      >
        {disableDayPicker ? (
          <TimeColumns
            time={draft.days[0] ?? halfOpenTime ?? dayjs().startOf('day')}
            hasHalves={format.includes('A')}
            onSelect={(time) => change([time])}
            onSelectMinute={(time) => (halfOpenTime ? type(time.format(format.replace(/\s*A/, ''))) : change([time]))}
          />
        ) : (
          <Calendar
            locale={currentLocale}
            range={props.range}
            rangeHover={props.range && props.rangeHover}
            selected={draft.days}
            onSelect={(days) => {
              change(days);
              if (!props.range || days.length === 2) close();
            }}
          />
        )}
      </Popup>
    </div>
  );
};

const enter = (popup: HTMLElement | null) =>
  popup?.querySelector<HTMLElement>('[tabindex="0"], [aria-pressed=true]')?.focus();

/** Also for captions beside a date picker. */
export const Label = ({ className = '', ...props }: Omit<FigmaTypographyProps<'label'>, 'as' | 'size'>) => (
  <FigmaTypography
    as="label"
    size="label-text-bold"
    color={colors.secondaryBase}
    {...props}
    className={`${styles.label} ${className}`}
  />
);

/** Of several changes only the last is reported, to whoever listens then; none once the picker is gone. */
function useReport(props: DatePickerProps) {
  const [pending, setPending] = useState<Dayjs[] | null>(null);
  const reportNow = () => {
    if (!pending) return;
    setPending(null);
    if (props.range) props.onChange?.(pending);
    else props.onChange?.(pending[0] ?? null);
  };
  const onTimeout = useEffectEvent(reportNow);
  useEffect(() => {
    if (!pending) return;
    const timer = setTimeout(() => onTimeout(), REPORT_DELAY);
    return () => clearTimeout(timer);
  }, [pending]);
  return { reportLater: setPending, reportNow, isPending: pending !== null };
}

function readValue(value: DatePickerProps['value']): Dayjs[] {
  const values = (Array.isArray(value) ? value : [value]) as ConfigType[];
  return values
    .filter((each) => each !== null && each !== undefined && each !== '')
    .map((each) => dayjs(each))
    .filter((day) => day.isValid());
}

const keyOf = (days: readonly Dayjs[]) => days.map((day) => day.valueOf()).join();

/** Leading zeros may be left out. A typed time belongs to the day that was there. */
function parse(text: string, format: string, previous?: Dayjs): Dayjs[] {
  const typed = text
    .trim()
    .toUpperCase()
    .replace(/\s*([AP]M)$/, ' $1');
  if (!typed) return [];
  const formats = [format, format.replace(/DD|MM|HH|hh/g, (part) => part[0]!)];
  // Of 24 hours only some can't be mistaken for those of a half of the day.
  if (format.includes('A') && !/^(0?[1-9]|1[0-2]):/.test(typed)) formats.push('H:mm', 'HH:mm');
  const parsed = dayjs(typed, formats, true);
  if (!parsed.isValid() || !previous || format.includes('YY')) return [parsed];
  return [previous.hour(parsed.hour()).minute(parsed.minute())];
}
