/**
 * Where a point lies on the picture of a video, which stands whole in the middle of its element: fractions of its width
 * and height. Clamped, a point beside the picture is on its edge; otherwise it has four places after the comma.
 */
export function getNormalizedVideoPoint(
  x: number,
  y: number,
  isClamped: boolean,
  video: HTMLVideoElement,
  isFromViewport = true,
): { x: number; y: number } {
  const { left, top, width, height } = video.getBoundingClientRect();
  const picture = fitPicture({ width, height }, video.videoWidth / video.videoHeight);
  const inElement = isFromViewport ? { x: x - left, y: y - top } : { x, y };
  const toFraction = (value: number) =>
    isClamped ? Math.min(Math.max(value, 0), 1) : Math.round(value * 10_000) / 10_000;
  return {
    x: toFraction((inElement.x - (width - picture.width) / 2) / picture.width),
    y: toFraction((inElement.y - (height - picture.height) / 2) / picture.height),
  };
}

/** The size of a picture that is as large as its box allows. */
export function fitPicture({ width, height }: { width: number; height: number }, aspectRatio: number) {
  return width / height > aspectRatio
    ? { width: height * aspectRatio, height }
    : { width, height: width / aspectRatio };
}
