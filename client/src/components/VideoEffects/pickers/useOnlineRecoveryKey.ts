import { useSyncExternalStore } from 'react';

let recoveries = 0;
globalThis.addEventListener?.('online', () => {
  recoveries += 1;
});

/** How often the network came back. In an address it makes the browser ask again for a picture that it missed. */
export const useOnlineRecoveryKey = () => useSyncExternalStore(subscribe, () => recoveries);

function subscribe(onChange: () => void) {
  globalThis.addEventListener('online', onChange);
  return () => globalThis.removeEventListener('online', onChange);
}
