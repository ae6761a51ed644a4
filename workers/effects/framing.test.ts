import { expect, test } from 'vitest';
import { findPeople, frameCamera } from './framing.ts';
import { VIEW } from './PersonFinder.ts';

const right = (place: object) =>
  Object.fromEntries(Object.entries(place).map(([side, part]) => [side, expect.closeTo(part, 2)]));

/** A mask with people in it, given by their sides in points. */
function fill(...people: [left: number, top: number, right: number, bottom: number][]) {
  const isIn = (x: number, y: number) => people.some(([l, t, r, b]) => x >= l && x < r && y >= t && y < b);
  return new Float32Array(VIEW.width * VIEW.height).map((_, point) =>
    isIn(point % VIEW.width, Math.floor(point / VIEW.width)) ? 0.9 : 0.1,
  );
}

test.each([
  ['nobody', fill(), undefined],
  ['a speck', fill([10, 10, 12, 12]), undefined],
  ['one person', fill([64, 36, 128, 144]), { x: 0.25, y: 0.25, width: 0.25, height: 0.75 }],
  ['two people', fill([0, 72, 64, 144], [192, 36, 256, 144]), { x: 0, y: 0.25, width: 1, height: 0.75 }],
])('%s in the picture', (_, mask, place) => {
  expect(findPeople(mask)).toEqual(place && right(place));
});

const atLeft = { x: 0.1, y: 0.3, width: 0.4, height: 0.7 };
test.each([
  ['nothing is wanted', atLeft, {}, { x: 0, y: 0, width: 1, height: 1 }],
  ['heads are to be near', atLeft, { smartZoom: 1 }, { x: 0.05, y: 0.24, width: 0.5, height: 0.5 }],
  ['heads are to be half as near', atLeft, { smartZoom: 0.5 }, { x: 0.025, y: 0.12, width: 0.75, height: 0.75 }],
  ['two people fill the picture', { ...atLeft, width: 0.9 }, { smartZoom: 1 }, { x: 0, y: 0, width: 1, height: 1 }],
  // The same place in the frame for who sits left and right: at 0.28 and 0.72 of its width, the feet below.
  [
    'somebody stands at the right',
    atLeft,
    { layout: 'right-bottom' },
    { x: -0.1, y: -0.43, width: 1.43, height: 1.43 },
  ],
  ['somebody stands at the left', atLeft, { layout: 'left-bottom' }, { x: -0.73, y: -0.43, width: 1.43, height: 1.43 }],
] as const)('the camera is framed when %s', (_, people, effects, view) => {
  expect(frameCamera(people, effects)).toEqual(right(view));
});
