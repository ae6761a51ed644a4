import { useEffect } from 'react';
import { isOpenedFromRoomWindow } from '#shared/address.ts';

const WATCH_MS = 100;

/** Closes this window when the page that opened it goes elsewhere. A reload of that page is no reason. */
export function useCloseWithOpener(alias: string) {
  useEffect(() => {
    // Not opened from there: the page leads away by itself.
    if (!isOpenedFromRoomWindow(alias)) return;
    const watch = setInterval(() => {
      if (isOpenedFromRoomWindow(alias)) return;
      clearInterval(watch);
      window.close();
    }, WATCH_MS);
    return () => clearInterval(watch);
  }, [alias]);
}
