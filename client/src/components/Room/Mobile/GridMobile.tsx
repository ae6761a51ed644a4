import { observer } from 'mobx-react-lite';
import { useAnnouncements } from '#hooks/useAnnouncements.ts';
import { useCallReloadTracker } from '#hooks/useReloadTracker.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { GridView } from '../Grid/GridView.tsx';
import { GridHolder } from '../Layout/Frames/GridHolder.tsx';
import { OnAir } from '../OnAir/OnAir.tsx';
import { PollsMobile } from './PollsMobile/PollsMobile.tsx';
import { ChatMobile } from './ChatMobile.tsx';
import { useKeyboardClosedBySwipe } from './useKeyboardClosedBySwipe.ts';

const GRID_ID = 'grid-mobile';

/** The tiles on a phone or tablet, and the sheets that open over them. */
export const GridMobile = observer(() => {
  const { roomStore, uiStore } = useStores();
  const { announcementToShow } = useAnnouncements();
  const isLyingWide = uiStore.isLandscape && !uiStore.isCompactWidth;
  useCallReloadTracker();
  useKeyboardClosedBySwipe();

  return (
    <GridHolder
      isTopPanelDisplayed={uiStore.isTopPanelDisplayed}
      isSlotFullScreenOpened={roomStore.isSlotFullScreenOpened}
      isDemoBoardSlotFullScreen={roomStore.isDemoBoardSlotFullScreen}
      // Where no header is, a folded banner would lie over the buttons of the tiles.
      style={{
        paddingTop: announcementToShow && !uiStore.isTopPanelDisplayed ? 'var(--folded-announcement)' : undefined,
      }}
    >
      <GridView id={GRID_ID} style={isLyingWide ? undefined : { minHeight: 345 }} />
      <OnAir targetId={GRID_ID} />
      {roomStore.isChatAllowed && <ChatMobile />}
      <PollsMobile />
    </GridHolder>
  );
});
