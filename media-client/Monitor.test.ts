/*
 * Runs Monitor on fake timers against hand-made tracks and notes which volumes and speakers it
 * tells. Own sound comes from a stubbed AudioContext that plays back one shared loudness, received
 * sound from a fake receiver with a timestamp and a level. Each test starts a monitor, moves the
 * clock past one or more levels, compares what was told and stops it again. The statistics
 * interval of a minute is longer than any test runs, so that no connection is measured.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Emitter } from './Emitter.ts';
import type { Exchange } from './Exchange.ts';
import { levelIntervalMs, readingsPerLevel } from './levels.ts';
import { Monitor, type MonitorListener } from './Monitor.ts';
import type { ReceivedTrackEvents } from './types.ts';

/** How loud the own microphone is at the moment. */
let loudness = 0;

class Context {
  /**
   * Fills the whole buffer with one value, so that the meter has a steady sound of exactly that
   * strength to read.
   */
  createAnalyser = () => ({ getFloatTimeDomainData: (samples: Float32Array) => samples.fill(loudness) });
  createMediaStreamSource = () => ({ connect: () => {}, disconnect: () => {} });
  close = async () => {};
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('AudioContext', Context);
  vi.stubGlobal('MediaStream', EventTarget);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('the own voice is as loud as its loudest moment since the last level, and silent while it is paused', () => {
  const observer = new Emitter<ReceivedTrackEvents>();
  const track = { kind: 'audio', label: 'microphone', isPaused: false, observer };
  const own = { source: { label: 'microphone', mediaStreamTrack: {} }, track };
  const listener = { me: () => undefined, ownTracks: () => [own] } as unknown as MonitorListener;
  const monitor = new Monitor({ receivedTracks: [], pairs: new Map() } as unknown as Exchange, listener, 60_000);
  const told: number[] = [];
  observer.on('volume-changed', ({ volume }) => told.push(volume));
  monitor.start();

  // The time between two readings, worked out from the same constants as the monitor's own timer.
  const reading = levelIntervalMs / readingsPerLevel;
  // One quiet reading, then one loud one, then silence again: neither the first nor the last
  // reading of a level shows the voice.
  const speakOnce = () => {
    vi.advanceTimersByTime(reading);
    loudness = 0.5;
    vi.advanceTimersByTime(reading);
    loudness = 0;
  };
  speakOnce();
  vi.advanceTimersByTime(levelIntervalMs - 2 * reading);
  expect(told).toEqual([0.5]);

  speakOnce();
  // The loud reading has already been noted by now. The pause must win over it when the level is
  // told.
  track.isPaused = true;
  vi.advanceTimersByTime(levelIntervalMs - 2 * reading);
  expect(told).toEqual([0.5, 0]);
  monitor.stop();
});

test('whoever left, came back and speaks on is told as the speaker again, but not after a pause', () => {
  const speak = (id: string) => {
    const loud = () => [{ timestamp: performance.timeOrigin + performance.now(), audioLevel: 0.5 }];
    const receiver = { getSynchronizationSources: loud };
    return {
      peer: { id },
      track: { kind: 'audio', label: 'microphone', isPaused: false, observer: new Emitter(), receiver },
    };
  };
  const exchange = { receivedTracks: [speak('olga')], pairs: new Map() };
  const told: string[] = [];
  const speakerChanged = ({ id }: { id: string }) => told.push(id);
  const listener = { me: () => undefined, ownTracks: () => [], speakerChanged } as unknown as MonitorListener;
  const monitor = new Monitor(exchange as unknown as Exchange, listener, 60_000);
  monitor.start();

  const [{ track }] = exchange.receivedTracks as [ReturnType<typeof speak>];
  // Speaking, paused, speaking again, three seconds each: the second time she is still the last
  // one told, so nothing more is expected.
  for (const isPaused of [false, true, false]) {
    track.isPaused = isPaused;
    vi.advanceTimersByTime(3000);
  }
  expect(told).toEqual(['olga']);

  // She may be back before the next level is told.
  exchange.receivedTracks = [speak('olga')];
  vi.advanceTimersByTime(3000);
  expect(told).toEqual(['olga', 'olga']);
  monitor.stop();
});

test('where the browser counts from the start of the machine, a voice is as loud as it comes in, and then silent', () => {
  // The machine has run for a minute.
  let timestamp = 60_000;
  const receiver = { getSynchronizationSources: () => [{ timestamp, audioLevel: 0.5 }] };
  const observer = new Emitter<ReceivedTrackEvents>();
  const track = { kind: 'audio', label: 'microphone', isPaused: false, observer, receiver };
  const exchange = { receivedTracks: [{ peer: { id: 'olga' }, track }], pairs: new Map() } as unknown as Exchange;
  const listener = { me: () => undefined, ownTracks: () => [], speakerChanged() {} } as unknown as MonitorListener;
  const monitor = new Monitor(exchange, listener, 60_000);
  const told: number[] = [];
  observer.on('volume-changed', ({ volume }) => told.push(volume));
  monitor.start();

  // Packets keep coming, each 20 ms later by the machine's clock, so a reading finds a newer
  // timestamp than the one before.
  const speaking = setInterval(() => (timestamp += 20), 20);
  vi.advanceTimersByTime(1000);
  expect(told).toEqual([0.5]);
  track.isPaused = true;
  vi.advanceTimersByTime(1000);
  clearInterval(speaking);
  // The browser still knows how loud she was the last time.
  track.isPaused = false;
  // The timestamp stands still now. The pause made the monitor forget the last arrival, so the old
  // level of 0.5 must not be taken for a new sound.
  vi.advanceTimersByTime(1000);
  expect(told).toEqual([0.5, 0]);
  monitor.stop();
});
