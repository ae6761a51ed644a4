import {
  PIP_CELL_HEIGHT,
  PIP_FRAME_RATE,
  PIP_FRAME_WIDTH,
  type PipColorKeys,
  type PipFrameData,
  type PipLogger,
  type PipPicture,
  type PipThemeColors,
} from './pipFrame.ts';
import type { PipFrameSource } from './PipFrameSource.ts';
import { loadSpeakerImageBitmap } from './speakerIcon.ts';
import type { VideoFrameProvider } from './VideoFrameProvider.ts';

/** Draws the call into one canvas. On the page it gathers the pictures itself, in a worker it is given them. */
export abstract class PipRendererBase {
  protected noCamText: string;
  protected speakerImage: ImageBitmap | null = null;
  private lastCleanupTime = 0;

  constructor(
    protected readonly params: PipRendererParams,
    protected readonly canvas: PipCanvas,
  ) {
    this.noCamText = params.noCamText;
  }

  /** Fails where this kind of drawing doesn't work. */
  async init() {
    const { colorKeys, themeColors, logger } = this.params;
    const bitmap = await loadSpeakerImageBitmap(themeColors[colorKeys.speaker.iconColor]!, logger);
    if (bitmap) this.setSpeakerImage(bitmap);
  }

  protected abstract doRenderFrame(frameData: PipFrameData): void;
  /** For the next frame. */
  abstract setThemeColors(colors: PipThemeColors): void;

  get videoFrameProvider() {
    return this.params.videoFrameProvider;
  }

  /** The pictures are closed afterwards. */
  renderFrame(frameData: PipFrameData | undefined = this.params.source?.prepareFrameData()) {
    if (!frameData) return;
    try {
      this.doRenderFrame(frameData);
    } finally {
      closeFrames(frameData);
    }
    if (Date.now() - this.lastCleanupTime <= CACHE_TTL) return;
    this.lastCleanupTime = Date.now();
    this.cleanupCaches(CACHE_TTL);
  }

  /** Null in a worker: there the page captures the canvas that it gave away. */
  captureOutputStream(): MediaStream | null {
    return 'captureStream' in this.canvas ? this.canvas.captureStream(PIP_FRAME_RATE) : null;
  }

  setNoCamText(text: string) {
    this.noCamText = text;
  }

  setSpeakerImage(bitmap: ImageBitmap) {
    this.speakerImage?.close();
    this.speakerImage = bitmap;
  }

  destroy() {
    this.speakerImage?.close();
    this.speakerImage = null;
    this.videoFrameProvider?.destroy();
  }

  protected cleanupCaches(ttl: number) {
    this.videoFrameProvider?.cleanup(ttl);
  }

  /** A canvas is emptied by it, even if its size stays the same. */
  protected setSize(height = PIP_CELL_HEIGHT) {
    if (this.canvas.width === PIP_FRAME_WIDTH && this.canvas.height === height) return;
    this.canvas.width = PIP_FRAME_WIDTH;
    this.canvas.height = height;
  }
}

export type PipCanvas = HTMLCanvasElement | OffscreenCanvas;

export interface PipRendererParams {
  noCamText: string;
  themeColors: PipThemeColors;
  colorKeys: PipColorKeys;
  logger: PipLogger;
  /** Both are absent in a worker. */
  source?: PipFrameSource;
  videoFrameProvider?: VideoFrameProvider | null;
}

export function closeFrames(frameData: PipFrameData) {
  for (const picture of listPictures(frameData)) if ('close' in picture) picture.close();
}

export function listPictures({ mySlot, dynamicSlot, slots }: PipFrameData): PipPicture[] {
  return [mySlot, dynamicSlot, ...slots].flatMap((slot) => slot?.frame ?? []);
}

/** What nobody used for so many milliseconds is dropped, and so often is looked for it. */
const CACHE_TTL = 2000;
