/*
 * Crops a stream of video frames in a worker. A crop message sets the region and starts the pipe;
 * later messages replace the region while it runs. The region is shared by the whole worker, so
 * every running pipe follows the latest one.
 */
import { type CropParams, getVisibleRect, type TransformMessage, TransformOperation } from './videoTransform.ts';

/** Read anew for every frame: the region moves while it is shared. */
let cropParams: CropParams | undefined;

globalThis.addEventListener('message', ({ data }: MessageEvent<TransformMessage>) => {
  switch (data.operation) {
    case TransformOperation.Crop:
      cropParams = { ...data.params };
      data.readable
        .pipeThrough(new TransformStream({ transform: cropFrame }))
        .pipeTo(data.writable)
        .catch((error: unknown) => console.error('TransformWorker:', error));
      break;
    case TransformOperation.SetParams:
      // Without a new region the current one stays.
      if (data.params.cropParams) cropParams = { ...data.params.cropParams };
      break;
    default:
      console.error('TransformWorker: Unknown operation', (data as { operation: unknown }).operation);
  }
});

/** The new frame shares the pixels of the old one. */
function cropFrame(frame: VideoFrame, output: TransformStreamDefaultController<VideoFrame>) {
  // An error is logged and costs one frame, not the stream. Whatever happens, the old frame is
  // closed, because unclosed frames hold on to scarce video memory.
  try {
    if (!cropParams) return;
    const visibleRect = getVisibleRect(cropParams, frame.codedWidth, frame.codedHeight);
    output.enqueue(new VideoFrame(frame, { visibleRect }));
  } catch (error) {
    console.error('TransformWorker: Failed to crop', error);
  } finally {
    frame.close();
  }
}
