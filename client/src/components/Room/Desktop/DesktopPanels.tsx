import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { BroadcastInfo } from '../../Dialogs/BroadcastInfo/BroadcastInfo.tsx';
import { DevicesSettingsDialog } from '../../Dialogs/DevicesSettingsDialog/DevicesSettingsDialog.tsx';
import { EmbeddedContentDialog } from '../../Dialogs/EmbeddedContentDialog/EmbeddedContentDialog.tsx';
import { usePulse } from '../../PulseChart/usePulse.ts';
import UserProfileDialog from '../../UserProfile/UserProfileDialog.tsx';
import { VideoEffectsDialog } from '../../VideoEffects/VideoEffectsDialog.tsx';
import { PulseStats } from '../PulseStats/PulseStats.tsx';
import { SidePanel } from './SidePanel/SidePanel.tsx';

/** What a computer adds to the call. */
export const DesktopPanels = observer(() => {
  const { roomStore, uiStore } = useStores();
  const pulseChart = useActivityPulse();
  return (
    <>
      <SidePanel />
      {uiStore.isDevicesDialogOpen && <DevicesSettingsDialog onClose={() => uiStore.closeDevicesDialog()} />}
      {uiStore.isUserProfileOpen && <UserProfileDialog onClose={() => uiStore.closeUserProfile()} />}
      {uiStore.isPulseDialogVisible && <PulseStats data={pulseChart} />}
      {roomStore.broadcast.isBroadcastInfoDlgVisible && <BroadcastInfo />}
      {roomStore.embeddedContent.isDialogVisible && <EmbeddedContentDialog />}
      {uiStore.isVideoEffectsDialogOpen && <VideoEffectsDialog applyEffectsStatsId="ui_effects_settings_apply" />}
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
