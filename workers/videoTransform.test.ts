/*
 * Checks how fractions of a picture become a pixel rectangle that starts at even offsets and stays
 * inside it.
 */
import { expect, test } from 'vitest';
import { getVisibleRect } from './videoTransform.ts';

// In the second case 0.1 of 1366 rounds to 137, then goes up to 138; 0.1 of 768 goes from 77 to
// 78.
test.each([
  ['the middle of a display', [0.25, 0.25, 0.5, 0.5], [1920, 1080], [480, 270, 960, 540]],
  ['odd offsets become even', [0.1, 0.1, 0.5, 0.5], [1366, 768], [138, 78, 683, 384]],
  ['past the edge it is moved back, its size kept', [0.9, 0.9, 0.3, 0.3], [1920, 1080], [1344, 756, 576, 324]],
  ['wider than the display', [-0.1, 0, 1.2, 0.5], [1920, 1080], [0, 0, 1920, 540]],
] as const)('%s', (_, [left, top, width, height], [codedWidth, codedHeight], expected) => {
  const { x, y, ...size } = getVisibleRect({ rect: { left, top, width, height } }, codedWidth, codedHeight);
  expect([x, y, size.width, size.height]).toEqual(expected);
});
