import createRuntime from '@twilio/video-processors/dist/build/tflite-simd-1-0-0.js';
import { findBrightness, GOOD_BRIGHTNESS } from './light.ts';
import type { Models } from './messages.ts';

/** The size of the pictures in which people are looked for. */
export const VIEW = { width: 256, height: 144 } as const;

type Runtime = Awaited<ReturnType<typeof createRuntime>>;

/** Tells for every point of a small picture how much of it is a person. */
export class PersonFinder {
  private readonly input: number;
  private readonly output: number;
  private mask = new Float32Array(VIEW.width * VIEW.height);

  private constructor(private readonly runtime: Runtime) {
    this.input = runtime._getInputMemoryOffset() / Float32Array.BYTES_PER_ELEMENT;
    this.output = runtime._getOutputMemoryOffset() / Float32Array.BYTES_PER_ELEMENT;
  }

  static async start({ runtime: program, model }: Models): Promise<PersonFinder> {
    const runtime = await createRuntime({
      instantiateWasm(imports, done) {
        void WebAssembly.instantiate(program, imports).then(done);
        return {};
      },
      // It tells what it does for speed.
      print: () => {},
      printErr: () => {},
    });
    const bytes = new Uint8Array(model);
    runtime.HEAPU8.set(bytes, runtime._getModelBufferMemoryOffset());
    if (runtime._loadModel(bytes.length) !== 0) throw new Error('The model that finds people is damaged');
    return new PersonFinder(runtime);
  }

  /** Takes red, green, blue and opacity of every point; answers 0 for the room to 1 for a person. */
  find(picture: Uint8Array): Float32Array {
    const { HEAPF32: memory } = this.runtime;
    // The model learned from pictures in good light: in dark ones it misses a tenth of a person.
    const gain = Math.max(1, GOOD_BRIGHTNESS / findBrightness(picture)) / 255;
    let to = this.input;
    for (let from = 0; from < picture.length; from += 4) {
      memory[to] = Math.min(picture[from]! * gain, 1);
      memory[to + 1] = Math.min(picture[from + 1]! * gain, 1);
      memory[to + 2] = Math.min(picture[from + 2]! * gain, 1);
      to += 3;
    }
    if (this.runtime._runInference() !== 0) throw new Error('People can not be looked for');
    const found = this.runtime.HEAPF32.subarray(this.output, this.output + this.mask.length);
    this.mask = steady(found, this.mask);
    return this.mask;
  }
}

/** Where the model is in doubt, what it said of the picture before counts too: edges don't tremble. */
function steady(found: Float32Array, before: Float32Array) {
  return found.map((share, index) => {
    const certainty = (2 * share - 1) ** 2;
    return share + (before[index]! - share) * (1 - certainty) * 0.7;
  });
}
