/*
 * Checks where a popup lands, beside an anchor or inside its host. Plain objects that answer
 * getBoundingClientRect stand for the elements, and the bounds are passed in, so no page has to be
 * laid out. The anchored cases share one popup of 200 by 100 pixels in bounds of 1000 by 800,
 * except for the oversized one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  type AlignmentOptions,
  computeAnchoredPosition,
  computePopupPosition,
  type PopupAlignment,
} from './popupPosition.ts';

const rect = (left: number, top: number, width: number, height: number) =>
  ({ left, top, width, height, right: left + width, bottom: top + height }) as DOMRect;
const placed = (...place: Parameters<typeof rect>) => ({ getBoundingClientRect: () => rect(...place) });

const bounds = { right: 1000, bottom: 800 };
const popup = { width: 200, height: 100 };
/**
 * Its right edge is at 500 and its bottom at 340, so the default place below it is 400, 348.
 */
const middle = placed(400, 300, 100, 40);

// Only "screen-center" reads the window: (1000 - 200) / 2 = 400.
beforeEach(() => void vi.stubGlobal('window', { innerWidth: 1000 }));
afterEach(() => void vi.unstubAllGlobals());

// "bottom" adds its extra room: 340 + 8 + 100 = 448. "center" has a place only in a host and
// "toString" is merely inherited by the table, so both get the default place.
test.each<[PopupAlignment, number, number]>([
  ['right', 300, 348],
  ['left-bottom', 400, 348],
  ['bottom-right', 300, 348],
  ['bottom', 350, 448],
  ['center-bottom', 350, 320],
  ['top-right', 400, 192],
  ['top-center', 350, 192],
  ['left-top', 300, 192],
  ['screen-center', 400, 192],
  ['left', 200, 300],
  ['left-center', 192, 270],
  ['left-bottom-button', 192, 240],
  ['right-bottom', 500, 240],
  ['center', 400, 348],
  ['toString' as PopupAlignment, 400, 348],
])('%s stands at %d, %d', (alignment, left, top) => {
  expect(computeAnchoredPosition(middle, alignment, popup, bounds)).toEqual({ left, top });
});

// Below an anchor that ends at 780 a height of 100 doesn't fit, hence 800 - 100 - 8 = 692. Above
// one at 100 the top would be -8, so "top-right" goes below: 140 + 8 = 148. Offsets are added
// before the clamping: 800 + 10 goes back to 800.
test.each<[string, PopupAlignment, Parameters<typeof rect>, AlignmentOptions, number, number]>([
  ['pulled up where there is no room below', 'right', [400, 740, 100, 40], {}, 300, 692],
  ['below an anchor that has no room above', 'top-right', [400, 100, 100, 40], {}, 400, 148],
  ['turned at the right edge', 'left-bottom', [880, 300, 100, 40], {}, 780, 348],
  ['never left of the window', 'bottom', [0, 300, 100, 40], {}, 0, 448],
  ['nudged to the right and down', 'right-bottom', [400, 300, 100, 40], { xOffset: 10, yOffset: 10 }, 510, 250],
  ['nudged to the left and up', 'left', [400, 300, 100, 40], { xOffset: -14, yOffset: -10 }, 186, 290],
  ['nudged no further than the edge', 'right-bottom', [780, 300, 20, 40], { xOffset: 10 }, 800, 240],
])('%s', (_, alignment, anchor, options, left, top) => {
  expect(computeAnchoredPosition(placed(...anchor), alignment, popup, bounds, options)).toEqual({ left, top });
});

// The largest allowed left is 1000 - 1200 = -200 here, so zero has to win over the upper limit.
test('a popup larger than the window starts at its edge', () => {
  expect(computeAnchoredPosition(middle, 'left-top', { width: 1200, height: 900 }, bounds)).toEqual({
    left: 0,
    top: 0,
  });
});

// With the default offset of 15, "bottom" stands at 1000 - 50 - 15 = 935. "right" has no place in
// a host and gives null.
test.each<[PopupAlignment, object | null]>([
  ['top', { left: 0, right: 0, top: 15, width: 200 }],
  ['bottom', { left: 0, right: 0, top: 935, width: 200 }],
  ['left-bottom', { left: 15, top: 935, width: 200 }],
  ['center', { left: 200, top: 475, width: 200 }],
  ['right', null],
])('without an anchor, "%s" is a place in the host', (alignment, expected) => {
  const element = { ...placed(0, 0, 200, 50), parentElement: placed(0, 0, 600, 1000) as HTMLElement };
  expect(computePopupPosition({ popup: element, anchor: null, alignment })).toEqual(expected);
});
