import { expect, test } from 'vitest';
import { correctLight } from './light.ts';

type Color = [red: number, green: number, blue: number];

/** A wall, and somebody's clothes before a third of it. */
const paint = (wall: Color, clothes: Color) =>
  Uint8Array.from(Array.from({ length: 300 }, (_, point) => [...(point % 3 ? wall : clothes), 255]).flat());

const orange: Color = [240, 110, 20];
const untouched = { red: 1, green: 1, blue: 1, lift: 1 };
test.each([
  ['a white wall stays white behind orange clothes', [200, 200, 200], untouched],
  ['a wall in warm light turns white', [220, 200, 160], { red: 0.88, green: 0.97, blue: 1.21, lift: 1 }],
  ['a green wall may be green', [60, 200, 90], untouched],
  ['a dark room is lifted', [40, 40, 40], { ...untouched, lift: 2.1 }],
] as const)('%s', (_, wall, light) => {
  const corrected = correctLight(paint([...wall], orange), { colorCorrector: 1, lowLightEffect: 1 });
  for (const part of ['red', 'green', 'blue', 'lift'] as const) expect(corrected[part]).toBeCloseTo(light[part], 1);
});

test.each<[string, (step: number) => Color]>([
  ['turns warmer', (step) => [220, 220 - step * 0.4, 220 - step]],
  ['is dimmed', (step) => [220 - step, 200 - step * 0.9, 160 - step * 0.7]],
])('the colours never jump while a lamp %s', (_, light) => {
  const blues = Array.from(
    { length: 221 },
    (_, step) => correctLight(paint(light(step), orange), { colorCorrector: 1 }).blue,
  );
  expect(Math.max(...blues)).toBeGreaterThan(1.2);
  const jumps = blues.slice(1).map((blue, step) => Math.abs(blue - blues[step]!));
  expect(Math.max(...jumps)).toBeLessThan(0.03);
});

test('a correction of no strength changes nothing', () => {
  expect(correctLight(paint([40, 30, 30], orange), {})).toEqual(untouched);
});
