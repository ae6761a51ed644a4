// @vitest-environment happy-dom
// @vitest-environment-options { "url": "https://meet.example/room/demo" }
import { expect, test, vi } from 'vitest';
import { getLoadedPicture, getPersonPicture, loadPersonPicture } from './personPicture.ts';

// Relative addresses resolve against the page's own URL. Both `//` and `/\` at the start lead to
// another host, because URL parsing reads that backslash as a slash, and what stands before `@` is
// user info, not the host.
test.each([
  ['/static/images/avatar.svg', 'https://meet.example/static/images/avatar.svg'],
  ['https://api.vortaxel.example/v1/files/1', 'https://api.vortaxel.example/v1/files/1'],
  ['https://vortaxel.example/a.png', 'https://vortaxel.example/a.png'],
  ['https://notvortaxel.example/a.png', undefined],
  ['https://vortaxel.example.evil.example/a.png', undefined],
  ['https://vortaxel.example@evil.example/a.png', undefined],
  ['//evil.example/a.png', undefined],
  ['/\\evil.example/a.png', undefined],
  ['data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>', undefined],
  ['blob:https://meet.example/1', undefined],
  ['', undefined],
  [null, undefined],
])('%s', (address, drawn) => expect(getPersonPicture(address)).toBe(drawn));

// The limit is on the area: 1500 × 1500 = 2,250,000 points still pass, while 40,000 × 101 =
// 4,040,000 don't, although one side is short.
test.each([
  ['just small enough', 1500, 1500, true],
  ['long and thin', 40_000, 101, false],
])('a picture that is %s', async (_, naturalWidth, naturalHeight, isDrawn) => {
  const image = Object.assign(new EventTarget(), { naturalWidth, naturalHeight });
  vi.stubGlobal('Image', function Image() {
    return image;
  });
  // Each case needs its own address, since results stay in a map of the module.
  const address = `https://meet.example/${naturalWidth}.gif`;
  const loading = loadPersonPicture(address);
  expect(getLoadedPicture(address)).toBeUndefined();
  // The listener is attached before the first await, so the event already reaches it.
  image.dispatchEvent(new Event('load'));
  expect(await loading).toBe(isDrawn ? address : undefined);
  expect(getLoadedPicture(address)).toBe(await loading);
});
