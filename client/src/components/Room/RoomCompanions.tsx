/*
 * Runs the room's background hooks and renders the dialogs that can lie over any layout. It keeps
 * no state of its own: flags in the stores say which dialog is open, and closing the links or the
 * recording dialog goes back to the store that holds its flag. The hooks run for as long as this
 * component is mounted, whichever dialogs are shown.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { DesktopAppSharing } from '../Desktop/DesktopAppSharing/DesktopAppSharing.tsx';
import { RecordBroadcastSettingsDialog } from '../Dialogs/RecordBroadcastSettingsDialog/RecordBroadcastSettingsDialog.tsx';
import { IsParticipantInRoom } from './IsParticipantInRoom/IsParticipantInRoom.tsx';
import { CallDialog } from './Layout/CallDialog.tsx';
import { useRemoteControlToasts } from './notices/useRemoteControlToasts.tsx';
import { useRemoteDrawingToasts } from './notices/useRemoteDrawingToasts.tsx';
import { useTimeLimitWarning } from './notices/useTimeLimitWarning.ts';
import { useReactionsAnimator } from './reactions/useReactionsAnimator.ts';
import { InvitesAndRolesDialog } from './RoomRoles/InvitesAndRolesDialog/InvitesAndRolesDialog.tsx';
import { useBreakoutSession } from './useBreakoutSession.ts';
import { useConnectionStatsHotkey } from './useConnectionStatsHotkey.ts';
import { useNetworkQualityVideoPolicy } from './useNetworkQualityVideoPolicy.ts';
import { useStateConsistencyMonitor } from './useStateConsistencyMonitor.ts';
import { useWaitingRoomManagement } from './waitingRoom/useWaitingRoomManagement.ts';

interface RoomCompanionsProps {
  /** The call was joined at least once since the page opened. */
  wasJoined: boolean;
}

/** What goes on beside the screen, from the join form on and through lost connections and moves to other rooms. */
const RoomCompanions = observer(({ wasJoined }: RoomCompanionsProps) => {
  const { roomStore, uiStore } = useStores();
  // The same object that `InvitesAndRolesDialog` takes when `inSpace` is left out, so the flag
  // read here is the one that the dialog's own close button acts on.
  const { accessLinks } = roomStore;
  // None of these hooks returns anything used here; they work by their side effects. They must
  // stay unconditional and above the return, since React tells hooks apart by the order of their
  // calls.
  useBreakoutSession();
  useStateConsistencyMonitor();
  useNetworkQualityVideoPolicy();
  useWaitingRoomManagement();
  useRemoteControlToasts();
  useRemoteDrawingToasts();
  useTimeLimitWarning();
  useReactionsAnimator();
  useConnectionStatsHotkey();
  return (
    <>
      {wasJoined && !deviceDetector.isMobileDevice && <DesktopAppSharing />}
      <CallDialog isOpen={accessLinks.isDialogOpen} close={() => accessLinks.closeDialog()}>
        <InvitesAndRolesDialog />
      </CallDialog>
      {uiStore.isParticipantInRoomDialogOpen && <IsParticipantInRoom isVisible />}
      <CallDialog
        isOpen={uiStore.isRecordBroadcastSettingsDialogOpen}
        close={() => uiStore.setIsRecordBroadcastSettingsDialogOpen(false)}
      >
        <RecordBroadcastSettingsDialog />
      </CallDialog>
    </>
  );
});

export default RoomCompanions;
