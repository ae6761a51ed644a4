/*
 * Checks what arrives on the socket and turns it into changes of the chat's models.
 * handlePublication goes in a fixed order: readPublication checks name and payload, stale
 * publications end there, poll events go to handlePollPublication, and the rest go to their entry
 * in handlers. New messages are not added at once but wait in the socket's queue, so handlers that
 * remove messages have to get that queue applied first, or a message could show up after its own
 * deletion. Nothing here waits for handlers that make requests.
 */
import { readFromOthers } from '#shared/schemas.ts';
import { joinChannel } from '../api/channels.ts';
import { getPinnedMessages } from '../api/messages.ts';
import { ChatEvent, type ChatLanguage } from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { ChannelSettings, MessageRecord, UserRecord } from '../models/records.ts';
import type { Root } from '../models/Root.ts';
import { syncPublicChannelsPolls } from '../polls/syncPolls.ts';
import { publicationSchemas } from './publicationSchemas.ts';
import { handlePollPublication, isPollEvent, logPollEvent } from './pollPublications.ts';

/**
 * Event names as the back end sends them. A name takes effect only if it is also a key of
 * publicationSchemas and has a handler here or among the poll events.
 */
export const SocketEvent = {
  Message: 'message',
  DirectMessage: 'direct-message',
  SystemMessage: 'system:message',
  NewPublic: 'new-public',
  NewChannelUser: 'new-channel-user',
  NewDirect: 'new-direct',
  TriggerDirectUiRedirect: 'trigger-direct-ui-redirect',
  PollStart: 'poll-start',
  PollStop: 'poll-stop',
  PollVoteOpenEnded: 'poll-vote-open-ended',
  PollVotesUpdate: 'poll-votes-update',
  UserUpdateProfile: 'user-update-profile',
  MessagePinned: 'message-pinned',
  DeleteMessages: 'delete-messages',
  CleanChannelMessages: 'clean-channel-messages',
  UserConnected: 'user-connected',
  UserMuted: 'user-muted',
  UserUnmuted: 'user-unmuted',
  UpdateChannelSettings: 'user-update-channel-settings',
} as const;

/**
 * The payload's shape depends on the event, hence any; after readPublication it is what the
 * event's schema returned.
 */
export interface Publication {
  channel: string;
  data: { event: string; payload: any };
  /** It came on a connection that no longer counts. */
  isStale: boolean;
}

/** Applies what the back end tells to the models. */
export function handlePublication(root: Root, received: Publication) {
  // Comes before the check for staleness, so the log entry for a stale poll event also draws on a
  // checked payload.
  const publication = readPublication(received);
  if (!publication) return;
  const { event, payload } = publication.data;
  if (publication.isStale) {
    if (isPollEvent(event)) logPollEvent(root, publication, 'ignored', 'stale_socket');
    return;
  }
  chatLogger.debug('Rececived new centrifuge publication', { event, channel: publication.channel, ...idsOf(payload) });
  // Poll events have no entry in the handlers below, where the optional call would pass over them
  // without a word.
  if (isPollEvent(event)) handlePollPublication(root, publication);
  else handlers[event]?.(root, payload);
}

/** Null for what the chat doesn't know and for what makes no sense. */
function readPublication(publication: Publication): Publication | null {
  // Nothing is known of data yet. With the empty object, a null ends at the type check below
  // instead of throwing here.
  const { event, payload } = (publication.data ?? {}) as Partial<Publication['data']>;
  // Only own keys count, so an event called "constructor" is not mistaken for a known one.
  if (typeof event !== 'string' || !Object.hasOwn(publicationSchemas, event)) return null;
  const read = readFromOthers(`chat: ${event}`, publicationSchemas[event]!, payload);
  // The checked payload replaces the raw one for all that follows. A payload that failed the check
  // gives a falsy read, which is returned as it is.
  return read && { ...publication, data: { event, payload: read } };
}

/** All of a payload that may stand in a log: no text, no answer, no name. */
const idsOf = (payload: any) => ({
  channelId: payload?.channelId,
  messageId: payload?.message?.id,
  pollId: payload?.pollId,
  id: payload?.id,
});

interface MessagePayload {
  channelId: string | number;
  message: MessageRecord;
}

interface ProfilePayload {
  userId: string | number;
  displayName?: string;
  avatarUrl?: string | null;
  lang?: ChatLanguage;
  role?: string;
}

const channelOf = (root: Root, id: string | number) => root.chat.channels.get(String(id));
/**
 * Takes the total at the moment of the call, so it belongs after the change to the models.
 */
const reportUnread = (root: Root) => root.chat.sendUnreadMsgCount(root.totalUnreadMsgsCount);

/**
 * The chunk is grouped in a Map, where 5 and "5" would be two different channels; as strings they
 * are one.
 */
const queueMessage = (root: Root, { channelId, message }: MessagePayload) =>
  root.socket.queueMessage({ channelId: String(channelId), message });

/** What happens with an event; with any other one nothing does. */
const handlers: Record<string, (root: Root, payload: any) => unknown> = {
  [SocketEvent.Message]: queueMessage,
  [SocketEvent.SystemMessage]: queueMessage,

  /** The first message of a conversation brings the conversation with it. */
  [SocketEvent.DirectMessage]: async (root, payload: MessagePayload) => {
    // A new start of the chat makes a new socket store. Comparing the two after the join keeps a
    // message of the old start out of the new queue.
    const { socket } = root;
    try {
      // Has to finish before the message is queued: without its channel, the chunk would log the
      // message as ignored unless another join was in flight.
      await joinChannel(root, payload.channelId, { messages: [payload.message] });
    } catch {
      // Without the channel the message has no place to go, so it is not queued either.
      return;
    }
    if (root.socket === socket) queueMessage(root, payload);
  },

  /** Somebody began a direct conversation outside the chat, in the tab that this chat belongs to. */
  [SocketEvent.TriggerDirectUiRedirect]: (
    root,
    { tabId, id, messages, users }: { tabId: string; id: number; messages: MessageRecord[]; users: UserRecord[] },
  ) => {
    if (tabId === root.chat.tabId) void root.begunTalk.join(String(id), { messages, users });
  },

  [SocketEvent.UserUpdateProfile]: (root, profile: ProfilePayload) => {
    updateOwnProfile(root, profile);
    root.chat.updateUser(profile);
  },

  // The event names the channel but not the message, so the pinned ones are requested anew.
  [SocketEvent.MessagePinned]: (root, { channelId }) => getPinnedMessages(root, String(channelId)),

  [SocketEvent.DeleteMessages]: (root, { channelId, ids }) => {
    try {
      const channel = channelOf(root, channelId);
      // What is meant may still wait to be shown. Only then: the list would move under the reader if rows came below at
      // the moment when one goes above.
      if (ids.some((id: string | number) => !channel?.messages.has(String(id)))) root.socket.applyQueuedMessages();
      // With message 3 in the channel and 4 still waiting, the ids 3 and 4 cause the queue to be
      // applied first, and then both can go. If all of them are in the channel already, the queue
      // is left alone.
      channel?.deleteMessages(ids);
      reportUnread(root);
    } catch (error) {
      chatLogger.error('Failed to delete messages', { case: 'onMessagesDelete', error });
    }
  },
  [SocketEvent.CleanChannelMessages]: (root, { channelId }) => {
    // Needs no look at ids, unlike a deletion: whatever is waiting has to go with the rest.
    root.socket.applyQueuedMessages();
    channelOf(root, channelId)?.cleanAllMessages();
    reportUnread(root);
  },

  [SocketEvent.UserConnected]: (root, { user }: { user: UserRecord }) => root.chat.addUsers([user]),
  [SocketEvent.UserMuted]: (root, { userId }) => root.chat.mute(userId),
  [SocketEvent.UserUnmuted]: (root, { userId }) => root.chat.unmute(userId),

  [SocketEvent.UpdateChannelSettings]: (
    root,
    { channelId, settings }: { channelId: string | number; settings: ChannelSettings },
  ) => {
    channelOf(root, channelId)?.setSettings(settings);
    emitChatEvent(ChatEvent.ChatChannelSettingsUpdated);
  },
};

/**
 * Profiles of other people end at the comparison of ids. Language and role are independent of each
 * other, and a profile that lacks one leaves it as it was.
 */
function updateOwnProfile(root: Root, { userId, lang, role }: ProfilePayload) {
  const { me } = root.auth;
  if (me?.id !== String(userId)) return;
  if (lang) root.ui.setLang(lang);
  if (!role) return;
  // Compared before setMe puts the new role in place; afterwards the two could no longer be told
  // apart. A repeated role sets the person again but starts no sync of polls.
  const isNew = role !== me.role;
  root.auth.setMe({ id: me.id, displayName: me.displayName, username: me.username, avatarUrl: me.avatarUrl, role });
  if (isNew) void syncPublicChannelsPolls(root, 'role_updated');
}
