/*
 * Runs checkUserName twice on each text, with the name optional and then required, to pin down
 * which problem wins.
 */
import { expect, test } from 'vitest';
import { checkUserName } from './checkUserName.ts';

// One space is short but two count as empty, because the raw length is tested as well.
test.each([
  ['', null, 'required'],
  [' ', 'short', 'short'],
  ['  ', null, 'required'],
  ['A', 'short', 'short'],
  [' A ', 'short', 'short'],
  ['Al', null, null],
  ['A'.repeat(100), null, null],
  ['A'.repeat(101), 'long', 'long'],
])('%j: %s, and %s where a name is required', (text, expected, whereRequired) => {
  expect(checkUserName(text, false)).toBe(expected);
  expect(checkUserName(text, true)).toBe(whereRequired);
});
