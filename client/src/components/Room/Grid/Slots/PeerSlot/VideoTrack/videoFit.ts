import { VideoFitOption } from '#modules/Peers/videoLayerSelector.ts';

/** How a video element fills its tile; written as its whole inline style. */
export interface FitStyle {
  objectFit: 'contain' | 'cover';
  width: string;
  height: string;
}

/** Fills the tile while little is lost, shows all of the video where more would be, and a strip of it in the middle at last. */
export function getVideoFitStyle(videoAspect?: number, width?: number, height?: number): FitStyle {
  if (!videoAspect || !width || !height) return whole('contain');
  const tileAspect = width / height;
  const lost = 1 - Math.min(videoAspect, tileAspect) / Math.max(videoAspect, tileAspect);
  if (lost < 0.25) return whole('cover');
  if (lost <= 0.55) return whole('contain');
  const isCutInHeight = videoAspect > 1 && tileAspect < videoAspect;
  return { ...whole('cover'), [isCutInHeight ? 'height' : 'width']: '45%' };
}

export function getVideoFitStyleForOption({
  videoFitOption,
  videoAR,
  width,
  height,
}: {
  videoFitOption: VideoFitOption;
  videoAR?: number;
  width?: number;
  height?: number;
}): FitStyle {
  return videoFitOption === VideoFitOption.Auto ? getVideoFitStyle(videoAR, width, height) : whole(videoFitOption);
}

/** What is chosen for the grid holds for ordinary tiles only. */
export function getEffectiveVideoFitOption(tile: {
  videoFitOption: VideoFitOption;
  isMiniSlot: boolean;
  isScreenSharing: boolean;
  isFullScreen: boolean;
}): VideoFitOption {
  if (tile.isScreenSharing || tile.isFullScreen) return VideoFitOption.Contain;
  return tile.isMiniSlot ? VideoFitOption.Cover : tile.videoFitOption;
}

const whole = (objectFit: FitStyle['objectFit']): FitStyle => ({ objectFit, width: '100%', height: '100%' });
