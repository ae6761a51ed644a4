import { readRequest } from '../api/ChatHttp.ts';
import { fetchMessagesAfter } from '../api/messages.ts';
import { isStale, traceOf } from '../api/scope.ts';
import type { JoinScope } from '../boundary.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { Root } from '../models/Root.ts';
import { syncChannelPolls } from '../polls/syncPolls.ts';
import { getSocketChannelId } from './socketChannels.ts';

/** The last message that came before the connection was lost. */
export interface RecoveryPoint {
  channelId: string;
  messageId: number;
}

/** Loads what the current channel has missed, and answers how many messages that were. */
export async function recoverCurrentChannelMessages(
  root: Root,
  reason: 'socket_reconnected' | 'resubscribed',
  point: RecoveryPoint | null = null,
): Promise<number> {
  const channel = root.currentChannel;
  if (!channel) return 0;
  const after = point?.channelId === channel.id ? point.messageId : Number(channel.lastMessage?.id);
  if (!Number.isFinite(after)) return 0;

  const context = { case: 'fetchMessagesAfter', reason, channelId: channel.id, after, appId: root.auth.appId };
  chatLogger.info('Recovering current channel messages', context);
  return fetchMessagesAfter(root, channel.id, after, { limit: 100 });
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
    if (root.currentChannel?.id === channelId) await recoverCurrentChannelMessages(root, 'resubscribed');
  } catch (error) {
    chatLogger.error('Failed to resubscribe', { case: 'resubscribe', error, userId, channel: socketChannel });
  }
}
