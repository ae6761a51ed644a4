import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Emitter } from './Emitter.ts';
import type { Exchange } from './Exchange.ts';
import { levelIntervalMs, readingsPerLevel } from './levels.ts';
import { Monitor, type MonitorListener } from './Monitor.ts';
import type { ReceivedTrackEvents } from './types.ts';

/** How loud the own microphone is at the moment. */
let loudness = 0;

class Context {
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

  const reading = levelIntervalMs / readingsPerLevel;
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
  track.isPaused = true;
  vi.advanceTimersByTime(levelIntervalMs - 2 * reading);
  expect(told).toEqual([0.5, 0]);
  monitor.stop();
});
