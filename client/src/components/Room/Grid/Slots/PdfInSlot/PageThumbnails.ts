import { drawPage, type PdfDocument } from '#modules/Sharing/pdfPages.ts';
import { logger } from '#modules/Telemetry/logger.ts';

export const THUMBNAIL_WIDTH = 123;

/** Small pictures of the pages of a file, turned as it is now. Each is drawn once. */
export class PageThumbnails {
  private readonly urls = new Map<number, string>();

  constructor(
    private readonly document: PdfDocument,
    readonly rotate: number,
  ) {}

  /** The address of a picture that is there already. */
  get(index: number): string | undefined {
    return this.urls.get(index);
  }

  /** Nothing when it is not wanted any more or could not be made. */
  async draw(index: number, signal: AbortSignal): Promise<string | undefined> {
    const { document, rotate } = this;
    try {
      const canvas = await drawPage(document, { index, rotate, width: THUMBNAIL_WIDTH * devicePixelRatio }, signal);
      const picture = canvas && (await toJpeg(canvas));
      if (!picture || signal.aborted) return undefined;
      const url = URL.createObjectURL(picture);
      this.urls.set(index, url);
      return url;
    } catch (error) {
      logger.error('PdfSharing: Failed to create object URL for thumbnail', { error, index });
      return undefined;
    }
  }

  /** Nobody shows them any more. */
  dispose() {
    for (const url of this.urls.values()) URL.revokeObjectURL(url);
    this.urls.clear();
  }
}

function toJpeg(canvas: HTMLCanvasElement): Promise<Blob | null> {
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.7));
}
