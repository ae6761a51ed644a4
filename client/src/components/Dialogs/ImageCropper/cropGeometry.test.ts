/*
 * Checks the arithmetic of the crops against exact rectangles, without a DOM or a component. Moves
 * and stretches share one picture of 288 by 100, whose unequal sides show which edge stops a crop.
 */
import { expect, test } from 'vitest';
import { getFirstCrop, moveCrop, stretchCrop } from './cropGeometry.ts';

const picture = { width: 288, height: 100 };
const crop = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });

test('the first crop keeps its aspect, also in a picture that is too flat for it', () => {
  expect(getFirstCrop({ width: 200, height: 200 })).toEqual(crop(70, 70, 60, 60));
  // A width of 300 is wanted, but a square may be no wider than the height of 100, so x is (1000 -
  // 100) / 2 = 450.
  expect(getFirstCrop({ width: 1000, height: 100 }, 1)).toEqual(crop(450, 0, 100, 100));
});

test.each([
  ['inside', { x: 10, y: -5 }, crop(30, 15, 50, 50)],
  ['over the left upper edge', { x: -90, y: -90 }, crop(0, 0, 50, 50)],
  ['over the right lower edge', { x: 900, y: 900 }, crop(238, 50, 50, 50)],
])('a crop moves %s', (_, by, moved) => expect(moveCrop(crop(20, 20, 50, 50), by, picture)).toEqual(moved));

// All start at the corner 20, 20. For the pointer at 280, 99 the wanted side is 260, yet below the
// corner there are 80 left, so the square gets 80.
test.each([
  ['any shape', { x: 60, y: 30 }, undefined, crop(20, 20, 40, 10)],
  ['the other way', { x: 5, y: 10 }, undefined, crop(5, 10, 15, 10)],
  ['a square', { x: 60, y: 30 }, 1, crop(20, 20, 40, 40)],
  ['a square no higher than the picture', { x: 280, y: 99 }, 1, crop(20, 20, 80, 80)],
  ['a square up to the corner', { x: -50, y: -50 }, 1, crop(0, 0, 20, 20)],
  ['nothing', { x: 20, y: 20 }, 1, crop(20, 20, 0, 0)],
])('a crop is stretched to %s', (_, pointer, aspect, stretched) => {
  expect(stretchCrop({ x: 20, y: 20 }, pointer, picture, aspect)).toEqual(stretched);
});
