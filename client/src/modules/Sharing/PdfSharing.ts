import { TrackSharing } from './TrackSharing.ts';

/** The participant's shared PDF file, sent as a video of its pages. */
export class PdfSharing extends TrackSharing {
  // No file is shared yet.
  readonly pdfFile: File | null = null;

  async disable() {}
}
