/*
 * Joins a call without a click and shows it with the header, grid and controls of a room. The
 * effects form a chain through the stores: authentication leads to the detection of devices and
 * the preparation of the room, the fetched room info leads to the join, and the join leads to an
 * event on the bus. Each link waits for a store flag, so the order holds however long a step
 * takes.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useWindowState } from '#components/App/useWindowState.ts';
import { DevicesSettingsDialog } from '#components/Dialogs/DevicesSettingsDialog/DevicesSettingsDialog.tsx';
import { GridView } from '#components/Room/Grid/GridView.tsx';
import { ParticipantsAudio } from '#components/Room/ParticipantsAudio/ParticipantsAudio.tsx';
import { RoomHeader } from '#components/Room/Layout/Header/RoomHeader.tsx';
import { ControlPanel as Controls } from '#components/Room/Layout/ControlPanel/ControlPanel.tsx';
import { ReactionsAnimator } from '#components/Room/reactions/ReactionsAnimator.ts';
import { GridHolder } from '#components/Room/Layout/Frames/GridHolder.tsx';
import { RoomLayoutRoot } from '#components/Room/Layout/Frames/RoomLayoutRoot.tsx';
import { ToastHelp } from '#components/ToastHelp/ToastHelp.tsx';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { CommonSnackbar } from '#ui-kit/components/Snackbar/CommonSnackbar.tsx';

/**
 * The bars of a call that is joined at once: `/bench/ControlPanel?room=demo&participantName=Anna`. With `devices`, camera
 * and microphone are on from the start.
 */
export default observer(function ControlPanel() {
  const { authStore, roomStore, participantStore, uiStore } = useStores();
  const { avatarColors } = useTheme();
  const { isAuthenticated } = authStore;
  const { isInitialRoomInfoFetched, isRoomJoined, isSlotFullScreenOpened, isDemoBoardSlotFullScreen } = roomStore;
  useWindowState();

  useEffect(() => {
    if (!isAuthenticated) return;
    // Anything but null counts as on, even the text "false".
    const areDevicesOn = getQueryParam('devices') !== null;
    // Both wishes are stored before the preparation starts, because the join follows it without a
    // further step by the user.
    participantStore.deviceStore.setShouldEnableCameraAfterJoin(areDevicesOn);
    participantStore.deviceStore.setShouldEnableMicrophoneAfterJoin(areDevicesOn);
    // As at the door of the room.
    void participantStore.deviceStore
      .detectDevices()
      .then(() => roomStore.prepareToJoinCall(getQueryParam('room') ?? 'demo'));
  }, [isAuthenticated, roomStore, participantStore]);
  useEffect(() => {
    // Runs when the flag rises. Should it fall and rise again, the call is joined again.
    if (isInitialRoomInfoFetched) void roomStore.joinCall(participantStore.participantInfo);
  }, [isInitialRoomInfoFetched, roomStore, participantStore]);
  useEffect(() => {
    // Posted only when the flag is true; leaving the call posts nothing from here.
    if (isRoomJoined) eventBus.post(AppEvent.ChangeAppState, AppState.RoomJoined);
  }, [isRoomJoined]);
  useEffect(() => {
    // The animator gets its colours once, when it is made. Other colours therefore need a new one,
    // and the cleanup disposes of the old one first, so that two are not at work together.
    const animator = new ReactionsAnimator(avatarColors);
    return () => animator.dispose();
  }, [avatarColors]);

  // The layout and the grid holder get the same two flags, so that they agree on what fills the
  // screen.
  const frame = { isSlotFullScreenOpened, isDemoBoardSlotFullScreen };
  return (
    <div style={{ height: '100dvh', overflow: 'hidden' }}>
      <RoomLayoutRoot
        {...frame}
        isSidePanelVisible={uiStore.isSidePanelVisible}
        gap={uiStore.gap}
        currentSidePanelWidth={uiStore.currentSidePanelWidth}
      >
        {isInitialRoomInfoFetched && uiStore.isTopPanelDisplayed && <RoomHeader />}
        <GridHolder {...frame} isTopPanelDisplayed={uiStore.isTopPanelDisplayed}>
          <GridView id="grid-desktop" />
        </GridHolder>
        <Controls />
      </RoomLayoutRoot>
      {uiStore.isDevicesDialogOpen && <DevicesSettingsDialog onClose={() => uiStore.closeDevicesDialog()} />}
      <ParticipantsAudio />
      <CommonSnackbar isPanelsShown />
      <ToastHelp isPanelsShown />
    </div>
  );
});
