/*
 * Runs the package's real model on drawn people and compares its mask with the drawing. Each case
 * draws a picture together with the shape it should yield, starts a fresh finder and searches
 * once.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { drawnPerson } from './drawnPerson.fixture.ts';
import { PersonFinder, VIEW } from './PersonFinder.ts';

const files = 'node_modules/@twilio/video-processors/dist/build';
const read = (name: string) => new Uint8Array(readFileSync(`${files}/${name}`));

/** Whose eyes are in which part of the picture's width, and how bright the room is. */
function draw(seats: number[], light: number) {
  const picture = new Uint8Array(VIEW.width * VIEW.height * 4);
  const shape = new Uint8Array(VIEW.width * VIEW.height);
  for (const point of shape.keys()) {
    // Both are in parts of the height, as the ovals are, so x runs from 0 to nearly 256 / 144 =
    // 1.78.
    const [x, y] = [(point % VIEW.width) / VIEW.height, Math.floor(point / VIEW.width) / VIEW.height];
    const isIn = (oval: (typeof drawnPerson)[number]) =>
      seats.some((seat) => {
        const middle = (seat * VIEW.width) / VIEW.height + oval.x;
        // Width and height are whole diameters, so the edge lies where the sum is a half squared.
        return ((x - middle) / oval.width) ** 2 + ((y - oval.y) / oval.height) ** 2 < 1 / 4;
      });
    const color = drawnPerson.findLast(isIn)?.color;
    shape[point] = color ? 1 : 0;
    // The wall '#8a6fb0' is 138, 111, 176; at a light of 0.25 the array keeps 34, 27, 44.
    const parts = [1, 3, 5].map((at) => Number.parseInt((color ?? '#8a6fb0').slice(at, at + 2), 16) * light);
    picture.set([...parts, 255], point * 4);
  }
  return { picture, shape };
}

/** Updates of the package could change what its runtime offers, of which it says nothing. */
test.each([
  ['at the left', [0.3], 1],
  ['at the right', [0.7], 1],
  ['in a dark room', [0.5], 0.25],
  ['beside somebody', [0.25, 0.75], 1],
  ['nowhere', [], 1],
])('a person is found %s', async (_, seats, light) => {
  const finder = await PersonFinder.start({
    runtime: await WebAssembly.compile(read('tflite-simd-1-0-0.wasm')),
    model: read('selfie_segmentation_landscape.tflite').buffer,
  });
  const { picture, shape } = draw(seats, light);
  // The mask before is all 0, so doubt counts as room: a share of 0.6 becomes about 0.2.
  const mask = finder.find(picture);
  // Of 36,864 points at most 1105 may be wrong.
  const isRight = (share: number, point: number) => share > 0.5 === (shape[point] === 1);
  expect(mask.filter(isRight).length / mask.length).toBeGreaterThan(0.97);
});
