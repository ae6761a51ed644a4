import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { formatRecordTime } from './useRecordTimer.ts';

beforeEach(() => void vi.useFakeTimers({ now: 100_000 }));
afterEach(() => void vi.useRealTimers());

test.each([
  ['nothing has begun', undefined, 5000, 1000, '00:00:00'],
  ['the service has told no length yet', 90_000, 99, 5000, '00:00:10'],
  ['the service has told a length', 90_000, 100, 5000, '00:00:05'],
  ['the clock of the service is ahead', 101_000, undefined, 0, '00:00:00'],
])('%s', (_, startedAt, duration, ticks, expected) => {
  expect(formatRecordTime(startedAt, duration, ticks)).toBe(expected);
});
