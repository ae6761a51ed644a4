// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { PipRendererParams } from './PipRendererBase.ts';
import type { PipFrameSource } from './PipFrameSource.ts';
import { PipWorkerBridge } from './PipWorkerBridge.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a worker that never answers does not hold up the next renderer', async () => {
  vi.useFakeTimers();
  const silent = Object.assign(new EventTarget(), { postMessage() {}, terminate() {} });
  // A constructor that returns an object makes "new" give that object, so the bridge gets the
  // silent worker.
  vi.stubGlobal('Worker', function Worker() {
    return silent;
  });
  HTMLCanvasElement.prototype.transferControlToOffscreen = () => ({}) as OffscreenCanvas;
  const bridge = new PipWorkerBridge({} as PipRendererParams & { source: PipFrameSource });
  // The expectation is attached before the clock moves; otherwise the rejection would come while
  // nobody handles it.
  const failure = expect(bridge.init()).rejects.toThrow('did not answer');
  // Well past the 1500 ms that the bridge waits.
  await vi.advanceTimersByTimeAsync(5000);
  await failure;
});
