/*
 * Checks the paths that the client builds for effects against the files on disk, and runs each
 * look's grading directly on greys and skin tones, without its cube file.
 */
import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import {
  getColorFilters,
  getDefaultBackgroundUrls,
  getThumbnailUrl,
} from '../client/src/modules/Effects/effectsAssets.ts';
import { grade, looks } from './effectsFiles/looks.mjs';

test('everything that the form offers is there', () => {
  const backgrounds = (['image', 'video'] as const).flatMap((kind) => getDefaultBackgroundUrls(kind, 'client/public'));
  const filters = getColorFilters('client/public').flatMap(({ url, thumbnail }) => [url, thumbnail]);
  const files = [...backgrounds, ...backgrounds.map(getThumbnailUrl), ...filters];
  // A failure lists the missing paths, which are relative to the working directory.
  expect(files.filter((file) => !existsSync(file))).toEqual([]);
});

test.each(looks)('$title keeps gradients and faces', (look) => {
  const greys = Array.from({ length: 65 }, (_, step) => grade(look, [step / 64, step / 64, step / 64]));
  const brightness = greys.map(([red = 0, green = 0, blue = 0]) => 0.2126 * red + 0.7152 * green + 0.0722 * blue);
  // Equal neighbours pass, so a look may flatten shadows or highlights, but a lighter grey must
  // not come out darker.
  expect(brightness).toEqual(brightness.toSorted((one, other) => one - other));

  for (const skin of ['f2ccb8', 'dbad94', 'b37a61', '6b4736']) {
    // For example, f2ccb8 becomes about 0.949, 0.8, 0.722.
    const color = [0, 2, 4].map((at) => Number.parseInt(skin.slice(at, at + 2), 16) / 255);
    const [red = 0, green = 0, blue = 0] = grade(look, color);
    expect(green).toBeLessThanOrEqual(Math.max(red, blue) + 1e-9);
  }
});
