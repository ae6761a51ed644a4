import { getCanvasContainPadding } from '#shared/containedPicture.ts';

/**
 * Where a point of the viewport lies on the picture of a video, which stands whole in the middle of its element: fractions
 * of its width and height. A point beside the picture is on its edge.
 */
export function getNormalizedVideoPoint(clientX: number, clientY: number, video: HTMLVideoElement) {
  const { left, top, width, height } = video.getBoundingClientRect();
  const place = getCanvasContainPadding(width, height, video.videoWidth, video.videoHeight);
  const clamp = (fraction: number) => Math.min(Math.max(fraction, 0), 1);
  return {
    x: clamp((clientX - left - place.offsetX) / place.imageWidth),
    y: clamp((clientY - top - place.offsetY) / place.imageHeight),
  };
}
