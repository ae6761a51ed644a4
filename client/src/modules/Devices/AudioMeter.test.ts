/*
 * Checks how the mean of a spectrum becomes a level.
 */
import { expect, test } from 'vitest';
import { getLevel } from './AudioMeter.ts';

test.each([
  ['silence', 0, 0],
  ['half a step is rounded up', 2.57, 1],
  ['loud', 48.7, 10],
  ['a spectrum that is full', 255, 10],
])('%s', (_, mean, level) => {
  // A sum, spread over the bins.
  const spectrum = new Uint8Array(256).map((_, bin) => Math.floor((bin + 1) * mean) - Math.floor(bin * mean));
  // For 2.57 the 256 bins add up to 657, about 0.501 before rounding.
  expect(getLevel(spectrum)).toBe(level);
});
