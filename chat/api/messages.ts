import { isAxiosError } from 'axios';
import { runInAction } from 'mobx';
import { path } from '#shared/path.ts';
import { ChatEvent } from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';
import { chatLogger, serializeFailure } from '../ChatLogger.ts';
import type { Message } from '../models/Message.ts';
import type { MessageRecord, PinnedRecord } from '../models/records.ts';
import type { Root } from '../models/Root.ts';
import { chatHttp, deleteRequest, readRequest, writeRequest } from './ChatHttp.ts';
import { fireAndForget } from './fireAndForget.ts';

type MessageId = string | number;

const refusals = [400, 401, 403, 404];

/**
 * Loads messages from before one, or the newest ones, and answers how many are new: 0 means that there are no older
 * ones, nothing that they are still to be had. `until` loads down to a message.
 */
export async function fetchMessagesBefore(
  root: Root,
  channelId: string,
  before?: MessageId,
  { limit, until }: { limit?: number; until?: MessageId } = {},
): Promise<number | undefined> {
  const context = { case: 'fetchMessagesBefore', channelId, appId: root.auth.appId };
  try {
    const page = await readMessages(channelId, { before, limit, until });
    const channel = root.chat.channels.get(channelId);
    if (!channel) {
      chatLogger.error('Failed to fetch messages, no channel', context);
      return undefined;
    }
    // The message was deleted meanwhile, perhaps with all others.
    if (before !== undefined && !channel.messages.has(String(before))) return undefined;
    return channel.addOlderMessages(page);
  } catch (error) {
    chatLogger.error('Failed to fetch messages', { ...context, error });
    // What is refused once will be refused again.
    const isRefused = isAxiosError(error) && refusals.includes(error.response?.status ?? 0);
    return isRefused ? root.chat.channels.get(channelId)?.addOlderMessages([]) : undefined;
  }
}

/** The largest that the back end gives. */
const fullPage = 100;

/**
 * Brings the end of a channel up to date: what others wrote and what was deleted while nobody here heard of it. `seen` is
 * the last message that came before, if there was one. Answers whether it has worked.
 */
export async function refreshMessages(root: Root, channelId: string, seen: number | undefined): Promise<boolean> {
  const known = [...(root.chat.channels.get(channelId)?.messages.values() ?? [])];
  try {
    const page = await readPage(channelId);
    const numbers = new Set(page.map(({ id }) => Number(id)));
    const oldest = page.length < fullPage ? 0 : Math.min(...numbers);
    if (seen !== undefined && oldest > seen) {
      await fetchMessagesAfter(root, channelId, seen);
      return true;
    }
    runInAction(() => {
      const channel = root.chat.channels.get(channelId);
      // The id of a draft is no number, and a recorded event has messages of its own.
      const isGone = ({ id, isReplayed }: Message) => !isReplayed && Number(id) >= oldest && !numbers.has(Number(id));
      channel?.deleteMessages(known.filter(isGone).map(({ id }) => id));
      channel?.addMessages(page);
    });
    return true;
  } catch (error) {
    const context = { case: 'refreshMessages', channelId, after: seen, error: serializeFailure(error) };
    chatLogger.error('Failed to fetch messages after reconnect', context);
    return false;
  }
}

const readPage = (channelId: string, after?: number) => readMessages(channelId, { after, limit: fullPage });

const readMessages = async (channelId: string, which: object) =>
  (await readRequest<MessageRecord[] | null>(path`channels/${channelId}/messages`, which)) ?? [];

/** Loads everything that came after a message, a page at a time. */
async function fetchMessagesAfter(root: Root, channelId: string, after: number) {
  const page = await readPage(channelId, after);
  const channel = root.chat.channels.get(channelId);
  // The message was deleted meanwhile, perhaps with all others.
  if (!channel?.messages.has(String(after))) return;
  const context = { case: 'fetchMessagesAfter', channelId, after, messagesAdded: channel.addMessages(page) };
  chatLogger.info('Fetched messages after reconnect', context);
  const newest = Math.max(...page.map(({ id }) => Number(id)));
  if (page.length === fullPage && newest > after) await fetchMessagesAfter(root, channelId, newest);
}

/** How long a text may be on its way, in ms: beside an upload on a thin line it takes its time. */
const sendingLimit = 20_000;

/**
 * Sends a text and answers the message, or nothing when it failed. The channel shows it once the back end tells of it. A
 * command to the chat itself is obeyed and goes nowhere.
 */
export async function sendMessage(
  root: Root,
  channelId: string,
  text: string,
  isDirect = false,
): Promise<MessageRecord | 'command' | undefined> {
  if (handleChatCommand(root, text)) return 'command';
  try {
    const address = isDirect ? 'messages/send-direct' : 'messages/send';
    const sent = { data: { channelId, text }, timeout: sendingLimit };
    const message = await chatHttp.send<MessageRecord>('POST', address, sent);
    emitChatEvent(ChatEvent.MessageSent, { time: Date.now() });
    return message;
  } catch (error) {
    const { appId } = root.auth;
    chatLogger.error('Failed to send message', { case: 'sendMessage', error, channelId, appId });
    return undefined;
  }
}

/** Whether the text was a command to the chat itself. */
export function handleChatCommand(root: Root, text: string): boolean {
  if (text !== '/reset') return false;
  root.reset();
  return true;
}

export function deleteMessage(messageId: MessageId) {
  const request = deleteRequest(path`messages/${String(messageId)}`);
  fireAndForget(request, 'Failed to delete message', { case: 'deleteMessage', messageId });
}

/** Empties the current channel. */
export function deleteAllMessage(root: Root) {
  const channelId = root.currentChannel?.id;
  if (!channelId) return;
  const request = deleteRequest(path`messages/channel/${channelId}`);
  fireAndForget(request, 'Failed to delete all messages', { case: 'deleteAllMessage' });
}

export async function getPinnedMessages(root: Root, channelId: string) {
  if (!(await refreshPinnedMessages(root, channelId))) root.chat.channels.get(channelId)?.setPinnedMessages([]);
}

/** Answers whether it has worked. Until then the old ones stay. */
export async function refreshPinnedMessages(root: Root, channelId: string): Promise<boolean> {
  try {
    const pins = await readRequest<PinnedRecord[] | null>(path`messages-pinned/channel/${channelId}`);
    root.chat.channels.get(channelId)?.setPinnedMessages(pins ?? []);
    return true;
  } catch (error) {
    chatLogger.error('Failed to get pinned messages', { case: 'getPinnedMessages', error, channelId });
    return false;
  }
}

export function pinMessage(root: Root, messageId: MessageId) {
  const request = writeRequest('messages-pinned', { channelId: root.currentChannel?.id, messageId });
  fireAndForget(request, 'Failed to pin messages', { case: 'pinMessage', messageId });
}

export function deletePinnedMessage(pinId: MessageId) {
  const request = deleteRequest(path`messages-pinned/${String(pinId)}`);
  fireAndForget(request, 'Failed to delete pinned message', { case: 'deletePinnedMessage', messageId: pinId });
}
