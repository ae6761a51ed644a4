import type { EffectsKit } from '../../media-client/effectsKit.ts';
import { beginSession } from './beginSession.ts';
import { startThread } from './effectsThread.ts';
import { frameApi } from './messages.ts';

// The script of the effects kit. Everybody loads it, so it is small: the rest comes with the first camera.
//
// It keeps its address from one release to the next, and a page may be older than its answer. So it must not import
// anything of the client's: that would run a second client in the page. Classes with fields do (the build takes a helper
// for them), which is why there are none on this side of the thread.

let support: Promise<boolean> | undefined;

const kit: EffectsKit = {
  async isSupported() {
    support ??= findSupport();
    // A line that broke says nothing of the browser.
    support.catch(() => (support = undefined));
    return support;
  },
  process: beginSession,
};
(globalThis as { tsvb?: EffectsKit }).tsvb = kit;

async function findSupport() {
  if (frameApi.MediaStreamTrackGenerator) return new OffscreenCanvas(1, 1).getContext('webgl2') !== null;
  // In other browsers only a worker can tell.
  const thread = startThread();
  const { isSupported } = await thread.wait('ready').finally(thread.end);
  return isSupported;
}
