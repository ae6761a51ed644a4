import ChevronDown from 'lucide-react/icons/chevron-down';
import { type ChangeEvent, useEffect, useEffectEvent, useId, useMemo, useRef, useState } from 'react';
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
  /** Until the numbering plans are there, the field takes what is typed as it is. */
  const [phones, setPhones] = useState(loadedPhones);
  const [selected, setSelected] = useState(defaultCountry);
  /** What is being typed stands as it is, and so does its country. */
  const [draft, setDraft] = useState<{ value: string; text: string; country: string } | null>(null);
  const { field } = useController({
    name,
    control,
    rules: {
      validate: async (value): Promise<string | boolean> => {
        if (!required) return true;
        if (!value) return requiredFailedMessage ?? false;
        return (await isPhone(value, country)) || (validationFailedMessage ?? false);
      },
    },
  });
  const value = (field.value as string | undefined) ?? '';
  const { text, country } =
    draft?.value === value
      ? draft
      : { text: phones?.formatPhone(value) ?? value, country: phones?.findCountry(value, selected) ?? selected };

  const input = useRef<HTMLInputElement>(null);
  const change = (event: ChangeEvent<HTMLInputElement>) => {
    const { value: entered, selectionEnd } = event.target;
    // A whole number that is typed behind the calling code takes its place.
    const typed = entered.replace(/^\+\d{1,3} ?(?=\+)/, '');
    const read = phones?.readPhone(typed, country) ?? typed;
    // Spaces that come before the caret would move it.
    const isGrowing = typed.startsWith('+') && selectionEnd === entered.length;
    setDraft({ value: read, text: (isGrowing && phones?.formatPhone(typed)) || typed, country });
    field.onChange(read);
    onChange?.(event);
  };

  // What was typed before the numbering plans came stands in the form with its spaces, or without a calling code.
  const readAgain = useEffectEvent(({ readPhone }: Phones) => {
    const read = readPhone(value, country);
    if (read === value) return;
    setDraft((current) => current && { ...current, value: read });
    field.onChange(read);
  });
  // Each change asks for them again, should they have failed to load.
  useEffect(() => {
    if (phones) return;
    const isTyped = draft !== null;
    loadPhones().then(
      (loaded) => {
        if (isTyped) readAgain(loaded);
        setPhones(loaded);
      },
      () => undefined,
    );
  }, [draft, phones]);

  const selectCountry = (next: string) => {
    if (!phones) return;
    setSelected(next);
    setDraft(null);
    field.onChange(phones.moveToCountry(value, country, next));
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
        setSelected(country);
        setDraft(null);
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

async function isPhone(value: string, country: string): Promise<boolean> {
  try {
    const { readPhone, isValidPhone } = await loadPhones();
    return isValidPhone(readPhone(value, country));
  } catch {
    return false;
  }
}
