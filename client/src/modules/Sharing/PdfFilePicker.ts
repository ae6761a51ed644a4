import { logger } from '../Telemetry/logger.ts';

/** Lets the person choose a PDF file with the browser's own dialog. */
export class PdfFilePicker {
  private input: HTMLInputElement | null = null;

  /** Without a file when the dialog was closed with an empty choice; not called at all when it was cancelled. */
  open(onChoice: (file: File | null) => void) {
    this.close();
    const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'application/pdf' });
    input.hidden = true;
    input.addEventListener('change', () => {
      const file = input.files?.[0] ?? null;
      this.close();
      logger.info('PdfSharing: File picker change event', { hasFile: Boolean(file) });
      onChoice(file);
    });
    input.addEventListener('cancel', () => {
      this.close();
      logger.info('PdfSharing: File picker cancelled');
    });
    // Some browsers open the dialog only for a field that is in the page.
    document.body.append(input);
    this.input = input;
    logger.info('PdfSharing: Opening file picker');
    input.click();
  }

  private close() {
    this.input?.remove();
    this.input = null;
  }
}
