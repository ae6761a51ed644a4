import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppState } from '#shared/busEvents.ts';
import { Hotkey } from '#shared/ui.ts';
import { BroadcastInfo } from '../../Dialogs/BroadcastInfo/BroadcastInfo.tsx';
import { DevicesAccessDialogWrapped } from '../../Dialogs/DevicesAccessDialog/DevicesAccessDialogWrapped.tsx';
import { DevicesSettingsDialog } from '../../Dialogs/DevicesSettingsDialog/DevicesSettingsDialog.tsx';
import { EmbeddedContentDialog } from '../../Dialogs/EmbeddedContentDialog/EmbeddedContentDialog.tsx';
import { RoomLayout } from '../Layout/RoomLayout.tsx';
import { usePulse } from '../../PulseChart/usePulse.ts';
import { PulseStats } from '../PulseStats/PulseStats.tsx';
import { VideoEffectsDialog } from '../../VideoEffects/VideoEffectsDialog.tsx';
import UserProfileDialog from '../../UserProfile/UserProfileDialog.tsx';
import { useNetworkQualityVideoPolicy } from '../useNetworkQualityVideoPolicy.ts';
import type { RoomJoin } from '../useRoomJoin.ts';
import { DesktopAppSharing } from '../../Desktop/DesktopAppSharing/DesktopAppSharing.tsx';
import { SidePanel } from './SidePanel/SidePanel.tsx';
import { useCallErrorToasts } from './useCallErrorToasts.ts';
import { usePollsOnboardingToast } from './usePollsOnboardingToast.ts';
import { useSharingErrorToasts } from './useSharingErrorToasts.ts';

/** The room on a computer. */
export const RoomDesktop = observer((join: RoomJoin) => {
  const { roomStore, uiStore } = useStores();
  const pulseChart = useActivityPulse();
  useNetworkQualityVideoPolicy();
  useEscapeFromFullScreen();
  useSharingErrorToasts();
  useCallErrorToasts();
  useRequestedEffectsPanel();
  usePollsOnboardingToast();

  return (
    <>
      <RoomLayout {...join} isHidden={uiStore.isDesktopAppSharingActive}>
        <SidePanel />
        {uiStore.isDevicesDialogOpen && <DevicesSettingsDialog onClose={() => uiStore.closeDevicesDialog()} />}
        {uiStore.isUserProfileOpen && <UserProfileDialog onClose={() => uiStore.closeUserProfile()} />}
        {uiStore.isPulseDialogVisible && <PulseStats data={pulseChart} />}
        {roomStore.broadcast.isBroadcastInfoDlgVisible && <BroadcastInfo />}
        {roomStore.embeddedContent.isDialogVisible && <EmbeddedContentDialog />}
        {uiStore.isVideoEffectsDialogOpen && <VideoEffectsDialog applyEffectsStatsId="ui_effects_settings_apply" />}
      </RoomLayout>
      <DevicesAccessDialogWrapped />
      <DesktopAppSharing />
    </>
  );
});

/** How lively the room is, for those who may know. */
function useActivityPulse() {
  const { participantStore, uiStore } = useStores();
  const { pulseValue, pulseChartData } = usePulse(Boolean(participantStore.roomPermissions?.canUseRoomActivity));
  useEffect(() => uiStore.setPulseValue(pulseValue), [uiStore, pulseValue]);
  return pulseChartData;
}

function useEscapeFromFullScreen() {
  const { fullScreen } = useStores().roomStore.grid.slots;
  useEffect(() => {
    const close = () => fullScreen.close();
    hotkeysManager.registerHotkey(close, { key: Hotkey.ExitFullScreen }, AppState.RoomJoined);
    return () => hotkeysManager.unregisterHotkey(close);
  }, [fullScreen]);
}

/** The devices dialog has closed to make room for the effects, and its camera is free again. */
function useRequestedEffectsPanel() {
  const { participantStore, uiStore } = useStores();
  const { isDevicesDialogOpen, hasIntentToOpenEffectsPanel } = uiStore;
  const isWanted = !isDevicesDialogOpen && !participantStore.cameraPreviewTrack && hasIntentToOpenEffectsPanel;
  useEffect(() => {
    if (isWanted) uiStore.toggleEffectsPanel();
  }, [isWanted, uiStore]);
}
