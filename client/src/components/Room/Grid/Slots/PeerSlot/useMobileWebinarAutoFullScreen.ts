import { useEffect } from 'react';
import type { GridSlots } from '#modules/Grid/GridSlots.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isSafari } from '#shared/clientInfo.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** On a phone, a webinar fills the screen by itself once in the life of the page. */
export function useMobileWebinarAutoFullScreen() {
  const { roomStore, uiStore } = useStores();
  const { isPeersAndParticipantsLoaded } = roomStore;

  useEffect(() => {
    const isWanted = isPeersAndParticipantsLoaded && !uiStore.isAutoFullScreenOnJoinHappened;
    if (!isWanted || !deviceDetector.isMobileDevice || isSafari()) return;
    uiStore.setIsAutoFullScreenOnJoinHappened(true);
    if (roomStore.isWebinar) void openFirstTile(roomStore.grid.slots);
  }, [isPeersAndParticipantsLoaded, roomStore, uiStore]);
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
    return;
  }
  await tryOrWarn(async () => {
    if (screen.orientation.type === LANDSCAPE) screen.orientation.unlock();
    if (document.fullscreenElement) await document.exitFullscreen();
  });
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
