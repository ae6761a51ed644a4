import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import ROZivu from '../../../../chat/ROZivu.tsx';
import { GridDesktop } from '../../components/Room/Desktop/GridDesktop.tsx';
import { SidePanel } from '../../components/Room/Desktop/SidePanel/SidePanel.tsx';
import { ControlPanel } from '../../components/Room/Layout/ControlPanel/ControlPanel.tsx';
import { GridMobile } from '../../components/Room/Mobile/GridMobile.tsx';
import { RoomLayoutRoot } from '../../components/RoomFrames/RoomLayoutRoot.tsx';
import { pelQuintApiClient } from '../../modules/Api/PelQuintApiClient.ts';
import { eventBus } from '../../modules/Bus/eventBus.ts';
import { useStores } from '../../modules/Root/StoresContext.ts';
import { AppState } from '../../modules/Shared/busEvents.ts';
import { deviceDetector } from '../../modules/Shared/deviceDetector.ts';
import { getQueryParam } from '../../modules/Shared/urlQueryService.ts';
import { CommonSnackbar } from '../../ui-kit/components/Snackbar/CommonSnackbar.tsx';

/** A call that is joined at once, with its polls and an unseen chat that brings them: `/bench/Polls?room=demo`. */
export default observer(function Polls() {
  const { authStore, participantStore, roomStore, uiStore } = useStores();
  const { isAuthenticated } = authStore;
  const { id: roomId, appId, isInitialRoomInfoFetched, isRoomJoined, polls } = roomStore;
  const { isMobileDevice } = deviceDetector;
  const displayName = getQueryParam('participantName') ?? 'Anna';
  const [userToken, setUserToken] = useState<string>();

  useEffect(() => {
    if (isAuthenticated) void roomStore.prepareToJoinCall(getQueryParam('room') ?? 'demo');
  }, [isAuthenticated, roomStore]);
  useEffect(() => {
    if (isInitialRoomInfoFetched) void roomStore.joinCall(participantStore.participantInfo);
  }, [isInitialRoomInfoFetched, roomStore, participantStore]);
  useEffect(() => {
    if (!isRoomJoined || !roomId) return;
    void pelQuintApiClient.user.getOrCreateRoomChatToken({ roomId, displayName }).then((answer) => {
      if ('userToken' in answer) setUserToken(answer.userToken);
    });
  }, [isRoomJoined, roomId, displayName]);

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
      <div hidden>
        {userToken && (
          <ROZivu
            appId={appId ?? ''}
            channelId={roomId ?? ''}
            userToken={userToken}
            pollsInitCallback={(controller) => polls.setPollsController(controller)}
            onEvent={({ event }) => {
              if (event !== 'ChatIsReady') return;
              roomStore.chat.isChatReady = true;
              eventBus.post(AppState.ChatInitialized);
            }}
          />
        )}
      </div>
      <CommonSnackbar isPanelsShown />
    </div>
  );
});
