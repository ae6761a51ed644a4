/*
 * Hands the drawing to a worker while the page keeps gathering pictures. The page's canvas gives
 * its control away in init, and the stream is still captured from that same element. Each frame is
 * prepared here, video elements are turned into bitmaps, and the pictures move to the worker
 * without being copied. init has to succeed before frames are sent, and it can run only once for a
 * bridge, because a canvas can't be transferred twice.
 */
import { PIP_FRAME_RATE, type PipFrameData, type PipSlotRenderData, type PipThemeColors } from './pipFrame.ts';
import { listPictures, type PipRendererParams } from './PipRendererBase.ts';
import type { PipFrameSource } from './PipFrameSource.ts';
import { type PipWorkerAnswer, PipWorkerMessageType, type PipWorkerRequest } from './pipWorkerMessages.ts';
import { loadSpeakerImageBitmap } from './speakerIcon.ts';

/** Lets a worker draw, so that the page only gathers the pictures. */
export class PipWorkerBridge {
  private readonly worker: Worker;
  private readonly outputCanvas = document.createElement('canvas');
  private rendering = false;

  constructor(
    private readonly params: PipRendererParams & { source: PipFrameSource },
    private readonly forceCanvas = false,
  ) {
    // Thrown before a worker exists, so there is nothing to stop afterwards.
    if (!('transferControlToOffscreen' in this.outputCanvas)) {
      throw new Error('PipWorkerBridge: OffscreenCanvas transfer not supported');
    }
    this.worker = new Worker(new URL('./pipWorker.ts', import.meta.url), { type: 'module', name: 'pipWorker' });
    this.worker.addEventListener('error', (error) => {
      params.logger.error('PiP: Worker uncaught error', { error: error.message });
    });
  }

  get videoFrameProvider() {
    return this.params.videoFrameProvider;
  }

  /** Fails when the worker can't draw, can't even start or doesn't answer. */
  async init() {
    const { noCamText, themeColors, colorKeys, logger } = this.params;
    // Listening starts before the request goes out, so that neither an answer nor an early error
    // is missed.
    const ready = this.waitForWorker();
    const canvas = this.outputCanvas.transferControlToOffscreen();
    const params = { noCamText, themeColors, colorKeys };
    this.post({ type: PipWorkerMessageType.Init, canvas, params, forceCanvas: this.forceCanvas }, [canvas]);
    const rendererType = await ready;

    await this.sendSpeakerImage(themeColors);
    logger.info(`PiP: Worker started with ${rendererType} renderer`);
  }

  /** Left out while the frame before is still being gathered. */
  async renderFrame() {
    // Bitmaps are made asynchronously, so a call can come while the last one still waits. It is
    // dropped, not queued, and frames can't pile up or overtake each other.
    if (this.rendering) return;
    this.rendering = true;
    try {
      const frameData = await toTransferableFrameData(this.params.source.prepareFrameData());
      // The pictures belong to the worker from here on, which is why the page doesn't close them.
      this.post({ type: PipWorkerMessageType.RenderFrame, frameData }, collectFrameTransfers(frameData));
    } finally {
      // Also reset after a failure; otherwise no further frame would ever be drawn.
      this.rendering = false;
    }
    this.videoFrameProvider?.cleanup(IDLE_TRACK_MS);
  }

  captureOutputStream() {
    return this.outputCanvas.captureStream(PIP_FRAME_RATE);
  }

  setThemeColors(colors: PipThemeColors) {
    this.post({ type: PipWorkerMessageType.SetThemeColors, colors });
    // The icon has its colour baked in, so it is loaded anew and follows the colours a little
    // later.
    void this.sendSpeakerImage(colors);
  }

  setNoCamText(text: string) {
    this.post({ type: PipWorkerMessageType.SetNoCamText, text });
  }

  destroy() {
    this.post({ type: PipWorkerMessageType.Destroy });
    this.worker.terminate();
    this.videoFrameProvider?.destroy();
  }

  private async sendSpeakerImage(colors: PipThemeColors) {
    const { colorKeys, logger } = this.params;
    const bitmap = await loadSpeakerImageBitmap(colors[colorKeys.speaker.iconColor]!, logger);
    if (bitmap) this.post({ type: PipWorkerMessageType.SetSpeakerImage, bitmap }, [bitmap]);
  }

  private waitForWorker() {
    return new Promise<string>((resolve, reject) => {
      // One abort removes both listeners and clears the timer, so the first of answer, error and
      // timeout decides. Errors after the start only reach the logger.
      const listening = new AbortController();
      const { signal } = listening;
      const timer = setTimeout(() => {
        listening.abort();
        reject(new Error('The worker did not answer'));
      }, LONGEST_START_MS);
      signal.addEventListener('abort', () => clearTimeout(timer));
      const hear = ({ data }: MessageEvent<PipWorkerAnswer>) => {
        listening.abort();
        if (data.type === PipWorkerMessageType.Ready) resolve(data.rendererType);
        else reject(new Error(data.error));
      };
      const fail = ({ message }: ErrorEvent) => {
        listening.abort();
        // A script that can't be loaded may give an error without a message.
        reject(new Error(message || 'The worker did not start'));
      };
      this.worker.addEventListener('message', hear, { signal });
      this.worker.addEventListener('error', fail, { signal });
    });
  }

  private post(message: PipWorkerRequest, transfer: Transferable[] = []) {
    this.worker.postMessage(message, transfer);
  }
}

/** A worker needs a fifth of it. The person who clicked waits, and the next renderer needs some time as well. */
const LONGEST_START_MS = 1500;

/** What is no more shown is no more read. */
const IDLE_TRACK_MS = 2000;

/** Elements of the page can't be sent: their pictures are. */
async function toTransferableFrameData(frameData: PipFrameData): Promise<PipFrameData> {
  // All slots are converted at once and keep their order, with null for a tile that has no picture
  // yet, so each one still matches its place in the grid.
  const [mySlot, dynamicSlot, slots] = await Promise.all([
    toTransferableSlot(frameData.mySlot),
    toTransferableSlot(frameData.dynamicSlot),
    Promise.all(frameData.slots.map(toTransferableSlot)),
  ]);
  return { ...frameData, mySlot, dynamicSlot, slots };
}

async function toTransferableSlot(slot: PipSlotRenderData | null): Promise<PipSlotRenderData | null> {
  // Only video elements are converted; null and frames from the provider pass through as they are.
  return slot?.frame instanceof HTMLVideoElement ? { ...slot, frame: await createImageBitmap(slot.frame) } : slot;
}

/**
 * Meant for data that has been converted: a video element would be left out of the list, and
 * posting it would fail.
 */
function collectFrameTransfers(frameData: PipFrameData) {
  return listPictures(frameData).filter((picture) => !(picture instanceof HTMLVideoElement)) as Transferable[];
}
