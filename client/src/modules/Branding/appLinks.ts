import { getAddressWithoutTokens, isOwnSite } from '#shared/address.ts';
import { withUtmParams } from '#shared/campaign.ts';
import { PRODUCT_SITE_ORIGIN, webOriginOf } from '#shared/constants.ts';
import { AppRoute } from '#shared/routes.ts';
import { parseUrl } from '#shared/urlQueryService.ts';
import { getBrandConfig } from './getBrandConfig.ts';

// Ways out of this page that depend on the brand: on the scheme of its applications and on its web domain.

/**
 * Loads the address as a new page; sign-up and sign-in pages get the campaign of this visit. An address may be on any
 * site, but a scheme other than the page's own opens only our sites and our applications.
 */
export function redirectTo(address: string, keepQuery = true, force = false) {
  const url = address ? parseUrl(address, location.href) : null;
  if (!url || !mayOpen(url)) throw new Error(`Invalid url to redirect: ${address}`);

  if (!address.startsWith('/') && !force) {
    location.assign(address);
    return;
  }
  const target = withUtmParams(url.href, keepQuery, force);
  if (!target) throw new Error(`Failed to pass UTM params: ${address}, ${location.href}`);
  location.assign(target);
}

/** Whether the address hands a finished sign-in to the desktop or mobile application. */
export function isValidAppSignInRedirect(address: string | null | undefined): boolean {
  const url = address ? parseUrl(address) : null;
  const scheme = getAppScheme();
  if (!url || !scheme) return false;

  // As a whole: Chromium before version 130 finds no host in it.
  const [page = ''] = url.href.split(/[?#]/);
  return page.replace(/\/+$/, '').toLowerCase() === `${scheme}//auth/signin`.toLowerCase();
}

/** The private scheme of the brand's applications with its colon, or null for a brand without applications. */
export function getAppScheme(): string | null {
  return getBrandConfig().appScheme ?? null;
}

/** The address, this page's unless given, as the brand's application opens it. Unchanged for a brand without one. */
export function getOpenInAppUrl(address = getAddressWithoutTokens().href): string {
  return address.replace(/^https?:/i, (scheme) => getAppScheme() ?? scheme);
}

/** The page that shows a board inside a frame. */
export function getBoardWrapperUrl(boardUrl: string): string {
  return `${webOriginOf(getBrandConfig().webAppDomain)}${AppRoute.IframeWrapper}?accessLink=${encodeURIComponent(boardUrl)}`;
}

function mayOpen(url: URL): boolean {
  const isOurs = isOwnSite(url) || url.origin === new URL(PRODUCT_SITE_ORIGIN).origin;
  return isOurs || url.protocol === location.protocol || url.protocol === getAppScheme()?.toLowerCase();
}
