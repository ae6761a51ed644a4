import { useStores } from '#modules/Root/StoresContext.ts';

/** Before something else is shown, the desktop application's window becomes a room again. */
export function useDemoStart() {
  const { uiStore } = useStores();
  return (start: () => void) => {
    if (uiStore.isDesktopAppSharingActive) uiStore.setIsDesktopAppSharingActive(false);
    start();
  };
}
