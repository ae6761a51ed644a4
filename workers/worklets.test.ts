/*
 * Runs the audio worklets outside a browser, by faking the globals they need and feeding them
 * blocks of 128 samples by hand. open loads a script and returns an instance of the processor it
 * registers; the tests then call process and read what was posted to the port. The sounds are
 * computed, so each run hears the same.
 */
import { readFileSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';

interface Processor {
  port: { postMessage: ReturnType<typeof vi.fn>; onmessage(event: { data: unknown }): void };
  process(inputs: Float32Array[][], outputs?: Float32Array[][]): boolean;
}

afterEach(() => vi.unstubAllGlobals());

/** Makes the processor that a script registers, with 48 000 samples a second. */
async function open(load: () => Promise<unknown>, options?: object): Promise<Processor> {
  let Registered: (new (options?: object) => Processor) | undefined;
  vi.stubGlobal('sampleRate', 48_000);
  vi.stubGlobal(
    'AudioWorkletProcessor',
    class {
      port = { postMessage: vi.fn() };
    },
  );
  vi.stubGlobal('registerProcessor', (_: string, processor: typeof Registered) => (Registered = processor));
  // A module already loaded wouldn't run again and so wouldn't register anything. The globals have
  // to be in place before the import, as the script uses them while it loads.
  vi.resetModules();
  await load();
  return new Registered!(options);
}

/**
 * The sign changes with every sample, so the peak and the root mean square are both equal to the
 * level.
 */
const block = (level: number) => new Float32Array(128).map((_, index) => (index % 2 ? level : -level));

test('the level is told ten times a second, and fades after a loud moment', async () => {
  const meter = await open(() => import('./audio-level-worklet.ts'));
  const levels = () => meter.port.postMessage.mock.calls.map(([{ audioLevel }]) => audioLevel);
  meter.port.onmessage({ data: { updateIntervalInMS: 0 } });
  meter.process([[]]);
  // A tenth of a second is 4800 samples, or 37.5 blocks: 37 blocks make 4736, still too few, and
  // the loud one makes 4864.
  for (let count = 0; count < 37; count += 1) meter.process([[block(0)]]);
  expect(levels()).toEqual([]);
  meter.process([[block(0.5)]]);
  expect(levels()).toEqual([0.5]);

  meter.port.onmessage({ data: { updateIntervalInMS: 1 } });
  for (let count = 0; count < 40; count += 1) meter.process([[block(0)]]);
  // The 64 samples left over and 37 more blocks make 4800 again, hence 37 steps of fading.
  expect(levels()[1]).toBeCloseTo(0.5 * 0.8 ** 37);
});

test('a voice is told from a fan, which is taken out, and after the end nothing is answered', async () => {
  // The path counts from the directory in which the tests are started.
  const module = new WebAssembly.Module(readFileSync('client/public/rnnoise-processor.wasm'));
  const suppressor = await open(() => import('./noiseSuppressionWorklet.ts'), { processorOptions: { module } });
  const ask = () => {
    suppressor.port.onmessage({ data: true });
    return suppressor.port.postMessage.mock.lastCall?.[0].vadProb;
  };
  /** What is left of the last second of two. */
  const clean = (sound: () => number) => {
    let [heard, left] = [0, 0];
    // 750 blocks are two seconds. The first 375 only let the suppressor settle and aren't
    // measured.
    for (let count = 0; count < 750; count += 1) {
      const [input, output] = [new Float32Array(128).map(sound), new Float32Array(128)];
      expect(suppressor.process([[input]], [[output]])).toBe(true);
      if (count < 375) continue;
      heard += energyOf(input);
      left += energyOf(output);
    }
    // A ratio of amplitudes: 1 means that the sound came through as loud as it was, 0 that nothing
    // is left.
    return Math.sqrt(left / heard);
  };

  expect(clean(createFan())).toBeLessThan(0.2);
  expect(ask()).toBeLessThan(0.1);
  expect(clean(createVoice())).toBeCloseTo(1, 1);
  expect(ask()).toBeGreaterThan(0.9);
  expect(suppressor.process([[]], [[block(0)]])).toBe(true);

  suppressor.port.onmessage({ data: false });
  // Otherwise ask would find the answer to an earlier question.
  suppressor.port.postMessage.mockClear();
  expect(ask()).toBeUndefined();
  expect(suppressor.process([[block(0.3)]], [[block(0)]])).toBe(false);
});

const energyOf = (samples: Float32Array) => samples.reduce((sum, sample) => sum + sample * sample, 0);

/** Low noise, the same each time. */
function createFan() {
  // The start must not be 0, which would stay 0 for ever. The products stay far below 2 to the
  // power of 53, so they are exact.
  let [random, level] = [1, 0];
  return () => {
    random = (random * 48_271) % 2_147_483_647;
    level = level * 0.98 + (random / 2_147_483_647 - 0.5) * 0.02;
    return level;
  };
}

/** The buzz of vocal cords, which goes up and down a little. */
function createVoice() {
  // The pitch moves between 115 and 145 Hz. Adding up the phase keeps the wave free of jumps as
  // the pitch changes.
  let [time, phase] = [0, 0];
  return () => {
    time += 1 / 48_000;
    phase = (phase + (130 + 15 * Math.sin(time * 6)) / 48_000) % 1;
    return (phase - 0.5) * 0.2;
  };
}
