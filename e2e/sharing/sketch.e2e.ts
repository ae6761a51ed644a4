import type { Page } from 'playwright-core';
import type { Point, Primitive } from '#modules/Sketch/drawingModel.ts';
import { check as base, expect } from '../support/check.ts';
import { takeHand } from './hand.ts';
import { loadSketch } from './loadSketch.ts';

const check = base.extend('page', async ({ open }) => {
  const page = await open('/v1/health');
  await loadSketch(page);
  return page;
});

const box = { x: 0.25, y: 0.25, width: 0.5, height: 0.5 };
const plainLine = { ...box, y: 0.5, height: 0, color: '#00ff00', strokeWidth: 0.01 };
const outline = { ...box, figureType: 'rectangle', strokeColor: '#0000ff', strokeWidth: 0.01 };
const hello = { ...box, lines: ['Hello'], fontSize: 0.1, lineHeight: 0.12, color: '#1f1f1f', bgColor: '#fff3a3' };

const line = (fields: object) =>
  ({
    type: 'line',
    data: { ...plainLine, direction: 'topLeftToBottomRight', arrowheads: 'none', ...fields },
  }) as Primitive;
const figure = (fields: object) => ({ type: 'figureBox', data: { ...outline, ...fields } }) as Primitive;
const note = (fields: object) => ({ type: 'textBox', data: { ...hello, rotation: 0, ...fields } }) as Primitive;

// The line is 4 px wide and runs from (100, 150) to (300, 150); the boxes fill (100, 75) to (300, 225).
const erasing: [string, Primitive, Point[], number, boolean][] = [
  [
    'beside a line, near enough',
    line({}),
    [
      { x: 120, y: 159 },
      { x: 280, y: 159 },
    ],
    16,
    true,
  ],
  [
    'beside a line, too far',
    line({}),
    [
      { x: 120, y: 161 },
      { x: 280, y: 161 },
    ],
    16,
    false,
  ],
  ['over the barb of an arrow', line({ arrowheads: 'end' }), [{ x: 290, y: 144 }], 2, true],
  ['where a plain line has no barb', line({}), [{ x: 290, y: 144 }], 2, false],
  ['in the empty corner of a slanting line', line({ y: 0.25, height: 0.5 }), [{ x: 280, y: 90 }], 16, false],
  ['inside an empty figure', figure({}), [{ x: 200, y: 150 }], 4, true],
  ['in the corner that an ellipse leaves free', figure({ figureType: 'ellipse' }), [{ x: 105, y: 80 }], 4, false],
  ['a click on a note', note({}), [{ x: 110, y: 80 }], 0, true],
  [
    'between two points on either side of a note',
    note({}),
    [
      { x: 10, y: 150 },
      { x: 390, y: 150 },
    ],
    4,
    true,
  ],
  ['a figure that this version does not know', figure({ figureType: 'star' }), [{ x: 200, y: 150 }], 4, false],
  [
    'from a point at the end of the world',
    figure({ x: 0, width: 0.1 }),
    [
      { x: 200, y: 1 },
      { x: 1e300, y: 1 },
    ],
    4,
    false,
  ],
];

check('an eraser takes away what it touches as it is drawn', async ({ page }) => {
  for (const [what, primitive, points, strokeWidth, isErased] of erasing) {
    const left = await page.evaluate(
      ({ primitive, points, strokeWidth }) => {
        const sketch = createSketch();
        sketch.place(primitive, 'boris');
        sketch.stroke(points, { drawMode: false, strokeWidth });
        return sketch.state.drawingPrimitives.length;
      },
      { primitive, points, strokeWidth },
    );
    expect(left, what).toBe(isErased ? 0 : 1);
  }
});

check('what was drawn later lies on top, and an eraser cuts only earlier strokes of its drawer', async ({ page }) => {
  const seen = await page.evaluate(
    ({ filled, unknown, broken }) => {
      const sketch = createSketch(2);
      const across = (y: number) => [10, 200, 390].map((x) => ({ x, y }));
      const down = (x: number) => [5, 295].map((y) => ({ x, y }));
      const time = Date.now();
      const at = (seconds: number) => ({ startTimestamp: time + seconds * 1000 });

      sketch.stroke(across(150), { ...at(-10), strokeColor: '#ff0000' });
      for (const primitive of [unknown, broken, filled]) sketch.place(primitive);
      sketch.stroke(across(200), { ...at(10), strokeColor: '#00ffff' });
      sketch.paint();
      const layers = [sketch.colorAt(50, 150), sketch.colorAt(200, 150), sketch.colorAt(200, 200)];

      sketch.stroke(across(20), { ...at(20), strokeColor: '#aa0000' }, 'anna');
      sketch.stroke(across(50), { ...at(20), strokeColor: '#00aa00' }, 'boris');
      sketch.stroke(down(40), { ...at(30), drawMode: false }, 'anna');
      sketch.stroke(down(80), { ...at(30), drawMode: false });
      sketch.stroke(down(120), { ...at(15), drawMode: false });
      const crossings = () => {
        sketch.paint();
        return [40, 80, 120].map((x) => [sketch.colorAt(x, 20), sketch.colorAt(x, 50)]);
      };
      const cut = crossings();
      sketch.state.undo('anna');
      return { layers, cut, undone: crossings()[0] };
    },
    {
      filled: figure({ fillColor: '#0000ff' }),
      unknown: figure({ figureType: 'star' }),
      broken: note({ lines: undefined }),
    },
  );

  expect(seen.layers).toEqual(['#ff0000', '#0000ff', '#00ffff']);
  const [annas, mine, tooEarly] = seen.cut;
  expect(annas).toEqual(['', '#00aa00']);
  expect(mine).toEqual(['', '']);
  expect(tooEarly).toEqual(['#aa0000', '#00aa00']);
  expect(seen.undone).toEqual(['#aa0000', '#00aa00']);
});

check('a change leaves the same picture as painting everything anew', async ({ page }) => {
  const deviations = await page.evaluate(
    ({ filled, outline, arrow }) => {
      const sketch = createSketch(1.25);
      const { state } = sketch;
      const start = Date.now();
      // oxlint-disable-next-line unicorn/consistent-function-scoping -- the page gets this function alone
      const wave = (row: number) =>
        Array.from({ length: 40 }, (_, step) => ({ x: 10 * step, y: 30 * row + 25 * Math.sin(step / 3) }));
      const draw = (row: number, seconds: number, drawerId?: string, drawMode = true) => {
        const ink = { strokeColor: drawerId ? '#00aa0080' : '#aa0000', strokeWidth: 8 };
        sketch.stroke(wave(row), { ...ink, drawMode, startTimestamp: start + 1000 * seconds }, drawerId);
      };
      const steps: Record<string, () => void> = {
        'strokes of two': () => [1, 2, 3, 4].forEach((row) => draw(row, row, row % 2 ? 'boris' : undefined)),
        'an eraser of mine': () => draw(2, 10, undefined, false),
        'an eraser of his': () => draw(3, 11, 'boris', false),
        'a stroke over it': () => draw(3, 12),
        'figures among them': () => [filled, arrow].forEach((figure) => sketch.place(figure, 'boris')),
        'an eraser where nothing is': () => draw(7, 13, undefined, false),
        'a stroke there that was begun before it': () => draw(7, 12.5),
        'one that was begun long ago, beside all others': () => draw(9, 0.5),
        'a stroke from a slow clock': () => draw(5, 0, 'boris'),
        'a figure taken back': () => (state.undo('boris'), state.undo('boris')),
        'and brought again': () => state.redo('boris'),
        'my steps taken back': () => [1, 2, 3, 4, 5].forEach(() => state.undo('me')),
        'one more figure': () => sketch.place(outline),
        'nothing of his': () => state.stack.delete('boris'),
      };
      return Object.entries(steps).map(([what, change]) => {
        change();
        return [what, sketch.getDeviation()] as const;
      });
    },
    {
      filled: figure({ fillColor: '#0000ff', height: 0.2 }),
      outline: figure({ figureType: 'ellipse' }),
      arrow: line({ arrowheads: 'both' }),
    },
  );
  // Soft edges may differ where the changed part ends.
  for (const [what, deviation] of deviations) expect(deviation, what).toBeLessThan(80);
});

check('the text of a note stays inside it, whichever way it is turned', async ({ page }) => {
  const long = { lines: ['A line that is much too long for this note', 'and one more'], height: 0.3 };
  for (const rotation of [0, 90, 180, 270]) {
    const ink = await page.evaluate(
      (primitive) => {
        const sketch = createSketch();
        sketch.place(primitive);
        sketch.paint();
        const [inside, outside] = [new Set<string>(), new Set<string>()];
        for (let x = 0; x < 400; x += 1) {
          for (let y = 0; y < 300; y += 1) {
            const isInside = x >= 100 && x < 300 && y >= 75 && y < 165;
            (isInside ? inside : outside).add(sketch.colorAt(x, y));
          }
        }
        return { inside: inside.size, outside: [...outside] };
      },
      note({ ...long, rotation }),
    );
    expect(ink.outside, `turned by ${rotation}`).toEqual(['']);
    expect(ink.inside, `turned by ${rotation}`).toBeGreaterThan(2);
  }
});

check('a note keeps the lines in which it was written', async ({ page }) => {
  const notes = [
    ['A note in text', ['A note ', 'in text']],
    ['one\n\ntwo, three', ['one', '', 'two, ', 'three']],
    // The letter after the hyphen has boxes in both lines here. In Safari the first one of every line has.
    ['hyphen\u00ADated', ['hyphen\u00AD', 'ated']],
  ] as const;
  for (const [text, lines] of notes) expect(await page.evaluate((text) => wrapNote(text, 7), text)).toEqual(lines);
});

check('an eraser that misses everything takes no more than so many tests, down to its end', async ({ page }) => {
  const { tests, left } = await page.evaluate(
    (slanting) => {
      const sketch = createSketch();
      for (let count = 0; count < 10; count += 1) sketch.place(slanting, 'boris');
      let tests = 0;
      const { isPointInStroke } = CanvasRenderingContext2D.prototype;
      CanvasRenderingContext2D.prototype.isPointInStroke = function (...place: unknown[]) {
        tests += 1;
        return isPointInStroke.apply(this, place as never);
      };
      // To and fro in the empty corner of the box, and at last over the lines.
      const corner = Array.from({ length: 999 }, (_, index) => ({ x: 200 + (index % 2) * 90, y: 80 }));
      const erase = (points: Point[]) => sketch.stroke(points, { drawMode: false, strokeWidth: 2 }, 'boris');
      erase(corner);
      const left = [sketch.state.drawingPrimitives.length];
      erase([...corner, { x: 100, y: 75 }, { x: 300, y: 225 }]);
      return { tests, left: [...left, sketch.state.drawingPrimitives.length] };
    },
    line({ y: 0.25, height: 0.5 }),
  );
  expect(left).toEqual([10, 0]);
  expect(tests).toBeLessThan(20_000);
});

const canvases = [
  ['the own file', false],
  ["another's demonstration", true],
] as const;

async function takeHandOn(page: Page, isGuest: boolean) {
  await page.evaluate((isGuest) => void (globalThis.mounted = mountCanvas(isGuest)), isGuest);
  return takeHand(page, async () => {
    const { offsetX, offsetY, imageWidth, imageHeight } = await page.evaluate(() => mounted.measureContent());
    return { x: offsetX, y: offsetY, width: imageWidth, height: imageHeight };
  });
}

check.for(canvases)(
  'one pointer draws one stroke on %s, which keeps its place on it',
  async ([, isGuest], { page }) => {
    const { touch } = await takeHandOn(page, isGuest);
    await touch('touchStart', [0.2, 0.2]);
    await touch('touchStart', [0.2, 0.2], [0.8, 0.2]);
    await touch('touchMove', [0.2, 0.4], [0.8, 0.4]);
    await page.setViewportSize({ width: 700, height: 800 });
    await touch('touchMove', [0.2, 0.6], [0.8, 0.6]);
    await touch('touchEnd');

    const strokes = await page.evaluate(() => mounted.getStrokes());
    expect(strokes).toHaveLength(1);
    const [{ paths, strokeWidth }] = strokes as [(typeof strokes)[0]];
    expect(strokeWidth).toBeCloseTo(0.01);
    for (const { x } of paths) expect(x).toBeCloseTo(0.2, 2);
    expect([paths[0]!.y, paths.at(-1)!.y]).toEqual([expect.closeTo(0.2, 2), expect.closeTo(0.6, 2)]);
  },
);

check.for(canvases)('a pen writes on %s while the hand rests beside it', async ([, isGuest], { page }) => {
  const { touch, pen } = await takeHandOn(page, isGuest);
  const write = async (y: number, restHand?: () => Promise<void>) => {
    await pen('mousePressed', [0.2, y]);
    await restHand?.();
    await pen('mouseMoved', [0.4, y]);
    await pen('mouseReleased', [0.4, y]);
  };
  // A finger may draw until there is a pen.
  await touch('touchStart', [0.6, 0.6]);
  await touch('touchCancel');
  await write(0.2, () => touch('touchStart', [0.8, 0.8]));
  await touch('touchEnd');
  // The next word begins with the hand.
  await touch('touchStart', [0.8, 0.8]);
  await touch('touchMove', [0.8, 0.9]);
  await write(0.4);
  await touch('touchEnd');
  // The system finds out by itself that this was the hand.
  await touch('touchStart', [0.8, 0.8]);
  await touch('touchCancel');

  const strokes = await page.evaluate(() => mounted.getStrokes());
  const ends = strokes.map(({ paths }) => [paths[0]!, paths.at(-1)!].flatMap(({ x, y }) => [x, y]));
  const near = (...parts: number[]) => parts.map((part) => expect.closeTo(part, 2));
  expect(ends).toEqual([near(0.6, 0.6, 0.6, 0.6), near(0.2, 0.2, 0.4, 0.2), near(0.2, 0.4, 0.4, 0.4)]);
});

check('the system makes neither handwriting nor a menu of what a pen draws', async ({ page }) => {
  const { touch, pen } = await takeHandOn(page, false);
  const findLeft = () =>
    page.evaluate(() => {
      const canvas = document.querySelector('canvas')!;
      const isLeft = (type: string) => canvas.dispatchEvent(new Event(type, { bubbles: true, cancelable: true }));
      return ['touchmove', 'contextmenu'].filter(isLeft);
    });
  await page.mouse.click(100, 100, { button: 'right' });
  expect(await findLeft()).toEqual(['touchmove', 'contextmenu']);
  await touch('touchStart', [0.5, 0.5]);
  expect(await findLeft()).toEqual(['touchmove']);
  await touch('touchEnd');
  await pen('mousePressed', [0.5, 0.5]);
  expect(await findLeft()).toEqual([]);
});
