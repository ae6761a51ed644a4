import { when } from 'mobx';
import { useEffect } from 'react';
import type { GridSlots } from '#modules/Grid/GridSlots.ts';
import type { Slot } from '#modules/Grid/Slot.ts';
import { SlotViewType } from '#modules/Grid/slotViews.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isSafari } from '#shared/clientInfo.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** On a phone or tablet, a webinar fills its viewers' screen by itself once in the life of the page. */
export function useMobileWebinarAutoFullScreen() {
  const { participantStore, roomStore, uiStore } = useStores();
  const { isPeersAndParticipantsLoaded } = roomStore;

  useEffect(() => {
    const isWanted = isPeersAndParticipantsLoaded && !uiStore.isAutoFullScreenOnJoinHappened;
    if (!isWanted || !deviceDetector.isMobileDevice || isSafari()) return;
    uiStore.setIsAutoFullScreenOnJoinHappened(true);
    if (roomStore.isWebinar && participantStore.isWebinarGuest) void openFirstTile(roomStore.grid.slots);
  }, [isPeersAndParticipantsLoaded, participantStore, roomStore, uiStore]);
}

async function openFirstTile(slots: GridSlots) {
  const findFirst = () => slots.pagination.page.bigSlots[0] ?? slots.pagination.page.smallSlots[0];
  if (!findFirst()) return;
  await tryOrWarn(async () => {
    if (!document.fullscreenElement) await document.documentElement.requestFullscreen();
    if (screen.orientation.type !== LANDSCAPE) await lockable(screen.orientation).lock(LANDSCAPE);
  });

  // The page may have turned meanwhile.
  const first = findFirst();
  if (first) {
    slots.fullScreen.open(first.slotId);
    await makeWayForDemos(slots, first);
    await tryOrWarn(async () => {
      // Not unlocked: phones that are set to stay upright would turn in the hand.
      if (document.fullscreenElement) await lockable(screen.orientation).lock('any');
    });
    return;
  }
  await tryOrWarn(async () => {
    if (screen.orientation.type === LANDSCAPE) screen.orientation.unlock();
    if (document.fullscreenElement) await document.exitFullscreen();
  });
}

/**
 * Ends when the tile fills the screen no longer: the viewer has closed it, or there is a demonstration to see. One that
 * fills the screen itself keeps it until others come.
 */
async function makeWayForDemos(slots: GridSlots, tile: Slot) {
  const known = tile.isDemoSlot ? slots.demo : [];
  const isClosed = () => slots.fullScreen.slot !== tile;
  await when(() => isClosed() || slots.demo.some((demo) => !known.includes(demo)));
  if (isClosed()) return;
  slots.fullScreen.close();
  // Where demonstrations have a page of their own, the grid has turned to that of the tile.
  if (slots.pagination.paginatedSlotsViewType) slots.pagination.setPaginatedSlotsViewType(SlotViewType.Big);
}

async function tryOrWarn(change: () => Promise<void>) {
  try {
    await change();
  } catch (error) {
    logger.warn('Fullscreen is not supported', { case: 'useMobileWebinarAutoFullScreen', error });
  }
}

const LANDSCAPE = 'landscape-primary';

/** The types of the platform leave it out, since some browsers do. */
const lockable = (orientation: ScreenOrientation) =>
  orientation as ScreenOrientation & { lock(wanted: string): Promise<void> };
