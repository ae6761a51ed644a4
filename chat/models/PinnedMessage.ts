/*
 * Flattens a pinned record into a read-only object: its own id becomes a string, the other two ids
 * stay as they come, and the author is looked up through the chat.
 */
import type { Chat } from './Chat.ts';
import type { ChatUser } from './ChatUser.ts';
import type { MessageRecord, PinnedRecord } from './records.ts';

/** A message that a moderator has put above the others. */
export class PinnedMessage {
  readonly id: string;
  readonly channelId: string | number;
  readonly messageId: string | number;
  readonly message: MessageRecord;
  readonly user: ChatUser | null;

  constructor({ id, channelId, messageId, message }: PinnedRecord, chat: Chat) {
    this.id = String(id);
    this.channelId = channelId;
    this.messageId = messageId;
    this.message = message;
    // Loose equality catches null and undefined alike.
    this.user = message.userId == null ? null : chat.createUserRef(message.userId);
  }
}
