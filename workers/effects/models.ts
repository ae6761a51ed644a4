import modelUrl from '@twilio/video-processors/dist/build/selfie_segmentation_landscape.tflite?url';
import runtimeUrl from '@twilio/video-processors/dist/build/tflite-simd-1-0-0.wasm?url';
import type { Models } from './messages.ts';

/** About as many bytes as the two files have. */
const TOTAL_BYTES = 2_885_000;

let loadedBytes = 0;
let loading: Promise<Models> | undefined;
let isSettled = false;

/** What finds people, for all cameras of the page. After a failure the next camera tries again. */
export function loadModels(): Promise<Models> {
  if (loading) return loading;
  loadedBytes = 0;
  isSettled = false;
  loading = Promise.all([load(runtimeUrl).then((bytes) => WebAssembly.compile(bytes)), load(modelUrl)]).then(
    ([runtime, model]) => ({ runtime, model }),
  );
  loading.catch(() => (loading = undefined)).finally(() => (isSettled = true));
  return loading;
}

/** From 0 to 1, also when it is known that they don't come. */
export const modelsProgress = () => (isSettled ? 1 : Math.min(loadedBytes / TOTAL_BYTES, 0.99));

async function load(url: string): Promise<ArrayBuffer> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`What finds people is not there: ${response.status} for ${url}`);
  const count = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(chunk, output) {
      loadedBytes += chunk.length;
      output.enqueue(chunk);
    },
  });
  return new Response(response.body!.pipeThrough(count)).arrayBuffer();
}
