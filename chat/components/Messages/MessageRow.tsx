/*
 * Decides by a message's type and author what its row shows: a system message, a user's message,
 * or nothing. What can't be drawn goes to `SkippedMessage`, which leaves a warning in the log
 * instead of a gap without a reason.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { chatLogger } from '../../ChatLogger.ts';
import type { Message } from '../../models/Message.ts';
import { MessageType } from '../../models/records.ts';
import type { RowPlace } from './describeRow.ts';
import styles from './MessageRow.module.css';
import { SystemMessage } from './SystemMessage.tsx';
import { UserMessage } from './UserMessage.tsx';

/**
 * The inherited fields come from `describeRow`, which `MessageList` spreads into the row.
 */
interface MessageRowProps extends RowPlace {
  channelId: string;
  message: Message;
  index: number;
}

export const MessageRow = observer(({ channelId, message, index, short, last, showLineTime }: MessageRowProps) => {
  const { type, user } = message;
  // Comes before the check for an author, which a system message doesn't need.
  if (type === MessageType.System) {
    return (
      <div className={`${styles.system} ${index === 0 ? styles.first : ''} ${last ? styles.last : ''}`}>
        <SystemMessage message={message} />
      </div>
    );
  }
  if (type !== MessageType.User) {
    return (
      <SkippedMessage
        text="Chat message render skipped"
        reason="unsupported_message_type"
        place={{ channelId, messageId: message.id, messageType: type }}
        details={{ messageIndex: index }}
      />
    );
  }
  if (!user) {
    return (
      <SkippedMessage
        text="Chat user message render skipped"
        reason="missing_user"
        place={{ channelId, messageId: message.id, messageType: type }}
        details={{ hasUserRef: false }}
      />
    );
  }
  return (
    <div className={`${styles.user} ${last ? styles.last : ''}`}>
      <UserMessage message={message} user={user} short={short} showLineTime={showLineTime} />
    </div>
  );
});

interface SkippedMessageProps {
  text: string;
  reason: string;
  /**
   * These values together identify the message in the log's memory; `details` are only logged.
   */
  place: { channelId: string; messageId: string | number; messageType: string };
  details: Record<string, unknown>;
}

/** Draws nothing, and logs it once for each message. */
const SkippedMessage = ({ text, reason, place, details }: SkippedMessageProps) => {
  useEffect(() => {
    // Channel '7', message 12 and type 'User' would give '7,12,User'. `place` is a new object with
    // each drawing of the row, so the effect runs often and this key stops the repeats.
    const key = Object.values(place).join();
    if (loggedSkips.has(key)) return;
    loggedSkips.add(key);
    chatLogger.warn(text, { case: 'chat.message_visibility', reason, ...place, ...details });
  }, [text, reason, place, details]);
  return null;
};

/**
 * Outside the component, since the list removes rows out of view and draws them anew later.
 */
const loggedSkips = new Set<string>();
