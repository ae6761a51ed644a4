/** What the page tells the worker to do. */
export const TransformOperation = { Crop: 'crop', SetParams: 'set_params' } as const;
export type TransformOperation = (typeof TransformOperation)[keyof typeof TransformOperation];

export type TransformMessage =
  | {
      operation: typeof TransformOperation.Crop;
      readable: ReadableStream<VideoFrame>;
      writable: WritableStream<VideoFrame>;
      params: CropParams;
    }
  | { operation: typeof TransformOperation.SetParams; params: { cropParams?: CropParams } };

export interface CropParams {
  /** In fractions of the picture's width and height. */
  rect: { left: number; top: number; width: number; height: number };
}

/** The part of a picture to show, in whole pixels inside it. Colours are stored for two pixels: it starts at even ones. */
export function getVisibleRect({ rect }: CropParams, codedWidth: number, codedHeight: number) {
  const width = Math.round(rect.width * codedWidth);
  const height = Math.round(rect.height * codedHeight);
  const x = toEven(keepInside(Math.round(rect.left * codedWidth), codedWidth - width));
  const y = toEven(keepInside(Math.round(rect.top * codedHeight), codedHeight - height));
  return { x, y, width: Math.min(width, codedWidth - x), height: Math.min(height, codedHeight - y) };
}

const keepInside = (offset: number, limit: number) => Math.max(0, Math.min(limit, offset));
const toEven = (offset: number) => offset + (offset % 2);
