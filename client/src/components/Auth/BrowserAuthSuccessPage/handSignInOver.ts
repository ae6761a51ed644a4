/*
 * Checks the `redirect_uri` of the address, asks authStore for a one-time code and opens the
 * redirect address with that code added. Each way to fail ends in a text key for the page to
 * translate, and null comes back only after the redirect has been started. The check comes first,
 * so no code is requested for an address that is refused.
 */
import type { AuthStore } from '#modules/Auth/AuthStore.ts';
import { isValidAppSignInRedirect, redirectTo } from '#modules/Branding/appLinks.ts';
import { getQueryParam, urlQueryService } from '#shared/urlQueryService.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { isLoopbackSignInRedirect } from './isLoopbackSignInRedirect.ts';

export interface HandOverFailure {
  textKey: `auth.browserAuth.${'authParamsNotFound' | 'failedToGetCode' | 'anErrorOccurred'}`;
  error?: string;
}

/** Opens the application that the address names, with a one-time code. Answers why it could not. */
export async function handSignInOver(authStore: AuthStore): Promise<HandOverFailure | null> {
  try {
    const address = getQueryParam('redirect_uri');
    if (!address || !(isValidAppSignInRedirect(address) || isLoopbackSignInRedirect(address))) {
      logger.warn('BrowserAuthSuccessPage: Invalid redirect_uri', { redirectUri: withoutQuery(address) });
      return { textKey: 'auth.browserAuth.authParamsNotFound' };
    }
    urlQueryService.removeParamsFromUrl('redirect_uri');

    const { data, error } = await authStore.authorize();
    // An answer with neither an error nor a code counts as a failure too, and then carries
    // 'Unknown error'.
    if (error || !data?.code) return { textKey: 'auth.browserAuth.failedToGetCode', error: error || 'Unknown error' };

    const link = new URL(address);
    link.searchParams.set('code', data.code);
    logger.info('BrowserAuthSuccessPage: Opening deeplink', { redirectUri: withoutQuery(address) });
    redirectTo(link.href);
    return null;
  } catch (error) {
    logger.warn('BrowserAuthSuccessPage: Error', { error, case: 'handSignInOver' });
    return { textKey: 'auth.browserAuth.anErrorOccurred' };
  }
}

/** The query proves to the application that it asked for this sign-in: no log may have it. */
const withoutQuery = (address: string | null) => address?.split(/[?#]/)[0];
