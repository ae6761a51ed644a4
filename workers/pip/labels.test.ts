/*
 * Checks how names are shortened, with a measure that counts each code point as one wide, so
 * widths are numbers of letters.
 */
import { expect, test } from 'vitest';
import { applyEllipsis } from './labels.ts';

test.each([
  ['fits', 'Anna', 4, 'Anna'],
  ['is cut where the ellipsis still fits', 'Annabel', 4, 'Ann…'],
  ['is cut between whole letters', '👩👩👩', 2, '👩…'],
  ['has no room at all', 'Anna', 0, ''],
])('a name that %s', (_, name, width, expected) => {
  expect(applyEllipsis(name, width, (text) => Array.from(text).length)).toBe(expected);
});
