/*
 * Checks the arithmetic of the region frame and of drawings on a shared picture, in tables with
 * the expected numbers written out. The frame functions give a region as fractions of the display;
 * the drawing functions take such a region and place points, strokes and shapes by it. The cases
 * share constants only, so their order is free.
 */
import { expect, test } from 'vitest';
import { mapPoint, mapPrimitive, mapStrokeWidth, shareBounds } from './drawingMap.ts';
import { clampInto, placeFrame, regionOf } from './frameBounds.ts';

const screen = { x: 0, y: 0, width: 1920, height: 1080 };
const region = { left: 0.25, top: 0.25, width: 0.5, height: 0.5 };
const rectangle = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });

// At ratio 2 the frame measures 1920 by 1080 but covers 960 by 540 of the display, so it still
// begins at 480, 270.
test.each([
  ['equal scales: half the display, in its middle', screen, 1, rectangle(480, 270, 960, 540)],
  ['a display left of the primary one', rectangle(-1920, 0, 1920, 1080), 1, rectangle(-1440, 270, 960, 540)],
  ['a primary display of twice the scale', screen, 2, rectangle(480, 270, 1920, 1080)],
])('a new frame on %s', (_, display, ratio, placed) => expect(placeFrame(display, ratio)).toEqual(placed));

test.each([
  ['inside', rectangle(10, 10, 400, 300), rectangle(10, 10, 400, 300)],
  ['over the left and the top edge', rectangle(-50, -1, 400, 300), rectangle(0, 0, 400, 300)],
  ['over the right and the bottom edge', rectangle(1900, 1000, 400, 300), rectangle(1520, 780, 400, 300)],
  ['larger than the display', rectangle(5, 5, 3000, 2000), screen],
])('a frame %s', (_, frame, kept) => expect(clampInto(frame, screen)).toEqual(kept));

// The inset is 6 pixels times the scale on each side: at scale 2, 480 + 12 = 492 and 960 - 24 =
// 936.
test.each([
  ['without its line', rectangle(480, 270, 960, 540), 1, false, [486, 276, 948, 528]],
  ['with the line of a fine display', rectangle(480, 270, 960, 540), 2, false, [492, 282, 936, 516]],
  ['maximised', rectangle(1, 1, 1918, 1078), 2, true, [1, 1, 1918, 1078]],
])('the shared region %s', (_, frame, scaleFactor, isMaximized, [left, top, width, height]) => {
  const display = { id: 1, label: '', bounds: screen, workArea: screen, scaleFactor };
  const shared = regionOf(frame, display, isMaximized);
  expect(shared.left * 1920).toBeCloseTo(left!);
  expect(shared.top * 1080).toBeCloseTo(top!);
  expect(shared.width * 1920).toBeCloseTo(width!);
  expect(shared.height * 1080).toBeCloseTo(height!);
});

// The region reaches from 480 to 1440 across, so 1.2 * 960 + 480 = 1632 is held at 1440.
test.each([
  ['the whole display', null, [0.25, 0.75], [480, 810]],
  ['a region', region, [0.5, 0.5], [960, 540]],
  ['a region, beyond its edge', region, [1.2, -0.1], [1440, 270]],
] as const)('a point drawn on %s', (_, shared, [x, y], [left, top]) =>
  expect(mapPoint({ x, y }, shareBounds(screen, shared))).toEqual({ x: left, y: top }),
);

// The whole display gives 0.005 * 1920 = 9.6, hence 10. The region at scale 1.5 gives 0.005 * 1440
// = 7.2, hence 7.
test.each([
  ['the whole display at any scale', null, 1.5, 10],
  ['a region at scale 1.5', region, 1.5, 7],
  ['a region at scale 1', region, 1, 5],
])('a stroke on %s', (_, shared, scale, width) => expect(mapStrokeWidth(0.005, screen, shared, scale)).toBe(width));

const mapOnRegion = (type: string, data: object) =>
  mapPrimitive({ type, data } as Parameters<typeof mapPrimitive>[0], shareBounds(screen, region), screen).data;

test('texts and shapes on a region shrink with it, unknown ones pass on', () => {
  const box = { x: 0.5, y: 0.5, width: 0.2, height: 0.1 };
  // The region's middle is also the display's, so x is 0.25 + 0.5 * 0.5 = 0.5, while the sizes are
  // halved.
  const shrunk = { x: 0.5, y: 0.5, width: 0.1, height: 0.05 };
  expect(mapOnRegion('textBox', { ...box, fontSize: 0.05, lineHeight: 0.06, lines: ['a'] })).toEqual({
    ...shrunk,
    fontSize: 0.025,
    lineHeight: 0.03,
    lines: ['a'],
  });
  expect(mapOnRegion('line', { ...box, strokeWidth: 0.01 })).toEqual({ ...shrunk, strokeWidth: 0.005 });
  expect(mapOnRegion('photo', box)).toEqual(box);
});
