import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { RoomJoinForm } from '../../JoinForm/RoomJoinForm.tsx';
import { RoomLayoutRoot } from './Frames/RoomLayoutRoot.tsx';
import { GridDesktop } from '../Desktop/GridDesktop.tsx';
import { GridMobile } from '../Mobile/GridMobile.tsx';
import { RoomHeader } from './Header/RoomHeader.tsx';
import { SharedComponents } from '../SharedComponents/SharedComponents.tsx';
import type { RoomJoin } from '../useRoomJoin.ts';
import { AutoJoin } from './AutoJoin/AutoJoin.tsx';
import { AutoJoinDeviceAccess } from './AutoJoin/AutoJoinDeviceAccess.tsx';
import { ControlPanel } from './ControlPanel/ControlPanel.tsx';

interface RoomLayoutProps extends RoomJoin {
  /** The desktop application's sharing panel stands in its place. Everything in the room goes on. */
  isHidden?: boolean;
  /** What a computer or a phone adds to the call. */
  children: ReactNode;
}

/** The way into the call, or the call itself: header, tiles, controls, and on a computer the side panel. */
export const RoomLayout = observer(({ isHidden = false, children, ...join }: RoomLayoutProps) => {
  const { roomStore, uiStore } = useStores();
  const isAutoJoinOn = useFeatureFlag('autoJoinWithoutJoinForm');

  if (join.isBusy && isAutoJoinOn) return <AutoJoinDeviceAccess />;
  if (join.isNeededToJoin) return <RoomJoinForm />;

  const { isMobileDevice } = deviceDetector;
  return (
    <RoomLayoutRoot
      id="room-layout"
      isHidden={isHidden}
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
          {children}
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

/** Takes no room: it is there so that the picture is loaded when a canvas wants to draw it. */
const HiddenBrandIcon = () => {
  const { Icon } = useTheme();
  return <Icon style={{ position: 'absolute', width: 0, height: 0 }} aria-hidden />;
};
