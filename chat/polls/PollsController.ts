/*
 * Lets the client work the polls of the chat in both directions. Calls go out through the
 * functions of pollRequests.ts, and their failures come back as null, false or undefined instead
 * of rejections. Bus events about polls come in through the subscribed handlers and are passed to
 * a single set of callbacks. Nothing about the channel is stored here: it is read from the root at
 * each call, so the answers follow the room. An instance listens from its construction until
 * `dispose()`, and events that arrive before `setCallbacks()` are dropped.
 */
import { type BusEvent, eventBus, subscribe } from '#modules/Bus/eventBus.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { Poll } from '../models/Poll.ts';
import type { Root } from '../models/Root.ts';
import type { PollDto, PollFields, PollOpenEndedVotePayload, PollVotesUpdatePayload } from './pollRecords.ts';
import {
  deletePoll,
  getPollById,
  getPollListForChannel,
  joinPoll,
  readCurrentPolls,
  requestPollCreate,
  requestPollStop,
  requestPollUpdate,
  requestPollVote,
  startPoll,
} from './pollRequests.ts';
import type { PollSyncReason } from './syncPolls.ts';

export interface PollsControllerCallbacks {
  onStartPoll(poll: PollDto): void;
  onStopPoll(poll: PollDto): void;
  onPollResultsUpdate(results: PollResults): void;
  onPollsSynced?(reason: PollSyncReason): void;
}

export interface PollResults {
  vote: PollVotesUpdatePayload | PollOpenEndedVotePayload;
  /** Nothing when the channel asks nothing at the moment. */
  poll?: Poll;
}

/** The signed-in chat user. */
export interface ChatUserInfo {
  id: string;
  displayName: string;
  username: string;
  avatarUrl: string | null;
  role: string;
}

/** The polls of the room's channel, for the client. What fails is logged and answers null or false, unless said. */
export class PollsController {
  private readonly root: Root;
  private callbacks: PollsControllerCallbacks | null = null;

  constructor({ root }: { root: Root }) {
    this.root = root;
    eventBus.register(this);
  }

  /**
   * Replaces the set given before: there is one listener, not a list of them.
   */
  setCallbacks(callbacks: PollsControllerCallbacks) {
    this.callbacks = callbacks;
  }

  /**
   * With the callbacks cleared first, a handler that still runs finds null and does nothing.
   */
  dispose() {
    this.callbacks = null;
    eventBus.unregister(this);
  }

  /** The room's channel, which has the polls. None while the chat starts: then nothing can be asked. Observable. */
  get channelId(): string | undefined {
    return this.root.roomChannel?.id;
  }

  /** Templates and runs. */
  async getPolls(): Promise<PollDto[] | null> {
    const channelId = this.roomChannelId('getPolls()');
    // No channel and a failed request both end as null, but a channel without polls gives `[]`,
    // because an empty array is truthy and passes the `||`.
    return (channelId && (await getPollListForChannel(channelId))) || null;
  }

  async getPoll(pollId: string | number): Promise<PollDto | null> {
    return (await getPollById(pollId)) ?? null;
  }

  /** Null when none runs; nothing when that can't be known, as while the chat begins anew. */
  async getCurrentPoll(): Promise<PollDto | null | undefined> {
    const channelId = this.roomChannelId('getCurrentPoll()');
    if (!channelId) return undefined;
    const polls = await this.attempt('get current poll', { case: 'getCurrentPoll' }, () =>
      readCurrentPolls({ channelId, includeAnswered: true }),
    );
    // `attempt` keeps an empty list, so `[]` becomes null here (none runs), while its null for a
    // failure becomes undefined (not known). Merging the two would make a failed request look like
    // the end of a poll.
    return polls ? (polls[0] ?? null) : undefined;
  }

  getChatUserInfo(): ChatUserInfo | null {
    const { me } = this.root.auth;
    if (!me) return null;
    const { id, displayName, username, avatarUrl, role } = me;
    // A plain copy of five fields: it doesn't follow later changes of the user.
    return { id, displayName, username, avatarUrl, role };
  }

  async createPoll(fields: PollFields): Promise<PollDto | null> {
    const channelId = this.roomChannelId('createPoll()');
    if (!channelId) return null;
    return this.attempt('create poll', { case: 'createPoll' }, () => requestPollCreate(fields, channelId));
  }

  async updatePoll(poll: PollDto): Promise<PollDto | null> {
    // The poll names its own channel, which need not be the room's, so this works without a room
    // channel too.
    const { channelId } = poll;
    if (!channelId) {
      chatLogger.warn('PollsController: No poll channel', { case: 'updatePoll()' });
      return null;
    }
    return this.attempt('update poll', { case: 'updatePoll' }, () => requestPollUpdate(poll, channelId));
  }

  joinPoll(pollId: string | number): Promise<boolean> {
    return joinPoll(pollId);
  }

  /** Answers the new run. */
  async startPoll(pollId: string | number): Promise<PollDto | null> {
    // The bare name is the imported function, not this method. A failed request has been logged
    // there before it rejects, hence the silent catch.
    return (await startPoll(pollId).catch(() => null)) || null;
  }

  async stopPoll(pollId: string | number): Promise<PollDto | null> {
    return (await requestPollStop(pollId).catch(() => null)) || null;
  }

  deletePoll(pollId: string | number): Promise<boolean> {
    return deletePoll(pollId);
  }

  sendAnswer(optionIds: (string | number)[]): Promise<boolean> {
    // Shares its way with `sendFreeAnswer`: whether the values travel as ids or as text depends on
    // the poll's `isOpenEnded`, not on which of the two was called.
    return this.sendPollAnswer(optionIds);
  }

  sendFreeAnswer(answer: string): Promise<boolean> {
    return this.sendPollAnswer([answer]);
  }

  @subscribe('chat.poll.start')
  handlePollStart({ payload }: BusEvent<'chat.poll.start'>) {
    this.callbacks?.onStartPoll(payload);
  }

  @subscribe('chat.poll.stop')
  handlePollStop({ payload }: BusEvent<'chat.poll.stop'>) {
    this.callbacks?.onStopPoll(payload);
  }

  @subscribe('chat.poll.votesUpdate')
  handleVotesUpdate({ payload }: BusEvent<'chat.poll.votesUpdate'>) {
    this.callbacks?.onPollResultsUpdate(payload);
  }

  @subscribe('chat.poll.currentSynced')
  handlePollsSynced({ payload }: BusEvent<'chat.poll.currentSynced'>) {
    this.callbacks?.onPollsSynced?.(payload.reason);
  }

  /** Answers the poll that the channel asks now. */
  private async sendPollAnswer(answers: (string | number)[]): Promise<boolean> {
    const poll = this.root.roomChannel?.getActivePoll;
    if (!poll) {
      chatLogger.warn('PollsController: No active poll', { case: 'sendPollAnswer()' });
      return false;
    }
    const context = { case: 'sendPollAnswer', pollId: poll.id, answersCount: answers.length };
    const sent = await this.attempt('send answer', context, async () => {
      await requestPollVote(poll, answers);
      // The new counts that the vote answers are not used. A plain true tells success from the
      // null that `attempt` gives for a failure.
      return true;
    });
    return sent ?? false;
  }

  private roomChannelId(name: string) {
    const id = this.channelId;
    // Only warns: callers must still handle the undefined themselves.
    if (!id) chatLogger.warn('PollsController: No current channel', { case: name });
    return id;
  }

  private async attempt<Result>(
    what: string,
    context: Record<string, unknown>,
    run: () => Promise<Result | undefined>,
  ): Promise<Result | null> {
    try {
      // The `await` has to stand inside the `try`, or a rejection would pass the `catch` by. The
      // `||` makes null of any falsy result, so `run` must not answer a false, 0 or empty text
      // that means something.
      return (await run()) || null;
    } catch (error) {
      chatLogger.error(`PollsController: Failed to ${what}`, { ...context, error });
      return null;
    }
  }
}
