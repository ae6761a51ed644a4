/*
 * Checks which addresses get their letters back, which stay as they are, and how broken labels
 * fail.
 */
import { expect, test } from 'vitest';
import { decodePunycodeLabel, toUnicodeEmail } from './unicodeEmail.ts';

test.each([
  ['Me@mail.example', 'Me@mail.example'],
  ['me@xn--mnchen-3ya.example', 'me@münchen.example'],
  ['me@XN--E1AFMKFD.xn--e1afmkfd', 'me@пример.пример'],
  ['xn--e1afmkfd@a@xn--e1afmkfd', 'xn--e1afmkfd@a@пример'],
  ['me@xn--e1afmkfd.xn--e1afmkf!', 'me@xn--e1afmkfd.xn--e1afmkf!'],
  ['xn--e1afmkfd', 'xn--e1afmkfd'],
  ['xn--e1afmkfd@', 'xn--e1afmkfd@'],
])('%s is shown as %s', (email, shown) => expect(toUnicodeEmail(email)).toBe(shown));

// In "-abc" nothing precedes the hyphen, so it is read as a digit and fails. "zz" ends while its
// number still expects another digit.
test.each([
  ['', 'Empty punycode label'],
  ['-abc', 'Invalid punycode input'],
  ['zz', 'Invalid punycode input'],
  ['ü-abc', 'Non-basic code point in punycode label'],
])('the label "%s" fails: %s', (label, message) => {
  expect(() => decodePunycodeLabel(label)).toThrow(new RangeError(message));
});
