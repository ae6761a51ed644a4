/*
 * Pins down how typed text becomes a number with "+" and digits, which country such a number
 * selects, and what is left of it when another country is chosen. The cases run against the real
 * numbering plans of libphonenumber-js, so the sample numbers have to be valid there wherever a
 * result depends on validity.
 */
import { expect, test } from 'vitest';
import { findCountry, formatPhone, listCountries, moveToCountry, readPhone } from './phoneNumbers.ts';

// The order of the attempts in readPhone decides the doubled codes. "+49 4915112345678" has 13
// digits behind the code, more than 11, so the second 49 is dropped at once. "+49 4961 12345" has
// only 9 there and is valid as it stands, so its 49 stays as an area code. "999+7" is split at the
// plus and reversed into 7999.
test.each([
  ['international', '+49 151 2345', 'RU', '+491512345'],
  ['typed before the calling code', '999+7', 'RU', '+7999'],
  ['the beginning of an international one', '+', 'RU', ''],
  ['the beginning of a national one', '8 (916) 12', 'RU', '+7891612'],
  ['no number at all', 'abc', 'RU', ''],
  ['national', '9161234567', 'RU', '+79161234567'],
  ['with the prefix that is dialled at home', '8 (916) 123-45-67', 'RU', '+79161234567'],
  ['with that prefix behind the calling code', '+7 8 999 123 45 67', 'RU', '+79991234567'],
  ['with the calling code but no plus', '79991234567', 'RU', '+79991234567'],
  ['the same elsewhere', '4915112345678', 'DE', '+4915112345678'],
  ['with the calling code typed behind the one that was there', '+7 79991234567', 'RU', '+79991234567'],
  ['the same where that could be a longer number', '+49 4915112345678', 'DE', '+4915112345678'],
  ['with an area code that looks like the calling code', '+49 4961 12345', 'DE', '+49496112345'],
  ['with an area code that looks like the prefix', '+7 843 123 45 67', 'RU', '+78431234567'],
  ['of a neighbour with the same calling code', '7012345678', 'KZ', '+77012345678'],
])('a typed number is read: %s', (_, typed, country, expected) => expect(readPhone(typed, country)).toBe(expected));

// "+7" alone fits several countries, so the selected KZ stays. "+1" doesn't start with the +7 of
// RU and takes US from the table of main countries.
test.each([
  ['a whole number tells its country', '+77011234567', 'RU', 'KZ'],
  ['of countries with one calling code the selected one stays', '+7', 'KZ', 'KZ'],
  ['another calling code has its main country', '+1', 'RU', 'US'],
  ['an unknown one changes nothing', '+999', 'RU', 'RU'],
])('%s', (_, value, selected, expected) => expect(findCountry(value, selected)).toBe(expected));

// The old +7 is cut off and the rest is read as typed in the new country: 01701234567 loses its
// leading 0 in Germany, while 0612345678 keeps it in Italy. With nothing behind the code, or no
// such code at all, only the new code remains.
test.each([
  ['+79161234567', 'DE', '+499161234567'],
  ['+701701234567', 'DE', '+491701234567'],
  ['+70612345678', 'IT', '+390612345678'],
  ['+7', 'DE', '+49'],
  ['', 'DE', '+49'],
])('"%s" moves along to %s', (value, country, expected) => expect(moveToCountry(value, 'RU', country)).toBe(expected));

test('a number is written in groups', () => {
  expect(formatPhone('+79161234567')).toBe('+7 916 123 45 67');
});

test('countries have names in both languages, and the default one leads them', () => {
  const russian = listCountries('ru', 'KZ');
  expect(russian[0]).toEqual({ code: 'KZ', name: 'Казахстан' });
  expect(russian.find(({ code }) => code === 'BY')?.name).toBe('Беларусь');
  expect(listCountries('en', 'RU').find(({ code }) => code === 'BY')?.name).toBe('Belarus');
});
