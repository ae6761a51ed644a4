/*
 * Signs out as soon as it is mounted and then leaves for the sign-in page, or offers a retry if
 * that fails. `hasFailed` drives it all: false means that an attempt is under way, a failure sets
 * it to true, and the button sets it back, which runs the effect again.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { AuthStore } from '#modules/Auth/AuthStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { resolveRedirect } from '#shared/address.ts';
import { AppRoute } from '#shared/routes.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { ErrorPageFrame } from '../../ErrorPage/ErrorPageFrame.tsx';

/** Signs the person out and opens the sign-in page, which leads on to where this page's address says. */
export default function Logout() {
  const { t } = useTranslation();
  const { authStore } = useStores();
  const [hasFailed, setFailed] = useState(false);

  useEffect(() => {
    if (!hasFailed) void logOut(authStore).then((isDone) => (isDone ? openSignIn() : setFailed(true)));
  }, [hasFailed, authStore]);

  if (!hasFailed) return <FullPageLoader />;
  return (
    <ErrorPageFrame title={t('errors.logoutFailed')}>
      <IconButton id="retry-logout" variant="primary" text={t('common.retry')} onClick={() => setFailed(false)} />
    </ErrorPageFrame>
  );
}

async function logOut(authStore: AuthStore): Promise<boolean> {
  try {
    // A guest has no session to end, so for them the page counts as done and goes straight on to
    // signing in.
    if (authStore.isUser) await authStore.logout();
    return true;
  } catch (error) {
    logger.error('Auth: Failed to log out', { case: 'Logout', error });
    return false;
  }
}

function openSignIn() {
  const next = resolveRedirect(getQueryParam('to'));
  // The encoding keeps a target with its own query in one piece: `/a?x=1&y=2` becomes
  // `to=%2Fa%3Fx%3D1%26y%3D2`. Without it `y` would be a parameter of the sign-in page.
  redirectTo(next ? `${AppRoute.SignIn}?to=${encodeURIComponent(next)}` : AppRoute.SignIn);
}
