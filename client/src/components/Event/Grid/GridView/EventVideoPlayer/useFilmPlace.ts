import { useCallback, useRef } from 'react';
import { isIOS } from '#shared/clientInfo.ts';

/**
 * Where the viewer is in the film. An iPhone forgets a place that is set before `canplay`, so there it is set only then;
 * until then the film itself stands at zero.
 */
export function useFilmPlace() {
  const awaitedPlace = useRef<(() => number) | null>(null);

  const placeOf = useCallback((element: HTMLVideoElement) => awaitedPlace.current?.() ?? element.currentTime, []);

  /** For a film that plays or is about to: a paused one may never come to `canplay`. */
  const playFrom = (element: HTMLVideoElement, getPlace: () => number) => {
    if (isIOS && element.readyState < HTMLMediaElement.HAVE_FUTURE_DATA) awaitedPlace.current = getPlace;
    else element.currentTime = getPlace();
  };

  const handleCanPlay = (element: HTMLVideoElement) => {
    if (awaitedPlace.current) element.currentTime = awaitedPlace.current();
    awaitedPlace.current = null;
  };

  return { placeOf, playFrom, handleCanPlay };
}
