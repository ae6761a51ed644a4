/*
 * Lays out the grid of tiles in one of two ways. A recorder gets a bare box as large as the
 * viewport, while a person gets the grid inside a holder that follows the top panel and
 * full-screen flags, with the on-air mark aimed at the grid by its id.
 */
import { observer } from 'mobx-react-lite';
import { useCallReloadTracker } from '#hooks/useReloadTracker.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { GridView } from '../Grid/GridView.tsx';
import { GridHolder } from '../Layout/Frames/GridHolder.tsx';
import { OnAir } from '../OnAir/OnAir.tsx';

const GRID_ID = 'grid-desktop';

/** The tiles on a computer. The cloud recorder sees nothing but them. */
export const GridDesktop = observer(({ isRecorder = false }: { isRecorder?: boolean }) => {
  const { roomStore, uiStore } = useStores();
  // Stands before the early return, since hooks must run in the same order on each render; the
  // recorder's page therefore runs it too.
  useCallReloadTracker();

  if (isRecorder) {
    return (
      <div style={{ display: 'flex', width: '100vw', height: '100vh' }}>
        <GridView id={GRID_ID} />
      </div>
    );
  }
  return (
    <GridHolder
      isTopPanelDisplayed={uiStore.isTopPanelDisplayed}
      isSlotFullScreenOpened={roomStore.isSlotFullScreenOpened}
      isDemoBoardSlotFullScreen={roomStore.isDemoBoardSlotFullScreen}
    >
      <GridView id={GRID_ID} />
      <OnAir targetId={GRID_ID} />
    </GridHolder>
  );
});
