/*
 * Registers a key handler that flips the overlay flag in uiStore, and separately watches that flag
 * to write it to local storage. The handler stores nothing itself, so a change of the flag from
 * elsewhere is written too.
 */
import { useEffect } from 'react';
import { useObserved } from '#hooks/useObserved.ts';
import { hotkeysManager, KeyModifier } from '#modules/Hotkeys/HotkeysManager.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppState } from '#shared/busEvents.ts';
import { setLocalStorageItem } from '#shared/storage.ts';
import { Hotkey } from '#shared/ui.ts';

/** Ctrl+Alt+D shows in the call how well it travels. The browser remembers the choice. */
export function useConnectionStatsHotkey() {
  const { uiStore } = useStores();
  useEffect(() => {
    const toggle = (event: KeyboardEvent) => {
      event.preventDefault();
      event.stopPropagation();
      uiStore.toggleConnectionStatsOverlay();
    };
    const keys = { key: Hotkey.Debug, keyPress: 'keydown', modifiers: KeyModifier.Ctrl | KeyModifier.Alt } as const;
    hotkeysManager.registerHotkey(toggle, keys, AppState.RoomJoined);
    // Handlers are taken off by the function itself, so this has to be the very one registered in
    // the same run.
    return () => hotkeysManager.unregisterHotkey(toggle);
  }, [uiStore]);
  useObserved(
    () => uiStore.isConnectionStatsOverlayVisible,
    (isVisible) => setLocalStorageItem('printConnectionStats', isVisible),
  );
}
