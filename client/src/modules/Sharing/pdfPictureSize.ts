import { getCanvasContainPadding, type Size } from '#shared/containedPicture.ts';

export interface Box extends Size {
  left: number;
  top: number;
}

export const PDF_SHARING_MAX_SIZE: Readonly<Size> = { width: 2560, height: 1440 };

/** How large the video of a page is: a wide page is limited in its width, any other in its height. */
export function fitToLimit({ width, height }: Size): Size {
  const limit = PDF_SHARING_MAX_SIZE;
  const scale = width > height ? Math.min(1, limit.width / width) : Math.min(1, limit.height / height);
  return { width: Math.floor(width * scale), height: Math.floor(height * scale) };
}

/** As large as it can be without losing its shape, and in the middle. */
export function fitInside(picture: Size, frame: Size): Box {
  const place = getCanvasContainPadding(frame.width, frame.height, picture.width, picture.height);
  return { left: place.offsetX, top: place.offsetY, width: place.imageWidth, height: place.imageHeight };
}
