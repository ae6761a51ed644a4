import { AppRoute } from '#shared/routes.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';

/** Where a finished sign-in is handed to the application that asked for it; nothing when none did. */
export function getBrowserAuthSuccessPath(): string | undefined {
  const address = getQueryParam('redirect_uri');
  // That page has the address in its own query: sending it there again would never end.
  if (!address || location.pathname === AppRoute.BrowserAuthSuccess) return undefined;
  return `${AppRoute.BrowserAuthSuccess}?redirect_uri=${encodeURIComponent(address)}`;
}
