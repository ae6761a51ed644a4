/*
 * Runs one camera's effects, led by messages from the page. It first tells whether the browser can
 * do it; a beginning then sets up a pipe that sends the frames through the effects, while models,
 * scenes and film pictures may come at any time. A stop winds up the pipe, then the effects, then
 * the thread.
 */
import { CameraEffects } from './CameraEffects.ts';
import { type EffectsAnswer, type EffectsRequest, frameApi, type FrameStreams } from './messages.ts';
import { PersonFinder } from './PersonFinder.ts';

// Changes the pictures of one camera, away from the page.

const { MediaStreamTrackProcessor: Processor, VideoTrackGenerator: Generator } = frameApi;
const camera = new CameraEffects(() => answer({ type: 'film' }));
const ending = new AbortController();
/**
 * Settles when the pipe has ended. Without a beginning it is undefined, and a stop doesn't wait.
 */
let running: Promise<void> | undefined;

answer({
  type: 'ready',
  isSupported: Boolean(Processor && Generator && new OffscreenCanvas(1, 1).getContext('webgl2')),
});

globalThis.addEventListener('message', async ({ data }: MessageEvent<EffectsRequest>) => {
  switch (data.type) {
    case 'begin':
      running = follow('readable' in data.source ? data.source : openTrack(data.source));
      break;
    case 'models':
      try {
        // While this loads, frames go on without a finder; if it fails, they keep doing so.
        camera.finder = await PersonFinder.start(data.models);
      } catch (reason) {
        answer({ type: 'failed', reason });
      }
      break;
    case 'show':
      camera.show(data.scene);
      break;
    case 'film':
      camera.takeFilm(data.picture);
      break;
    case 'stop':
      // The order counts: the painter is destroyed after the pipe has ended, and the thread closes
      // last.
      ending.abort();
      await running;
      camera.end();
      globalThis.close();
      break;
  }
});

function openTrack(track: MediaStreamTrack): FrameStreams {
  const generator = new Generator!();
  // Else the camera's light would stay on.
  ending.signal.addEventListener('abort', () => track.stop());
  // The track moves to the page; its writable end stays here.
  answer({ type: 'track', track: generator.track }, [generator.track as unknown as Transferable]);
  return { readable: new Processor!({ track }).readable, writable: generator.writable };
}

async function follow({ readable, writable }: FrameStreams) {
  const change = new TransformStream<VideoFrame, VideoFrame>({
    async transform(frame, output) {
      try {
        const changed = await camera.change(frame);
        // Before the first scene there is nothing to pass on, so the page gets no picture rather
        // than an unchanged one.
        if (changed) output.enqueue(changed);
      } catch (reason) {
        // The next picture may do better. None that fails is shown as it was.
        answer({ type: 'failed', reason });
      } finally {
        // Also after a failure: frames left open hold memory and can bring the camera to a halt.
        frame.close();
      }
    },
  });
  // An abort makes the pipe reject. That is caught, so that waiting for the end doesn't throw and
  // the stop goes on.
  await readable
    .pipeThrough(change)
    .pipeTo(writable, { signal: ending.signal })
    .catch(() => {});
}

function answer(message: EffectsAnswer, transfer: Transferable[] = []) {
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a page that started a worker has no origin
  (globalThis as unknown as Worker).postMessage(message, transfer);
}
