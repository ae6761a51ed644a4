import { matchPath } from 'react-router';
import { ChatBusEvent, HostBusEvent } from '#chat/boundary.ts';
import { AppRoute } from '#shared/routes.ts';

// What a page and the window with its chat say to each other.

export const ChatPopupTopic = {
  /** `true` once the chat works there. */
  chatPopupWindowIsReady: 'chatPopupWindowIsReady',
  /** Asks for the access token of the page, which may have no cookie that holds it; for the one after `{ refused }`. */
  chatPopupAuthRequest: 'chatPopupAuthRequest',
  /** The person has read the room's messages there, or those of the channel that `{ channelId }` names. */
  chatResetUnreadMsgCount: ChatBusEvent.ResetUnreadMsgCount,
} as const;

export const ChatOpenerTopic = {
  /** `{ accessToken }`, which may be null. */
  chatSetAuthToken: 'chatSetAuthToken',
  /** How the viewer joined the event. */
  chatSetEventJoinInfo: 'chatSetEventJoinInfo',
  /** Where the player of the event stands, in milliseconds since the epoch. */
  chatSetEventSetTime: 'chatSetSetTime',
  /** How it goes with a talk of two that somebody begins on the page. */
  chatDirectChat: HostBusEvent.DirectChat,
} as const;

export interface WindowMessage {
  topic: string;
  payload?: unknown;
}

/** Hears messages of one window, as long as it shows a page of ours. Answers what ends it. */
export function listenToWindow(sender: Window, onMessage: (message: WindowMessage) => void): () => void {
  const listener = ({ source, origin, data }: MessageEvent<WindowMessage | null>) => {
    if (source === sender && origin === location.origin && typeof data?.topic === 'string') onMessage(data);
  };
  window.addEventListener('message', listener);
  return () => window.removeEventListener('message', listener);
}

export function postToOpener(message: WindowMessage) {
  (window.opener as Window | null)?.postMessage(message, location.origin);
}

/** Whether this page is the window of a chat. */
export const isChatPopup = () => isEventChatPopup() || isRoomChatPopup();

export const isRoomChatPopup = () => !isEventChatPopup() && isAt(AppRoute.ChatPopup);

const isEventChatPopup = () => isAt(AppRoute.ChatEventPopup) || isAt(AppRoute.ChatPlaybackPreviewPopup);

const isAt = (route: AppRoute) => Boolean(matchPath(route, location.pathname));

const TOKEN_WAIT_MS = 1000;
/** The page has to get it first. */
const NEXT_TOKEN_WAIT_MS = 10_000;

/**
 * The access token of the page that opened this window, or the one that follows a refused token. Null when that page
 * needs none, or does not answer.
 */
export function askOpenerForAccessToken(refused?: string): Promise<string | null> {
  const opener = window.opener as Window | null;
  if (!opener || opener.closed) return Promise.resolve(null);
  return new Promise((resolve) => {
    const end = (accessToken: string | null) => {
      clearTimeout(timer);
      stopListening();
      resolve(accessToken);
    };
    const timer = setTimeout(() => end(null), refused ? NEXT_TOKEN_WAIT_MS : TOKEN_WAIT_MS);
    const stopListening = listenToWindow(opener, ({ topic, payload }) => {
      if (topic !== ChatOpenerTopic.chatSetAuthToken) return;
      end((payload as { accessToken?: string | null } | undefined)?.accessToken ?? null);
    });
    postToOpener({ topic: ChatPopupTopic.chatPopupAuthRequest, payload: { refused } });
  });
}
