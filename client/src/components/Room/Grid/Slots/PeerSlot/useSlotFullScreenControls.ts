import { useCallback, useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';
import { useGridSlot } from '../../useGridSlot.ts';

const AUTO_HIDE_MS = 5000;

/** Full screen for the tile around the component, and the room's controls over it, which hide by themselves. */
export function useSlotFullScreenControls() {
  const { roomStore, uiStore } = useStores();
  const { fullScreen, demoSlotZoom } = roomStore.grid.slots;
  const { slot, isFullScreenSlot } = useGridSlot();
  const { myPeer } = roomStore;
  // Whoever works on another's screen needs all of it.
  const isHandsOn = Boolean(myPeer?.isRemoteController || myPeer?.isRemoteDrawer);
  const isZoomed = demoSlotZoom.isZoomed(slot);

  const hide = useCallback(() => uiStore.setIsRoomFullScreenControlsVisible(false), [uiStore]);
  const [startTimer, stopTimer] = useTimeout(hide, AUTO_HIDE_MS);

  const hideControls = useCallback(() => {
    stopTimer();
    hide();
  }, [stopTimer, hide]);

  const toggleControls = () => {
    if (isHandsOn || !fullScreen.isOpen) return;
    uiStore.setIsRoomFullScreenControlsVisible(!uiStore.isRoomFullScreenControlsVisible);
  };

  useEffect(() => {
    if (!isFullScreenSlot) return;
    if (isHandsOn) hideControls();
    else if (!isZoomed) startTimer();
    return stopTimer;
  }, [isFullScreenSlot, isHandsOn, isZoomed, hideControls, startTimer, stopTimer]);

  const toggleFullScreen = () => {
    if (isFullScreenSlot) fullScreen.close();
    // The click that asks for it is still on its way through the page.
    else setTimeout(() => fullScreen.open(slot.slotId));
  };

  return { hideControls, toggleControls, toggleFullScreen, isFullScreenSlot };
}
