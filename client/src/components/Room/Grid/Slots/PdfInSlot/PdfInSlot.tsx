/*
 * Puts together the tile of a PDF file that the participant shares: header, thumbnails, the open
 * page with its sketch layers, and the sharing controls. Page, rotation and quality live in
 * pdfTrackSharing, so a change there renders the tile anew. The header, the sidebar and the arrow
 * keys all change the page through goTo. PdfPage then draws it and hands the finished picture to
 * the sketch by onDrawn.
 */
import FileText from 'lucide-react/icons/file-text';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppState } from '#shared/busEvents.ts';
import { TrackLabel } from '#shared/media.ts';
import type { PdfDocument } from '#modules/Sharing/pdfPages.ts';
import { PDF_SHARING_MAX_SIZE } from '#modules/Sharing/pdfPictureSize.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { ScreenSharingButtons } from '../PeerSlot/ScreenSharingButtons/ScreenSharingButtons.tsx';
import { useSlotFullScreenControls } from '../PeerSlot/useSlotFullScreenControls.ts';
import { SlotWithHeader } from '../SlotWithHeader/SlotWithHeader.tsx';
import { getPdfScale } from './getPdfScale.ts';
import { PageThumbnails } from './PageThumbnails.ts';
import { PdfHeader } from './PdfHeader.tsx';
import styles from './PdfInSlot.module.css';
import { PdfPage } from './PdfPage.tsx';
import { PdfSidebar } from './PdfSidebar.tsx';
import { usePdfDocument } from './usePdfDocument.ts';
import { usePdfSketch } from './usePdfSketch.tsx';
import { useSharedPdfFile } from './useSharedPdfFile.ts';

/** At such a width the page needs the room of the thumbnails. */
const NARROW_WIDTH = 600;

/** The participant's own PDF file: here its pages are turned, and what is seen here is what the others get. */
const PdfInSlot = observer(() => {
  const { t } = useTranslation();
  const { pdfTrackSharing } = useStores().participantStore;
  const { currentPage, rotate, isRenderQualityHigh } = pdfTrackSharing;
  const { toggleControls, hideControls, toggleFullScreen, isFullScreenSlot } = useSlotFullScreenControls();
  const file = useSharedPdfFile();
  const document = usePdfDocument(file);
  const [isSidebarShown, setSidebarShown] = useState(true);
  // State and not a ref, so that useWidth runs again once the element is there.
  const [root, setRoot] = useState<HTMLElement | null>(null);
  const thumbnails = useThumbnails(document, rotate);
  const sketch = usePdfSketch();
  const width = useWidth(root, () => setSidebarShown(false));

  const pageCount = document?.numPages ?? 0;
  // Brings any index into the file: of 10 pages, -1 leads to 0 and 12 to 9. Without pages, or when
  // the result is the open page, nothing happens, so a stroke is not cut short by an arrow key on
  // the last page.
  const goTo = (index: number) => {
    const page = Math.max(0, Math.min(pageCount - 1, index));
    if (!pageCount || page === currentPage) return;
    // Has to come before the page changes, as strokes and drafts belong to the page on which they
    // were begun.
    sketch.finishDrawing();
    pdfTrackSharing.setCurrentPage(page);
  };
  useArrowKeys((step) => goTo(currentPage + step));

  // The sidebar has the rotation as its key because its items look up their pictures only when
  // they mount; new thumbnails need new items. In full screen a click toggles the controls, but
  // while drawing it only hides them, and a double click then does nothing.
  return (
    <SlotWithHeader
      icon={<Icon of={FileText} size={20} />}
      title={t('room.demo.fileSharingTitle')}
      controls={
        <ScreenSharingButtons
          videoTrackLabel={TrackLabel.CustomVideo}
          localSketchController={sketch.controller}
          draftToolControls={sketch.draftToolControls}
        />
      }
    >
      <div ref={setRoot} className={styles.tile} style={{ '--scale': getPdfScale(width) } as CSSProperties}>
        <PdfHeader
          fileName={file?.name ?? ''}
          pageCount={pageCount}
          isSidebarShown={isSidebarShown}
          onToggleSidebar={() => setSidebarShown(!isSidebarShown)}
          onGoTo={goTo}
        />
        <div className={styles.body}>
          {thumbnails && isSidebarShown && (
            <PdfSidebar
              key={rotate}
              thumbnails={thumbnails}
              pageCount={pageCount}
              currentPage={currentPage}
              onGoTo={goTo}
            />
          )}
          <div
            role="presentation"
            className={styles.content}
            onClick={() => isFullScreenSlot && (sketch.isDrawing ? hideControls() : toggleControls())}
            onDoubleClick={sketch.isDrawing ? undefined : toggleFullScreen}
          >
            {document ? (
              <PdfPage
                document={document}
                index={currentPage}
                rotate={rotate}
                height={isRenderQualityHigh ? PDF_SHARING_MAX_SIZE.height : undefined}
                holder={sketch.holder}
                setHolder={sketch.setHolder}
                onDrawn={(picture) => sketch.showPage({ index: currentPage, picture, rotate })}
              >
                {sketch.sketchLayers}
              </PdfPage>
            ) : (
              <Loader centered size={48} />
            )}
          </div>
        </div>
      </div>
    </SlotWithHeader>
  );
});

export default PdfInSlot;

/** They stay while the list is hidden. */
function useThumbnails(document: PdfDocument | null, rotate: number) {
  // The pictures are drawn for one document at one rotation, so a change of either needs a new
  // set. Null until the document is open.
  const thumbnails = useMemo(() => document && new PageThumbnails(document, rotate), [document, rotate]);
  // Object URLs hold their pictures in memory until they are revoked, so a set is disposed of when
  // another replaces it or the tile goes.
  useEffect(() => () => thumbnails?.dispose(), [thumbnails]);
  return thumbnails;
}

function useWidth(element: HTMLElement | null, onNarrow: () => void) {
  const [width, setWidth] = useState(0);
  // 0 is the width before the first measurement and must not count as narrow, or the sidebar would
  // be closed in every tile.
  const isNarrow = width > 0 && width <= NARROW_WIDTH;
  const report = useEffectEvent(onNarrow);
  // Runs when the tile becomes narrow, not at each change of width. From 700 to 590 it reports,
  // from 590 to 580 it does not, so a sidebar that was opened again by hand stays open.
  useEffect(() => {
    if (isNarrow) report();
  }, [isNarrow]);
  useEffect(() => {
    if (!element) return;
    const observer = new ResizeObserver(([entry]) => entry && setWidth(entry.contentRect.width));
    observer.observe(element);
    return () => observer.disconnect();
  }, [element]);
  return width;
}

function useArrowKeys(onTurn: (step: 1 | -1) => void) {
  // The hotkeys are registered once, but an effect event calls the function of the latest render.
  // Otherwise each key press would count from the page that was open at the start.
  const turn = useEffectEvent(onTurn);
  useEffect(() => {
    // Kept in constants because unregistering needs the same functions that were registered.
    const next = () => turn(1);
    const previous = () => turn(-1);
    hotkeysManager.registerHotkey(next, { key: 'ArrowRight', keyPress: 'keydown' }, AppState.RoomJoined);
    hotkeysManager.registerHotkey(previous, { key: 'ArrowLeft', keyPress: 'keydown' }, AppState.RoomJoined);
    return () => {
      hotkeysManager.unregisterHotkey(next);
      hotkeysManager.unregisterHotkey(previous);
    };
  }, []);
}
