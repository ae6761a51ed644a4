/*
 * Checks how a video is fitted for given proportions, and which fit option wins for a kind of
 * tile.
 */
import { expect, test } from 'vitest';
import { getEffectiveVideoFitOption, getVideoFitStyle } from './videoFit.ts';

// The second case sits on a limit: 4:3 in 16:9 loses a quarter, which is not below 0.25, so all is
// shown. The third loses about 0.68, more than 0.55, and becomes a strip of 45% height.
test.each([
  ['a wide video in a wide tile', 16 / 9, [1600, 900], 'cover', '100%', '100%'],
  ['an old camera in a wide tile', 4 / 3, [1600, 900], 'contain', '100%', '100%'],
  ['a wide video in a tall tile', 16 / 9, [900, 1600], 'cover', '100%', '45%'],
  ['a tall video in a wide tile', 9 / 16, [1600, 900], 'cover', '45%', '100%'],
  ['a tile that was not measured', 16 / 9, [0, 0], 'contain', '100%', '100%'],
] as const)('%s', (_, aspect, [tileWidth, tileHeight], objectFit, width, height) => {
  expect(getVideoFitStyle(aspect, tileWidth, tileHeight)).toEqual({ objectFit, width, height });
});

test.each([
  ['a screen shows all', { isScreenSharing: true, isMiniSlot: true }, 'contain'],
  ['a tile on the whole screen too', { isFullScreen: true }, 'contain'],
  ['a mini tile is filled', { isMiniSlot: true }, 'cover'],
  ['others follow the person', {}, 'auto'],
])('%s', (_, tile, option) => {
  // The case is spread last, so it overrides just the flags it names.
  const plain = { isMiniSlot: false, isScreenSharing: false, isFullScreen: false };
  expect(getEffectiveVideoFitOption({ videoFitOption: 'auto', ...plain, ...tile })).toBe(option);
});
