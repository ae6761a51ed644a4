import { useMemo } from 'react';
import { AnnouncementsService } from '#modules/Announcements/AnnouncementsService.ts';
import { SpecialSlotId } from '#modules/Grid/slotViews.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { SlotType } from '#shared/ui.ts';
import { type GridSlotContext, SHARING_GRID_ID, useGridSlotContext } from './gridSlotContext.ts';

/** The tile around a component and how it stands now. Only what an observing component reads draws it again. */
export function useGridSlot(): GridSlotState {
  const context = useGridSlotContext();
  const stores = useStores();
  return useMemo(() => new GridSlotState(context, stores), [context, stores]);
}

export class GridSlotState {
  constructor(
    private readonly context: GridSlotContext,
    private readonly stores: ReturnType<typeof useStores>,
  ) {}

  get slot() {
    return this.context.slot;
  }
  get parentSlot() {
    return this.context.parentSlot;
  }
  get peer() {
    return this.context.peer;
  }
  get gridId(): string {
    const { gridId } = this.context;
    if (!this.slot.isDynamicSlot) return gridId;
    // The room's grid is only hidden while that of the sharing panel is drawn, and a video element has one place.
    const isInSharingPanel = gridId.startsWith(SHARING_GRID_ID);
    return isInSharingPanel ? `${SlotType.DynamicParticipant}-${gridId}` : SlotType.DynamicParticipant;
  }

  get isFullScreenSlot() {
    const { slot: fullScreenSlot } = this.slots.fullScreen;
    return fullScreenSlot !== null && (fullScreenSlot === this.slot || fullScreenSlot === this.slot.miniSlot);
  }
  get isMiniSlotOnFullScreenSlot() {
    return this.parentSlot !== null && this.slots.fullScreen.slot === this.parentSlot;
  }
  get isHighlightedSlot() {
    return this.slot.isPeerSlot() && this.slot.isHighlighted;
  }
  /** Another tile, the one that follows the speaker, shows this peer now. */
  get isPeerInDynamicSlot() {
    const dynamicSlot = this.slots.getSlot(SpecialSlotId.Dynamic);
    if (!dynamicSlot?.isPeerSlot() || dynamicSlot === this.slot) return false;
    return this.peer !== null && dynamicSlot.peer === this.peer;
  }

  get isRoomFullScreenControlsVisible() {
    return this.stores.uiStore.isRoomFullScreenControlsVisible;
  }
  /** The room's panels lie over the tile that fills the screen, and what stands on it keeps clear of them. */
  get isUnderPanels() {
    return this.isFullScreenSlot && this.isRoomFullScreenControlsVisible;
  }
  /** On phones and tablets a folded announcement lies there too. */
  get isBelowAnnouncement() {
    if (!this.isUnderPanels || !deviceDetector.isMobileDevice) return false;
    return AnnouncementsService.getInstance(this.stores.rootStore).announcementToShow !== null;
  }
  /** Phones and tablets have a sheet in its place. */
  get isSidePanelVisible() {
    return this.stores.uiStore.isSidePanelVisible && !deviceDetector.isMobileDevice;
  }
  get sidePanelWidth() {
    return this.stores.uiStore.currentSidePanelWidth;
  }
  get isCompact() {
    return this.stores.uiStore.isCompact;
  }
  get videoFitOption() {
    return this.stores.uiStore.uiGridViewMenu.videoFitOption;
  }
  get gridComposer() {
    return this.stores.roomStore.grid.gridComposer;
  }

  private get slots() {
    return this.stores.roomStore.grid.slots;
  }
}
