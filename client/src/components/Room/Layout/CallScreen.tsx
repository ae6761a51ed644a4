import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { markFirstScreenDrawn } from '#modules/Chunks/firstScreen.ts';
import { keepPage } from '#modules/Chunks/importWithRetry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { DesktopPanels } from '../Desktop/DesktopPanels.tsx';
import { GridDesktop } from '../Desktop/GridDesktop.tsx';
import { GridMobile } from '../Mobile/GridMobile.tsx';
import { MobilePanels } from '../Mobile/MobilePanels.tsx';
import { SharedComponents } from '../SharedComponents/SharedComponents.tsx';
import type { RoomJoin } from '../useRoomJoin.ts';
import { AutoJoin } from './AutoJoin/AutoJoin.tsx';
import { ControlPanel } from './ControlPanel/ControlPanel.tsx';
import { RoomLayoutRoot } from './Frames/RoomLayoutRoot.tsx';
import { RoomHeader } from './Header/RoomHeader.tsx';

/** The call: header, tiles, controls, and on a computer the side panel. */
const CallScreen = observer((join: RoomJoin) => {
  const { roomStore, uiStore } = useStores();
  const { isMobileDevice } = deviceDetector;
  // For those who came without the form.
  useEffect(markFirstScreenDrawn, []);
  // The next page may be there in a newer build only.
  const { isRoomLeft } = uiStore;
  useEffect(() => (isRoomLeft ? undefined : keepPage()), [isRoomLeft]);

  return (
    <RoomLayoutRoot
      id="room-layout"
      // The desktop application's sharing panel stands in its place. Everything in the room goes on.
      isHidden={uiStore.isDesktopAppSharingActive}
      isSidePanelVisible={uiStore.isSidePanelVisible && !isMobileDevice}
      isSlotFullScreenOpened={roomStore.isSlotFullScreenOpened}
      isDemoBoardSlotFullScreen={roomStore.isDemoBoardSlotFullScreen}
      gap={uiStore.gap}
      currentSidePanelWidth={uiStore.currentSidePanelWidth}
    >
      {join.isAutoJoin && !join.isStartButtonReady ? (
        <FullPageLoader />
      ) : (
        <>
          {isMobileDevice ? <MobilePanels /> : <DesktopPanels />}
          <HiddenBrandIcon />
          {uiStore.isTopPanelDisplayed && <RoomHeader />}
          {isMobileDevice ? <GridMobile /> : <GridDesktop />}
          <ControlPanel />
          <SharedComponents />
        </>
      )}
      <AutoJoin {...join} />
    </RoomLayoutRoot>
  );
});

export default CallScreen;

/** Takes no room: it is there so that the picture is loaded when a canvas wants to draw it. */
const HiddenBrandIcon = () => {
  const { Icon } = useTheme();
  return <Icon style={{ position: 'absolute', width: 0, height: 0 }} aria-hidden />;
};
