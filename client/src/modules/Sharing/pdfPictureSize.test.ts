/*
 * Checks the sizes of a shared page against the limit of 2560 x 1440, and its place within a
 * frame.
 */
import { expect, test } from 'vitest';
import { fitInside, fitToLimit } from './pdfPictureSize.ts';

// The square is not wider than tall, so its height decides: 1440 / 3000 = 0.48.
test.each([
  ['a large square', [3000, 3000], [1440, 1440]],
  ['a small wide page', [1000, 500], [1000, 500]],
  ['a wide page is limited in its width alone', [2000, 1500], [2000, 1500]],
  ['a tall page', [2000, 2880], [1000, 1440]],
] as const)('%s', (_, [width, height], expected) => {
  expect(Object.values(fitToLimit({ width, height }))).toEqual(expected);
});

test('a picture of another shape stands in the middle', () => {
  const frame = { width: 1600, height: 900 };
  expect(fitInside({ width: 900, height: 900 }, frame)).toEqual({ left: 350, top: 0, width: 900, height: 900 });
  // Scaled by 4 the picture fills the width, leaving (900 - 400) / 2 = 250 above.
  expect(fitInside({ width: 400, height: 100 }, frame)).toEqual({ left: 0, top: 250, width: 1600, height: 400 });
});
