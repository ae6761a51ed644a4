/*
 * Loads, joins and opens channels over REST and writes the answers into the MobX models under
 * `root`. `getInitialData` and `joinChannelByExternalId` belong to a join: they take its scope,
 * drop an answer or an error that comes after that join is over, and report start and outcome to
 * `chat.joinObserver`. The others make no such check. After a request has joined a channel, the
 * socket's token is renewed and the polls are synced without being awaited. Failures are logged
 * and thrown on, except in `refreshChannelSettings`, which answers false.
 */
import { runInAction } from 'mobx';
import { path } from '#shared/path.ts';
import { ChatEvent, type ChatLanguage, type JoinScope } from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';
import { chatLogger } from '../ChatLogger.ts';
import { toChatUser } from '../models/ChatUser.ts';
import type { ChannelRecord, PubRecord, UserRecord } from '../models/records.ts';
import type { Root } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';
import { syncChannelPolls } from '../polls/syncPolls.ts';
import { readRequest, secondWriteRequest, writeRequest } from './ChatHttp.ts';
import { isStale, traceOf } from './scope.ts';

interface InitialData {
  publics: PubRecord[] | null;
  user: UserRecord;
  channels: ChannelRecord[] | null;
}

/** Loads the signed-in user and every channel that they belong to. Fails with the error of a join. */
export async function getInitialData(root: Root, scope: JoinScope | null) {
  const { chat, ui, auth } = root;
  const externalId = ui.channelId;
  const { appId } = auth;
  const startedAt = Date.now();
  chat.joinObserver.getInitialStarted(externalId);
  try {
    const answer = await readInitialData(root, scope);
    // A join that is over ends here without a result: nothing is stored, and the observer hears
    // neither success nor failure.
    if (isStale(root, scope)) return;
    const { user } = answer;
    const channels = answer.channels ?? [];
    // The code after an `await` is no longer inside an action. One batch lets reactions run only
    // when user, channels and language are all in place.
    runInAction(() => {
      chat.addUsers([user]);
      // First of all: what somebody has read and written is known by who they are.
      auth.setMe(user);
      chat.addChannels(channels);
      chat.addPubs(answer.publics ?? []);
      if (user.lang) ui.setLang(user.lang as ChatLanguage);
    });
    chatLogger.info('Inital data received', { externalId, userId: user.id });
    chat.joinObserver.getInitialSucceeded({ startedAt, externalId, channelsCount: channels.length });
  } catch (error) {
    // The failure of an abandoned join is neither logged nor thrown, so a caller sees the same
    // `undefined` as after a success.
    if (isStale(root, scope)) return;
    chatLogger.error('Failed to get initial data', { case: 'getInitialData', error, appId });
    throw chat.joinObserver.getInitialFailed({ startedAt, externalId, appId, error });
  }
}

const readInitialData = (root: Root, scope: JoinScope | null) =>
  readRequest<InitialData>(
    `get-initial?externalId=${encodeURIComponent(root.ui.channelId)}`,
    undefined,
    traceOf(root, scope),
  );

/** Learns what moderators have changed while nobody here heard of it. Answers whether it has worked. */
export async function refreshChannelSettings(root: Root): Promise<boolean> {
  // Remembers which settings object each channel held before the request. The comparison below is
  // by identity: if a channel's `settings` was replaced while the request ran, it differs from the
  // one kept here and the answer for that channel is skipped.
  const known = new Map(root.chat.channelsList.map((channel) => [channel, channel.settings]));
  try {
    // The null scope marks a call outside a join: it carries the runtime trace and would never
    // count as stale.
    const { channels } = await readInitialData(root, null);
    for (const { id, settings } of channels ?? []) {
      const channel = root.chat.channels.get(String(id));
      // What has changed meanwhile is newer than the answer.
      if (channel && settings && channel.settings === known.get(channel)) channel.setSettings(settings);
    }
    emitChatEvent(ChatEvent.ChatChannelSettingsUpdated);
    return true;
  } catch (error) {
    chatLogger.error('Failed to refresh channel settings', { case: 'refreshChannelSettings', error });
    return false;
  }
}

/** Opens the channel of a room or an event, and joins it first where necessary. Fails with the error of a join. */
export async function joinChannelByExternalId(root: Root, externalId: string, scope: JoinScope | null) {
  const { chat, ui } = root;
  const { appId } = root.auth;
  const { joinObserver } = chat;
  const startedAt = Date.now();
  joinObserver.joinExternalStarted(externalId);
  chatLogger.info('Joining to external channel', { externalId });

  // Looks among the channels already held, such as those from `getInitialData`. A hit is opened
  // without a request, and the observer is told that the join was skipped.
  const known = chat.channelsList.find((channel) => channel.externalId === externalId);
  if (known) {
    ui.setRoute(`${ChatRoute.Channels}/${known.id}`);
    void syncChannelPolls(root, known.id);
    chatLogger.info('Joining to external channel skipping, already joined', { externalId });
    return joinObserver.joinExternalSkipped({ startedAt, externalId, channelId: known.id });
  }
  try {
    const address = path`channels/join-external/${externalId}`;
    const record = await writeRequest<ChannelRecord>(address, {}, traceOf(root, scope));
    if (isStale(root, scope)) return;
    const channelId = String(record.id);
    // In one batch the id leaves `pubs`, enters `channels` and becomes the route, so no reaction
    // sees the route point to a channel that isn't there yet.
    runInAction(() => {
      chat.pubs.delete(channelId);
      chat.addChannels([record]);
      ui.setRoute(`${ChatRoute.Channels}/${channelId}`);
    });
    root.socket.renewToken();
    void syncChannelPolls(root, channelId);
    chatLogger.info('Joined to external channel', { externalId });
    joinObserver.joinExternalSucceeded({ startedAt, externalId, channelId });
  } catch (error) {
    if (isStale(root, scope)) return;
    const context = { case: 'joinChannelByExternalId', error, externalId, appId };
    chatLogger.error('Failed to join channel by external id', context);
    throw joinObserver.joinExternalFailed({ startedAt, externalId, appId, error });
  }
}

/** Joins a channel of the chat, unless it is held already. What is known of it beforehand wins over the answer. */
export async function joinChannel(root: Root, channelId: string | number, known: Partial<ChannelRecord> = {}) {
  const { chat } = root;
  const id = String(channelId);
  // Checked before the request to spare it, and again after it: two calls for id 7 may both pass
  // here while neither answer has come, and then only the first to return adds the channel.
  if (chat.channels.has(id)) return;
  try {
    const record = await writeRequest<ChannelRecord>('channels/join', { id });
    runInAction(() => {
      chat.pubs.delete(id);
      // Two events may ask for the same channel at once: what the first one brought must not be thrown away.
      if (!chat.channels.has(id)) chat.addChannels([{ ...record, ...known }]);
    });
    root.socket.renewToken();
    void syncChannelPolls(root, id, 'join_channel');
    chatLogger.info('Joined to channel', { channelId: id });
  } catch (error) {
    const { appId } = root.auth;
    chatLogger.error('Failed to join channel', { case: 'joinChannel', error, channelId: id, appId });
    throw error;
  }
}

/** Loads the direct conversations. */
export async function getDirectsList(root: Root) {
  const { chat, ui } = root;
  try {
    // Without a configured start the period begins now. An empty parent id becomes `undefined`,
    // which axios leaves out of the query.
    const answer = await readRequest<{ channels: ChannelRecord[] | null } | null>('channels/get-directs', {
      dateFrom: chat.directChatStartDateISOString ?? new Date().toISOString(),
      parentChannelExternalId: ui.parentChannelId || undefined,
    });
    runInAction(() => {
      for (const record of answer?.channels ?? []) {
        const known = chat.channels.get(String(record.id));
        // A channel already held keeps its object and gets only its list of users replaced, by an
        // empty one if the record has none. Only unknown channels are added whole.
        if (known) known.setDirectUsersOnly((record.users ?? []).map(toChatUser));
        else chat.addChannels([record]);
      }
    });
  } catch (error) {
    chatLogger.error('Failed to get directs list', { case: 'getDirectsList', error });
    throw error;
  }
}

/** Begins a conversation with somebody. */
export async function createNewDirectChannel(root: Root, user: { id: string }) {
  try {
    const { channel, users } = await secondWriteRequest<{ channel: ChannelRecord; users: UserRecord[] | null }>(
      'channels/direct',
      { parentChannelExternalId: root.ui.parentChannelId, userId: Number(user.id) },
    );
    root.socket.renewToken();
    // Awaited, so that the models have taken in the fresh list before the caller gets the new
    // channel. If this load fails, the whole call fails, although the back end has already
    // answered with the channel.
    await getDirectsList(root);
    return { channel, users };
  } catch (error) {
    const context = { case: 'createNewDirectChannel', error, chatWithUserId: user.id };
    chatLogger.error('Failed to create direct channel', context);
    throw error;
  }
}
