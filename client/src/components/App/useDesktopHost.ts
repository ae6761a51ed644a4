import { runInAction } from 'mobx';
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** In the desktop application: takes over the host's log lines and hears when its window fills the screen. */
export function useDesktopHost() {
  const { uiStore } = useStores();
  useEffect(() => {
    const host = globalThis.desktopApi;
    host?.init({ onLog: (level, message, meta) => logger.log(level, message, meta) });
    const follow = (isFullScreen: boolean) => runInAction(() => (uiStore.isPageFullScreen = isFullScreen));
    host?.onFullScreenChanged(follow);
    // A page that loads anew finds the window as the last one left it.
    void host?.getFullScreenState().then(follow);
  }, [uiStore]);
}
