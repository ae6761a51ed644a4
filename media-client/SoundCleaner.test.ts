/*
 * Checks SoundCleaner without any real audio: hand-made contexts, worklets and streams stand in
 * for the browser's, and a fake clock drives its 50 ms waits. The first test freezes and then
 * moves the context's time to see when clean sound is announced; the second makes compiling fail
 * and expects no cleaner instead of an error.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { type CleanerListener, SoundCleaner } from './SoundCleaner.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a microphone is cleaned only once the sound of the page really runs, and nobody waits for it after the end', async () => {
  vi.useFakeTimers();
  const microphone = new EventTarget() as MediaStreamTrack;
  const stream = { getAudioTracks: () => [{ stop() {} }] };
  vi.stubGlobal('addEventListener', () => {});
  vi.stubGlobal('MediaStream', function Stream() {
    return { getAudioTracks: () => [microphone] };
  });
  vi.stubGlobal('MediaStreamAudioDestinationNode', function Output() {
    return { stream };
  });
  // Hands back the stream it was given, because listenTo and followState read input.mediaStream
  // again.
  const createMediaStreamSource = vi.fn((mediaStream: MediaStream) => ({ mediaStream, connect() {}, disconnect() {} }));
  const start = () => {
    const state = { state: 'running', currentTime: 7, createMediaStreamSource, close: async () => {} };
    const context = Object.assign(new EventTarget(), state);
    const listener: CleanerListener = { runningChanged: vi.fn(), brokeDown() {} };
    const worklet = { connect() {}, port: { postMessage() {} } };
    // The constructor is private to TypeScript; going round it also skips the support check and
    // the loading of the worklet.
    const cleaner: SoundCleaner = Reflect.construct(SoundCleaner, [context, worklet, listener]);
    cleaner.listenTo(microphone);
    return { cleaner, context, listener };
  };

  const { cleaner, context, listener } = start();
  await vi.advanceTimersByTimeAsync(1000);
  // The time still stands at 7, so the cleaner keeps polling. The single source is the one from
  // listenTo.
  expect([cleaner.isRunning, createMediaStreamSource.mock.calls.length]).toEqual([false, 1]);
  context.currentTime = 8;
  await vi.advanceTimersByTimeAsync(1000);
  // Once the time has moved from 7 to 8 the microphone is connected anew, hence the second source,
  // and one more wait of 50 ms comes before isRunning turns true.
  expect([cleaner.isRunning, createMediaStreamSource.mock.calls.length]).toEqual([true, 2]);
  expect(listener.runningChanged).toHaveBeenCalledOnce();

  // A page that slept hears of a telephone call only after it.
  context.dispatchEvent(new Event('statechange'));
  expect(cleaner.isRunning).toBe(false);
  expect(listener.runningChanged).toHaveBeenCalledTimes(2);
  cleaner.stop();

  // Stopped while its first wait is pending: that wait must see the abort and start no other, or a
  // timer would be left.
  start().cleaner.stop();
  await vi.advanceTimersByTimeAsync(1000);
  expect(vi.getTimerCount()).toBe(0);
});

test('where a page may not run compiled code, the sound is left as it is, and that is no failure', async () => {
  const audioWorklet = { addModule: async () => {} };
  vi.stubGlobal('OfflineAudioContext', function Context() {
    return { audioWorklet };
  });
  vi.spyOn(WebAssembly, 'Module').mockImplementation(function forbid() {
    throw new WebAssembly.CompileError('Forbidden');
  });
  expect(await SoundCleaner.start({ runningChanged() {}, brokeDown() {} })).toBeUndefined();
});
