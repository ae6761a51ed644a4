import { action, computed, observable, observableRef, reaction } from 'mobx';
import { LayoutSize } from '#ui-kit/constants.ts';
import { type BusEvent, subscribe } from '../Bus/eventBus.ts';
import { UiEvent } from '#shared/busEvents.ts';
import { EMPTY_REACTION_COUNTERS } from '#shared/constants.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { ReactionType, SidePanelContent } from '#shared/ui.ts';
import { RumMeasurementId, rum } from '../Telemetry/rum.ts';
import type { CallStores } from './callStores.ts';
import { DialogState } from './DialogState.ts';
import type { Venue } from './venue.ts';

export interface Reaction {
  reactionType: ReactionType;
  peerId: string;
}

/** What the side panel of a room shows, and the reactions that people have sent. */
export class SidePanelState extends DialogState {
  /** What the page shows; null on pages without a room or an event. */
  @observableRef accessor venue: Venue | null = null;

  @observable accessor sidePanelContent: SidePanelContent = SidePanelContent.HIDDEN;
  /** These two stand inside the panel of the participants and close with every change of the panel. */
  @observable accessor isBreakoutRoomsOpen = false;
  @observable accessor isWaitingRoomsOpen = false;
  /** The desktop application's sharing panel stands in for the page of the room. */
  @observable accessor isDesktopAppSharingActive = false;
  /** The effects panel is to open once the dialog of the devices has closed. */
  @observable accessor hasIntentToOpenEffectsPanel = false;

  @observableRef accessor latestReaction: Reaction | null = null;
  /** One of each type for each person: what somebody repeats is not counted again. */
  @observable accessor reactions = new Map<string, Reaction>();
  @observableRef accessor reactionsCounter: Readonly<Record<ReactionType, number>> = EMPTY_REACTION_COUNTERS;

  private sidePanelContentBeforeFullscreenOpen: SidePanelContent | null = null;
  private sidePanelContentBeforePollsOpen: SidePanelContent | null = null;
  /** The poll has opened the panel where a tile filled the screen alone. */
  private isPollOverTile = false;
  private reactionDisposers: (() => void)[] = [];

  constructor(protected readonly stores: CallStores) {
    super();
  }

  dispose() {
    for (const stop of this.reactionDisposers) stop();
    this.reactionDisposers = [];
  }

  @computed get isUsersPanelVisible() {
    return this.sidePanelContent === SidePanelContent.USERS;
  }
  @computed get isChatPanelVisible() {
    return this.sidePanelContent === SidePanelContent.CHAT;
  }
  @computed get isEffectsPanelVisible() {
    return this.sidePanelContent === SidePanelContent.EFFECTS;
  }
  @computed get isAnnouncementsOpen() {
    return this.sidePanelContent === SidePanelContent.ANNOUNCEMENTS;
  }
  @computed get isPollsPanelOpen() {
    return this.sidePanelContent === SidePanelContent.POLLS;
  }
  @computed get isSidePanelVisible() {
    return !this.isSidePanelHidden;
  }
  @computed get isSidePanelHidden() {
    return this.sidePanelContent === SidePanelContent.HIDDEN;
  }
  isChatPanelOpen() {
    return this.isChatPanelVisible;
  }

  /** The page's address says so. In a room phones keep the chat. */
  @computed get isChatLeftOut() {
    const isForPage = this.venue?.isEvent || !deviceDetector.isMobileDevice;
    return isForPage && this.stores.participantStore.isNoChat;
  }

  @computed get currentSidePanelWidth() {
    return this.isBreakoutRoomsOpen ? LayoutSize.SIDE_PANEL_WIDTH_BREAKOUT_ROOMS : LayoutSize.SIDE_PANEL_WIDTH;
  }

  @computed get isBreakoutRoomsEnabled() {
    const { isWebinar, myPeer, breakoutRooms } = this.stores.roomStore;
    return !isWebinar && Boolean(myPeer?.isModerator) && breakoutRooms?.status === 'enabled';
  }

  @action setSidePanelContent(content: SidePanelContent) {
    if (content === SidePanelContent.CHAT && this.isChatLeftOut) return;
    this.sidePanelContent = content;
    this.closeWaitingRooms();
    this.closeBreakoutRooms();
    this.sidePanelContentBeforeFullscreenOpen = null;
  }

  hideSidePanel() {
    this.setSidePanelContent(SidePanelContent.HIDDEN);
  }

  toggleUsersPanel() {
    this.togglePanel(SidePanelContent.USERS);
  }
  toggleChatPanel() {
    this.togglePanel(SidePanelContent.CHAT);
  }
  togglePollsPanel() {
    this.togglePanel(SidePanelContent.POLLS);
  }
  toggleAnnouncementsPanel() {
    this.togglePanel(SidePanelContent.ANNOUNCEMENTS);
  }
  toggleEffectsPanel() {
    this.togglePanel(SidePanelContent.EFFECTS);
    if (!this.isEffectsPanelVisible) return;
    rum.startMeasurement(RumMeasurementId.EffectsPanelOpen, {
      clientUniqueId: this.stores.participantStore.clientUniqueId,
    });
  }

  private togglePanel(content: SidePanelContent) {
    this.setSidePanelContent(this.sidePanelContent === content ? SidePanelContent.HIDDEN : content);
  }

  @action setBreakoutRoomsOpen(isOpen: boolean) {
    this.isBreakoutRoomsOpen = isOpen;
    if (isOpen) this.closeWaitingRooms();
  }
  toggleBreakoutRooms() {
    this.setBreakoutRoomsOpen(!this.isBreakoutRoomsOpen);
  }
  closeBreakoutRooms() {
    this.setBreakoutRoomsOpen(false);
  }

  @action openWaitingRooms() {
    this.setSidePanelContent(SidePanelContent.USERS);
    this.setIsWaitingRoomsOpen(true);
    this.stores.roomStore.accessLinks.closeDialog();
  }
  closeWaitingRooms() {
    this.setIsWaitingRoomsOpen(false);
  }
  @action setIsWaitingRoomsOpen(isOpen: boolean) {
    this.isWaitingRoomsOpen = isOpen;
  }

  @action setIsDesktopAppSharingActive(isActive: boolean) {
    // A screen is shared without that panel in browsers: whatever stands beside the call then stays.
    if (isActive === this.isDesktopAppSharingActive) return;
    this.isDesktopAppSharingActive = isActive;
    if (isActive) this.hideSidePanel();
    else if (this.stores.roomStore.isChatAllowed) this.setSidePanelContent(SidePanelContent.CHAT);
  }

  @action setIntentToOpenEffectsPanel(value: boolean) {
    this.hasIntentToOpenEffectsPanel = value;
  }

  /** A tile fills the screen: the panel makes room and is back afterwards, unless another was opened meanwhile. */
  @subscribe(UiEvent.FullScreenOpen)
  @action
  handleFullScreenOpen() {
    const content = this.sidePanelContent;
    if (this.isSidePanelVisible) this.hideSidePanel();
    this.sidePanelContentBeforeFullscreenOpen ??= content;
  }

  @subscribe(UiEvent.FullScreenClose)
  @action
  handleFullScreenClose() {
    // Or the next tile would open without a way out.
    this.setIsRoomFullScreenControlsVisible(true);
    const content = this.sidePanelContentBeforeFullscreenOpen;
    if (!content) return;
    this.setSidePanelContent(content);
    const { roomStore, participantStore } = this.stores;
    // Whoever joins again has no role for a while. The viewers of a webinar never have a peer that tells it.
    const isRoleKnown = roomStore.myPeer || (roomStore.isWebinar && participantStore.isWebinarGuest);
    if (isRoleKnown && !roomStore.polls.currentPoll) this.leaveEndedPoll();
  }

  /** The chat was closed or has moved into a window of its own. */
  @subscribe('ChatClose')
  handleChatClose() {
    this.hideSidePanel();
  }

  @subscribe('PopupChatClosed')
  handlePopupChatClose() {
    const isWanted = this.venue?.hasChat && !this.isDesktopAppSharingActive;
    if (isWanted && this.isSidePanelHidden) this.toggleChatPanel();
  }

  @computed get roomReactions() {
    return [...this.reactions.values()];
  }

  @subscribe('newReaction')
  handleNewReaction({ payload }: BusEvent<'newReaction'>) {
    const isMine = payload.peerId === this.stores.participantStore.client.id;
    const isKnown = Object.values(ReactionType).includes(payload.reactionType);
    if (!isMine && isKnown) this.setLatestReaction(payload);
  }

  @action setLatestReaction(latest: Reaction) {
    this.latestReaction = latest;
    this.storeReaction(latest);
  }

  /** Only who may reset the counters sees them. */
  @action storeReaction(received: Reaction) {
    if (!this.stores.participantStore.roomPermissions?.canResetReactionsCounters) return;
    const { reactionType, peerId } = received;
    const known = this.reactions.size;
    this.reactions.set(`${peerId}.${reactionType}`, received);
    if (this.reactions.size === known) return;
    this.reactionsCounter = {
      ...this.reactionsCounter,
      [reactionType]: (this.reactionsCounter[reactionType] ?? 0) + 1,
    };
  }

  @action clearReactions() {
    this.reactions.clear();
    this.reactionsCounter = EMPTY_REACTION_COUNTERS;
  }

  /** The panel follows what the person may do in the room. `dispose` ends it. */
  protected initReactions() {
    const { roomStore, participantStore } = this.stores;
    this.reactionDisposers = [
      reaction(
        () => this.venue?.hasChat,
        (hasChat) => {
          if (hasChat) return;
          roomStore.chat.closeChatInPopupWindow();
          if (this.isChatPanelVisible || this.isPollsPanelOpen) this.hideSidePanel();
        },
        { name: 'Chat permission change' },
      ),
      reaction(
        // While the call is joined again, nobody is known to have lost the right.
        () => this.isBreakoutRoomsEnabled || !roomStore.myPeer,
        (isEnabled) => {
          if (!isEnabled && this.isBreakoutRoomsOpen) this.closeBreakoutRooms();
        },
        { name: 'Breakout rooms permission change' },
      ),
      reaction(
        // By its id: each new count of the votes brings a new record of the same poll.
        () => roomStore.polls.currentPoll?.id,
        (pollId) => {
          if (pollId) this.showStartedPoll();
          else this.leaveEndedPoll();
        },
        { name: 'Poll change' },
      ),
      reaction(
        () => roomStore.myPeer?.isModerator,
        (isModerator) => {
          // Nobody has a role between two connections.
          if (isModerator === false && this.isPollsPanelOpen && !roomStore.polls.currentPoll) this.hideSidePanel();
        },
        { name: 'Poll moderator permission change' },
      ),
      reaction(
        () => participantStore.roomPermissions?.canUseAnnouncements,
        (isAllowed) => {
          if (isAllowed === false && this.isAnnouncementsOpen) this.hideSidePanel();
        },
        { name: 'Announcements permission change' },
      ),
    ];
  }

  private showStartedPoll() {
    if (this.isPollsPanelOpen || !this.stores.roomStore.isChatAllowed) return;
    const putAside = this.sidePanelContentBeforeFullscreenOpen;
    const before = putAside ?? this.sidePanelContent;
    // What stood there before an earlier poll comes back after this one.
    if (before !== SidePanelContent.POLLS) this.sidePanelContentBeforePollsOpen = before;
    this.isPollOverTile = putAside !== null;
    this.setSidePanelContent(SidePanelContent.POLLS);
  }

  /** Moderators stay: they look at the results. */
  private leaveEndedPoll() {
    if (!this.isPollsPanelOpen || this.stores.roomStore.myPeer?.isModerator) return;
    this.setSidePanelContent(this.sidePanelContentBeforePollsOpen ?? SidePanelContent.HIDDEN);
    if (this.isPollOverTile && this.stores.roomStore.isSlotFullScreenOpened) this.handleFullScreenOpen();
  }
}
