/*
 * Checks the timing of the pressure collector and the once-only rule of the reporter, with fake
 * timers and a small observer class in place of the browser's. Logging and event pushing are
 * silenced for the whole file, so results are read from the callback and from the fake reporter.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { logger } from '../logger.ts';
import { TelemetryCollector } from '../TelemetryCollector.ts';
import { ClientPressureReporter } from './ClientPressureReporter.ts';
import { PressureCollector, type PressureFacility } from './PressureCollector.ts';

for (const level of ['info', 'debug'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
vi.spyOn(TelemetryCollector, 'pushEvent').mockImplementation(() => {});
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('pressure counts once it has lasted 20 s, its end at once', async () => {
  let tell!: (...states: string[]) => void;
  class Observer {
    constructor(handle: ConstructorParameters<PressureFacility>[0]) {
      // Several states in one call arrive as a single batch of records.
      tell = (...states) => handle(states.map((state) => ({ source: 'cpu', state, time: 0 })));
    }
    async observe() {}
    disconnect() {}
  }
  const taken: string[] = [];
  const collector = new PressureCollector((sample) => taken.push('state' in sample ? sample.state : ''), Observer);
  await collector.start();

  // Fair counts as nominal, so the timer starts with serious and is dropped one millisecond before
  // it would fire.
  tell('nominal', 'fair', 'serious');
  vi.advanceTimersByTime(19_999);
  tell('nominal');
  vi.advanceTimersByTime(60_000);
  expect(taken).toEqual([]);
  tell('critical');
  vi.advanceTimersByTime(20_000);
  // Fair ends the critical state without a wait and is passed on as nominal.
  tell('fair');
  expect(taken).toEqual(['critical', 'nominal']);
  tell('serious');
  // Stopping must drop the timer that serious has just started.
  collector.stop();
  vi.advanceTimersByTime(60_000);
  expect(taken).toHaveLength(2);
});

test('each state and each length of a hold-up is reported once', () => {
  const said: unknown[] = [];
  const { handleSample } = new ClientPressureReporter({
    reportClientPressureAboveNominal: (state) => void said.push(state),
    reportClientLongTaskImpact: (ms) => void said.push(ms),
    reportClientLongAnimationFrameImpact: (ms) => void said.push(`frame ${ms}`),
  });
  const long = { startTime: 0, name: '' };
  // 299 reaches no threshold, 600 gives 300 and 500, 1200 adds 1000, and 2000 finds all three used
  // up.
  for (const duration of [299, 600, 1200, 2000]) handleSample({ kind: 'longtask', duration, ...long });
  handleSample({ kind: 'longanimationframe', duration: 500, ...long });
  for (const state of ['Serious', 'nominal', 'serious']) handleSample({ kind: 'pressure', state, source: '', time: 0 });
  expect(said).toEqual([300, 500, 1000, 'frame 300', 'frame 500', 'serious']);
});
