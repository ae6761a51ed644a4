import { getAddressWithoutTokens } from '#shared/address.ts';
import { isIframe } from '#shared/clientInfo.ts';
import { randomUuid } from '#shared/identifiers.ts';
import { getSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { getQueryParam, urlQueryService } from '#shared/urlQueryService.ts';
import { settings } from '../../settings.ts';

/** Session storage: comes back with the code of the sign-in that this tab has begun. */
const STATE_KEY = 'signInState';

/**
 * Opens the service's own page on which people sign in. It leads back here with a one-time code. No frame may show it:
 * there this page goes on in a new tab, which begins the sign-in that it ends.
 */
export function startSignIn() {
  if (isIframe()) {
    window.open(getAddressWithoutTokens('iframe').href, '_blank', 'noopener');
    return;
  }
  const state = randomUuid();
  setSessionStorageItem(STATE_KEY, state);
  const back = getAddressWithoutTokens();
  back.searchParams.set('state', state);
  const page = new URL(settings.signInPage);
  page.searchParams.set('return', back.href);
  location.assign(page.href);
}

/**
 * Takes a sign-in code out of the address, where neither a bookmark nor a log may find it. Any page can open a link with
 * a code of its own: `isAskedFor` tells whether this tab has begun that sign-in. The desktop application has checked
 * its codes itself. On the pages in the mobile application other codes are not for this client, and stay.
 */
export function takeSignInCode() {
  const code = getQueryParam('code');
  if (!code) return null;
  const state = getQueryParam('state');
  const isAskedFor = Boolean(globalThis.desktopApi || (state && state === getSessionStorageItem(STATE_KEY)));
  if (!isAskedFor && location.hostname === settings.inMobileAppHost) return null;
  urlQueryService.removeParamsFromUrl(['code', 'state']);
  return { code, isAskedFor };
}
