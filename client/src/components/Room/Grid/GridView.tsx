/*
 * Tells the grid's store how much room there is and draws what the stores make of it. The holder
 * is measured and its size goes to gridComposer.setBounds; template, page and pattern are read
 * from the stores and passed to GridComposer as props. Measuring rests while a tile fills the
 * screen. Errors of pinning are shown from here too, as toasts.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, Suspense, useEffect, useRef } from 'react';
import { t } from '#locales/i18n.ts';
import type { Size } from '#modules/Grid/gridTemplates.ts';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { GridViewSetting } from '#shared/ui.ts';
import { GridSnackbar } from '#ui-kit/components/Snackbar/GridSnackbar.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { PieceBoundary } from '../../ErrorBoundary/PieceBoundary.tsx';
import { GridComposer } from './GridComposer.tsx';
import styles from './GridView.module.css';

/**
 * Fetched when the overlay is first rendered, so a call without it does not load this code.
 * Suspense below has no fallback and shows nothing meanwhile.
 */
const ConnectionStats = lazyWithRetry(
  () => import('../../Debug/AggregateConnectionStatsOverlay/AggregateConnectionStatsOverlay.tsx'),
);

interface GridViewProps {
  id?: string;
  style?: CSSProperties;
  /** Divides the tiles as for this size, whatever there is. */
  bounds?: Readonly<Size>;
}

/** The tiles of the call. They divide whatever room their parent gives them. */
export const GridView = observer(({ id, style, bounds }: GridViewProps) => {
  const { roomStore, uiStore } = useStores();
  const { slots, gridComposer, viewSettings } = roomStore.grid;
  const { fullScreen, pagination, pins } = slots;
  const { isOpen: isFullScreen } = fullScreen;
  const holder = useRef<HTMLDivElement>(null);

  useEffect(() => {
    // Forgets a tile that went away while it filled the screen.
    if (!isFullScreen) fullScreen.close();
  }, [isFullScreen, fullScreen]);

  useEffect(() => {
    // Under a tile that fills the screen the grid stays as it was.
    if (isFullScreen) return;
    // Already set, as effects run after the div is in the page.
    const element = holder.current!;
    const measure = () => {
      // Given bounds win over the element: with bounds of 1280 by 720, a holder of 640 by 360
      // still reports 1280 by 720.
      const { width, height } = bounds ?? { width: element.clientWidth, height: element.clientHeight };
      // A hidden grid leaves the tiles to the one that is seen.
      if (width && height) gridComposer.setBounds(width, height);
    };
    // Measures at once, as the observer's first call comes only later. The effect runs again when
    // full screen ends, so this also catches a size that changed meanwhile.
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    // Without this the observer would go on calling setBounds under a tile that fills the screen,
    // and another one would be added with each run of the effect.
    return () => observer.disconnect();
  }, [isFullScreen, gridComposer, bounds]);

  const pinError = pins.lastError?.errorMessage;
  // Tied to the message, so a render with the same error shows no second toast; the message has to
  // change or go away first.
  useEffect(() => {
    if (pinError) showErrorToast(t(pinError));
  }, [pinError]);

  // Also decides on the pattern of the small grid below: with hybridPagination it is
  // smallSlotsDataNoBigSlot, otherwise smallSlotsGridData.
  const { currentTemplateOptions } = gridComposer;
  return (
    <div
      ref={holder}
      id={id}
      data-qa="room-info"
      data-template-id={gridComposer.templateId}
      className={`${styles.holder} ${isFullScreen ? styles.fullScreen : ''}`}
      style={style}
    >
      <GridSnackbar />
      {uiStore.isConnectionStatsOverlayVisible && (
        <PieceBoundary isSilent piece="connection stats">
          <Suspense>
            <ConnectionStats />
          </Suspense>
        </PieceBoundary>
      )}
      <GridComposer
        gridId={id}
        page={pagination.page}
        isPagination={pagination.isPaginable}
        hasBigSlots={gridComposer.hasBigSlots}
        hasSmallSlots={gridComposer.hasSmallSlots}
        gridComposer={gridComposer}
        templateOptions={currentTemplateOptions}
        isSpeakerPanelOn={viewSettings.isEnabled(GridViewSetting.SpeakingParticipants)}
        isRaisedHandsPanelOn={viewSettings.isEnabled(GridViewSetting.RaisedHands)}
        smallGridPattern={
          currentTemplateOptions.hybridPagination
            ? gridComposer.smallSlotsDataNoBigSlot
            : gridComposer.smallSlotsGridData
        }
        gap={uiStore.gap}
        isCompactWidth={uiStore.isCompactGridGap}
        isCompactWithSidePanel={uiStore.isCompactGridGapWithSidePanel}
        isSidePanelVisible={uiStore.isSidePanelVisible}
        noOuterPadding={uiStore.isDesktopAppSharingActive}
      />
    </div>
  );
});
