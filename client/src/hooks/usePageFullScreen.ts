import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isMacOS } from '#shared/clientInfo.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';

/** The page of a call or an event can fill the screen. The next one has no button that ends it. */
export function usePageFullScreen() {
  const { uiStore } = useStores();
  useEffect(() => {
    uiStore.addPageFullScreenChangeEventListener();
    return () => {
      // On a computer a browser has a key for it, and a Mac shows the window's buttons at the edge of the screen.
      const isStuck = deviceDetector.isMobileDevice || (globalThis.desktopApi && !isMacOS);
      if (isStuck && uiStore.isPageFullScreen) void uiStore.exitPageFullscreen();
      uiStore.removePageFullScreenChangeEventListener();
    };
  }, [uiStore]);
}
