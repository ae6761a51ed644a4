import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { sleep } from '#shared/timing.ts';
import { logger } from '../Telemetry/logger.ts';
import type { RoomStore } from './RoomStore.ts';

const LONGEST_POLL_END_MS = 3000;

/** Ends the call of the room for everybody in it, with what is shown there. Rejects when the call goes on. */
export async function finishCall({ spaceId, id: roomId, demoBoard, embeddedContent, polls }: RoomStore) {
  if (!spaceId || !roomId) throw new Error('Insufficient parameters for finishing the call');

  const pollEnd = polls.currentPoll && tryTo(() => polls.stopPoll(), 'Polls: failed to stop on finish call');
  await tryTo(() => demoBoard.stopBoard(), 'DemoBoard: failed to stop board');
  await tryTo(() => embeddedContent.stopEmbeddedContent(), 'EmbeddedContent: failed to stop on finish call');
  // The chat's service may not answer at all.
  await Promise.race([pollEnd, sleep(LONGEST_POLL_END_MS)]);

  const { error } = await pelQuintApiClient.room.finishCallForEveryone(spaceId, roomId);
  if (!error) return;
  logger.error('RoomCall: Failed to finish call for everyone', { error, spaceId, roomId });
  throw new Error(error);
}

async function tryTo(stop: () => Promise<unknown>, failureMessage: string) {
  try {
    await stop();
  } catch (error) {
    logger.error(failureMessage, { case: 'finishCallForEveryone', error });
  }
}
