/*
 * Opens the file and reads its first page before the document is handed out, so the page size is
 * in the store by then. The cleanup closes the PDF and marks its run as unwanted, so late results
 * are dropped.
 */
import { useEffect, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { openPdf, type PdfDocument } from '#modules/Sharing/pdfPages.ts';
import { toError } from '#modules/Sharing/TrackSharing.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** The opened file; null until it is read. A file that can't be read ends the sharing, with a notice. */
export function usePdfDocument(file: File | null): PdfDocument | null {
  const { pdfTrackSharing } = useStores().participantStore;
  const [opened, setOpened] = useState<{ file: File; document: PdfDocument } | null>(null);

  useEffect(() => {
    if (!file) return;
    let isWanted = true;
    const pdf = openPdf(file);
    const read = async () => {
      const document = await pdf.document;
      const { width, height, rotation } = (await document.getPage(1)).getViewport({ scale: 1 });
      if (!isWanted) return;
      logger.info('PdfInSlot: pdf loaded', { width, height, rotation, pages: document.numPages });
      pdfTrackSharing.setPageOriginalSize(width, height);
      setOpened({ file, document });
    };
    read().catch((error: unknown) => {
      // A late failure of a replaced file must not end the sharing of the next one.
      if (!isWanted) return;
      logger.error('PdfInSlot: Failed to load pdf', { error, case: 'usePdfDocument' });
      pdfTrackSharing.setToggleError(toError(error));
      void pdfTrackSharing.disable();
    });
    return () => {
      isWanted = false;
      pdf.close();
    };
  }, [file, pdfTrackSharing]);

  // After a change of file the state holds the old pair until the new file is read. The comparison
  // keeps that closed document from being handed out.
  return opened?.file === file ? (opened?.document ?? null) : null;
}
