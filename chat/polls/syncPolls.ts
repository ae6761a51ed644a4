/*
 * Reloads a channel's polls from the back end without letting a slow answer overwrite what the
 * socket brought while the request was under way. Both loaders follow one pattern: they note the
 * state with stateOf and the open answers with watchVotes before the request, start over if the
 * state differs afterwards, and otherwise apply the answer through the function from watchVotes,
 * which puts newer open answers back. A failed request is logged in syncChannelPolls, but
 * loadPollList passes it on to its caller.
 */
import { eventBus } from '#modules/Bus/eventBus.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { Channel } from '../models/Channel.ts';
import { ChannelType } from '../models/records.ts';
import type { Root } from '../models/Root.ts';
import { getPollListForChannel, readCurrentPolls } from './pollRequests.ts';
import { watchVotes } from './watchVotes.ts';

export type PollSyncReason =
  | 'manual'
  | 'join_channel'
  | 'socket_connected'
  | 'socket_resubscribed'
  | 'role_updated'
  | 'chat_visible'
  | 'tab_visible';

/** Brings the polls that run in a public channel up to date. A failure changes nothing. */
export async function syncChannelPolls(root: Root, channelId: string, reason: PollSyncReason = 'manual') {
  const channel = root.chat.channels.get(channelId);
  if (channel?.type !== ChannelType.Public) return;
  const place = { channelId, appId: root.auth.appId };
  const before = stateOf(channel);
  // Counts are not part of stateOf, so new votes cause no second request; this time is what later
  // shows that the counts moved on.
  const countedAt = channel.getActivePoll?.updatedAt;
  const keepNewVotes = watchVotes(channel);
  try {
    const polls = await readCurrentPolls({ channelId });
    // One has begun, ended or been answered meanwhile: the answer may be older.
    if (stateOf(channel) !== before) return await syncChannelPolls(root, channelId, reason);
    // Read before syncCurrentPolls takes over the answer. If updatedAt was 5 before the request
    // and is 7 now, the counts of 7 are written again on top of the answer. Without an active poll
    // updatedAt is undefined, and nothing is written.
    const { id, options = [], updatedAt } = channel.getActivePoll ?? {};
    const counts = options.map((option) => ({ id: Number(option.id), votesCount: option.votesCount ?? 0 }));
    keepNewVotes(() => channel.syncCurrentPolls(polls));
    // So may its counts.
    if (updatedAt && updatedAt !== countedAt) channel.updateVotesCounter(Number(id), counts, updatedAt);
    eventBus.post('chat.poll.currentSynced', { reason });

    const context = { case: 'chat.poll.current_sync', reason, pollsCount: polls.length };
    chatLogger.info('Chat polls synced, notifying host', { ...context, hasHostPollsUI: true });
    const activePollId = channel.getActivePoll?.id;
    chatLogger.info('Chat current polls synced', { ...context, result: 'success', ...place, activePollId });
  } catch (error) {
    const context = { case: 'chat.poll.current_sync', result: 'failed', reason, error, ...place };
    chatLogger.error('Failed to sync current polls', context);
  }
}

export async function syncCurrentChannelPolls(root: Root, reason: PollSyncReason = 'manual') {
  if (root.currentChannel) await syncChannelPolls(root, root.currentChannel.id, reason);
}

export async function syncPublicChannelsPolls(root: Root, reason: PollSyncReason = 'socket_connected') {
  const channels = root.chat.channelsList.filter(({ type }) => type === ChannelType.Public);
  // syncChannelPolls catches a failed request itself, so one channel's failure does not cut short
  // the wait for the others.
  await Promise.all(channels.map(({ id }) => syncChannelPolls(root, id, reason)));
}

/** Loads templates and runs. A failure changes nothing. */
export async function loadPollList(channel: Channel): Promise<void> {
  const before = stateOf(channel);
  const keepNewVotes = watchVotes(channel);
  const polls = await getPollListForChannel(channel.id);
  if (!polls) return;
  // One has begun or ended meanwhile: the answer may be older.
  if (stateOf(channel) !== before) return loadPollList(channel);
  keepNewVotes(() => channel.setPollList(polls));
}

/**
 * Equal strings mean that no poll was added, removed, moved or changed in status or isVoted. A
 * poll 7 that starts turns "7 queued false" into "7 in_progress false".
 */
const stateOf = ({ polls }: Channel) => polls.map(({ id, status, isVoted }) => `${id} ${status} ${isVoted}`).join();
