import { readRequest } from '../api/ChatHttp.ts';
import { fetchMessagesAfter } from '../api/messages.ts';
import { isStale, traceOf } from '../api/scope.ts';
import type { JoinScope } from '../boundary.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { Root } from '../models/Root.ts';
import { syncChannelPolls } from '../polls/syncPolls.ts';
import { getSocketChannelId } from './socketChannels.ts';

/** The last message of a channel that came before the connection was lost. */
export interface RecoveryPoint {
  channelId: string;
  messageId: number;
}

export function getRecoveryPoints({ chat }: Root): RecoveryPoint[] {
  return chat.channelsList.flatMap(({ id: channelId, sortedMessages }) => {
    // A message that is still on its way has no number yet.
    const messageId = sortedMessages.findLast(({ id }) => typeof id === 'number')?.id;
    return typeof messageId === 'number' ? [{ channelId, messageId }] : [];
  });
}

/** Waits between the tries to load what was missed, in ms. A connection that has just come back may not be steady. */
const retryDelays = [1000, 3000, 10_000, 30_000];

/** Loads what a channel has missed, and tells the client when there is more to read. */
export async function recoverMessages(
  root: Root,
  reason: 'socket_reconnected' | 'resubscribed',
  { channelId, messageId: after }: RecoveryPoint,
) {
  const context = { case: 'fetchMessagesAfter', reason, channelId, after, appId: root.auth.appId };
  chatLogger.info('Recovering current channel messages', context);
  const { socket } = root;
  let added = await fetchMessagesAfter(root, channelId, after, { limit: 100 });
  for (const delay of retryDelays) {
    if (added !== undefined) break;
    await new Promise((resolve) => setTimeout(resolve, delay));
    if (root.socket !== socket) return;
    added = await fetchMessagesAfter(root, channelId, after, { limit: 100 });
  }
  if (added !== 0) root.chat.sendUnreadMsgCount(root.totalUnreadMsgsCount);
}

/** Asks the back end for a channel again that it has taken from the connection. */
export async function resubscribe(root: Root, socketChannel: string, scope: JoinScope | null) {
  if (isStale(root, scope)) return;
  const userId = root.auth.me?.id;
  try {
    await readRequest('resubscribe', { userId, channel: socketChannel }, traceOf(root, scope));
    chatLogger.info('Centrifuge has resubscribed to channel', { channel: socketChannel });
    const channelId = getSocketChannelId(socketChannel);
    if (!channelId) return;
    await syncChannelPolls(root, channelId, 'socket_resubscribed');
    const point = getRecoveryPoints(root).find((one) => one.channelId === channelId);
    if (point) await recoverMessages(root, 'resubscribed', point);
  } catch (error) {
    chatLogger.error('Failed to resubscribe', { case: 'resubscribe', error, userId, channel: socketChannel });
  }
}
