import { action, computed, observable, observableRef } from 'mobx';
import { createContext, useContext } from 'react';
import type { ChannelState, JoinScope } from '../boundary.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { PollsController } from '../polls/PollsController.ts';
import { SocketStore } from '../realtime/SocketStore.ts';
import { BegunTalk } from '../users/BegunTalk.ts';
import { ChannelMemory } from './ChannelMemory.ts';
import { Chat } from './Chat.ts';
import { ChatAppSettings } from './ChatAppSettings.ts';
import { ChatAuth } from './ChatAuth.ts';
import { ChannelType } from './records.ts';
import { UI } from './UI.ts';

/**
 * Everything that the chat knows. One of it lives as long as the page; with every start of the chat its parts are new.
 */
export class Root {
  @observableRef accessor settings = new ChatAppSettings();
  @observableRef accessor ui = new UI();
  @observableRef accessor auth = new ChatAuth(this);
  @observableRef accessor chat = new Chat(this);
  @observableRef accessor socket = new SocketStore(this);
  /** Every flip starts the chat again. */
  @observable accessor toggleReset = false;
  /** The client shows the polls itself. */
  @observable accessor hasHostPollsUI = false;
  /** Nothing is news that was written before this page had its first chat, in ms by the clock of the back end. */
  historyEnd = Infinity;
  /** The conversation of two that was on the screen when the chat began anew. */
  interruptedTalkId: string | null = null;
  readonly begunTalk = new BegunTalk(this);
  /** The one that the client has. */
  pollsController: PollsController | null = null;

  /** Grows with every scheduled reset of the page, and each waits as many seconds. */
  private resetCounter = 0;
  private joinGeneration = 0;
  private activeJoinScope: JoinScope | null = null;
  private pendingJoinReset: { scope: JoinScope; timer: ReturnType<typeof setTimeout> } | null = null;
  private stopParts = () => {};
  private readonly memories = new Map<string, ChannelMemory>();

  /** The channel on the screen. */
  @computed get currentChannel() {
    return this.chat.channels.get(this.ui.params.id ?? '');
  }

  /** The conversation of two on the screen; also one that is still being joined, when nothing but the route names it. */
  get openTalkId(): string | null {
    const id = this.ui.route.split('/')[1];
    const channel = this.chat.channels.get(id ?? '');
    return id && (!channel || channel.type === ChannelType.Direct) ? id : null;
  }

  /** The first channel of the room or of its main room. */
  @computed get initialChannel() {
    const { channelId, parentChannelId } = this.ui;
    return this.chat.channelsList.find(({ externalId }) => externalId === channelId || externalId === parentChannelId);
  }

  /** The room's own channel, else its main room's. */
  @computed get roomChannel() {
    const byExternalId = (wanted: string) => this.chat.channelsList.find(({ externalId }) => externalId === wanted);
    return byExternalId(this.ui.channelId) ?? byExternalId(this.ui.parentChannelId);
  }

  @computed get totalUnreadMsgsCount() {
    return this.chat.channelsList.reduce((sum, { unreadMessagesCount }) => sum + unreadMessagesCount, 0);
  }

  /** For the client. */
  get channelState(): ChannelState {
    const { initialChannel, isJoinInFlight, socket, auth } = this;
    const isReachable = !isJoinInFlight && !socket.isLineLost;
    return {
      settings: isReachable && initialChannel ? { ...initialChannel.settings } : undefined,
      isModerator: auth.isModerator,
    };
  }

  /** What the signed-in user has left in a channel. It lives as long as the page. */
  memoryOf(channelId: string): ChannelMemory {
    const key = `${this.auth.me?.id}/${channelId}`;
    const known = this.memories.get(key) ?? new ChannelMemory(this, channelId);
    this.memories.set(key, known);
    return known;
  }

  /** Everything that was to be had has come. */
  endHistory() {
    if (this.historyEnd < Infinity) return;
    const messages = this.chat.channelsList.flatMap(({ sortedMessages }) => sortedMessages);
    this.historyEnd = messages.reduce((latest, { time }) => Math.max(latest, time), 0);
  }

  createJoinScope(chatJoinAttemptId: string | undefined): JoinScope {
    this.joinGeneration += 1;
    return { chatJoinAttemptId, joinGeneration: this.joinGeneration };
  }

  @action beginJoinAttempt(scope: JoinScope) {
    this.clearPendingJoinReset();
    this.activeJoinScope = scope;
    this.chat.joinObserver.setScope(scope);
  }

  @action completeJoinAttempt(scope: JoinScope) {
    if (!this.isActiveJoinAttempt(scope)) return;
    this.clearPendingJoinReset();
    this.activeJoinScope = null;
  }

  /** Whoever waits for something on behalf of a join asks this afterwards, and drops the result of an older one. */
  isActiveJoinAttempt(scope: JoinScope | null) {
    return isSameScope(scope, this.activeJoinScope);
  }

  get isJoinInFlight() {
    return this.activeJoinScope !== null;
  }

  /** None once the join is complete. */
  get currentJoinScope() {
    return this.activeJoinScope;
  }

  /** Starts the chat again after a failed join: at once for the first time, a second later with each further time. */
  @action scheduleJoinReset(scope: JoinScope) {
    if (!this.isActiveJoinAttempt(scope) || isSameScope(scope, this.pendingJoinReset?.scope ?? null)) return;
    const delay = this.resetCounter * 1000;
    this.resetCounter += 1;
    this.chat.joinObserver.resetScheduled(delay, this.resetCounter);
    chatLogger.info(`Scheduling chat reset in ${delay}ms`);
    this.clearPendingJoinReset();
    const timer = setTimeout(() => {
      if (!this.isActiveJoinAttempt(scope)) return;
      this.pendingJoinReset = null;
      this.reset();
    }, delay);
    this.pendingJoinReset = { scope, timer };
  }

  clearPendingJoinReset() {
    clearTimeout(this.pendingJoinReset?.timer);
    this.pendingJoinReset = null;
  }

  @action reset() {
    this.toggleReset = !this.toggleReset;
  }

  /** Nothing comes in any more. What came so far stays until the next start. */
  @action leave() {
    this.clearPendingJoinReset();
    this.activeJoinScope = null;
    this.stopParts();
    this.socket.dispose();
  }

  /** Throws everything away and begins with new, empty parts. */
  @action init() {
    chatLogger.info('Chat initialization. Resetting stores');
    this.clearPendingJoinReset();
    this.activeJoinScope = null;
    this.hasHostPollsUI = false;
    this.stopParts();
    this.begunTalk.leavePlace();
    // A start that failed had no screen yet.
    if (this.ui.route) this.interruptedTalkId = this.openTalkId;
    this.chat.dispose();
    this.socket.dispose();

    this.settings = new ChatAppSettings();
    this.ui = new UI();
    this.auth = new ChatAuth(this);
    this.chat = new Chat(this);
    this.socket = new SocketStore(this);
    const stops = [this.chat.startFetching(), this.socket.startMessageProcessing(), this.ui.followDays()];
    this.stopParts = () => stops.forEach((stop) => stop());
  }
}

function isSameScope(a: JoinScope | null, b: JoinScope | null) {
  return (
    a !== null && b !== null && a.chatJoinAttemptId === b.chatJoinAttemptId && a.joinGeneration === b.joinGeneration
  );
}

/** The chat of this page. */
export const chatRoot = new Root();

const RootContext = createContext(chatRoot);

export const useChatRoot = () => useContext(RootContext);
