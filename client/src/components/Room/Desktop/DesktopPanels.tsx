/*
 * Mounts the side panel and the dialogs of the desktop room next to each other. Whether a dialog
 * is open is kept in the stores, not here: each one reads its flag from uiStore, broadcast or
 * embeddedContent, and its close callback changes that same store, which makes the observer render
 * again. The activity pulse is measured here as well, sent to uiStore as a number and handed to
 * the statistics dialog as chart data.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { BroadcastInfo } from '../../Dialogs/BroadcastInfo/BroadcastInfo.tsx';
import { DevicesSettingsDialog } from '../../Dialogs/DevicesSettingsDialog/DevicesSettingsDialog.tsx';
import { EmbeddedContentDialog } from '../../Dialogs/EmbeddedContentDialog/EmbeddedContentDialog.tsx';
import { usePulse } from '../../PulseChart/usePulse.ts';
import UserProfileDialog from '../../UserProfile/UserProfileDialog.tsx';
import { VideoEffectsDialog } from '../../VideoEffects/VideoEffectsDialog.tsx';
import { CallDialog } from '../Layout/CallDialog.tsx';
import { PulseStats } from '../PulseStats/PulseStats.tsx';
import { SidePanel } from './SidePanel/SidePanel.tsx';

/** What a computer adds to the call. */
export const DesktopPanels = observer(() => {
  const { roomStore, uiStore } = useStores();
  const { broadcast, embeddedContent } = roomStore;
  // Called outside the dialog, so the pulse value goes on reaching uiStore while the statistics
  // are closed.
  const pulseChart = useActivityPulse();
  // Given both to the dialog's frame and to its content, so that either way of closing ends in the
  // same store call.
  const closeDevices = () => uiStore.closeDevicesDialog();
  const closeProfile = () => uiStore.closeUserProfile();
  return (
    <>
      <SidePanel />
      <CallDialog isOpen={uiStore.isDevicesDialogOpen} close={closeDevices}>
        <DevicesSettingsDialog onClose={closeDevices} />
      </CallDialog>
      <CallDialog isOpen={uiStore.isUserProfileOpen} close={closeProfile}>
        <UserProfileDialog onClose={closeProfile} />
      </CallDialog>
      <CallDialog isOpen={uiStore.isPulseDialogVisible} close={() => uiStore.togglePulseDialog()}>
        <PulseStats data={pulseChart} />
      </CallDialog>
      <CallDialog
        isOpen={broadcast.isBroadcastInfoDlgVisible}
        close={() => broadcast.setIsBroadcastInfoDlgVisible(false)}
      >
        <BroadcastInfo />
      </CallDialog>
      <CallDialog isOpen={embeddedContent.isDialogVisible} close={() => embeddedContent.closeDialog()}>
        <EmbeddedContentDialog />
      </CallDialog>
      <CallDialog isOpen={uiStore.isVideoEffectsDialogOpen} close={() => uiStore.setIsVideoEffectsDialogOpen(false)}>
        <VideoEffectsDialog applyEffectsStatsId="ui_effects_settings_apply" />
      </CallDialog>
    </>
  );
});

/** How lively the room is, for those who may know. */
function useActivityPulse() {
  const { participantStore, uiStore } = useStores();
  // Permissions may be absent, and Boolean turns that into a plain false, the same as a missing
  // right.
  const { pulseValue, pulseChartData } = usePulse(Boolean(participantStore.roomPermissions?.canUseRoomActivity));
  useEffect(() => uiStore.setPulseValue(pulseValue), [uiStore, pulseValue]);
  return pulseChartData;
}
