/*
 * Ties a hotkey to the picture-in-picture of either the room or the event, for as long as the
 * component is mounted. Each press looks up the target and its open state afresh and then does the
 * opposite.
 */
import { useEffect } from 'react';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isRoomPage } from '#shared/address.ts';
import { AppState } from '#shared/busEvents.ts';
import { Hotkey } from '#shared/ui.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** P shows the call, or the video of an event, over all other windows. */
export function usePipHotkey() {
  const { eventStore, roomStore } = useStores();
  useEffect(() => {
    const toggle = () => {
      // Decided at the press and not at registration, so a change of page needs no new handler.
      const pictureInPicture = isRoomPage() ? roomStore.grid.pictureInPicture : eventStore.pictureInPicture;
      const { isPiPOpen } = pictureInPicture;
      logger.info(`Toggle PiP ${isPiPOpen ? 'close' : 'open'} in room by hot key`);
      void (isPiPOpen ? pictureInPicture.closePiP() : pictureInPicture.openPiP());
    };
    hotkeysManager.registerHotkey(toggle, { key: Hotkey.PiP }, AppState.RoomJoined);
    return () => hotkeysManager.unregisterHotkey(toggle);
  }, [eventStore, roomStore]);
}
