import { settings } from '../settings.ts';
import { withUtmParams } from './campaign.ts';
import { AppRoute } from './routes.ts';
import { getQueryParam, parseUrl } from './urlQueryService.ts';

/**
 * The one check of every `to` and return address: where it leads, or null when the client must not follow it. It may
 * lead to this page's own site or to the product's sites, never back into signing in or out. The answer is what a
 * browser makes of the text, so what was checked is what is followed.
 */
export function resolveRedirect(target: string | null | undefined): string | null {
  const url = target ? parseUrl(target, location.href) : null;
  if (!url || !isOwnSite(url) || isSigningPage(url)) return null;

  if (!isSameSite(url)) return url.href;
  // A path that starts with two slashes would name another site once it stands alone.
  return `${url.pathname.replace(/^[/\\]+/, '/')}${url.search}${url.hash}`;
}

/** @public */
export function isInternalRedirect(target: string | null | undefined): boolean {
  return resolveRedirect(target) !== null;
}

/** Where the page's `to` parameter sends the person. */
export function getRedirectTarget(fallback = '/'): string {
  return resolveRedirect(getQueryParam('to')) ?? fallback;
}

export function reloadPage() {
  // Assigning an address with a fragment only scrolls.
  if (location.hash) location.reload();
  else location.assign(location.href);
}

/** This page's address for anybody else: without what signs a person in, and without these parameters. */
export function getAddressWithoutTokens(...others: string[]): URL {
  const url = new URL(location.href);
  for (const name of ['accessToken', 'refreshToken', 'code', ...others]) {
    // Deleting writes the whole query anew.
    if (url.searchParams.has(name)) url.searchParams.delete(name);
  }
  return url;
}

/** The sign-in page, which leads back here. The access link has done its work and stays behind, and so does the frame. */
export function getSignInUrl(): string {
  const { pathname, search } = getAddressWithoutTokens('accessLink', 'iframe');
  return `${AppRoute.SignIn}?to=${encodeURIComponent(`${pathname}${search}`)}`;
}

export function getRoomUrl(alias: string): string {
  return withUtmParams(`/room/${alias}`);
}

/**
 * Mail programs and calendars take the sign that follows a link for its end, and hang their own parameters on it with the
 * wrong one. The ids in these addresses hold letters, digits and hyphens only.
 */
export function withoutSignsAfterLink({ pathname, search }: { pathname: string; search: string }) {
  return {
    pathname: pathname.replace(/^(\/(?:room|event|play|invite)(?:\/[\w-]+)+)[^\w/-][^/]*\/?$/i, '$1'),
    search: search.replace(/([?&]accessLink=[\w-]+)[^\w&-][^&]*/, '$1'),
  };
}

export function isAbsoluteHttpUrl(text: string): boolean {
  return /^https?:\/\//i.test(text);
}

/** What somebody wrote as a link, perhaps without its scheme. Null when it leads nowhere on the web. */
export function parseWebAddress(text: string): URL | null {
  return parseUrl(isAbsoluteHttpUrl(text) ? text : `https://${text}`);
}

/** Whether the text is the address of a page on some site of the web. */
export function isValidUrl(text: string, { protocolRequired = true } = {}): boolean {
  if (protocolRequired && !isAbsoluteHttpUrl(text)) return false;
  return parseWebAddress(text)?.hostname.includes('.') ?? false;
}

export function setUrlParams(address: string, params: Record<string, string>): string {
  const url = parseUrl(address);
  if (!url) return address;
  for (const [name, value] of Object.entries(params)) url.searchParams.set(name, value);
  return url.href;
}

export const isRoomPage = () => pageAddress().includes('/room/');
/** The page of the cloud recorder. */
export const isRecordPage = () => pageAddress().includes('/record/');
/** @public */
export const isRoomRecordsPage = () => /room\/\w+\/records/.test(pageAddress());
export const isPromoPage = () => pageAddress().includes('/promo');
export const isMobileProfilePage = () => /space\/[\w-]+\/mobile-profile/.test(pageAddress());

/** Whether a page of the room with this alias opened this window and is still there. */
export function isOpenedFromRoomWindow(alias: string): boolean {
  try {
    const opener = window.opener as Window | null;
    if (!opener || opener.closed) return false;
    const path = opener.location.pathname;
    return (
      path.startsWith(`/room/${alias}`) ||
      path.startsWith(`/event/${alias}`) ||
      path.startsWith(`/play/${alias}`) ||
      (path.startsWith('/space/') && path.endsWith(`/${alias}/preview`))
    );
  } catch {
    // The opener has moved on to another site.
    return false;
  }
}

/** This page's own site or one of the product's. */
export function isOwnSite(url: URL): boolean {
  if (isSameSite(url)) return true;
  return /^https?:$/.test(url.protocol) && isInDomain(url, new URL(settings.productOrigin).hostname);
}

/** The domain itself, or a host in it. */
export const isInDomain = ({ hostname }: URL, domain: string) => hostname === domain || hostname.endsWith(`.${domain}`);

/** Inside the desktop application the client's files have a scheme of their own. */
export function isSameSite(url: URL): boolean {
  return url.protocol === location.protocol && url.host === location.host;
}

/** These two send a guest to sign in and must get the person back. */
const returnsAllowed: readonly string[] = [AppRoute.BrowserAuthSuccess, AppRoute.SignUpStep2];

/** Reads the path as loosely as the router does: any case, encoded letters, doubled slashes. */
function isSigningPage(url: URL): boolean {
  try {
    const path = decodeURI(url.pathname).toLowerCase().replace(/\/+/g, '/').replace(/\/$/, '');
    return (path === '/auth' || path.startsWith('/auth/')) && !returnsAllowed.includes(path);
  } catch {
    return true;
  }
}

function pageAddress(): string {
  return (globalThis.location?.href ?? '').toLowerCase();
}
