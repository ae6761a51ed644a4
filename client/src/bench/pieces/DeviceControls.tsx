/*
 * Shows the device settings that come before a call, with buttons to join, to leave and to open
 * the access dialog. The room is prepared as soon as the session is authenticated, but joining
 * waits for a click. What is on the page follows from the room store: the settings disappear while
 * the call is joined and return after it.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useWindowState } from '#components/App/useWindowState.ts';
import { DevicesSettings } from '#components/Devices/DevicesSettings/DevicesSettings.tsx';
import { DevicesAccessDialogWrapped } from '#components/Dialogs/DevicesAccessDialog/DevicesAccessDialogWrapped.tsx';
import { DevicesSettingsDialog } from '#components/Dialogs/DevicesSettingsDialog/DevicesSettingsDialog.tsx';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { CommonSnackbar } from '#ui-kit/components/Snackbar/CommonSnackbar.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';

/** Camera and microphone at the door of a room, without the form around them: `/bench/DeviceControls?room=demo`. */
export default observer(function DeviceControls() {
  const { authStore, roomStore, participantStore, uiStore } = useStores();
  const { isAuthenticated } = authStore;
  // The settings dialog is opened and closed by this page alone, so its state is local. The access
  // dialog gets no props and is opened through uiStore.
  const [isDialogOpen, setDialogOpen] = useState(false);
  useWindowState();

  useEffect(() => {
    // Without a session nothing is asked for; the effect runs again when the flag changes.
    if (isAuthenticated) void roomStore.prepareToJoinCall(getQueryParam('room') ?? 'demo');
  }, [isAuthenticated, roomStore]);

  // Join needs a loaded room and no joined call, Leave needs a joined one, so the two are never
  // enabled together. The settings stand in a box of fixed height, 290 pixels in the compact view
  // and 400 otherwise.
  return (
    <main style={{ width: 'min(100%, 632px)', margin: 'auto', padding: 16 }}>
      {!roomStore.isRoomJoined && (
        <div style={{ height: uiStore.isMobileDeviceOrCompactView ? 290 : 400, marginBottom: 16 }}>
          <DevicesSettings handleRoomSettings={() => setDialogOpen(true)} />
        </div>
      )}
      <div style={{ display: 'flex', gap: 8 }}>
        <IconButton
          id="join"
          variant="primary"
          text="Join"
          disabled={!roomStore.room || roomStore.isRoomJoined}
          onClick={() => void roomStore.joinCall(participantStore.participantInfo)}
        />
        <IconButton id="leave" text="Leave" disabled={!roomStore.isRoomJoined} onClick={() => void roomStore.leave()} />
        <IconButton id="open-access" text="No access" onClick={() => uiStore.setIsDeviceAccessDialogOpen(true)} />
      </div>
      {isDialogOpen && <DevicesSettingsDialog onClose={() => setDialogOpen(false)} />}
      <DevicesAccessDialogWrapped />
      <CommonSnackbar />
    </main>
  );
});
