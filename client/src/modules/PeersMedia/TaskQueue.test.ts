/*
 * Checks on a single queue that pausing holds tasks back, clearing drops them, and priority goes
 * before order of adding.
 */
import { expect, test } from 'vitest';
import { TaskQueue } from './TaskQueue.ts';

test('a paused queue runs nothing, then the urgent tasks first, in their order', async () => {
  const done: string[] = [];
  // With one place, `done` shows the order of starting.
  const queue = new TaskQueue({ concurrency: 1, isPaused: true });
  const add = (name: string, priority: number) => queue.add(async () => done.push(name), priority);
  add('dropped', 1);
  queue.clear();
  add('custom', 0);
  add('voice 1', 1);
  add('voice 2', 1);
  await Promise.resolve();
  expect(done).toEqual([]);
  queue.start();
  await queue.nextIdle();
  expect(done).toEqual(['voice 1', 'voice 2', 'custom']);
});
