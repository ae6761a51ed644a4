/*
 * Joins the room's layout and the device access dialog with the behaviour that only the desktop
 * room needs. That behaviour lives in hooks which draw nothing: they bind a key, raise toasts or
 * answer a request left in uiStore. The join details pass through to the layout untouched.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppState } from '#shared/busEvents.ts';
import { Hotkey } from '#shared/ui.ts';
import { DevicesAccessDialogWrapped } from '../../Dialogs/DevicesAccessDialog/DevicesAccessDialogWrapped.tsx';
import { RoomLayout } from '../Layout/RoomLayout.tsx';
import type { RoomJoin } from '../useRoomJoin.ts';
import { useCallErrorToasts } from './useCallErrorToasts.ts';
import { usePollsOnboardingToast } from './usePollsOnboardingToast.ts';
import { useSharingErrorToasts } from './useSharingErrorToasts.ts';

/** The room on a computer. */
export const RoomDesktop = observer((join: RoomJoin) => {
  useEscapeFromFullScreen();
  useSharingErrorToasts();
  useCallErrorToasts();
  useRequestedEffectsPanel();
  usePollsOnboardingToast();

  return (
    <>
      <RoomLayout {...join} />
      <DevicesAccessDialogWrapped />
    </>
  );
});

function useEscapeFromFullScreen() {
  const { fullScreen } = useStores().roomStore.grid.slots;
  useEffect(() => {
    // One function serves for both calls, because the hotkey is taken away by the same reference
    // with which it was registered.
    const close = () => fullScreen.close();
    hotkeysManager.registerHotkey(close, { key: Hotkey.ExitFullScreen }, AppState.RoomJoined);
    return () => hotkeysManager.unregisterHotkey(close);
  }, [fullScreen]);
}

/** The devices dialog has closed to make room for the effects, and its camera is free again. */
function useRequestedEffectsPanel() {
  const { participantStore, uiStore } = useStores();
  const { isDevicesDialogOpen, hasIntentToOpenEffectsPanel } = uiStore;
  // The three conditions may come true in any order. With the intent set and the dialog closed, a
  // preview track that is still there keeps this false; once the track is gone it turns true and
  // the effect runs.
  const isWanted = !isDevicesDialogOpen && !participantStore.cameraPreviewTrack && hasIntentToOpenEffectsPanel;
  useEffect(() => {
    // A toggle must not run on each render, so the effect depends on the combined flag and not on
    // its parts.
    if (isWanted) uiStore.toggleEffectsPanel();
  }, [isWanted, uiStore]);
}
