import * as flags from 'country-flag-icons/string/3x2';
import {
  AsYouType,
  type CountryCode,
  getCountries,
  getCountryCallingCode,
  isSupportedCountry,
  isValidPhoneNumber,
  parsePhoneNumberFromString,
} from 'libphonenumber-js/min';

// Numbering plans and flags of the whole world are large: import this file only where a phone field is shown, and late.

/** "+7" */
const getCallingPrefix = (country: string) => `+${getCountryCallingCode(country as CountryCode)}`;

export const isValidPhone = (value: string) => isValidPhoneNumber(value);

/** "+79991234567" as people write it: "+7 999 123 45 67". */
export const formatPhone = (value: string) => new AsYouType().input(value);

/**
 * What was typed, read as a whole: "+" and digits. A number without a calling code belongs to the country, and a whole one
 * may have the prefix that is dialled at home, the calling code without its plus, or that code behind the field's own.
 */
export function readPhone(text: string, country: string): string {
  // What was typed before the calling code belongs behind it.
  const digits = text.split('+').toReversed().join('').replace(/\D/g, '');
  if (!digits) return '';
  const prefix = getCallingPrefix(country);
  const isInternational = text.includes('+');
  const international = `+${digits}`;
  const behindCode = international.slice(prefix.length);
  const isCodeTwice = international.startsWith(prefix + prefix.slice(1));
  const withCodeOnce = isCodeTwice && findValid(`+${behindCode}`);
  const whole =
    (behindCode.length > MAX_DIGITS_BEHIND_CODE && withCodeOnce) ||
    ((isInternational || international.startsWith(prefix)) && findValid(international)) ||
    (!isInternational && findValid(digits, country as CountryCode)) ||
    withCodeOnce;
  return whole || (isInternational ? international : prefix + digits);
}

/** Some countries allow more, yet nobody there has such a number. */
const MAX_DIGITS_BEHIND_CODE = 11;

function findValid(text: string, country?: CountryCode) {
  const number = parsePhoneNumberFromString(text, country);
  return number?.isValid() && number.number;
}

/** The country that a number belongs to; while several share its calling code, the one that was selected stays. */
export function findCountry(value: string, selected: string): string {
  const number = new AsYouType();
  number.input(value);
  const isOfSelected = isSupportedCountry(selected) && value.startsWith(getCallingPrefix(selected));
  return number.getCountry() ?? (isOfSelected ? selected : mainCountries[number.getCallingCode() ?? '']) ?? selected;
}

/** Of the larger calling codes that several countries share. */
const mainCountries: Record<string, string> = { 1: 'US', 7: 'RU', 39: 'IT', 44: 'GB', 47: 'NO', 61: 'AU', 358: 'FI' };

/** The same number, read as one of another country, or that country's calling code alone. */
export function moveToCountry(value: string, from: string, to: string): string {
  const prefix = isSupportedCountry(from) ? getCallingPrefix(from) : '+';
  return (value.startsWith(prefix) && readPhone(value.slice(prefix.length), to)) || getCallingPrefix(to);
}

/** All countries by name, the first one ahead of them. */
export function listCountries(language: 'en' | 'ru', first: string) {
  const names = new Intl.DisplayNames([language], { type: 'region' });
  const countries = getCountries().map((code) => ({ code, name: names.of(code) ?? code }));
  const { compare } = new Intl.Collator(language);
  return countries.toSorted((a, b) => Number(b.code === first) - Number(a.code === first) || compare(a.name, b.name));
}

/** Address of a country's flag. */
export function getFlag(country: string): string | undefined {
  const picture = (flags as Record<string, string>)[country];
  return picture && `data:image/svg+xml,${encodeURIComponent(picture)}`;
}
