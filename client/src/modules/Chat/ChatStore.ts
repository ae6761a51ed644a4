import { action, computed, observable, runInAction } from 'mobx';
import {
  ChatBusEvent,
  type ChannelState,
  type ChatEventRecord,
  type ChatVisualState,
  type DirectChatNews,
  HostBusEvent,
  type HostEvents,
} from '#chat/boundary.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { AuthStore } from '../Auth/AuthStore.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { type LogContext, logger } from '../Telemetry/logger.ts';
import type { Metrics } from '../Telemetry/Metrics.ts';
import { rum, RumMeasurementId, RumReason } from '../Telemetry/rum.ts';
import type { UserStore } from '../User/UserStore.ts';
import { ChatJoinAttemptTracker, type ChatJoinHandlers, reportStage, toErrorReason } from './ChatJoinAttemptTracker.ts';
import { ChatPopupWindow } from './ChatPopupWindow.ts';
import { ChatOpenerTopic, ChatPopupTopic, isChatPopup, postToOpener } from './chatWindows.ts';
import { handleChatEvent } from './handleChatEvent.ts';
import { hostEventBus } from './hostEventBus.ts';

export interface ChatInit extends ChatJoinHandlers {
  /** The name that the person gets in the chat. */
  userName?: string;
  /** Events give their own tokens. */
  customChatUserToken?(request: { username?: string; chatJoinAttemptId: string }): Promise<string>;
  /** Of the call; events have none. */
  metrics?: Metrics;
}

/** The client's side of the chat: its token, whether it works, and what it tells the rest of the page. */
export class ChatStore extends ChatPopupWindow {
  /** Null until this join has one. */
  @observable accessor chatUserToken: string | null = null;
  /** How the current attempt to open the chat ended. */
  @observable accessor isReady = false;
  @observable accessor hasError = false;
  /** What the chat's sheet on a phone offers: to become larger, to become smaller again, or neither. */
  @observable accessor chatViewToggleButtonState: ChatVisualState = 'hidden';
  /** A link that somebody pressed in the chat and that opens inside the room. */
  @observable accessor openLinkUrl: string | null = null;
  @observable accessor chatUnreadMsgsCount = 0;
  /** This participant may start a chat with another one alone. */
  @observable accessor isDirectMessageActivateInChat = false;

  metrics: Metrics | null = null;
  readonly joinAttemptTracker = new ChatJoinAttemptTracker({
    getHostLogContext: (context) => this.getJoinHostLogContext(context),
    onTerminalSuccess: () => {
      runInAction(() => (this.isReady = true));
      rum.stopMeasurement(RumMeasurementId.ChatInit, { reason: RumReason.Success });
    },
    onTerminalFailure: () => runInAction(() => (this.hasError = true)),
  });
  private getChatChannelState: (() => ChannelState | undefined) | null = null;
  /** The role changed while the token was still being fetched. */
  private pendingTokenRefreshAfterRoleChange = false;
  private tokenRefreshSeq = 0;
  private directChatSeq = 0;

  constructor(
    room: RoomStore,
    readonly userStore: UserStore,
    participantStore: ParticipantStore,
    authStore: AuthStore,
  ) {
    super(room, participantStore, authStore);
    eventBus.register(this);
  }

  @computed get isChatReady() {
    return this.isReady && !this.hasError;
  }

  /** Under which id the service knows the person: an account's, or a guest's. */
  get externalUserId() {
    return this.userStore.id ?? this.authStore.tokenGroupId;
  }

  /** Begins to open the chat, unless it works already. */
  async init({ userName, customChatUserToken, metrics, ...handlers }: ChatInit) {
    if (this.isReady) return;
    this.reset();
    const startedAt = Date.now();
    const hasCustomTokenProvider = Boolean(customChatUserToken);
    rum.startMeasurement(RumMeasurementId.ChatInit, { clientUniqueId: this.participantStore.clientUniqueId });
    this.metrics = metrics ?? null;

    const tracker = this.joinAttemptTracker;
    const { attemptSeq, chatJoinAttemptId } = tracker.beginAttempt({ ...handlers, hasCustomTokenProvider, startedAt });
    const start = { case: 'chat_join', step: 'start', attempt: attemptSeq, hasCustomTokenProvider };
    logger.info('Chat join: init started', tracker.getLogContext(start));

    const step = customChatUserToken ? 'token_fetch_custom' : 'token_fetch';
    tracker.startStep(step);
    try {
      const token = customChatUserToken
        ? await customChatUserToken({ username: userName, chatJoinAttemptId })
        : await this.getChatUserToken(userName);
      if (!tracker.isActiveAttempt(attemptSeq)) return;
      this.setChatUserToken(token);
    } catch (error) {
      if (!tracker.isActiveAttempt(attemptSeq)) return;
      const durationMs = Date.now() - startedAt;
      if (customChatUserToken) {
        const context = { case: 'chat_join', step, result: 'failed', error, durationMs };
        logger.warn('Chat: Failed to get chat token in room', context);
      }
      tracker.fail({ step, reason: toErrorReason(error, `${step}_failed`), error, durationMs });
      return;
    }
    tracker.markTokenResolved();
    tracker.completeStep(step);
    if (customChatUserToken) {
      const durationMs = Date.now() - startedAt;
      const context = { case: 'chat_join', step, result: 'success', durationMs };
      logger.info('Chat join: token resolved via custom provider', context);
      reportStage(step, durationMs);
    }
    hostEventBus.on(ChatBusEvent.UpdateUnreadMsgCount, this.handleUnreadCount);

    if (!this.pendingTokenRefreshAfterRoleChange) return;
    this.pendingTokenRefreshAfterRoleChange = false;
    await this.refreshChatUserTokenAfterRoleChange();
  }

  /** Ends the join. The window of the chat stays. */
  @action reset() {
    this.joinAttemptTracker.reset();
    this.isReady = false;
    this.hasError = false;
    this.chatUnreadMsgsCount = 0;
    this.chatUserToken = null;
    this.pendingTokenRefreshAfterRoleChange = false;
    this.tokenRefreshSeq += 1;
    this.openLinkUrl = null;
    this.isDirectMessageActivateInChat = false;
    this.chatViewToggleButtonState = 'hidden';
    this.getChatChannelState = null;
    this.metrics = null;
    hostEventBus.removeListener(ChatBusEvent.UpdateUnreadMsgCount, this.handleUnreadCount);
  }

  /** The page of the room or the event has closed. */
  close() {
    this.closeChatInPopupWindow();
    this.reset();
  }

  dispose() {
    this.close();
    eventBus.unregister(this);
  }

  /** A token for the chat of the room. Rejects when there is none. */
  async getChatUserToken(name?: string): Promise<string> {
    const displayName = name || this.userStore.username || this.participantStore.name || 'Guest';
    const startedAt = Date.now();
    const context = { case: 'chat_join', step: 'token_fetch' } as const;
    try {
      const token = await this.fetchRoomToken(displayName);
      const durationMs = Date.now() - startedAt;
      const success = this.joinAttemptTracker.getLogContext({ ...context, result: 'success', durationMs });
      logger.info('Chat join: token fetched', success);
      reportStage(context.step, durationMs);
      return token;
    } catch (error) {
      const durationMs = Date.now() - startedAt;
      logger.warn('Chat: Failed to get chat token in room', { ...context, result: 'failed', durationMs, error });
      throw error;
    }
  }

  readonly handleChatEvent = (record: ChatEventRecord) => handleChatEvent(this, record);

  readonly setChatChannelStateGetter = (getter: () => ChannelState | undefined) => {
    this.getChatChannelState = getter;
  };

  @action setChatViewToggleButtonState(state: ChatVisualState) {
    this.chatViewToggleButtonState = state;
  }
  handleChatExpandEvent() {
    this.setChatViewToggleButtonState(afterToggle[this.chatViewToggleButtonState]);
  }
  @action setChatUnreadMsgsCount(count: number) {
    this.chatUnreadMsgsCount = count;
  }
  @action openChatOpenLinkDialog(address: string) {
    this.openLinkUrl = address;
  }
  @action closeChatOpenLinkDialog() {
    this.openLinkUrl = null;
  }

  @action updateIsDirectMessageActivateInChat() {
    const state = this.getChatChannelState?.();
    if (!state) return;
    const { isModerator, settings } = state;
    // They come once the chat has joined. A talk that begins earlier does not open: its words would go to everybody.
    this.isDirectMessageActivateInChat = Boolean(settings) && (isModerator || !settings?.moderatorStartsDirectsOnly);
  }

  /**
   * Somebody begins a talk of two in the list of people: the chat keeps a place for it, here and in a window of its own.
   * Answers what tells them how it goes on.
   */
  announceDirectChat(person: string): (state: DirectChatNews['state'], channelId?: string | number) => void {
    this.directChatSeq += 1;
    const request = this.directChatSeq;
    const tell = (state: DirectChatNews['state'], channelId?: string | number) => {
      const payload: DirectChatNews = { request, person, state, channelId };
      hostEventBus.emit(HostBusEvent.DirectChat, payload);
      this.postToPopupChatWindow({ topic: ChatOpenerTopic.chatDirectChat, payload });
    };
    tell('requested');
    return tell;
  }

  @subscribe(RoomEvent.UpdateTemporaryRoleForParticipant)
  async handleUpdateTemporaryRoleForParticipant({
    payload,
  }: BusEvent<typeof RoomEvent.UpdateTemporaryRoleForParticipant>) {
    const { participantId } = payload;
    const isMe = participantId === this.participantStore.id || participantId === this.room.myPeer?.peerId;
    if (!isMe) return;
    if (this.chatUserToken) await this.refreshChatUserTokenAfterRoleChange();
    else this.pendingTokenRefreshAfterRoleChange = true;
  }

  /** The token holds the role: the chat joins again with a new one. When there is none, the old one stays. */
  async refreshChatUserTokenAfterRoleChange() {
    if (!this.chatUserToken) return;
    this.tokenRefreshSeq += 1;
    const request = this.tokenRefreshSeq;
    const { myPeer } = this.room;
    // A guest goes by the name that a moderator gave them; an account has one of its own.
    const accountName = this.authStore.isUser ? myPeer?.appData.originalName : undefined;
    const context = { case: 'chat_join_temporary_role_change', step: 'token_refresh' };
    try {
      const token = await this.getChatUserToken(accountName ?? myPeer?.name);
      if (request !== this.tokenRefreshSeq) return;
      this.setChatUserToken(token);
      const success = this.joinAttemptTracker.getLogContext({ ...context, result: 'success' });
      logger.info('Chat: token refreshed after temporary role change', success);
    } catch (error) {
      if (request !== this.tokenRefreshSeq) return;
      const failure = { ...context, result: 'failed', error };
      logger.warn('Chat: Failed to refresh token after temporary role change', failure);
    }
  }

  private async fetchRoomToken(displayName: string): Promise<string> {
    const { id: roomId } = this.room;
    if (!roomId) {
      const missing = JSON.stringify({ roomId: null });
      throw new Error(`Failed to get chat token in room: one of ${missing} is missing`);
    }
    const chatJoinAttemptId = this.joinAttemptTracker.getCurrentAttemptId();
    const answer = await pelQuintApiClient.user.getOrCreateRoomChatToken({ roomId, chatJoinAttemptId, displayName });
    if (answer.error) throw new Error(`Failed to get chat token in room: ${answer.error}`);
    if (!('userToken' in answer) || !answer.userToken) throw new Error('Failed to get chat token in room: no token');
    return answer.userToken;
  }

  @action private setChatUserToken(token: string) {
    this.chatUserToken = token;
    // The chat begins anew with it, and opens no talk until it has joined.
    this.isDirectMessageActivateInChat = false;
  }

  /** While the chat has a window of its own, its messages are read there, which the page's own chat can't know. */
  private readonly handleUnreadCount = ({ count, readChannelId }: HostEvents['chatUpdateUnreadMsgCount']) => {
    if (readChannelId && isChatPopup()) {
      postToOpener({ topic: ChatPopupTopic.chatResetUnreadMsgCount, payload: { channelId: readChannelId } });
    }
    if (!this.chatNewWindow || count === 0) this.setChatUnreadMsgsCount(count);
  };

  private getJoinHostLogContext(context: LogContext): LogContext {
    const { id: roomId, spaceId } = this.room;
    return {
      ...context,
      clUId: this.participantStore.clientUniqueId,
      appId: this.venue?.chatApplicationId,
      spaceId,
      roomId,
      channelExternalId: roomId,
      userId: this.externalUserId,
    };
  }
}

const afterToggle = { expand: 'collapse', collapse: 'expand', hidden: 'hidden' } as const;
