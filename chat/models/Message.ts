import type { Chat } from './Chat.ts';
import { type ChatUser, cutName } from './ChatUser.ts';
import { type AttachmentRecord, type MessageRecord, MessageType, SystemMessageEvent } from './records.ts';

/** One message of a channel. It never changes: a message that is sent again takes the place of the earlier one. */
export class Message {
  readonly id: string | number;
  /** Under which the back end has it. One that is on its way has none yet, and one of a recorded event never gets one. */
  readonly number: number | undefined;
  /** The draft that it came from, for a message that its author's own page shows already. */
  readonly randomId: string | null;
  readonly text: string;
  readonly type: MessageType;
  readonly createdAt: string;
  /** `createdAt` in milliseconds since the epoch. */
  readonly time: number;
  readonly user: ChatUser | null;
  readonly meta: MessageRecord['meta'];
  readonly attachments: AttachmentRecord[];
  readonly systemData: SystemData | null;

  constructor(
    record: MessageRecord,
    chat: Chat,
    /** It comes from a recorded event. */
    readonly isReplayed = false,
  ) {
    this.id = record.id;
    this.randomId = record.randomId ?? null;
    this.number = isReplayed || this.id === this.randomId ? undefined : Number(record.id);
    this.text = record.text;
    this.type = record.type ?? MessageType.User;
    this.createdAt = record.createdAt;
    this.time = Date.parse(record.createdAt);
    this.user = record.userId == null ? null : chat.createUserRef(record.userId);
    this.meta = record.meta;
    this.attachments = record.attachments ?? [];
    this.systemData = this.type === MessageType.System && record.meta ? loadSystemData(chat, record.meta) : null;
  }
}

/** What a system message tells of. */
export interface SystemData {
  event?: string;
  whoJoined?: ChatUser;
  whoRenamedChannel?: ChatUser;
  oldDisplayName?: string;
  newDisplayName?: string;
  newName?: string;
}

function loadSystemData(chat: Chat, { event, data }: NonNullable<MessageRecord['meta']>): SystemData {
  const { userId, oldDisplayName, newDisplayName, newName } = data as Record<string, string>;
  switch (event) {
    case SystemMessageEvent.UserJoinedEvent:
      return { event, whoJoined: chat.createUserRef(userId!) };
    case SystemMessageEvent.UserChangedEvent:
      return { event, oldDisplayName: cutName(oldDisplayName), newDisplayName: cutName(newDisplayName) };
    case SystemMessageEvent.UserChangedChannelEvent:
      return { event, whoRenamedChannel: chat.createUserRef(userId!), newName: cutName(newName) };
    case SystemMessageEvent.ChangedChannelEvent:
      return { event, newName: cutName(newName) };
    default:
      return { event };
  }
}
