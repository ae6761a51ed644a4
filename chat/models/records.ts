import type { PollDto } from '../polls/pollRecords.ts';

// What the chat's back end answers, as far as the package reads it. Where there is nothing it may write null.

export const ChannelType = { Public: 'public', Private: 'private', Blank: 'blank', Direct: 'direct' } as const;
export type ChannelType = (typeof ChannelType)[keyof typeof ChannelType];

export const MessageType = { User: 'user', System: 'system' } as const;
export type MessageType = (typeof MessageType)[keyof typeof MessageType];

/** Any other role is a plain user's. */
export const ChatUserRole = { Moderator: 'moderator' } as const;

export const SystemMessageEvent = {
  UserJoinedEvent: 'user-joined',
  UserChangedEvent: 'user-changed',
  UserChangedChannelEvent: 'user-changed-channel',
  ChangedChannelEvent: 'changed-channel',
} as const;

export interface UserRecord {
  id: string | number;
  displayName: string;
  username?: string;
  avatarUrl?: string | null;
  role?: string;
  isMuted?: boolean;
  /** Of the signed-in user only. */
  lang?: string;
}

export interface AttachmentRecord {
  url: string;
  name: string;
  size: number;
  mimeType: string;
}

export interface MessageRecord {
  id: string | number;
  /** The id under which its author showed it before the back end had it. */
  randomId?: string | null;
  text: string;
  /** Absent on messages that a replay brings. */
  type?: MessageType;
  createdAt: string;
  userId?: string | number | null;
  meta?: { event?: string; data?: Record<string, unknown> | null } | null;
  attachments?: AttachmentRecord[] | null;
}

export interface ChannelSettings {
  /** 0 is off. */
  slowModeInSecs: number;
  disallowLinks: boolean;
  disallowPreviews: boolean;
  moderatorAttachmentsOnly: boolean;
  moderatorSendsMessagesOnly: boolean;
  moderatorStartsDirectsOnly: boolean;
}

export interface ChannelRecord {
  id: string | number;
  name: string;
  type: ChannelType;
  externalId: string;
  settings?: ChannelSettings;
  messages: MessageRecord[] | null;
  /** Members of a direct conversation. */
  users?: UserRecord[] | null;
  /** Of a public channel. */
  polls?: PollDto[] | null;
}

/** A public channel that the user may join. */
export interface PubRecord {
  id: string | number;
  name: string;
}

export interface PinnedRecord {
  id: string | number;
  channelId: string | number;
  messageId: string | number;
  message: MessageRecord;
}

export interface TransportEndpointRecord {
  transport: 'websocket' | 'http_stream' | 'sse' | 'sockjs' | 'webtransport';
  endpoint: string;
}

/** Settings of the whole chat application. */
export interface AppSettingsRecord {
  createChannelAllowed?: boolean;
  accessUnregisteredUsers?: boolean;
  accessChatGuest?: boolean;
  accessRegister?: boolean;
  displayDirect?: boolean;
  displayUserList?: boolean;
  displayChannelList?: boolean;
  displaySystemMessages?: boolean;
  displayHeader?: boolean;
  displayFooter?: boolean;
  socketUrl: string | null;
  socketTransportEndpoints?: TransportEndpointRecord[];
  socketEmulationEndpoint?: string;
}
