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
  vi.resetModules();
  await load();
  return new Registered!(options);
}

const block = (level: number) => new Float32Array(128).map((_, index) => (index % 2 ? level : -level));

test('the level is told ten times a second, and fades after a loud moment', async () => {
  const meter = await open(() => import('./audio-level-worklet.ts'));
  const levels = () => meter.port.postMessage.mock.calls.map(([{ audioLevel }]) => audioLevel);
  meter.port.onmessage({ data: { updateIntervalInMS: 0 } });
  meter.process([[]]);
  for (let count = 0; count < 37; count += 1) meter.process([[block(0)]]);
  expect(levels()).toEqual([]);
  meter.process([[block(0.5)]]);
  expect(levels()).toEqual([0.5]);

  meter.port.onmessage({ data: { updateIntervalInMS: 1 } });
  for (let count = 0; count < 40; count += 1) meter.process([[block(0)]]);
  expect(levels()[1]).toBeCloseTo(0.5 * 0.8 ** 37);
});

test('noise is turned down, a voice is not, and after the end nothing is answered', async () => {
  const module = new WebAssembly.Module(readFileSync('client/public/rnnoise-processor.wasm'));
  const suppressor = await open(() => import('./noiseSuppressionWorklet.ts'), { processorOptions: { module } });
  const clean = (level: number) => {
    const output = new Float32Array(128);
    expect(suppressor.process([[block(level)]], [[output]])).toBe(true);
    return Math.abs(output[127]!);
  };
  const ask = () => {
    suppressor.port.onmessage({ data: true });
    return suppressor.port.postMessage.mock.lastCall?.[0].vadProb;
  };

  for (let count = 0; count < 100; count += 1) clean(0.01);
  expect(clean(0.01)).toBeCloseTo(0.001, 4);
  expect(ask()).toBeLessThan(0.01);
  expect(clean(0.3)).toBeCloseTo(0.3);
  expect(ask()).toBe(1);
  expect(suppressor.process([[]], [[block(0)]])).toBe(true);

  suppressor.port.onmessage({ data: false });
  suppressor.port.postMessage.mockClear();
  expect(ask()).toBeUndefined();
  expect(suppressor.process([[block(0.3)]], [[block(0)]])).toBe(false);
});
