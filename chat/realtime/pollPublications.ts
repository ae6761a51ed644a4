/*
 * Carries out the poll events of the socket. handlePollPublication picks the event's entry in
 * handlers, finds the channel and runs the entry's apply, which changes the model first and posts
 * to the bus second, so that listeners meet the new state. Starts and stops are logged when
 * received and when applied, votes only when they are ignored.
 */
import { eventBus } from '#modules/Bus/eventBus.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { Channel } from '../models/Channel.ts';
import type { Root } from '../models/Root.ts';
import type { PollDto, PollOpenEndedVotePayload, PollVotesUpdatePayload } from '../polls/pollRecords.ts';
import type { Publication } from './publications.ts';
import { isModeratorsSocketChannel } from './socketChannels.ts';

/**
 * Applies a poll event to its channel and tells of it on the application's bus, where the polls controller listens for
 * the client.
 */
export function handlePollPublication(root: Root, publication: Publication) {
  const { event, payload } = publication.data;
  // The assertion relies on the caller having asked isPollEvent first; for a name without an entry
  // the destructuring would throw.
  const { apply, failure, name } = handlers[event]!;
  const isVote = event === 'poll-votes-update' || event === 'poll-vote-open-ended';
  if (!isVote) logPollEvent(root, publication, 'received');

  // Leaves two entries in the log, an info with the result and an error. A poll-start for an
  // unknown channel gives "Failed to start poll, no channel".
  const ignore = (result: 'missing_channel' | 'missing_poll', what: string) => {
    logPollEvent(root, publication, 'ignored', result);
    chatLogger.error(`Failed to ${failure}, no ${what}`, { case: name });
  };
  // Channels are kept under string ids, while the payload's may be a number: 12 is looked up as
  // "12".
  const channel = root.chat.channels.get(String(payload.channelId));
  if (!channel) {
    // Moderators hear of votes in all rooms of an event.
    if (isVote && isModeratorsSocketChannel(publication.channel)) return;
    return ignore('missing_channel', 'channel');
  }
  // A false from apply comes before it has changed or posted anything, so nothing has to be
  // undone.
  if (!apply(channel, payload)) return ignore('missing_poll', 'poll');
  if (!isVote) logPollEvent(root, publication, 'applied', 'applied');
}

interface Handler {
  /** False when the channel does not hold the poll. */
  apply: (channel: Channel, payload: any) => boolean;
  /** "Failed to …, no channel" */
  failure: string;
  /** The name of the operation in the log. */
  name: string;
}

/**
 * The keys also decide, through isPollEvent, which publications come here instead of going to the
 * general handlers. A new event needs an entry in publicationSchemas too, or it is dropped before
 * it gets this far.
 */
const handlers: Record<string, Handler> = {
  'poll-start': {
    failure: 'start poll',
    name: 'onPollStart',
    apply(channel, poll: PollDto) {
      // The answer to the request that started it may have come first.
      channel.startPoll(channel.upsertPoll(poll));
      eventBus.post('chat.poll.start', poll);
      return true;
    },
  },
  'poll-stop': {
    failure: 'stop poll',
    name: 'onPollStop',
    apply(channel, poll: PollDto) {
      channel.applyPollStopped(poll);
      eventBus.post('chat.poll.stop', poll);
      return true;
    },
  },
  'poll-votes-update': {
    failure: 'update votes',
    name: 'onPollVotesUpdate',
    apply(channel, vote: PollVotesUpdatePayload) {
      channel.updateVotesCounter(vote.pollId, vote.options, vote.timestamp);
      eventBus.post('chat.poll.votesUpdate', { vote, poll: channel.getActivePoll });
      return true;
    },
  },
  'poll-vote-open-ended': {
    failure: 'update votes',
    name: 'onPollVoteOpenEnded',
    apply(channel, vote: PollOpenEndedVotePayload) {
      const poll = channel.findPollById(String(vote.pollId));
      if (!poll) return false;
      // This id is the vote's own; the poll's is in pollId.
      const { id, answer, user } = vote;
      poll.addVote({ id, answer, user });
      eventBus.post('chat.poll.votesUpdate', { vote, poll });
      return true;
    },
  },
};

/**
 * The operator also finds inherited names such as toString, so this relies on readPublication
 * having let through only the names in publicationSchemas.
 */
export const isPollEvent = (event: string) => event in handlers;

/**
 * Votes name their poll in pollId, while the payload of a start or stop is the poll itself, so
 * there its id is used. The order matters: in an open answer id is that of the vote.
 */
export function logPollEvent(
  root: Root,
  { channel: socketChannel, data: { event, payload } }: Publication,
  phase: 'received' | 'applied' | 'ignored',
  result?: 'applied' | 'stale_socket' | 'missing_channel' | 'missing_poll',
) {
  chatLogger.info('Chat poll socket event', {
    case: 'chat.poll.socket_event',
    event,
    phase,
    result,
    channelId: payload.channelId,
    pollId: payload.pollId ?? payload.id,
    templateId: payload.templateId,
    socketChannel,
    transport: root.socket.transport,
    ...root.chat.joinObserver.getScope(),
  });
}
