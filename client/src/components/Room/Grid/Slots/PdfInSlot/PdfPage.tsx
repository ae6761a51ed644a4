import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { drawPage, type PageView, type PdfDocument } from '#modules/Sharing/pdfPages.ts';
import { PDF_SHARING_MAX_SIZE } from '#modules/Sharing/pdfPictureSize.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import styles from './PdfInSlot.module.css';

interface PdfPageProps extends PageView {
  document: PdfDocument;
  /** Holds the picture of the page, once it is there. */
  holder: HTMLElement | null;
  setHolder(holder: HTMLElement | null): void;
  /** Hears of every finished picture, which is in its place by then. */
  onDrawn(picture: HTMLCanvasElement): void;
  /** What lies over the page. */
  children: ReactNode;
}

/** The page that is shown. */
export const PdfPage = ({ document, index, rotate, height, holder, setHolder, onDrawn, children }: PdfPageProps) => {
  const reportDrawn = useEffectEvent(onDrawn);
  useEffect(() => {
    if (!holder) return;
    const drawing = new AbortController();
    const show = (picture: HTMLCanvasElement | null) => {
      if (!picture || drawing.signal.aborted) return;
      // The old page stays until the new one is whole.
      holder.replaceChildren(picture);
      reportDrawn(picture);
    };
    void drawPage(document, { index, rotate, height }, drawing.signal)
      .catch((error: unknown) => {
        logger.error('PdfInSlot: Failed to draw a page', { error, index, case: 'PdfPage' });
        return createEmptyPage(holder.querySelector('canvas'));
      })
      .then(show);
    return () => drawing.abort();
  }, [document, index, rotate, height, holder]);

  return (
    <div data-testid="pdf-page" className={styles.page}>
      <div ref={setHolder} className={styles.picture} />
      {children}
    </div>
  );
};

/** In place of a page that can't be drawn, as large as the last one: nobody takes that for the new page. */
function createEmptyPage(last: HTMLCanvasElement | null): HTMLCanvasElement {
  const { width, height } = last ?? PDF_SHARING_MAX_SIZE;
  const page = Object.assign(document.createElement('canvas'), { width, height });
  const context = page.getContext('2d')!;
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, width, height);
  return page;
}
