import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { getSignInUrl, isRoomPage } from '#shared/address.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';

/** Signs the person out and leaves the page. */
export function useLogOut() {
  const { t } = useTranslation();
  const { authStore, roomStore } = useStores();
  return async () => {
    // Whoever leaves from a room may come back to it as somebody else.
    const next = isRoomPage() ? getSignInUrl() : '/';
    try {
      if (isRoomPage()) roomStore.accessLinks.reset();
      await authStore.logout();
      redirectTo(next);
    } catch (error) {
      logger.error('Auth: Failed to log out', { case: 'UserMenu', error });
      showErrorToast(t('errors.somethingWentWrong'));
    }
  };
}
