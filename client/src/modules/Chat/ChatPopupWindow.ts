import { action, observableRef } from 'mobx';
import { ChatEvent, type HostEvents } from '#chat/boundary.ts';
import type { AuthStore } from '../Auth/AuthStore.ts';
import { eventBus, subscribe } from '../Bus/eventBus.ts';
import { hotkeysManager } from '../Hotkeys/HotkeysManager.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { getTabId } from '#shared/identifiers.ts';
import { buildWindowFeatures } from '#shared/page.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { ChatOpenerTopic, ChatPopupTopic, listenToWindow, type WindowMessage } from './chatWindows.ts';
import { hostEventBus } from './hostEventBus.ts';

const CLOSE_POLL_MS = 500;
/** A window that reloads looks closed for a moment. */
const CLOSE_CHECK_DELAY_MS = 150;

/**
 * The chat in a narrow window of its own, beside the page. The page's own chat goes on unseen meanwhile. The window
 * closes itself when this page no longer shows the room; a reload of the page leaves it open. That of an event follows
 * the player here and can't do without this page.
 */
export abstract class ChatPopupWindow {
  readonly CHAT_WINDOW_WIDTH = 365;
  @observableRef accessor chatNewWindow: Window | null = null;
  private isPopupChatReady = false;
  private popupChatReadyWaiters: (() => void)[] = [];
  private stopWatching = () => {};

  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
    readonly authStore: AuthStore,
  ) {}

  /** The place that the chat belongs to: who opens the page of a room or an event names it. */
  get venue() {
    return this.room.rootStore.uiStore.venue;
  }

  @action openInPopupWindow() {
    const address = this.getPopupAddress();
    if (!address) return;
    if (this.chatNewWindow && !this.chatNewWindow.closed) {
      this.chatNewWindow.focus();
      eventBus.post(ChatEvent.ChatClose);
      return;
    }
    this.forgetPopupWindow();
    const width = this.CHAT_WINDOW_WIDTH;
    const { availWidth, availHeight: height } = screen;
    const features = buildWindowFeatures({ width, height, left: availWidth - width, top: 0 });
    const popup = window.open(address, '_blank', features);
    // The browser does not let the page open windows.
    if (!popup) return;

    this.chatNewWindow = popup;
    eventBus.post(ChatEvent.ChatClose);
    this.stopWatching = this.watch(popup);
  }

  /** Whether the chat works there in time. */
  openInPopupWindowAndWaitReady(timeout = 10_000): Promise<boolean> {
    const isOpen = Boolean(this.chatNewWindow && !this.chatNewWindow.closed);
    if (isOpen) this.chatNewWindow?.focus();
    if (isOpen && this.isPopupChatReady) return Promise.resolve(true);

    const answer = new Promise<boolean>((resolve) => {
      this.popupChatReadyWaiters.push(() => resolve(true));
      setTimeout(() => resolve(false), timeout);
    });
    if (!isOpen) this.openInPopupWindow();
    return answer;
  }

  postToPopupChatWindow(message: WindowMessage) {
    this.chatNewWindow?.postMessage(message, location.origin);
  }

  closeChatInPopupWindow() {
    const popup = this.chatNewWindow;
    this.forgetPopupWindow();
    if (!popup) return;
    // The keys of whoever writes there come to this page next.
    if (!document.hasFocus()) hotkeysManager.expectWriting();
    popup.close();
  }

  @subscribe(AppEvent.MovingToRoom)
  handleMoveToRoom() {
    this.closeChatInPopupWindow();
  }

  @subscribe(ChatEvent.OpenInPopup)
  handleOpenChanInPopUp() {
    this.openInPopupWindow();
  }

  @action private forgetPopupWindow() {
    this.stopWatching();
    this.stopWatching = () => {};
    this.chatNewWindow = null;
    this.isPopupChatReady = false;
  }

  private watch(popup: Window): () => void {
    let closeCheck: ReturnType<typeof setTimeout> | undefined;
    const handleIfClosed = () => {
      if (!popup.closed) return;
      this.forgetPopupWindow();
      eventBus.post(ChatEvent.PopupChatClosed);
    };
    const checkSoon = () => {
      clearTimeout(closeCheck);
      closeCheck = setTimeout(handleIfClosed, CLOSE_CHECK_DELAY_MS);
    };
    const listening = new AbortController();
    popup.addEventListener('pagehide', checkSoon, { signal: listening.signal });
    // After a reload of its own the window no longer tells of its end.
    const poll = setInterval(handleIfClosed, CLOSE_POLL_MS);
    const stopListening = listenToWindow(popup, (message) => this.handlePopupMessage(message));
    const closeWithEvent = () => this.venue?.isEvent && this.closeChatInPopupWindow();
    window.addEventListener('pagehide', closeWithEvent, { signal: listening.signal });
    return () => {
      clearTimeout(closeCheck);
      clearInterval(poll);
      stopListening();
      listening.abort();
    };
  }

  private handlePopupMessage({ topic, payload }: WindowMessage) {
    if (topic === ChatPopupTopic.chatResetUnreadMsgCount) {
      hostEventBus.emit(topic, payload as HostEvents['chatResetUnreadMsgCount']);
    }
    if (topic === ChatPopupTopic.chatPopupAuthRequest) {
      void this.sendAccessToken((payload as { refused?: string } | undefined)?.refused);
    }
    if (topic !== ChatPopupTopic.chatPopupWindowIsReady) return;

    this.isPopupChatReady = true;
    const waiters = this.popupChatReadyWaiters;
    this.popupChatReadyWaiters = [];
    for (const tell of waiters) tell();

    const { joinResult, playerTime } = this.venue ?? {};
    if (payload !== true || !joinResult) return;
    this.postToPopupChatWindow({ topic: ChatOpenerTopic.chatSetEventJoinInfo, payload: { ...joinResult } });
    // A player that is paused tells it no more.
    this.postToPopupChatWindow({ topic: ChatOpenerTopic.chatSetEventSetTime, payload: playerTime });
  }

  private async sendAccessToken(refused?: string) {
    const { authStore } = this;
    // It has run out here too. Where no other is to be had now, the window gets the same once more.
    if (refused && refused === authStore.currentAccessToken) {
      await authStore.authApi.recoverSession().catch(() => undefined);
    }
    const accessToken = authStore.currentAccessToken ?? null;
    this.postToPopupChatWindow({ topic: ChatOpenerTopic.chatSetAuthToken, payload: { accessToken } });
  }

  /** Never with a token: addresses are kept and logged. */
  private getPopupAddress(): string | null {
    const { venue } = this;
    if (!venue?.chatPath) return null;
    const query = new URLSearchParams({ hostTabId: getTabId() });
    const client = getQueryParam('client');
    if (client && !venue.isEvent) query.set('client', client);
    return `${venue.chatPath}?${query}`;
  }
}
