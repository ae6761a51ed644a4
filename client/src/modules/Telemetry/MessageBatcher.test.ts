/*
 * Checks when batches leave and how big they are, on a fake clock that also moves Date.now. Each
 * batch is noted as milliseconds since `start` and its size, and a test may reset both to measure
 * from a new moment.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MessageBatcher } from './MessageBatcher.ts';

const options = { MaxBatchSize: 50, MaxDelay: 3000, MinDelay: 500 };
let start: number;
let batches: [time: number, size: number][];
const create = () => new MessageBatcher<number>(options, ({ length }) => batches.push([Date.now() - start, length]));
const numbers = (amount: number) => Array.from({ length: amount }, (_, index) => index);

beforeEach(() => {
  vi.useFakeTimers();
  start = Date.now();
  batches = [];
});
afterEach(() => void vi.useRealTimers());

test('a few wait for others, the first full batch leaves at once and later ones in a rhythm', () => {
  const batcher = create();
  batcher.Queue(numbers(49));
  vi.advanceTimersByTime(2999);
  expect(batches).toEqual([]);
  // The fiftieth item fills the batch one millisecond before the long wait would end, and it
  // leaves within this call.
  batcher.Queue(50);
  expect(batches).toEqual([[2999, 50]]);

  start = Date.now();
  batches = [];
  // The first full batch is already spent, so 50 leave after 500 ms and 50 more at 1000; the
  // remaining 20 wait the full 3000, until 4000.
  batcher.Queue(numbers(120));
  vi.advanceTimersByTime(10_000);
  expect(batches).toEqual([
    [500, 50],
    [1000, 50],
    [4000, 20],
  ]);
});

test('what trickles in leaves at most three seconds after the first', () => {
  const batcher = create();
  batcher.Queue(1);
  vi.advanceTimersByTime(2000);
  // A second item does not restart the wait begun by the first.
  batcher.Queue(2);
  vi.advanceTimersByTime(5000);
  expect(batches).toEqual([[3000, 2]]);
});

test.each([
  [{ MinDelay: undefined }, 'Missing required MessageBatcher option: MinDelay'],
  [{ MaxBatchSize: Number.NaN }, 'MessageBatcher MaxBatchSize option must be a number'],
  [{ MaxBatchSize: 0 }, 'MessageBatcher MaxBatchSize option cannot be less than 1'],
  [{ MaxDelay: Infinity }, 'MessageBatcher MaxDelay option must be a finite number'],
  [{ MinDelay: 3001 }, 'MessageBatcher MinDelay option cannot be greater than MaxDelay'],
])('the options %j are refused', (wrong, message) => {
  // Each row spoils one option of a valid set, so the message can come from that option alone.
  expect(() => new MessageBatcher({ ...options, ...wrong } as typeof options, () => {})).toThrow(message);
});
