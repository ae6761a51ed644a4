import { logger } from '../Telemetry/logger.ts';
import type { GridSlots } from './GridSlots.ts';
import type { GridViewSettings } from './GridViewSettings.ts';
import type { Slot } from './Slot.ts';
import { SlotsPerPageLimit, SlotViewType } from './slotViews.ts';

/** What the menu of a tile's place offers. */
export interface SlotViewMenu {
  slotViewSettings: { slotViewType: SlotViewType; slotPinned: boolean };
  /** In the order in which they are shown. */
  selectableSlots: SlotViewType[];
  /** Places that moderators gave to others, for those who may not change that, and what could not hold for everybody. */
  disabledSlots: SlotViewType[];
  canPinSlot: boolean;
}

export class SlotViewMenuSettings {
  constructor(
    private readonly slots: GridSlots,
    private readonly viewSettings: GridViewSettings,
  ) {}

  getSlotViewMenuSettings(slot: Slot): SlotViewMenu {
    const { slots } = this;
    const { bigWithDynamic, canSyncGridViewSettings: canPinSlot } = slots;
    const slotViewType = slots.getSlotViewType(slot);
    const canStandIn = (holder: SlotViewType) =>
      slots.getSlotByViewType(holder) !== null && slotViewType !== holder && !slot.isDemoSlot;

    const selectableSlots: SlotViewType[] = [SlotViewType.Big];
    if (bigWithDynamic.some((big) => big !== slot)) selectableSlots.push(SlotViewType.BigSecondary);
    if (canStandIn(SlotViewType.Big)) selectableSlots.push(SlotViewType.Mini);
    if (canStandIn(SlotViewType.BigSecondary)) selectableSlots.push(SlotViewType.MiniSecondary);

    const pinned = slots.pins.pinnedSlotsIds.flatMap((slotId) => slots.getSlot(slotId) ?? []);
    const disabledSlots = canPinSlot ? [] : pinned.map((other) => slots.getSlotViewType(other));
    if (this.fillsFreePlace(slot)) disabledSlots.push(SlotViewType.Small);
    return {
      slotViewSettings: { slotViewType, slotPinned: slots.isSlotPinned(slot) },
      selectableSlots,
      disabledSlots,
      canPinSlot,
    };
  }

  /** For everybody while this participant's grid is everybody's. */
  setSlotViewSettings(slot: Slot, view: SlotViewType) {
    const { slots } = this;
    slots.setSlotView(slot, view);
    if (!slots.canSyncGridViewSettings || !this.viewSettings.isAutoSyncGridViewEnabled) return;
    slots.pins.pinAllPlaces().catch((error: unknown) => {
      logger.error('GridSlots: failed to pin slots', { error, case: 'setSlotViewSettings' });
    });
  }

  /** While the grid is everybody's, a page from the web is big wherever two others are not: it can't be pinned. */
  private fillsFreePlace(slot: Slot) {
    const others = this.slots.bigWithDynamic.filter((big) => big !== slot);
    const isImposed = this.viewSettings.isAutoSyncGridViewEnabled;
    return isImposed && slot.isEmbeddedContentSlot && others.length < SlotsPerPageLimit.Demo;
  }
}
