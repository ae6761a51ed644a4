import { useTranslation } from '#locales/useTranslation.ts';
import { ScreensharingKind } from '#bridge/types.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { showWarningToast } from '#ui-kit/toasts.tsx';

/** Lets the person choose what to share: in the desktop application's dialog, or in the browser's own. */
export function useScreenChoice() {
  const { t } = useTranslation();
  const { participantStore, uiStore } = useStores();

  return async () => {
    const { desktopApi } = globalThis;
    if (uiStore.isDesktopAppSharingActive) uiStore.setIsDesktopAppSharingActive(false);
    // Before any wait: browsers open their dialog only right after a click.
    if (!desktopApi && deviceDetector.hasDisplayMedia) {
      await participantStore.screenTrackSharing.enable(ScreensharingKind.Screen);
      return;
    }
    if (await desktopApi?.hasScreenAccess()) {
      uiStore.setIsDesktopAppScreensharingDialogOpen(true);
      return;
    }
    showWarningToast(t('errors.screenPermissionError'));
    await desktopApi?.showSystemScreenPrivacySettings();
  };
}
