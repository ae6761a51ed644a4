import ChevronDown from 'lucide-react/icons/chevron-down';
import { type ChangeEvent, useEffect, useId, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { type Control, type FieldPath, type FieldValues, useController } from 'react-hook-form';
import { Icon } from './Icon.tsx';
import { Input, type InputProps } from './Input.tsx';
import styles from './InputPhone.module.css';

interface InputPhoneProps<Fields extends FieldValues> extends Omit<InputProps, 'name' | 'value' | 'type' | 'ref'> {
  name: FieldPath<Fields>;
  /** Of the form that holds the number, as "+" and digits, and has it checked. */
  control: Control<Fields>;
  /** Two letters. */
  defaultCountry?: string;
  /** For the names of the countries. */
  currentLanguage?: string;
  /** The field must hold a valid number; otherwise it may hold anything. */
  required?: boolean;
  hideRequiredMark?: boolean;
  requiredFailedMessage?: string;
  validationFailedMessage?: string;
}

/** A phone number in international form, with a choice of the country. */
export function InputPhone<Fields extends FieldValues>({
  name,
  control,
  defaultCountry = 'RU',
  currentLanguage = '',
  required = false,
  hideRequiredMark = false,
  requiredFailedMessage,
  validationFailedMessage,
  id,
  onChange,
  onBlur,
  style,
  ...inputProps
}: InputPhoneProps<Fields>) {
  const phones = usePhones();
  const [country, setCountry] = useState(defaultCountry);
  const { field } = useController({
    name,
    control,
    rules: {
      validate: async (value) => {
        if (!required) return true;
        if (!value) return requiredFailedMessage ?? false;
        return (await isPhoneOf(value, country)) || (validationFailedMessage ?? false);
      },
    },
  });
  const value = (field.value as string | undefined) ?? '';
  const text = phones ? phones.formatPhone(value) : value;

  // A number that the form was given tells its country too.
  const [shownValue, setShownValue] = useState('');
  if (phones && value !== shownValue) {
    setShownValue(value);
    if (value) setCountry(phones.findCountry(value, country));
  }

  const input = useRef<HTMLInputElement>(null);
  const keepCaret = useCaret(input, text);

  const change = (event: ChangeEvent<HTMLInputElement>) => {
    keepCaret();
    const typed = event.target.value;
    field.onChange(phones ? phones.readPhone(typed, country) : typed);
    onChange?.(event);
  };

  const selectCountry = (next: string) => {
    if (!phones) return;
    setCountry(next);
    const moved = phones.moveToCountry(value, country, next);
    setShownValue(moved);
    field.onChange(moved);
    input.current?.focus();
  };

  const generatedId = useId();
  const fieldId = id ?? generatedId;
  return (
    <Input
      {...inputProps}
      id={fieldId}
      type="tel"
      inputMode="tel"
      name={field.name}
      value={text}
      required={required && !hideRequiredMark}
      startInputElement={
        <CountrySelect
          phones={phones}
          labelId={`${fieldId}-label`}
          value={country}
          first={defaultCountry}
          language={currentLanguage.toLowerCase().includes('ru') ? 'ru' : 'en'}
          disabled={inputProps.disabled || inputProps.readOnly}
          onChange={selectCountry}
        />
      }
      ref={(element) => {
        input.current = element;
        field.ref(element);
      }}
      onChange={change}
      onBlur={(event) => {
        if (value === '+') field.onChange('');
        field.onBlur();
        onBlur?.(event);
      }}
      style={{ marginBottom: 0, ...style }}
    />
  );
}

type Phones = typeof import('../phoneNumbers.ts');

interface CountrySelectProps {
  phones: Phones | null;
  labelId: string;
  value: string;
  first: string;
  language: 'en' | 'ru';
  disabled?: boolean;
  onChange(country: string): void;
}

/** A flag; the platform's own list lies over it, unseen. */
const CountrySelect = ({ phones, labelId, value, first, language, disabled, onChange }: CountrySelectProps) => {
  const countries = useMemo(() => phones?.listCountries(language, first) ?? [], [phones, language, first]);
  return (
    <span className={styles.country}>
      <img className={styles.flag} alt="" src={phones?.getFlag(value)} hidden={!phones} />
      <Icon of={ChevronDown} size={16} />
      <select
        className={styles.list}
        aria-labelledby={labelId}
        title={countries.find(({ code }) => code === value)?.name}
        value={value}
        disabled={disabled}
        onChange={(event) => onChange(event.target.value)}
      >
        {countries.map(({ code, name }) => (
          <option key={code} value={code}>
            {name}
          </option>
        ))}
      </select>
    </span>
  );
};

let loadedPhones: Phones | null = null;
const loadPhones = async () => (loadedPhones ??= await import('../phoneNumbers.ts'));

/** Until the numbering plans are there, the field takes what is typed as it is. */
function usePhones() {
  const [phones, setPhones] = useState(loadedPhones);
  useEffect(() => {
    let isShown = true;
    loadPhones().then(
      (loaded) => isShown && setPhones(loaded),
      () => undefined,
    );
    return () => {
      isShown = false;
    };
  }, []);
  return phones;
}

async function isPhoneOf(value: string, country: string): Promise<boolean> {
  try {
    const { getCallingPrefix, isValidPhone } = await loadPhones();
    return value !== getCallingPrefix(country) && isValidPhone(value);
  } catch {
    return false;
  }
}

/** Keeps the caret behind the digit that it stood behind while the number gets its spaces. */
function useCaret(input: { current: HTMLInputElement | null }, text: string) {
  const digitsBefore = useRef<number | null>(null);

  useLayoutEffect(() => {
    if (digitsBefore.current === null || !input.current) return;
    let position = 0;
    for (let left = digitsBefore.current; left > 0 && position < text.length; position++) {
      if (/[\d+]/.test(text[position]!)) left--;
    }
    digitsBefore.current = null;
    input.current.setSelectionRange(position, position);
  });

  return () => {
    const { value, selectionStart } = input.current!;
    const position = selectionStart ?? value.length;
    const rest = value.slice(position);
    // At the end it stays there by itself; what is typed before the calling code moves to the end.
    const isAtEnd = rest === '' || rest.includes('+');
    digitsBefore.current = isAtEnd ? null : value.slice(0, position).replace(/[^\d+]/g, '').length;
  };
}
