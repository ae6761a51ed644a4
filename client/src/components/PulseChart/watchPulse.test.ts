/*
 * Checks the formula of the pulse value, then leads one watch through its whole life on a fake
 * clock. The queued answers stand for the cases in turn: nothing yet, the first records, a new
 * one, an error, an empty answer, and one that arrives after the end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { calcPulseValue, type Pulse, watchPulse } from './watchPulse.ts';

// Ten seconds into a half minute, so the last one that is over runs from 10:01:00 to 10:01:30.
beforeEach(() => void vi.useFakeTimers({ now: Date.parse('2026-05-04T10:01:40Z') }));
afterEach(() => void vi.useRealTimers());

// The first case gives (6 + 2 * 3) / 10, or 120, which is cut to 100. The second gives (5 + 2) /
// 10, or 70. An empty room is counted as one person.
test.each([
  [10, 6, 3, 100],
  [10, 5, 1, 70],
  [0, 1, 0, 100],
])('of %i people %i look on and %i take part: %i', (participantsInRoom, ...active) => {
  const [participantsWithActiveTab, participantsWithActivities, value] = active;
  expect(calcPulseValue({ participantsInRoom, participantsWithActiveTab, participantsWithActivities })).toBe(value);
});

test('waits for the first records, then adds one every half minute until it ends', async () => {
  const answers = [
    { data: [] },
    { data: [record('10:00:30', 1), record('10:01:00', 2)] },
    { data: [record('10:02:00', 4)] },
    { error: 'unavailable' },
    { data: [] },
  ];
  // When the five answers are used up, the record with 5 people follows; it must not show up in
  // the chart.
  const getPulse = vi.fn(async (_query: object) => answers.shift() ?? { data: [record('10:04:00', 5)] });
  const seen: Pulse[] = [];
  const stop = watchPulse({
    analytics: { getPulse: getPulse as never },
    roomId: 'room',
    startedAt: '2026-05-04T10:00:10Z',
    onChange: (pulse) => seen.push(pulse),
  });
  const online = () => seen.at(-1)!.pulseChartData.participantsTotal.data;

  // One millisecond before the retry there has been one request, and its answer was empty.
  await vi.advanceTimersByTimeAsync(29_999);
  expect(getPulse.mock.calls).toEqual([
    [{ roomId: 'room', timeFrom: '2026-05-04T10:00:08.000Z', timeTo: '2026-05-04T10:01:00.000Z' }],
  ]);
  await vi.advanceTimersByTimeAsync(1);
  // The later record has one active tab among two people, hence 50.
  expect([online(), seen.at(-1)!.pulseValue]).toEqual([[1, 2], 50]);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(getPulse).toHaveBeenLastCalledWith({
    roomId: 'room',
    limit: 1,
    timeFrom: '2026-05-04T10:02:00.000Z',
    timeTo: '2026-05-04T10:02:30.000Z',
  });
  await vi.advanceTimersByTimeAsync(60_000);
  // The second 4 is the error repeating the latest record; the empty answer after it added
  // nothing.
  expect(online()).toEqual([1, 2, 4, 4]);

  // Moves the clock without waiting for promises, so the sixth request is still under way when the
  // watch is stopped.
  vi.advanceTimersByTime(30_000);
  stop();
  await vi.advanceTimersByTimeAsync(90_000);
  expect([online().length, getPulse.mock.calls.length]).toEqual([4, 6]);
});

const record = (time: string, participantsInRoom: number) => ({
  timestamp: `2026-05-04T${time}Z`,
  participantsInRoom,
  participantsWithActiveTab: 1,
  participantsWithActivities: 0,
});
