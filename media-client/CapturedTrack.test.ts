import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CapturedTrack, type Publisher } from './CapturedTrack.ts';

/** A device that opens when the test says so. */
class Capture extends EventTarget {
  readonly kind = 'video';
  readyState = 'live';
  enabled = true;
  stop() {
    this.readyState = 'ended';
  }
}

let open: ((capture: Capture) => void) | undefined;
beforeEach(() => {
  open = undefined;
  const getUserMedia = () => new Promise((resolve) => (open = (capture) => resolve({ getTracks: () => [capture] })));
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
});
afterEach(() => vi.unstubAllGlobals());

const publisher = { sourceChanged: async () => {}, setPaused: async () => {} } as unknown as Publisher;

test.each([
  ['goes on again', (track: CapturedTrack) => track.pause().then(() => track.resume())],
  ['moves to another device', (track: CapturedTrack) => track.changeDevice('other')],
])('a track that ends while it %s leaves no device open', async (_, change) => {
  const mediaStreamTrack = new Capture() as unknown as MediaStreamTrack;
  const options = { label: 'camera', mediaStreamTrack, constraints: {}, stopTrackOnPause: true } as const;
  const track = new CapturedTrack(options, publisher);
  const changed = change(track);
  await vi.waitFor(() => expect(open).toBeDefined());
  track.end();
  const late = new Capture();
  open!(late);
  await expect(changed).rejects.toThrow();
  expect(late.readyState).toBe('ended');
});
