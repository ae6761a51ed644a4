/*
 * Exercises `RUM` under fake timers and reads the outcome from a mocked `pushEvent` and a mocked
 * `warn`. Each test gets a new instance and empty call lists. The count of timers shows that the
 * interval ends together with the last measurement.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { logger } from './logger.ts';
import { RUM } from './rum.ts';
import { TelemetryCollector } from './TelemetryCollector.ts';

let rum: RUM;
const push = vi.spyOn(TelemetryCollector, 'pushEvent').mockImplementation(() => {});
const warn = vi.spyOn(logger, 'warn').mockImplementation(() => {});
vi.spyOn(logger, 'debug').mockImplementation(() => {});

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  rum = new RUM();
});
afterEach(() => void vi.useRealTimers());

test('waits of one kind end in the order in which they began', () => {
  rum.startMeasurement('space-load', { page: 1, absent: undefined });
  // A duplicate of the line above: same time, same timeout, and an undefined field does not count.
  // The start one millisecond later is a measurement of its own.
  rum.startMeasurement('space-load', { page: 1 });
  vi.advanceTimersByTime(1);
  rum.startMeasurement('space-load', { page: 1 });
  expect(rum.getMeasurements()).toHaveLength(2);

  rum.updateMeasurementMetadata('space-load', { isFirst: true });
  vi.advanceTimersByTime(99);
  // Ends the first wait after 1 + 99 = 100 ms, and its page 2 replaces page 1. The cancel then
  // gets the second wait, which is 99 ms old.
  rum.stopMeasurement('space-load', { reason: 'success', page: 2 });
  rum.cancelMeasurement('space-load');
  const common = { id: 'space-load', isFirst: 'true', timeout: '30000' };
  expect(push.mock.calls).toEqual([
    ['measurement_completed', { ...common, page: '2', reason: 'success', duration: '100' }],
    ['measurement_canceled', { ...common, page: '1', duration: '99' }],
  ]);
  expect(vi.getTimerCount()).toBe(0);
});

test('a wait that nobody ends times out once', () => {
  rum.startMeasurement('camera-enable');
  // This shorter wait stands behind the one of 30 s and is not looked at before that one has gone,
  // so both report 30000.
  rum.startMeasurement('camera-enable', {}, Date.now(), 5000);
  vi.advanceTimersByTime(29_000);
  expect(push).not.toHaveBeenCalled();
  vi.advanceTimersByTime(60_000);
  expect(push.mock.calls.map(([event, { duration, timeout } = {}]) => [event, duration, timeout])).toEqual([
    ['measurement_timeout', '30000', '30000'],
    ['measurement_timeout', '30000', '5000'],
  ]);
  expect(vi.getTimerCount()).toBe(0);
});

// The rows hold functions because `rum` is not assigned until `beforeEach` has run.
test.each<[string, () => void, string]>([
  [
    'stopping what does not run',
    () => rum.stopMeasurement('chat-init'),
    'RUM.stopMeasurement: Failed to stop measurement for id "chat-init". Error: No active measurement found for id "chat-init". Ignoring call.',
  ],
  [
    'an end before the start',
    () => {
      rum.startMeasurement('chat-init', {}, 100);
      rum.cancelMeasurement('chat-init', {}, 90);
      // The refused end, 90 - 100 = -10 ms, leaves the measurement running; `destroy` then removes
      // it without an event, as the shared checks below expect.
      expect(rum.isActive('chat-init')).toBe(true);
      rum.destroy();
    },
    'RUM.cancelMeasurement: Failed to cancel measurement for id "chat-init". Error: Negative duration -10ms for id "chat-init". Ignoring call.',
  ],
  [
    'no time to wait',
    () => rum.startMeasurement('chat-init', {}, 0, 0),
    'RUM.startMeasurement: Invalid timeout 0ms for id "chat-init". Ignoring start call.',
  ],
])('%s is a warning', (_, act, message) => {
  act();
  expect(warn.mock.calls.map(([text]) => text)).toEqual([message]);
  expect(push).not.toHaveBeenCalled();
  expect(rum.isActive('chat-init')).toBe(false);
});
