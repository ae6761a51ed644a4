import { type SyntheticEvent, useRef } from 'react';

/**
 * For a video whose address may end while somebody watches. `offer` is called when the film breaks off, to let them go on;
 * the next address then starts at the same place.
 */
export function useBreakOff(offer: () => void) {
  const place = useRef(0);
  return {
    onLoadedMetadata({ currentTarget }: SyntheticEvent<HTMLVideoElement>) {
      if (place.current) currentTarget.currentTime = place.current;
    },
    onError({ currentTarget }: SyntheticEvent<HTMLVideoElement>) {
      // Firefox would play what it has, unseen.
      currentTarget.pause();
      // One that did not load stands at zero.
      if (currentTarget.readyState) place.current = currentTarget.currentTime;
      // Nobody would see there how to go on.
      if (document.fullscreenElement === currentTarget) void document.exitFullscreen();
      offer();
    },
  };
}
