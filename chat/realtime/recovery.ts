import { getDirectsList, refreshChannelSettings } from '../api/channels.ts';
import { readRequest } from '../api/ChatHttp.ts';
import { refreshMessages, refreshPinnedMessages } from '../api/messages.ts';
import { isStale, traceOf } from '../api/scope.ts';
import type { JoinScope } from '../boundary.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { Root } from '../models/Root.ts';
import { syncChannelPolls } from '../polls/syncPolls.ts';
import { getSocketChannelId, socketChannelOf } from './socketChannels.ts';

/** Where a channel stood when the connection was lost. */
export interface RecoveryPoint {
  channelId: string;
  /** The last message that had come, if there was one. */
  messageId: number | undefined;
}

export const getRecoveryPoints = ({ chat }: Root): RecoveryPoint[] =>
  chat.channelsList.map(({ id, messageNumbers }) => ({ channelId: id, messageId: messageNumbers.at(-1) }));

/** The connection is back. Nobody tells a second time what others have written, deleted and changed meanwhile. */
export function catchUp(root: Root, points: RecoveryPoint[]) {
  for (const point of points) void recoverMessages(root, 'socket_reconnected', point);
  void insist(root, () => refreshDirects(root, points));
  void insist(root, () => refreshChannelSettings(root));
  // Any other one gets its pins when it is opened.
  const { currentChannel } = root;
  if (currentChannel) void insist(root, () => refreshPinnedMessages(root, currentChannel.id));
}

/** Waits between the tries to load what was missed, in ms. A connection that has just come back may not be steady. */
const retryDelays = [1000, 3000, 10_000, 30_000];

/** Tries again until it works, as long as the chat is the same. */
async function insist(root: Root, attempt: () => Promise<boolean>) {
  const { socket } = root;
  for (const delay of retryDelays) {
    if (await attempt()) return;
    await new Promise((resolve) => setTimeout(resolve, delay));
    if (root.socket !== socket) return;
  }
  await attempt();
}

/** Loads what a channel has missed, and tells the client when there is more to read. */
async function recoverMessages(
  root: Root,
  reason: 'socket_reconnected' | 'resubscribed',
  { channelId, messageId: after }: RecoveryPoint,
) {
  const context = { case: 'refreshMessages', reason, channelId, after, appId: root.auth.appId };
  chatLogger.info('Recovering current channel messages', context);
  await insist(root, () => refreshMessages(root, channelId, after));
  root.chat.sendUnreadMsgCount(root.totalUnreadMsgsCount);
}

/**
 * Somebody may have begun a conversation with this person, and they may have opened one themselves, or another channel.
 * What was said there is missing, and the connection may not know of it.
 */
async function refreshDirects(root: Root, points: RecoveryPoint[]) {
  const recovered = new Set(points.map(({ channelId }) => channelId));
  try {
    await getDirectsList(root);
  } catch {
    return false;
  }
  for (const { id } of root.chat.channelsList) {
    if (!recovered.has(id)) void resubscribe(root, socketChannelOf(id), null);
  }
  return true;
}

/**
 * Asks the back end for a channel again that the connection lacks. While the line is down nobody can be given it: the
 * next connection brings a token that names it.
 */
export async function resubscribe(root: Root, socketChannel: string, scope: JoinScope | null) {
  if (isStale(root, scope)) return;
  root.socket.renewToken();
  const userId = root.auth.me?.id;
  await insist(root, async () => {
    try {
      await readRequest('resubscribe', { userId, channel: socketChannel }, traceOf(root, scope));
      chatLogger.info('Centrifuge has resubscribed to channel', { channel: socketChannel });
      const channelId = getSocketChannelId(socketChannel);
      if (!channelId) return true;
      await syncChannelPolls(root, channelId, 'socket_resubscribed');
      const point = getRecoveryPoints(root).find((one) => one.channelId === channelId);
      if (point) await recoverMessages(root, 'resubscribed', point);
      return true;
    } catch (error) {
      chatLogger.error('Failed to resubscribe', { case: 'resubscribe', error, userId, channel: socketChannel });
      return false;
    }
  });
}
