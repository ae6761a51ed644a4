import { useCallback, useSyncExternalStore } from 'react';
import { getLoadedPicture, loadPersonPicture } from '#shared/personPicture.ts';

/** The address of a person's picture, as soon as it is known that it can be drawn. */
export function usePersonPicture(address: string | null | undefined): string | undefined {
  const subscribe = useCallback(
    (onLoaded: () => void) => {
      void loadPersonPicture(address).then(onLoaded);
      return () => {};
    },
    [address],
  );
  return useSyncExternalStore(subscribe, () => getLoadedPicture(address));
}
