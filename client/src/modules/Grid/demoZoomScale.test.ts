/*
 * Checks the zoom arithmetic on plain numbers, without any element. Most cases use a picture of
 * 800 by 400 in a container of 800 by 500, so the expected pans can be worked out by hand.
 * Scaling, pan limits, the fit to a smaller window, the wheel and the hit test each have cases of
 * their own.
 */
import { expect, test } from 'vitest';
import {
  clampStateToLayout,
  computeScaleByFactor,
  computeScaleByStep,
  type DemoSlotZoomLayout,
  getPanBounds,
  getWheelZoomFactor,
  isPointInsideContent,
  type ScaleResult,
} from './demoZoomScale.ts';

/** A wide picture with bars of 50 pixels above and below it. */
const layout: DemoSlotZoomLayout = {
  containerSize: { width: 800, height: 500 },
  contentSize: { width: 800, height: 400 },
};
const centre = { x: 400, y: 250 };
const whole = { scale: 1, panX: 0, panY: 0 };
const unmeasured = { containerSize: { width: 0, height: 0 }, contentSize: { width: 0, height: 0 } };
const update = (scale: number, panX: number, panY: number): ScaleResult => ({
  type: 'update',
  state: { scale, panX, panY },
});

// At twice the size, a point 200 left of the centre needs a pan of 200 to stay in place. A point
// 200 below it would need -200, but the limit is (800 - 500) / 2 = 150.
test.each<[string, ScaleResult, ScaleResult]>([
  ['one press', computeScaleByStep(whole, layout, centre, 1), update(1.25, 0, 0)],
  ['the last press back', computeScaleByStep({ ...whole, scale: 1.25 }, layout, centre, -1), { type: 'reset' }],
  ['no further', computeScaleByStep({ ...whole, scale: 2.5 }, layout, centre, 1), { type: 'unchanged' }],
  [
    'what lies under the mouse stays there',
    computeScaleByFactor(whole, layout, { x: 200, y: 250 }, 2),
    update(2, 200, 0),
  ],
  // The picture is 800 high then, 300 more than its container.
  [
    'its edge does not leave the bottom',
    computeScaleByFactor(whole, layout, { x: 400, y: 450 }, 2),
    update(2, 0, -150),
  ],
  ['not measured yet', computeScaleByFactor(whole, unmeasured, centre, 2), { type: 'invalidLayout' }],
  ['fingers in one point', computeScaleByFactor(whole, layout, centre, 0), { type: 'invalidLayout' }],
])('%s', (_, result, expected) => expect(result).toEqual(expected));

// A picture 300 wide is 600 at double scale, still less than 800, so it cannot move sideways.
test.each([
  ['as wide as its container', [800, 400, 2], { maxPanX: 400, maxPanY: 150 }],
  ['narrower even when magnified', [300, 500, 2], { maxPanX: 0, maxPanY: 250 }],
  ['whole', [800, 400, 1], { maxPanX: 0, maxPanY: 0 }],
  ['unknown', [0, 0, 2], { maxPanX: 0, maxPanY: 0 }],
] as const)('how far a picture moves that is %s', (_, [width, height, scale], expected) => {
  expect(getPanBounds(800, 500, width, height, scale)).toEqual(expected);
});

test('a smaller window pulls the picture back to its edges and leaves its scale', () => {
  const state = { scale: 2, panX: 400, panY: 0 };
  // `toBe` asks for the same object, not only equal numbers.
  expect(clampStateToLayout(state, layout)).toBe(state);
  const half = { containerSize: { width: 400, height: 250 }, contentSize: { width: 400, height: 200 } };
  // At half the size the limit is (2 * 400 - 400) / 2 = 200, so a pan of 400 is cut to that.
  expect(clampStateToLayout(state, half)).toEqual({ scale: 2, panX: 200, panY: 0 });
});

// Ten pixels up give exp(0.12), about 1.127; a hundred would give more than 3 and stop at 1.25. An
// unknown unit counts as pixels.
test.each([
  ['up a little', -10, 0, 1.127],
  ['up a lot', -100, 0, 1.25],
  ['down a lot', 100, 0, 0.8],
  ['one line down', 1, 1, 0.928],
  ['sideways', 0, 0, 1],
  ['in a unit that nobody knows', -10, 7, 1.127],
])('the wheel turned %s', (_, deltaY, mode, factor) => expect(getWheelZoomFactor(deltaY, mode)).toBeCloseTo(factor, 3));

// The picture begins 200 above the middle at 250, so 50 is still on it.
test.each([
  ['on its upper edge', 50, true],
  ['on the bar above', 49, false],
])('a point %s', (_, y, isInside) => {
  expect(isPointInsideContent(layout.containerSize, layout.contentSize, { x: 0, y })).toBe(isInside);
});
