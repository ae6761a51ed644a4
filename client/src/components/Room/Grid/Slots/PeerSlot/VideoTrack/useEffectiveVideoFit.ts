import { useGridSlot } from '../../../useGridSlot.ts';
import { getEffectiveVideoFitOption } from './videoFit.ts';

/** How the tile's video is fitted in. For components that observe. */
export function useEffectiveVideoFit() {
  const { slot, isFullScreenSlot, videoFitOption } = useGridSlot();
  return getEffectiveVideoFitOption({
    videoFitOption,
    isMiniSlot: slot.isMiniSlot,
    isScreenSharing: slot.isScreenSharingSlot,
    isFullScreen: isFullScreenSlot,
  });
}
