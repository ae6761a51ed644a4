import { observer } from 'mobx-react-lite';
import { type ReactNode, Suspense, useEffect } from 'react';
import { matchPath, useLocation } from 'react-router';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { getDesktopAppUpdaterStore } from '#modules/DesktopApp/DesktopAppUpdaterStore.ts';
import { AppRoute } from '#shared/routes.ts';

const UpdateScreen = lazyWithRetry(() => import('./UpdateScreen.tsx'));

/** Shows the client, or how its update gets on while the service no longer answers this version of the application. */
export const DesktopAppUpdater = observer(({ children }: { children: ReactNode }) => {
  const updater = getDesktopAppUpdaterStore();
  // The window that asks for the check hears of the update; the chat's own window must not take that over.
  const isChatWindow = matchPath(AppRoute.ChatPopup, useLocation().pathname) !== null;
  useEffect(() => {
    if (!isChatWindow) updater.init();
  }, [updater, isChatWindow]);

  // A browser has no updater whose progress there would be to see.
  const isUpdating = updater.isReady && updater.shouldShowUpdateProgress && Boolean(globalThis.desktopApi);
  if (!isUpdating || isChatWindow) return children;
  return (
    <Suspense>
      <UpdateScreen updater={updater} />
    </Suspense>
  );
});
