import type { Size } from '#shared/containedPicture.ts';
import { type Box, fitInside, fitToLimit, PDF_SHARING_MAX_SIZE } from './pdfPictureSize.ts';

const REPEAT_INTERVAL_MS = 100;
const FALLBACK_FRAME_RATE = 8;

/** The hidden canvas whose video the others get while a file is shared. */
export class PdfCanvas {
  private canvas: HTMLCanvasElement | null = null;
  private context: CanvasRenderingContext2D | null = null;
  private track: CanvasCaptureMediaStreamTrack | undefined;
  /** Frames are sent only when one is asked for. */
  private isManualFrameRequestMode = false;
  /** The last picture as it came, for sending it again. */
  private lastPicture: HTMLCanvasElement | null = null;
  private timer: ReturnType<typeof setInterval> | undefined;

  /** The video of it; nothing where the browser can't draw. */
  open(): MediaStreamTrack | null {
    this.close();
    const canvas = Object.assign(document.createElement('canvas'), PDF_SHARING_MAX_SIZE);
    const context = canvas.getContext('2d');
    if (!context) return null;
    canvas.hidden = true;
    document.body.append(canvas);
    this.canvas = canvas;
    this.context = context;

    const track = this.capture(canvas);
    // Letters matter more than smooth movement.
    if ('contentHint' in track) track.contentHint = 'text';
    this.track = track;
    this.requestFrame();
    return track;
  }

  close() {
    this.stopRepeating();
    this.canvas?.remove();
    this.canvas = null;
    this.context = null;
    this.track = undefined;
    this.lastPicture = null;
    this.isManualFrameRequestMode = false;
  }

  show(picture: HTMLCanvasElement) {
    const { canvas } = this;
    if (!canvas || !picture.width || !picture.height) return;
    const { width, height } = fitToLimit(picture);
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
    this.draw(picture);
    this.keep(picture);
    this.requestFrame();
  }

  startRepeating() {
    this.stopRepeating();
    if (!this.canvas) return;
    this.timer = setInterval(() => {
      if (!this.lastPicture) return;
      this.draw(this.lastPicture);
      this.requestFrame();
    }, REPEAT_INTERVAL_MS);
  }

  stopRepeating() {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  private capture(canvas: HTMLCanvasElement): CanvasCaptureMediaStreamTrack {
    const captureAt = (frameRate: number) =>
      canvas.captureStream(frameRate).getVideoTracks()[0] as CanvasCaptureMediaStreamTrack;
    try {
      const track = captureAt(0);
      // Firefox takes no requests on the track, and would show the others the first picture for ever.
      this.isManualFrameRequestMode = 'requestFrame' in track;
      if (this.isManualFrameRequestMode) return track;
      track.stop();
    } catch {
      this.isManualFrameRequestMode = false;
    }
    return captureAt(FALLBACK_FRAME_RATE);
  }

  private requestFrame() {
    if (this.isManualFrameRequestMode) this.track?.requestFrame();
  }

  private draw(picture: HTMLCanvasElement) {
    const { canvas, context } = this;
    if (!canvas || !context) return;
    context.fillStyle = 'black';
    context.fillRect(0, 0, canvas.width, canvas.height);
    const { left, top, width, height } = overdrawn(fitInside(picture, canvas));
    context.drawImage(picture, left, top, width, height);
  }

  private keep(picture: HTMLCanvasElement) {
    const { width, height } = picture;
    this.lastPicture ??= document.createElement('canvas');
    if (this.lastPicture.width !== width || this.lastPicture.height !== height) {
      Object.assign(this.lastPicture, { width, height } satisfies Size);
    }
    this.lastPicture.getContext('2d')?.drawImage(picture, 0, 0);
  }
}

/** Rounding leaves no dark line at the edges. */
const overdrawn = ({ left, top, width, height }: Box): Box => ({
  left: left - 2,
  top: top - 2,
  width: width + 4,
  height: height + 4,
});
