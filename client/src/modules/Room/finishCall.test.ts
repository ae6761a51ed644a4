/*
 * Checks on a faked clock that a poll which never ends does not keep the request to finish the
 * call from going out.
 */
import { expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { finishCall } from './finishCall.ts';

test('a poll whose end is never answered keeps nobody in the call', async () => {
  vi.useFakeTimers();
  const finish = vi.spyOn(pelQuintApiClient.room, 'finishCallForEveryone').mockResolvedValue({} as never);
  const isDone = async () => {};
  // Not awaited yet: the faked clock moves only below.
  const isFinished = finishCall({
    spaceId: 'space',
    id: 'room',
    polls: { currentPoll: {}, stopPoll: () => new Promise(() => {}) },
    demoBoard: { stopBoard: isDone },
    embeddedContent: { stopEmbeddedContent: isDone },
  } as never);
  // Longer than the 3000 ms that finishCall grants the poll.
  await vi.advanceTimersByTimeAsync(5000);
  await isFinished;
  expect(finish).toHaveBeenCalledWith('space', 'room');
  vi.useRealTimers();
});
