import { action, computed, observable, observableRef, runInAction } from 'mobx';
import { t } from '#locales/i18n.ts';
import { ErrorCode } from '../Api/errorCodes.ts';
import { ERROR_MESSAGES } from '../Api/errorMessages.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { RoomEvent, RoomEventPayloadKey } from '../Realtime/roomEvents.ts';
import type { RootStore } from '../Root/RootStore.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { RoomLeavingState, RoomType } from '#shared/rooms.ts';
import { NoticeLevel } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import { SidePanelState } from './SidePanelState.ts';
import { ThemeStore } from './ThemeStore.ts';
import { UiGridViewMenu } from './UiGridViewMenu.ts';
import type { Venue } from './venue.ts';

/**
 * What is open on the screen. Here stand leaving a room, the error page and what a page shows of a room; the window, the
 * dialogs and the side panel have their files below.
 */
export class UiStore extends SidePanelState {
  readonly uiGridViewMenu: UiGridViewMenu;
  readonly theme: ThemeStore;

  /** Null until the person starts to leave. */
  @observable accessor roomLeavingState: RoomLeavingState | null = null;
  /** These two ask the person before they act. */
  @observable accessor hasIntentToLeaveRoom = false;
  @observable accessor hasIntentToKickAllAndLeaveRoom = false;

  @observable accessor hasPageError = false;
  /** Read when `hasPageError` changes. */
  readonly errorPageData: { error: string; hint?: string } = { error: '', hint: '' };

  @observable accessor isAutowebinarChatReady = false;
  /** The page is the chat in a window of its own. */
  @observable accessor isChatPopupView = false;
  /** The desktop application's annotation overlay has opened. */
  @observable accessor isSketchReady = false;
  /** The panels that are open in the desktop application's sharing panel. */
  @observableRef accessor desktopAppOpenedPanel: readonly string[] = [];
  @observable accessor isParticipantsVideoDisabled = false;

  constructor(readonly rootStore: RootStore) {
    super(rootStore);
    const { roomStore, participantStore } = this.stores;
    this.uiGridViewMenu = new UiGridViewMenu({ room: roomStore, settings: roomStore.grid.viewSettings });
    this.theme = new ThemeStore(participantStore.userSettings);
    this.initReactions();
    eventBus.register(this);
  }

  @computed get isLeavingRoom() {
    return this.roomLeavingState === RoomLeavingState.Leaving;
  }
  @computed get isRoomLeft() {
    return this.roomLeavingState !== null && !this.isLeavingRoom;
  }

  /** Leaves once: of several causes at the same time the first one counts. */
  async leaveRoom(state: RoomLeavingState) {
    if (this.roomLeavingState) return;
    runInAction(() => (this.roomLeavingState = RoomLeavingState.Leaving));
    await this.stores.roomStore.leave();
    runInAction(() => {
      this.roomLeavingState = state;
      this.hasIntentToLeaveRoom = false;
    });
  }

  leaveRoomByKickingAll(state: RoomLeavingState) {
    this.stores.roomStore.waitingRoom.removeTicket();
    void this.leaveRoom(state);
  }

  /** A moderator ends the call for all. When it goes on, the moderator stays and can try again. */
  async kickAllAndLeaveRoom() {
    try {
      await this.stores.roomStore.finishCallForEveryone();
    } catch {
      this.setCommonToast({ message: 'errors.somethingWentWrong', type: NoticeLevel.Error });
      return;
    } finally {
      this.setIntentToKickAllAndLeaveRoom(false);
    }
    void this.leaveRoom(RoomLeavingState.LeftDueCallFinishedByModerator);
  }

  @subscribe(RoomEvent.FinishRoomCallForEveryone)
  handleFinishRoomCallForEveryone({ payload: { code, reason } }: BusEvent<typeof RoomEvent.FinishRoomCallForEveryone>) {
    if (code !== RoomEventPayloadKey.KickOutTimeSec) {
      this.leaveRoomByKickingAll(RoomLeavingState.LeftDueCallFinishedByModerator);
      return;
    }
    logger.info('RoomCall: Kicking all out by time limit restrictions', { reason });
    this.leaveRoomByKickingAll(RoomLeavingState.LeftDueCallTimeLimit);
  }

  @action openVenue(venue: Venue) {
    this.venue = venue;
  }

  /** Its page has closed, joined or not. What stood there would cover the next page, or be taken for a part of it. */
  @action closeVenue() {
    this.venue = null;
    this.stores.roomStore.chat.close();
    this.hideSidePanel();
    this.clearReactions();
    this.closeDialogs();
    this.hasIntentToLeaveRoom = false;
    this.hasIntentToKickAllAndLeaveRoom = false;
    this.isDesktopAppSharingActive = false;
    this.desktopAppOpenedPanel = [];
    this.setIsRoomFullScreenControlsVisible(true);
  }

  @action resetRoomLeavingState() {
    this.roomLeavingState = null;
  }
  @action setIntentToLeaveRoom(value: boolean) {
    this.hasIntentToLeaveRoom = value;
  }
  @action setIntentToKickAllAndLeaveRoom(value: boolean) {
    this.hasIntentToKickAllAndLeaveRoom = value;
  }

  @subscribe(AppEvent.Error)
  handleError({ payload: code }: BusEvent<typeof AppEvent.Error>) {
    this.showErrorPage(code);
  }

  @action showErrorPage(code: string = ErrorCode.SOMETHING_WENT_WRONG) {
    const message = ERROR_MESSAGES[code];
    this.errorPageData.error = message?.errorText || t('errors.somethingWentWrong');
    this.errorPageData.hint = message?.hint;
    this.hasPageError = true;
  }
  @action hideErrorPage() {
    this.hasPageError = false;
  }

  /** The title of the page of a room. A breakout room has its number, in the person's language. */
  @computed get htmlTitle(): string {
    const { name, isBreakoutRoom } = this.stores.roomStore;
    const roomNumber = isBreakoutRoom ? name?.match(/\d+$/)?.[0] : undefined;
    return roomNumber ? t('breakoutRooms.prefix', { roomNumber }) : (name ?? '');
  }

  @computed get isTopPanelDisplayed() {
    return !(this.stores.roomStore.isWebinar && this.stores.participantStore.isWebinarGuest && this.isCompact);
  }
  @computed get showUserDevices() {
    return this.stores.roomStore.type === RoomType.Lesson || this.stores.participantStore.isWebinarHost;
  }

  @action setIsParticipantsVideoDisabled(value: boolean) {
    logger[value ? 'warn' : 'info']('Video: setIsParticipantsVideoDisabled state', { state: value });
    this.isParticipantsVideoDisabled = value;
  }
  @action setIsAutowebinarChatReady(value: boolean) {
    this.isAutowebinarChatReady = value;
  }
  @action setIsChatPopupView() {
    this.isChatPopupView = true;
  }
  @action setIsSketchReady(value: boolean) {
    this.isSketchReady = value;
  }
  @action setDesktopAppOpenedPanel(change: readonly string[] | ((opened: readonly string[]) => readonly string[])) {
    this.desktopAppOpenedPanel = typeof change === 'function' ? change(this.desktopAppOpenedPanel) : change;
  }
}
