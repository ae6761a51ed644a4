import { useEffect } from 'react';
import type { AuthStore } from '#modules/Auth/AuthStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { resolveRedirect } from '#shared/address.ts';
import { AppRoute } from '#shared/routes.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';

/** Signs the person out and opens the sign-in page, which leads on to where this page's address says. */
export default function Logout() {
  const { authStore } = useStores();
  useEffect(() => void logOut(authStore), [authStore]);
  return <FullPageLoader />;
}

async function logOut(authStore: AuthStore) {
  try {
    if (authStore.isUser) await authStore.logout();
  } catch (error) {
    logger.error('Auth: Failed to log out', { case: 'Logout', error });
  }
  const next = resolveRedirect(getQueryParam('to'));
  redirectTo(next ? `${AppRoute.SignIn}?to=${encodeURIComponent(next)}` : AppRoute.SignIn);
}
