/*
 * Checks how pencil strokes become curves, boxes and cached pictures, without a real canvas. The
 * first tests call the path functions directly and compare coordinates. The others stub Path2D and
 * the 2D context and look at the size of the pictures or at how much is inked anew. A dot shows up
 * there as one `fill`, a longer stroke as one `bezierCurveTo` for each point after the first. The
 * spies are cleared before an update, so that a count belongs to that update alone.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { DrawingEntry, DrawPath, Point } from './drawingModel.ts';
import { FinishedPicture } from './FinishedPicture.ts';
import { getSmoothBounds, segmentControls } from './pencilPath.ts';
import { PencilTileCache } from './PencilTileCache.ts';

// The stubbed Path2D is a global and would otherwise stay in place for the tests that follow.
afterEach(() => vi.unstubAllGlobals());

/**
 * Returns a new object per call, which matters because ink boxes and ink lengths are remembered
 * per stroke object.
 */
const path = (points: [number, number][], strokeWidth = 10): DrawPath => ({
  paths: points.map(([x, y]) => ({ x, y })),
  strokeWidth,
  strokeColor: '#ff0000',
  drawMode: true,
  startTimestamp: 0,
  endTimestamp: 0,
});

const slope = (from: Point, to: Point) => Math.atan2(to.y - from.y, to.x - from.x);

test('a curve does not kink at its points', () => {
  const { paths } = path([
    [0, 0],
    [10, 20],
    [40, 30],
    [50, 0],
  ]);
  // Only the inner points join two curves. At (10, 20) the neighbours differ by (40, 30), so the
  // controls lie 0.2 of that to either side, at (2, 14) and (18, 26).
  for (const index of [1, 2]) {
    const point = paths[index]!;
    const [, before] = segmentControls(paths, index);
    const [after] = segmentControls(paths, index + 1);
    expect(slope(before, point)).toBeCloseTo(slope(point, after));
  }
  // At either end the missing neighbour is replaced by the end point itself, so both controls move
  // 0.2 of (10, 5) along the line.
  const [start, end] = segmentControls(
    [
      { x: 0, y: 0 },
      { x: 10, y: 5 },
    ],
    1,
  );
  expect([start, end]).toEqual([
    { x: 2, y: 1 },
    { x: 8, y: 4 },
  ]);
});

// Half the width is added on each side. A dot's radius is at least 0.1, so a width of 0.1 gives
// 0.1 here and not 0.05.
test.each([
  [
    'a line with its round ends',
    path([
      [10, 20],
      [50, 20],
    ]),
    [5, 15, 55, 25],
  ],
  ['a dot', path([[10, 20]], 8), [6, 16, 14, 24]],
  ['a dot too thin to be seen', path([[10, 20]], 0.1), [9.9, 19.9, 10.1, 20.1]],
])('the bounds of %s', (_, { paths, strokeWidth }, expected) => {
  const { left, top, right, bottom } = getSmoothBounds(paths, strokeWidth)!;
  [left, top, right, bottom].forEach((edge, index) => expect(edge).toBeCloseTo(expected[index]!));
});

function createTiles(limitInBytes?: number) {
  const { createCanvas, ink } = stubCanvases();
  return { tiles: new PencilTileCache(createCanvas, limitInBytes), ink };
}

/**
 * The paths share one `bezierCurveTo` spy and the contexts one `fill` spy, so counts add up over
 * however many canvases are created.
 */
function stubCanvases() {
  const bezierCurveTo = vi.fn();
  vi.stubGlobal(
    'Path2D',
    class {
      moveTo() {}
      bezierCurveTo = bezierCurveTo;
      arc() {}
    },
  );
  const unseen = ['setTransform', 'save', 'restore', 'stroke', 'beginPath', 'rect', 'clip', 'clearRect', 'drawImage'];
  const ink = { ...Object.fromEntries(unseen.map((name) => [name, () => {}])), fill: vi.fn() };
  const createCanvas = () => {
    const canvas = { width: 0, height: 0, getContext: () => ({ ...ink, canvas }) };
    return canvas as unknown as HTMLCanvasElement;
  };
  return { createCanvas, ink, bezierCurveTo };
}
const canvas = { width: 1600, height: 1200 } as HTMLCanvasElement;

// At a pixel ratio of 2 the canvas is 800 x 600 CSS pixels. The first stroke reaches from 10.3 - 5
// - 2 = 3.3 to 50.7 + 5 + 2 = 57.7, which is rounded outwards to 3 and 58.
test.each([
  [
    'with room for soft edges',
    path([
      [10.3, 20],
      [50.7, 20],
    ]),
    { x: 3, y: 13, width: 55, height: 14 },
  ],
  [
    'cut at the corner of the canvas',
    path([
      [-50, 590],
      [10, 700],
    ]),
    { x: 0, y: 583, width: 17, height: 17 },
  ],
  ['none outside the canvas', path([[900, 20]]), undefined],
  ['none without a width', path([[10, 20]], 0), undefined],
  [
    'none with a point that is nowhere',
    path([
      [10, 20],
      [NaN, 20],
    ]),
    undefined,
  ],
])('the picture of a stroke: %s', (_, stroke, expected) => {
  const tile = createTiles().tiles.getTile(canvas, 2, [stroke]);
  if (expected) expect(tile).toMatchObject({ ...expected, canvas: { width: expected.width * 2 } });
  else expect(tile).toBeUndefined();
});

test('what is on the picture of a stroke already is not drawn again', () => {
  const { tiles, ink } = createTiles();
  const [stroke, eraser, later] = [path([[10, 20]]), { ...path([[12, 20]]), drawMode: false }, path([[9, 20]])];
  const countDrawn = (target: HTMLCanvasElement, ...strokes: DrawPath[]) => {
    ink.fill.mockClear();
    tiles.getTile(target, 2, strokes, { left: 8, top: 15, right: 14, bottom: 25 });
    return ink.fill.mock.calls.length;
  };
  expect(countDrawn(canvas, stroke)).toBe(1);
  expect(countDrawn(canvas, stroke)).toBe(0);
  // The list still begins with what was drawn, so just the eraser and the later dot are added; an
  // eraser is inked with `fill` too.
  expect(countDrawn(canvas, stroke, eraser, later)).toBe(2);
  expect(countDrawn(canvas, stroke, eraser, later)).toBe(0);
  // Without the eraser the list no longer continues the picture, and ink that was taken away can't
  // be put back by adding to it, so both dots are drawn again.
  expect(countDrawn(canvas, stroke, later)).toBe(2);
  expect(countDrawn({ ...canvas, width: 1000 }, stroke, later)).toBe(2);
});

test('a stroke that was begun before others are finished draws only those anew that lie over it', () => {
  const { createCanvas, bezierCurveTo } = stubCanvases();
  const picture = new FinishedPicture(createCanvas);
  const entries: DrawingEntry[] = [];
  const countPoints = (time: number, x: number, y: number) => {
    // Four points give three curves, so a count of 3 means one stroke.
    const stroke = path([0, 1, 2, 3].map((step) => [x + 10 * step, y]));
    entries.push({
      id: `${time}`,
      time,
      name: 'Boris',
      type: 'pencil',
      data: { path: { ...stroke, startTimestamp: time } },
    });
    bezierCurveTo.mockClear();
    picture.update({ canvas, pixelRatio: 2, entries: [...entries] });
    return bezierCurveTo.mock.calls.length;
  };
  expect([countPoints(10, 100, 100), countPoints(20, 100, 200), countPoints(30, 100, 300)]).toEqual([3, 3, 3]);
  expect(countPoints(5, 300, 200), 'beside them').toBe(3);
  // It spans x 110 to 140 at the height of the stroke from time 20, which spans 100 to 130. That
  // one has to be inked again on top: 3 + 3.
  expect(countPoints(15, 110, 200), 'under one of them').toBe(6);
});

test('however much is drawn and erased around something that must be spared, only so many points are inked', () => {
  const { createCanvas, bezierCurveTo } = stubCanvases();
  const picture = new FinishedPicture(createCanvas);
  const contentRect = { left: 0, top: 0, right: 800, bottom: 600 };
  let entries: DrawingEntry[] = [];
  const countPoints = (...added: DrawingEntry[]) => {
    entries = [...entries, ...added];
    bezierCurveTo.mockClear();
    picture.update({ canvas, pixelRatio: 2, contentRect, entries });
    return bezierCurveTo.mock.calls.length;
  };
  let time = 0;
  // `id` is evaluated first and advances `time`, so both carry the same new value, as does
  // `startTimestamp`, which is read after the spread.
  const stamp = () => ({ id: `${(time += 1)}`, time, name: 'Boris' });
  const toAndFro = (drawMode = true): DrawingEntry => {
    // 1001 points make 1000 curves, sweeping between x 10 and 790 while y goes from 10 to 510,
    // right across the line's box.
    const stroke = path(Array.from({ length: 1001 }, (_, index) => [index % 2 ? 790 : 10, 10 + index / 2]));
    return {
      ...stamp(),
      type: 'pencil',
      data: { path: { ...stroke, drawMode, groupId: 'boris', startTimestamp: time } },
    };
  };
  const line = (): DrawingEntry => {
    const place = { x: 0.1, y: 0.1, width: 0.8, height: 0.8, direction: 'topLeftToBottomRight' } as const;
    const data = { ...place, color: '#00ff00', strokeWidth: 0.01, arrowheads: 'none' } as const;
    return { ...stamp(), groupId: 'boris', type: 'line', data };
  };

  expect(countPoints(line(), toAndFro(), toAndFro(false))).toBe(2000);
  expect(countPoints(toAndFro(false))).toBe(1000);
  const flood = Array.from({ length: 30 }, () => [toAndFro(), line(), toAndFro(false)]).flat();
  // The 60 long strokes would take 60,000 curves if each were inked once in full.
  expect(countPoints(...flood)).toBeLessThan(15_000);
  // After the flood even one more eraser of 1000 curves has to be inked with fewer points.
  expect(countPoints(toAndFro(false))).toBeLessThan(200);
});

test('pictures of strokes take no more memory than they may, and the last one is always there', () => {
  // A dot of 8 px is 12 x 12 px with its soft edges.
  const sizeOfOne = 24 * 24 * 4;
  const { tiles } = createTiles(2 * sizeOfOne);
  const [first, second, third, huge] = [
    path([[20, 20]], 8),
    path([[40, 20]], 8),
    path([[60, 20]], 8),
    path([[300, 300]], 200),
  ];
  const draw = (stroke: DrawPath) => tiles.getTile(canvas, 2, [stroke])!.canvas;
  const pictures = [draw(first), draw(second)];
  // Using the first picture again makes the second the one unused for longest, so the third pushes
  // out the second. A dropped picture has its canvas width set to 0.
  draw(first);
  pictures.push(draw(third));
  expect(pictures.map(({ width }) => width)).toEqual([24, 0, 24]);
  // A radius of 100 plus a margin of 2 gives 204 CSS pixels, or 408 on the canvas. That alone
  // exceeds the limit, yet the picture is kept while the others go.
  expect(draw(huge).width).toBeGreaterThan(400);
  expect(pictures.map(({ width }) => width)).toEqual([0, 0, 0]);
});
