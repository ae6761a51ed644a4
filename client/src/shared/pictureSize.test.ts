/*
 * Checks that the size poll cuts off the download of a large picture but not of a small one, using
 * fake timers and an image whose size the test fills in by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loadPictureSize } from './pictureSize.ts';

/** A picture on its way: its size is known a little later than its address. */
class ComingPicture extends EventTarget {
  static latest: ComingPicture;
  src = '';
  naturalWidth = 0;
  naturalHeight = 0;

  constructor() {
    super();
    ComingPicture.latest = this;
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('Image', ComingPicture);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['a small picture is loaded to its end', 1500, 'picture.jpg'],
  ['of a large one only the beginning is', 1501, ''],
])('%s', async (_, side, address) => {
  const size = loadPictureSize('picture.jpg');
  const picture = ComingPicture.latest;
  await vi.advanceTimersByTimeAsync(200);
  Object.assign(picture, { naturalWidth: side, naturalHeight: side });
  // The polls so far saw 0 × 0, which counts as small. The next one finds 1501 × 1501 = 2,253,001
  // above 2,250,000, resolves and empties `src`; with 1500 a side only `load` resolves.
  await vi.advanceTimersByTimeAsync(200);
  expect(picture.src).toBe(address);
  picture.dispatchEvent(new Event('load'));
  expect(await size).toEqual({ width: side, height: side });
  expect(vi.getTimerCount()).toBe(0);
});
