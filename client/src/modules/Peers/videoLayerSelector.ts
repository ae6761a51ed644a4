/** How a tile draws a video whose shape is not its own. */
export const VideoFitOption = {
  /** Fills the tile while little is lost, else shows the whole video. */
  Auto: 'auto',
  Contain: 'contain',
  Cover: 'cover',
} as const;
export type VideoFitOption = (typeof VideoFitOption)[keyof typeof VideoFitOption];

export interface Resolution {
  width: number;
  height: number;
}

/** The size at which a video is drawn, in pixels. */
export interface DrawnSize {
  targetHeight: number;
  targetWidth?: number;
  videoFitOption?: VideoFitOption;
}

/** The place of the resolution whose height is closest to what is drawn; the taller one of two equally close. */
export function selectPreferredLayer(resolutions: readonly Resolution[], drawn: DrawnSize): number {
  const drawnHeight = getRenderedVideoTargetHeight(drawn, getTrackAspectRatio(resolutions));
  let best = 0;
  for (const [index, { height }] of resolutions.entries()) {
    const bestHeight = resolutions[best]!.height;
    const difference = Math.abs(height - drawnHeight) - Math.abs(bestHeight - drawnHeight);
    if (difference < 0 || (difference === 0 && height > bestHeight)) best = index;
  }
  return best;
}

/** How high the video is inside (or beyond) its tile. */
export function getRenderedVideoTargetHeight(
  { targetHeight, targetWidth, videoFitOption }: DrawnSize,
  aspectRatio: number | null,
): number {
  const height = Math.max(1, Math.round(targetHeight));
  const width = Math.max(0, Math.round(targetWidth ?? 0));
  if (!width || !videoFitOption || !aspectRatio) return height;

  const contained = Math.min(height, width / aspectRatio);
  const covering = Math.max(height, width / aspectRatio);
  if (videoFitOption === VideoFitOption.Contain) return contained;
  if (videoFitOption === VideoFitOption.Cover) return covering;

  const tileRatio = width / height;
  const mismatch = 1 - Math.min(tileRatio, aspectRatio) / Math.max(tileRatio, aspectRatio);
  if (mismatch < COVER_BELOW) return covering;
  if (mismatch <= CONTAIN_UP_TO) return contained;
  // The shapes are too far apart for either: the video covers a box that keeps a part of one side of the tile.
  const keptShare = 1 - CONTAIN_UP_TO;
  return aspectRatio > 1 && tileRatio < aspectRatio
    ? Math.max(keptShare * height, width / aspectRatio)
    : Math.max(height, (keptShare * width) / aspectRatio);
}

/** Of the largest picture on offer. */
export function getTrackAspectRatio(resolutions: readonly Resolution[]): number | null {
  let largest: Resolution | undefined;
  for (const resolution of resolutions) {
    if (!largest || areaOf(resolution) > areaOf(largest)) largest = resolution;
  }
  const ratio = largest ? largest.width / largest.height : Number.NaN;
  return Number.isFinite(ratio) && ratio > 0 ? ratio : null;
}

const areaOf = ({ width, height }: Resolution) => width * height;

/** By how much the shapes of video and tile differ, from 0, the same, to 1. */
const COVER_BELOW = 0.25;
const CONTAIN_UP_TO = 0.55;
