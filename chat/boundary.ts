import type { ReactNode } from 'react';
import type { ChannelSettings } from './models/records.ts';
import { PlainEmitter } from './PlainEmitter.ts';
import type { PollsController } from './polls/PollsController.ts';

export type { ChatBusPayloads } from './busPayloads.ts';

// Everything that passes between the chat package and the client that shows it. The client loads `ROZivu.tsx` on
// demand and imports nothing but it and this file, which holds types and small things only.

export type { MessageRecord, UserRecord } from './models/records.ts';
export { PlainEmitter } from './PlainEmitter.ts';
export type {
  PollDto,
  PollOpenEndedVotePayload,
  PollOptionDto,
  PollParticipantAnswerDto,
  PollVotesUpdatePayload,
} from './polls/pollRecords.ts';
export type { PollsController, PollsControllerCallbacks } from './polls/PollsController.ts';

/** The properties of the package's entry component. */
export interface ROZivuProps {
  /** The chat is on screen. */
  isVisible?: boolean;
  /** Id of the chat application. */
  appId?: string;
  /** Base address of the chat's REST API. */
  apiUrl?: string;
  /** External id of the channel to open: a room's or an event's. */
  channelId?: string;
  /** External id of the main room's channel, for a breakout room. */
  parentChannelId?: string;
  clientUniqueId?: string;
  userToken?: string;
  onEvent?: (record: ChatEventRecord) => void;
  /** A change restarts the join. */
  debug?: boolean;
  showCloseButton?: boolean;
  showHeader?: boolean;
  showMessageInput?: boolean;
  showOpenInPopupButton?: boolean;
  showPolls?: boolean;
  showImagesPreview?: boolean;
  /** In bytes. */
  previewImageMaxSize?: number;
  chatVisualState?: ChatVisualState;
  theme?: ChatTheme;
  lang?: ChatLanguage;
  hostEventBus?: HostEventBus;
  outerSnackbar?: OuterSnackbar;
  /** Start of the period whose direct conversations are listed. */
  directChatStartDateISOString?: string;
  /** The browser tab that owns this chat: the service opens direct conversations in the chat of a tab. */
  tabId?: string;
  /** The client's join attempt, which join events and logs carry back. */
  chatJoinAttemptId?: string;
  /** Receives a getter that reads the state at the moment it is called. */
  setChannelStateGetter?: (getter: () => ChannelState) => void;
  /** Links whose address matches one of these expressions are reported, not followed. */
  excludedLinkPatterns?: string[];
  /** Receives a new controller with each start of the chat; the one before it is disposed. */
  pollsInitCallback?: (controller: PollsController) => void;
  /** Keeps the package's own poll screens although the client has taken a controller. */
  useLegacyPolls?: boolean;
}

/** The largest file that a message may carry, in bytes: 1 GiB. */
export const maxAttachmentSize = 1024 ** 3;

export type ChatLanguage = 'en' | 'ru';
export type ChatTheme = 'light' | 'dark';

/** What the toggle on a phone or tablet offers: to become larger, to become smaller again, or no toggle at all. */
export type ChatVisualState = 'expand' | 'collapse' | 'hidden';

/** What the package reports through `onEvent`. */
export const ChatEvent = {
  MessageSent: 'MessageSent',
  SendMessageBegin: 'SendMessageBegin',
  SendMessageEnd: 'SendMessageEnd',
  SendMessageError: 'SendMessageError',
  OpenLink: 'OpenLink',
  ChatLoaded: 'ChatLoaded',
  ChatClose: 'ChatClose',
  ChatExpand: 'ChatExpand',
  OpenInPopup: 'OpenInPopup',
  ChatLog: 'ChatLog',
  ChatError: 'ChatError',
  ChatInitError: 'ChatInitError',
  ChatIsReady: 'ChatIsReady',
  ChatJoinCompleted: 'ChatJoinCompleted',
  ChatChannelSettingsUpdated: 'ChatChannelSettingsUpdated',
  /** Stays inside the package. */
  WatchMessage: 'WatchMessage',
  /** A talk that somebody began in the client's list of people can't be shown. */
  DirectChatFailed: 'DirectChatFailed',
  /** The client's own: it posts this on the application's event bus when the chat's window closes. */
  PopupChatClosed: 'PopupChatClosed',
} as const;
export type ChatEvent = (typeof ChatEvent)[keyof typeof ChatEvent];

export interface ChatEventData {
  MessageSent: { time: number } | { message?: string };
  SendMessageBegin: { time: number };
  SendMessageEnd: { time: number; withFile?: boolean };
  SendMessageError: { time: number; reason?: 'message_watch_timeout' | 'message_send_failed' };
  OpenLink: { url: string };
  ChatLoaded: undefined;
  ChatClose: undefined;
  ChatExpand: undefined;
  OpenInPopup: undefined;
  ChatLog: { level: ChatLogLevel; message: string; meta: Record<string, unknown> };
  ChatError: { message: string; severity: 'critical'; code: 'unhandled_error'; errorInfo: unknown };
  ChatInitError: ChatJoinError;
  ChatIsReady: JoinScope;
  ChatJoinCompleted: JoinScope;
  ChatChannelSettingsUpdated: undefined;
  /** `callback` is called once the message of the id stands in the list. */
  WatchMessage: { id: string | number; callback: (message: unknown) => void };
  DirectChatFailed: undefined;
  PopupChatClosed: undefined;
}

export type ChatEventRecord = { [Event in ChatEvent]: { event: Event; data?: ChatEventData[Event] } }[ChatEvent];

export type ChatLogLevel = 'debug' | 'info' | 'warn' | 'error';

/** One join of the package: the client's attempt, and the number of the join among all of this page. */
export interface JoinScope {
  chatJoinAttemptId?: string;
  joinGeneration: number;
}

export type ChatJoinStep =
  | 'init_params'
  | 'settings_fetch'
  | 'socket_connect'
  | 'centrifuge_token'
  | 'get_initial'
  | 'join_external'
  | 'chat_runtime'
  | 'socket_subscribe'
  | 'channel_ready'
  | 'reset_scheduled';

export type ChatJoinErrorCode =
  | 'missing_params'
  | 'settings_fetch_failed'
  | 'socket_connect_failed'
  | 'centrifuge_token_failed'
  | 'get_initial_failed'
  | 'join_external_failed'
  | 'unhandled_error';

/** Why a join failed. */
export interface ChatJoinError extends JoinScope {
  step: ChatJoinStep;
  code: ChatJoinErrorCode;
  severity: 'critical' | 'error';
  message: string;
  reason: string;
  /** The cause as a plain record. */
  error?: unknown;
}

/** The plain emitter that the client hands over. */
export type HostEventBus = PlainEmitter<HostEvents>;

export const ChatBusEvent = {
  UpdateUnreadMsgCount: 'chatUpdateUnreadMsgCount',
  ResetUnreadMsgCount: 'chatResetUnreadMsgCount',
  OpenFileSelectMenu: 'chatOpenFileSelectMenu',
  FileAccepted: 'chatFileAccepted',
} as const;

export const HostBusEvent = {
  FileSelected: 'hostFileSelected',
  FileSelectCanceled: 'hostFileSelectCanceled',
  DirectChat: 'hostDirectChat',
} as const;

export interface HostEvents {
  /** To the client: unread messages over all channels, and which channel somebody is reading. */
  chatUpdateUnreadMsgCount: { count: number; readChannelId?: string };
  /** To the package: a channel has been read in another window; the room's, unless one is named. */
  chatResetUnreadMsgCount: { channelId: string } | undefined;
  /** To the client: somebody on a phone or tablet wants to attach a file. */
  chatOpenFileSelectMenu: undefined;
  /** To the client: the file was taken. */
  chatFileAccepted: undefined;
  /** To the package: the page's file input with this id holds the chosen file. */
  hostFileSelected: { fileInputId: string };
  hostFileSelectCanceled: undefined;
  /** To the package: how it goes with a talk that somebody begins in the client's list of people. */
  hostDirectChat: DirectChatNews;
}

export interface DirectChatNews {
  /** Its number: somebody may begin another talk before the answer to the last one. */
  request: number;
  /** The other participant's id. */
  person: string;
  state: 'requested' | 'created' | 'refused';
  /** As the service names it, if it does. */
  channelId?: string | number;
}

/** The client's toasts for what the chat has to say. */
export interface OuterSnackbar {
  snackbarInfo(content: ReactNode): void;
  snackbarWarn(content: ReactNode): void;
  snackbarError(content: ReactNode): void;
  snackbarSuccess(content: ReactNode): void;
  dismissSnackbar(): void;
  chatSnackbarContainer: ReactNode;
}

export interface ChannelState {
  /** Absent until the chat has joined, and while its line is lost: what is to open in it then does not. */
  settings?: Partial<ChannelSettings>;
  isModerator: boolean;
}
