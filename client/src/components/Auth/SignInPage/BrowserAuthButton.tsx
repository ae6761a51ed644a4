import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';

/** In the desktop application: opens the sign-in page in the person's browser, which hands the sign-in back. */
export const BrowserAuthButton = observer(() => {
  const { t } = useTranslation();
  const { authStore } = useStores();
  const [isBusy, setBusy] = useState(false);

  const openBrowser = async () => {
    setBusy(true);
    try {
      await globalThis.desktopApi?.openBrowserAuth({ path: AppRoute.SignIn });
    } catch {
      // The host has logged it, and the button can be pressed again.
    } finally {
      setBusy(false);
    }
  };
  return (
    <IconButton
      id="browser-auth"
      variant="primary"
      fullWidth
      text={t('auth.signInViaDesktop')}
      loading={isBusy}
      disabled={isBusy || authStore.isLoading}
      onClick={() => void openBrowser()}
    />
  );
});
