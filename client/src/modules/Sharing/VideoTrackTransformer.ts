import type { RegionRectangle } from '#bridge/types.ts';
import { type CropParams, TransformOperation } from '#workers/videoTransform.ts';
import { logger } from '../Telemetry/logger.ts';

/** Makes a video track that shows a part of another one. All work on the pictures is done in a worker. */
export class VideoTrackTransformer {
  private trackProcessor: TrackProcessor | null = null;
  private trackGenerator: TrackGenerator | null = null;

  constructor(readonly params: { track: MediaStreamTrack }) {
    const { MediaStreamTrackProcessor: Processor, MediaStreamTrackGenerator: Generator } = globalThis as FrameApi;
    if (!Processor || !Generator) {
      logger.warn('VideoTrackTransformer: MediaStreamTrackProcessor is not supported');
      return;
    }
    try {
      this.trackProcessor = new Processor(params);
      this.trackGenerator = new Generator({ kind: 'video' });
      worker ??= startWorker();
    } catch (error) {
      logger.error('ScreenSharing: Failed to create video track transformer', { error });
    }
  }

  /** The new track. */
  crop({ left, top, width, height }: RegionRectangle): MediaStreamTrack {
    const { trackProcessor, trackGenerator } = this;
    if (!trackProcessor || !trackGenerator || !worker) throw notInitialized();
    const { readable } = trackProcessor;
    const { writable } = trackGenerator;
    const params: CropParams = { rect: { left, top, width, height } };
    worker.postMessage({ operation: TransformOperation.Crop, readable, writable, params }, [readable, writable]);
    return trackGenerator;
  }

  setCropParams(cropParams: CropParams) {
    if (!worker) throw notInitialized();
    // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a worker is no window
    worker.postMessage({ operation: TransformOperation.SetParams, params: { cropParams } });
  }

  stop() {
    this.trackGenerator?.stop();
  }
}

/** One for the page, from the first shared region on. */
let worker: Worker | undefined;

function startWorker() {
  return new Worker(new URL('../../../../workers/videoTransformWorker.ts', import.meta.url), {
    type: 'module',
    name: 'videoTransformWorker',
  });
}

const notInitialized = () => new Error('VideoTrackTransformer: not initialized');

// Not every browser has these, and the type library of the web has neither.
interface FrameApi {
  MediaStreamTrackProcessor?: new (source: { track: MediaStreamTrack }) => TrackProcessor;
  MediaStreamTrackGenerator?: new (options: { kind: 'video' }) => TrackGenerator;
}
interface TrackProcessor {
  readonly readable: ReadableStream<VideoFrame>;
}
interface TrackGenerator extends MediaStreamTrack {
  readonly writable: WritableStream<VideoFrame>;
}
