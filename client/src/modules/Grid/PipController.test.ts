// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startPipRenderer } from '#workers/pip/startPipRenderer.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { UiEvent } from '#shared/busEvents.ts';
import { PipController } from './PipController.ts';

// A renderer without a canvas. Its stream is null, so the controller has no tracks to stop when it
// closes.
vi.mock('#workers/pip/startPipRenderer.ts', () => ({
  startPipRenderer: vi.fn(async () => ({ captureOutputStream: () => null, destroy: vi.fn() })),
  startDrawing: () => ({ stop() {} }),
}));

/**
 * The element in the window, null while there is none. The faked document.pictureInPictureElement
 * reads it.
 */
let shown: Element | null;
let controller: PipController;
let openStates: unknown[];
const holder = document.createElement('div');

/** The browser's part: one window, which tells its video when it comes and goes. */
beforeEach(() => {
  shown = null;
  openStates = [];
  // These are defined anew before each test; if they weren't configurable, the second definition
  // would throw.
  Object.defineProperties(document, {
    pictureInPictureEnabled: { value: true, configurable: true },
    pictureInPictureElement: { get: () => shown, configurable: true },
    exitPictureInPicture: { value: vi.fn(async () => leave()), configurable: true },
  });
  Object.assign(HTMLVideoElement.prototype, {
    play: async () => undefined,
    async requestPictureInPicture(this: HTMLVideoElement) {
      enter(this);
    },
  });
  // A length of 0 means never played, so the controller calls play() before it asks for the
  // window.
  Object.defineProperty(HTMLVideoElement.prototype, 'played', { value: { length: 0 }, configurable: true });
  // Nothing reaches real listeners. Only the values of PipOpen are kept, in the order in which
  // they were posted.
  vi.spyOn(eventBus, 'post').mockImplementation((topic, payload) => {
    if (topic === UiEvent.PipOpen) openStates.push((payload as { value: boolean }).value);
  });

  const devices = { isAudioDisabled: true, isVideoDisabled: true, toggleMicrophone: vi.fn(), toggleCamera: vi.fn() };
  controller = new PipController({ participant: devices, slots: { mySlot: null, dynamicSlot: null, forPiP: [] } });
  controller.init(holder);
});
// The holder and the mocked renderer factory outlive a test. Without this, its old videos and
// results would be counted in the next one.
afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
  holder.replaceChildren();
});

function enter(video: HTMLVideoElement) {
  shown = video;
  video.dispatchEvent(new Event('enterpictureinpicture'));
}

/**
 * The element is cleared before the event goes out, so a listener already finds the window gone.
 */
function leave() {
  const video = shown;
  shown = null;
  video?.dispatchEvent(new Event('leavepictureinpicture'));
}

/**
 * The mocked factory is async, so its recorded results are promises. There is one for each
 * renderer that was started.
 */
const renderers = () => Promise.all(vi.mocked(startPipRenderer).mock.results.map(({ value }) => value));

test('two quick openings are one, and closing by the browser ends everything', async () => {
  // The second call comes while the first is pending and gets the same promise, hence one video
  // and one renderer.
  await Promise.all([controller.openPiP(), controller.openPiP()]);
  expect(controller.isPiPOpen).toBe(true);
  expect(holder.children).toHaveLength(1);

  // No closing is under way, so the controller's own listener cleans up at once, before the next
  // line runs.
  leave();
  const [renderer, second] = await renderers();
  expect(second).toBeUndefined();
  expect(renderer.destroy).toHaveBeenCalledOnce();
  expect(holder.children).toHaveLength(0);
  expect(openStates).toEqual([true, false]);

  await controller.openPiP();
  expect(controller.isPiPOpen).toBe(true);
});

test('of an opening and a closing the later one wins', async () => {
  const opening = controller.openPiP();
  // Closing makes the pending opening unwanted, and it gives up at its next check. If it never got
  // as far as a renderer, the loop below has nothing to look at.
  await Promise.all([opening, controller.closePiP()]);
  expect(shown).toBeNull();
  for (const renderer of await renderers()) expect(renderer.destroy).toHaveBeenCalledOnce();

  await controller.openPiP();
  // Not awaited on purpose of the case: the new opening itself waits for this closing, so the old
  // video is gone before another is made.
  void controller.closePiP();
  await controller.openPiP();
  expect(controller.isPiPOpen).toBe(true);
  expect(holder.children).toHaveLength(1);
});

test('a browser that never says that the window is closed is not waited for', async () => {
  await controller.openPiP();
  // Faked only after the opening, but before the closing, whose wait of 3000 ms starts inside
  // closePiP.
  vi.useFakeTimers();
  // Never settles and sends no leave event, so the closing must lose patience and clean up by
  // itself.
  vi.mocked(document.exitPictureInPicture).mockReturnValueOnce(new Promise(() => undefined));
  const closing = controller.closePiP();
  await vi.advanceTimersByTimeAsync(3000);
  await closing;
  expect(controller.isPiPOpen).toBe(false);
  expect(holder.children).toHaveLength(0);
});
