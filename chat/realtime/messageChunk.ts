/*
 * Moves a batch of queued messages into the channel models. The batch is grouped by channel, the
 * groups are added in one MobX action, and the unread total is reported once after that. A group
 * whose channel is unknown goes back to the queue during a join and is logged and dropped
 * otherwise. Errors are logged here and do not reach the queue.
 */
import { runInAction } from 'mobx';
import { chatLogger } from '../ChatLogger.ts';
import type { MessageRecord } from '../models/records.ts';
import type { Root } from '../models/Root.ts';

export interface QueuedMessage {
  channelId: string;
  message: MessageRecord;
}

/** Puts messages into their channels, and tells the client once how many are unread. */
export function processMessageChunk(root: Root, chunk: QueuedMessage[]) {
  try {
    // Order of arrival is kept within a channel: messages for a, b, a give a its first and third,
    // and b the second.
    const byChannel = new Map<string, MessageRecord[]>();
    for (const { channelId, message } of chunk) {
      const messages = byChannel.get(channelId);
      if (messages) messages.push(message);
      else byChannel.set(channelId, [message]);
    }
    // With a single action, MobX reactions wait until the last group is in, instead of running
    // after every channel.
    runInAction(() => {
      for (const [channelId, messages] of byChannel) addToChannel(root, channelId, messages);
    });
    root.chat.sendUnreadMsgCount(root.totalUnreadMsgsCount);
  } catch (error) {
    chatLogger.error('Failed to process messages', { case: 'chunkProcessor', error });
  }
}

/**
 * Requeued messages are tried again later, for as long as the join is in flight.
 */
function addToChannel(root: Root, channelId: string, messages: MessageRecord[]) {
  const channel = root.chat.channels.get(channelId);
  if (channel) channel.addMessages(messages);
  // The channels of a join may still be on their way.
  else if (root.isJoinInFlight) for (const message of messages) root.socket.queueMessage({ channelId, message });
  else logMissingChannel(root, channelId, messages);
}

function logMissingChannel(root: Root, channelId: string, messages: MessageRecord[]) {
  chatLogger.warn('Chat message chunk ignored, channel not found', {
    case: 'chat.message_chunk',
    result: 'missing_channel',
    channelId,
    messageIds: messages.map(({ id }) => id),
    messagesCount: messages.length,
    knownChannelIds: root.chat.channelsList.map(({ id }) => id),
    currentChannelId: root.currentChannel?.id,
    initialChannelId: root.initialChannel?.id,
    route: root.ui.route,
    isVisible: root.ui.isVisible,
  });
}
