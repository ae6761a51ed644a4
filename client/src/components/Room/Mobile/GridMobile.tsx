import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect } from 'react';
import { useAnnouncements } from '#hooks/useAnnouncements.ts';
import { useCallReloadTracker } from '#hooks/useReloadTracker.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { GridView } from '../Grid/GridView.tsx';
import { GridHolder } from '../Layout/Frames/GridHolder.tsx';
import { OnAir } from '../OnAir/OnAir.tsx';
import { PollsMobile } from './PollsMobile/PollsMobile.tsx';
import { ChatMobile } from './ChatMobile.tsx';

const GRID_ID = 'grid-mobile';

/** The tiles on a phone or tablet, and the sheets that open over them. */
export const GridMobile = observer(() => {
  const { roomStore, uiStore } = useStores();
  const { announcementToShow } = useAnnouncements();
  const isHeaderBelowBanner = uiStore.isCompactWidth && !uiStore.isSidePanelVisible;
  const isBannerAbove = announcementToShow && (isHeaderBelowBanner || !uiStore.isTopPanelDisplayed);
  useCallReloadTracker();
  useKeyboardClosedBySwipe();

  return (
    <GridHolder
      isTopPanelDisplayed={uiStore.isTopPanelDisplayed}
      isSlotFullScreenOpened={roomStore.isSlotFullScreenOpened}
      isDemoBoardSlotFullScreen={roomStore.isDemoBoardSlotFullScreen}
      style={
        {
          '--banner': isBannerAbove ? 'var(--folded-announcement)' : '0px',
          // Where no header is, a folded banner would lie over the buttons of the tiles.
          paddingTop: uiStore.isTopPanelDisplayed ? undefined : 'var(--banner)',
        } as CSSProperties
      }
    >
      <GridView
        id={GRID_ID}
        style={uiStore.isLandscape || uiStore.isSidePanelVisible ? undefined : { minHeight: 345 }}
      />
      <OnAir targetId={GRID_ID} />
      {roomStore.isChatAllowed && <ChatMobile />}
      <PollsMobile />
    </GridHolder>
  );
});

function useKeyboardClosedBySwipe() {
  useEffect(() => {
    const leaveTextField = () => {
      const { activeElement: focused } = document;
      const isTextField =
        focused instanceof HTMLTextAreaElement || (focused instanceof HTMLInputElement && focused.type === 'text');
      if (isTextField) focused.blur();
    };
    // A swipe on the document passes the window first.
    window.addEventListener('touchmove', leaveTextField, { capture: true });
    return () => window.removeEventListener('touchmove', leaveTextField, { capture: true });
  }, []);
}
