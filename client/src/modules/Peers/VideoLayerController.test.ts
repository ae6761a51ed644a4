/*
 * Checks the choice of a layer by itself, then the controller together with its switch monitor on
 * fake timers. The test track notes each layer it is asked for and takes or refuses it, so `asked`
 * shows both the choices and the retries. A first request leaves within the call that draws, while
 * its answer and the retries need the timers to be advanced.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTestTrack } from './testMediaPeer.fixture.ts';
import { VideoLayerController } from './VideoLayerController.ts';
import { selectPreferredLayer } from './videoLayerSelector.ts';

/**
 * Three 16:9 layers, 320, 640 and 1280 wide. Fitted into 360 by 640, such a picture is about 202
 * high, nearest to layer 0; covering that tile it is 640 high, nearest to layer 2.
 */
const layers = [180, 360, 720].map((height) => ({ width: (height * 16) / 9, height }));

test.each([
  [640, 360, 'auto', 1],
  [360, 640, 'auto', 1],
  [360, 640, 'contain', 0],
  [360, 640, 'cover', 2],
  [200, 200, 'auto', 0],
  [1920, 1080, 'auto', 2],
  // As close to 180 as to 360: the taller one.
  [480, 270, 'contain', 1],
  [0, 700, 'contain', 2],
] as const)('a tile of %d by %d (%s) gets layer %d', (targetWidth, targetHeight, videoFitOption, expected) => {
  expect(selectPreferredLayer(layers, { targetWidth, targetHeight, videoFitOption })).toBe(expected);
});

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

function createController(availableSpatialLayers: object[], accept: (layer: number) => boolean) {
  const asked: number[] = [];
  const consumer = { availableSpatialLayers, currentSpatialLayer: 0 };
  const controller = new VideoLayerController(
    createTestTrack('camera', {
      consumer,
      async requestVideoPreferredLayers({ spatialLayer }: { spatialLayer: number }) {
        asked.push(spatialLayer);
        if (!accept(spatialLayer)) throw new Error('refused');
        // The current layer moves just on acceptance, so a refused request leaves the old one in
        // place.
        consumer.currentSpatialLayer = spatialLayer;
      },
    }),
  );
  const draw = (targetHeight: number) => controller.adjustVideoToParams({ targetHeight });
  return { asked, controller, draw };
}

test('a refused layer is asked for three times, a second apart, and again with the next size', async () => {
  const { asked, draw } = createController(layers, () => false);
  draw(720);
  // 700 leads to layer 2 as well, so it joins the running attempts instead of starting new ones.
  draw(700);
  // Attempts fall at 0, 1000 and 2000 ms; one millisecond before the last there are two.
  await vi.advanceTimersByTimeAsync(1999);
  expect(asked).toEqual([2, 2]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(asked).toEqual([2, 2, 2]);
  draw(720);
  expect(asked).toHaveLength(4);
});

test('a new size takes the place of a request that is still being tried', async () => {
  const { asked, controller, draw } = createController(layers, (layer) => layer === 1);
  draw(720);
  draw(360);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(asked).toEqual([2, 1]);
  // Layer 1 has arrived by now, so this size is answered without another request, as the final
  // count confirms.
  expect(draw(350)).toEqual({ requestedLayer: 1, requestedResolution: layers[1], currentLayer: 1 });
  controller.dispose();
  expect(draw(720)).toEqual({ requestedLayer: null, requestedResolution: null, currentLayer: null });
  expect(asked).toHaveLength(2);
});

test('a layer without a size is never chosen and shifts no other', () => {
  const { asked, draw } = createController([{}, ...layers.slice(1)], () => true);
  // The first usable layer is 360 high and keeps its number 1, although it is the first of the
  // candidates.
  expect(draw(100).requestedLayer).toBe(1);
  draw(720);
  expect(asked).toEqual([1, 2]);
});

test('the lowest layer can be forced before any size is known', async () => {
  const { asked, controller, draw } = createController(layers, () => true);
  draw(720);
  await vi.advanceTimersByTimeAsync(0);
  controller.lockToLowestLayer();
  await vi.advanceTimersByTimeAsync(0);
  // While locked, this size is remembered but asks for nothing new; `unlock` then goes back to
  // layer 2.
  draw(720);
  controller.unlock();
  expect(asked).toEqual([2, 0, 2]);
});
