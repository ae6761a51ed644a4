import { expect, test } from 'vitest';
import { OUTLINE, outlinePeople } from './outline.ts';
import { VIEW } from './PersonFinder.ts';

test('the outline follows the edge in the picture, not the coarse one of the mask', () => {
  const [dark, light] = [40, 200];
  const edge = 100;
  const picture = new Uint8Array(VIEW.width * VIEW.height * 4).map((_, at) =>
    Math.floor(at / 4) % VIEW.width < edge ? dark : light,
  );
  // So soft that nobody could cut along it.
  const mask = new Float32Array(VIEW.width * VIEW.height).map((_, point) =>
    Math.min(Math.max((edge + 5 - (point % VIEW.width)) / 10, 0), 1),
  );
  const lines = outlinePeople(picture, mask);
  const share = (x: number, brightness: number) => {
    const at = ((OUTLINE.height / 2) * OUTLINE.width + x / 2) * 4;
    const [red = 0, green = 0, blue = 0, rest = 0] = lines.subarray(at, at + 4);
    return ((red + green + blue) * brightness) / 255 + rest;
  };
  expect(share(edge, dark)).toBeGreaterThan(0.6);
  expect(share(edge, light)).toBeLessThan(0.4);
  expect([share(20, dark), share(220, light)]).toEqual([expect.closeTo(1), expect.closeTo(0)]);
});
