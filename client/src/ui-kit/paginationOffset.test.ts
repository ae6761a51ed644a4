/*
 * Checks how far the row of dots slides in a window 100 pixels wide: at both ends, in between, and
 * when all dots fit.
 */
import { expect, test } from 'vitest';
import { slidePages } from './paginationOffset.ts';

// A step is 12 + 4 = 16 pixels, so six dots fit. Page 10 gives 160 - 4 - 42 = 114; page 19 would
// give 258 and is held at 14 * 16 = 224.
test.each([
  ['the first of many', 20, 0, 0, false, true],
  ['one in the middle', 20, 10, 114, true, true],
  ['the last one', 20, 19, 224, true, false],
  ['one of few', 3, 2, 0, false, false],
])('%s stays in view', (_, totalPages, activePage, offset, isCutLeft, isCutRight) => {
  const strip = { totalPages, activePage, width: 100, isMobile: false };
  expect(slidePages(strip)).toEqual({ offset, isCutLeft, isCutRight });
});
