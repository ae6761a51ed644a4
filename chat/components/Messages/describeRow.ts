import type { Message } from '../../models/Message.ts';
import { MessageType } from '../../models/records.ts';
import { daysBetween } from '../../texts/dates.ts';

/** How a message stands among the others of its list. */
export interface RowPlace {
  /** Goes on from a message of the same person. */
  short: boolean;
  last: boolean;
  /** The first message of its day, unless the whole list is of today. */
  showLineTime: boolean;
}

type Listed = Pick<Message, 'type' | 'time'> & { user: { id: string } | null };

export function describeRow(messages: readonly Listed[], index: number, today: number): RowPlace {
  const { user, time } = messages[index]!;
  const above = messages[index - 1];
  // What the chat itself says carries no day: that is left to the next message of a person.
  let earlier = index - 1;
  while (messages[earlier]?.type === MessageType.System) earlier -= 1;
  return {
    short: above?.type === MessageType.User && user !== null && above.user?.id === user.id,
    last: index === messages.length - 1,
    showLineTime: daysBetween(messages[earlier]?.time ?? today, time) !== 0,
  };
}
