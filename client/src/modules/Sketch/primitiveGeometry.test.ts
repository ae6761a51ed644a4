/*
 * Checks the pure geometry of lines, arrowheads, figure outlines and name positions with small
 * numbers that can be worked out by hand. No canvas is needed, since the functions return
 * coordinates, widths or SVG path data.
 */
import { expect, test } from 'vitest';
import type { DraftDirection, DrawingEntry, LineBoxArrowheads } from './drawingModel.ts';
import {
  getFigureStrokeWidthPx,
  getLinePath,
  getLinePoints,
  getPrimitiveLabelAnchor,
  traceFigurePath,
} from './primitiveGeometry.ts';

/**
 * In a box of 10 x 20 an inset of 2 leaves x from 2 to 8 and y from 2 to 18. An unknown direction
 * falls back to top left to bottom right.
 */
const directions = [
  ['topLeftToBottomRight', [2, 2, 8, 18]],
  ['topRightToBottomLeft', [8, 2, 2, 18]],
  ['bottomLeftToTopRight', [2, 18, 8, 2]],
  ['bottomRightToTopLeft', [8, 18, 2, 2]],
  ['of a later version', [2, 2, 8, 18]],
] as const;
test.each(directions)('a line %s', (direction, points) => {
  const line = getLinePoints({ width: 10, height: 20 }, 2, direction as DraftDirection);
  expect([line.x1, line.y1, line.x2, line.y2]).toEqual(points);
});

// 10 - 6 = 4 would lie before the start at 6, so the far edge is held at 6.
test('an inset wider than the box leaves a point', () => {
  expect(getLinePoints({ width: 10, height: 10 }, 6, 'bottomRightToTopLeft')).toEqual({ x1: 6, y1: 6, x2: 6, y2: 6 });
});

// A head is three widths long but at least 12, and is then cut to the line's length, or to half of
// it with two heads: 10 / 2 = 5.
test.each<[string, number, number, LineBoxArrowheads, number[]]>([
  ['a plain line has none', 100, 8, 'none', []],
  ['one as long as three widths', 100, 8, 'end', [24]],
  ['never short on a thin line', 100, 1, 'end', [12]],
  ['two that do not cross', 10, 2, 'both', [5, 5]],
  ['none on a line without length', 0, 2, 'both', [0, 0]],
])('arrowheads: %s', (_, length, strokeWidth, arrowheads, expected) => {
  const path = getLinePath({ x1: 0, y1: 0, x2: length, y2: 0 }, strokeWidth, arrowheads);
  // The piece before the first M is empty and the next is the line itself; what remains are the
  // heads.
  const [, ...heads] = path.split(/ ?M /).slice(1);
  const lengths = heads.map((head) => {
    // The first four numbers are a barb's end and the tip, so their distance is the head's length.
    const [fromX, fromY, tipX, tipY] = head.split(/ L | /).map(Number) as [number, number, number, number];
    return Math.round(Math.hypot(tipX - fromX, tipY - fromY));
  });
  expect(lengths).toEqual(expected);
});

// The limit is the larger of half the shorter side and that side less 1: 9 for a side of 10, but
// 0.75 for 1.5, where 0.5 would be less.
test.each([
  ['as wanted', 10, 40, 4, 4],
  ['a pixel stays free inside', 10, 40, 30, 9],
  ['half of a tiny side', 1.5, 40, 30, 0.75],
])('the outline of a figure: %s', (_, width, height, strokeWidth, expected) => {
  expect(getFigureStrokeWidthPx({}, { width, height }, strokeWidth)).toBe(expected);
  expect(getFigureStrokeWidthPx({ fillColor: '#fff' }, { width, height }, strokeWidth)).toBe(0);
});

test('a figure of an unknown kind is refused', () => {
  const rect = { left: 0, top: 0, width: 1, height: 1 };
  // The empty target is enough because the kind is refused before anything is traced.
  expect(() => traceFigurePath({} as CanvasPath, 'star' as 'ellipse', rect, 1)).toThrow('Unknown figure type: star');
});

const box = { x: 0.1, y: 0.2, width: 0.3, height: 0.4 };
test.each([
  ['under the corner of a figure', 'figureBox', {}, { x: 0.4, y: 0.6, align: 'right', valign: 'top' }],
  [
    'above a line that runs down',
    'line',
    { direction: 'topRightToBottomLeft' },
    { x: 0.4, y: 0.2, align: 'right', valign: 'bottom' },
  ],
  [
    'below a line that runs up',
    'line',
    { direction: 'bottomLeftToTopRight' },
    { x: 0.1, y: 0.6, align: 'left', valign: 'top' },
  ],
  [
    'at the left of an upright line',
    'line',
    { direction: 'bottomRightToTopLeft', width: 0 },
    { x: 0.1, y: 0.6, align: 'left', valign: 'top' },
  ],
])('the name of the drawer goes %s', (_, type, data, expected) => {
  const anchor = getPrimitiveLabelAnchor({ type, data: { ...box, ...data } } as DrawingEntry)!;
  // Sums such as 0.2 + 0.4 are not exact in floating point, so the coordinates are compared
  // loosely.
  expect(anchor).toEqual({ ...expected, x: expect.closeTo(expected.x), y: expect.closeTo(expected.y) });
});
