/*
 * Checks the reduction steps over a fine row of scales.
 */
import { expect, test } from 'vitest';
import { getReductions } from './keepThinLines.ts';

test('a page is made smaller only where it is shown at less than half its size, and then never too small', () => {
  expect(getReductions(0.5)).toEqual([]);
  for (let scale = 0.02; scale < 0.5; scale += 0.001) {
    // For 0.3 the steps are 0.5 and 0.75, so 0.3 / 0.5 / 0.75 = 0.8.
    const shownAt = getReductions(scale).reduce((rest, step) => rest / step, scale);
    expect(shownAt, `at ${scale}`).toBeGreaterThan(0.66);
    expect(shownAt, `at ${scale}`).toBeLessThan(1);
  }
});
