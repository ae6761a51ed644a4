import { importInTries } from '#modules/Chunks/importWithRetry.ts';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { loadCentrifuge } from '#modules/Realtime/CentrifugeConnection.ts';

// The way into the call stands on the screen before any of this has come.

export const CallScreen = lazyWithRetry(() => import('./Layout/CallScreen.tsx'));
export const RoomCompanions = lazyWithRetry(() => import('./RoomCompanions.tsx'));
export const RoomSettingsDialog = lazyWithRetry(() => import('./RoomSettingsDialog.tsx'));

/** While the person fills in the form, so that the call opens at once. Whether everything has come. */
export function preloadCall(): Promise<boolean> {
  const parts = [CallScreen, RoomCompanions, RoomSettingsDialog].map((part) => part.preload());
  return Promise.all([...parts, importInTries(loadCentrifuge)]).then(
    () => true,
    () => false,
  );
}
