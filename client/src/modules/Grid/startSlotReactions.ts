import { compareShallow, reaction } from 'mobx';
import { getDrawnDemoId } from './DemoSlotZoom.ts';
import type { GridSlots } from './GridSlots.ts';
import type { Slot } from './Slot.ts';
import { SlotsPerPageLimit, SlotViewType } from './slotViews.ts';

/** Keeps the tiles in order while demonstrations, people and settings come and go. */
export function startSlotReactions(slots: GridSlots) {
  const { room, grid, pagination, demoSlotZoom } = slots;

  return [
    reaction(
      () => ({ big: slots.big, onPage: pagination.bigSlotsOnPage }),
      ({ big, onPage }, before) => {
        if (!makeRoomForNewcomers(slots, big, before!.onPage)) numberBigSlots(slots, onPage, before!.onPage);
      },
      {
        name: 'bigSlotsChange',
        equals: (a, b) => compareShallow(a.big, b.big) && compareShallow(a.onPage, b.onPage),
      },
    ),
    reaction(
      () => ({
        isOnlyWithPagination: grid.viewSettings.isDynamicSlotShownOnlyWithPagination,
        isEnabled: grid.viewSettings.isDynamicSlotEnabled,
        hasSpeaker: Boolean(room.activeSpeakers.lastActiveSpeaker),
        isOnePage: !(pagination.pagesCount > 1),
        dynamicSlot: slots.dynamicSlot,
      }),
      ({ isOnlyWithPagination, isEnabled, hasSpeaker, isOnePage, dynamicSlot }, before) => {
        const isHidden = isOnlyWithPagination && isOnePage;
        // Only the change counts: a pin brings the tile without the setting.
        const isSwitchedOff = before?.isEnabled && !isEnabled;
        if (dynamicSlot && (isHidden || isSwitchedOff)) slots.removeDynamicSlot();
        if (!dynamicSlot && isEnabled && hasSpeaker && !isHidden) slots.addDynamicSlot();
      },
      { name: 'Dynamic slot add/remove', equals: compareShallow },
    ),
    reaction(
      () => slots.demo,
      (demo, before) => {
        for (const slot of before ?? []) if (!demo.includes(slot)) slot.resetMiniSlot();
      },
      { name: 'Reset mini slots' },
    ),
    // The tile may come back, so it must not stay mini without a big one around it.
    reaction(
      () => slots.mini,
      () => {
        for (const slot of slots.bigWithDynamic) {
          const { miniSlot } = slot;
          if (miniSlot && !miniSlot.isDynamicSlot && !slots.all.includes(miniSlot)) slot.resetMiniSlot();
        }
      },
      { name: 'Drop mini slots that are gone' },
    ),
    reaction(
      () => slots.big.length > 0,
      () => {
        if (grid.gridComposer.currentTemplateOptions.hybridPagination) pagination.gotoFirstPage();
      },
      { name: 'Pagination first page navigation' },
    ),
    // Only the tiles of the page are drawn and received, and a tile moves on when others come or share.
    reaction(
      () => {
        const { slot } = slots.fullScreen;
        return slot && !pagination.page.allSlots.includes(slot) ? slot : null;
      },
      (slot) => slot && pagination.gotoSlot(slot),
      { name: 'Pagination full screen navigation' },
    ),
    // Drawing and remote control work on the whole picture.
    reaction(
      () => getDrawnDemoId(room),
      (demoId) => demoId && demoSlotZoom.resetForDemoId(demoId, slots.all),
      { name: 'Zoom reset for drawing' },
    ),
    reaction(
      () => {
        const { isController, remoteControlSession, controlledId } = room.remoteControl;
        return isController && remoteControlSession ? controlledId : undefined;
      },
      (peerId) => peerId && demoSlotZoom.resetForControlledScreenShare(peerId, slots.all),
      { name: 'Zoom reset for remote control' },
    ),
  ];
}

/**
 * Two big tiles are shown at most. Whoever comes as a third one becomes small, and the first newcomer beside a single
 * big tile the second. Answers whether the rest must wait: every move made here starts the reaction anew.
 */
function makeRoomForNewcomers(slots: GridSlots, big: readonly Slot[], before: readonly Slot[]): boolean {
  const bigSlotsNumber = big.length + (slots.dynamicSlot?.isBigSlot ? 1 : 0);
  if (bigSlotsNumber <= SlotsPerPageLimit.Demo) return false;

  const newcomers = big.filter((slot) => !before.includes(slot));
  const [newcomer] = newcomers;
  if (!newcomer) return false;

  const [first, second] = before;
  if (!first) {
    // They were there before this page. On the others, who shared first has the place.
    const places = SlotsPerPageLimit.Demo - (bigSlotsNumber - big.length);
    const inOrder = big.toSorted((a, b) => startOf(a) - startOf(b));
    for (const slot of inOrder.slice(places)) slots.setSlotView(slot, SlotViewType.Small);
    return true;
  }
  if (second) {
    for (const slot of newcomers) slots.setSlotView(slot, SlotViewType.Small);
    return true;
  }
  for (const slot of big) {
    if (slot !== first) slots.setSlotView(slot, SlotViewType.Small);
    if (slot === newcomer) slots.setSlotView(slot, SlotViewType.BigSecondary);
  }
  return false;
}

const startOf = (slot: Slot) => (slot.isPeerSlot() ? slot.publishedAt : Infinity);

function numberBigSlots(slots: GridSlots, onPage: readonly Slot[], before: readonly Slot[]) {
  if (!slots.pagination.paginatedSlotsViewType) {
    for (const slot of before) if (!onPage.includes(slot) && slot.isBigSlot) slot.resetSlotView();
  }
  onPage[0]?.setSlotViewType(SlotViewType.Big);
  onPage[1]?.setSlotViewType(SlotViewType.BigSecondary);
}
