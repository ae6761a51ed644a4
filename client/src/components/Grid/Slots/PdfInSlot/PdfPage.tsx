import { useEffect, useRef } from 'react';
import { useStores } from '../../../../modules/Root/StoresContext.ts';
import { drawPage, type PageView, type PdfDocument } from '../../../../modules/Sharing/pdfPages.ts';
import { logger } from '../../../../modules/Telemetry/logger.ts';
import styles from './PdfInSlot.module.css';

/** The page that is shown. Every finished picture of it goes to the others as well. */
export const PdfPage = ({ document, index, rotate, height }: PageView & { document: PdfDocument }) => {
  const { pdfTrackSharing } = useStores().participantStore;
  const holder = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const drawing = new AbortController();
    const show = (picture: HTMLCanvasElement | null) => {
      if (!picture || drawing.signal.aborted) return;
      // The old page stays until the new one is whole.
      holder.current?.replaceChildren(picture);
      pdfTrackSharing.updateCanvas(picture);
      // Who comes later sees it too.
      pdfTrackSharing.startLastFrameSender();
    };
    drawPage(document, { index, rotate, height }, drawing.signal)
      .then(show)
      .catch((error: unknown) => logger.error('PdfInSlot: Failed to draw a page', { error, index, case: 'PdfPage' }));
    return () => drawing.abort();
  }, [document, index, rotate, height, pdfTrackSharing]);

  return <div ref={holder} data-testid="pdf-page" className={styles.page} />;
};
