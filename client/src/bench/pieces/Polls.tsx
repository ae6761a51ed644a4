/*
 * Draws the room layout and joins a call without asking for anything first. Two effects form a
 * chain: once the auth store reports a session the room is prepared, and once the room store
 * reports its first info as fetched the call is joined. Both flags are read while an observer
 * renders, so a change in either store redraws the component and lets the next effect run.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { GridDesktop } from '#components/Room/Desktop/GridDesktop.tsx';
import { SidePanel } from '#components/Room/Desktop/SidePanel/SidePanel.tsx';
import { ControlPanel } from '#components/Room/Layout/ControlPanel/ControlPanel.tsx';
import { GridMobile } from '#components/Room/Mobile/GridMobile.tsx';
import { RoomLayoutRoot } from '#components/Room/Layout/Frames/RoomLayoutRoot.tsx';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { CommonSnackbar } from '#ui-kit/components/Snackbar/CommonSnackbar.tsx';

/** A call that is joined at once, with its polls and the chat that brings them: `/bench/Polls?room=demo`. */
export default observer(function Polls() {
  const { authStore, participantStore, roomStore, uiStore } = useStores();
  const { isAuthenticated } = authStore;
  const { isInitialRoomInfoFetched } = roomStore;
  const { isMobileDevice } = deviceDetector;

  useEffect(() => {
    if (isAuthenticated) void roomStore.prepareToJoinCall(getQueryParam('room') ?? 'demo');
  }, [isAuthenticated, roomStore]);
  useEffect(() => {
    // `participantInfo` is read at the moment of joining and is no dependency, so later changes to
    // it do not join the call again.
    if (isInitialRoomInfoFetched) void roomStore.joinCall(participantStore.participantInfo);
  }, [isInitialRoomInfoFetched, roomStore, participantStore]);

  // A mobile device gets its own grid and no side panel: the layout is told that none is visible,
  // whatever the store says.
  return (
    <div style={{ height: '100dvh', overflow: 'hidden' }}>
      <RoomLayoutRoot
        isSlotFullScreenOpened={false}
        isDemoBoardSlotFullScreen={false}
        isSidePanelVisible={!isMobileDevice && uiStore.isSidePanelVisible}
        gap={uiStore.gap}
        currentSidePanelWidth={uiStore.currentSidePanelWidth}
      >
        {isMobileDevice ? <GridMobile /> : <GridDesktop />}
        {!isMobileDevice && <SidePanel />}
        <ControlPanel />
      </RoomLayoutRoot>
      <CommonSnackbar isPanelsShown />
    </div>
  );
});
