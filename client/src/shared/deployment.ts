import { settings } from '../settings.ts';
import { isAndroid, isIOS } from './clientInfo.ts';
import { PRODUCT_KEY } from './constants.ts';
import { getSessionStorageItem } from './storage.ts';
import { getQueryParam } from './urlQueryService.ts';

// Which product this page is and where its neighbours stand.

/** Session storage: the brand that the page's address named. */
export const CLIENT_BRAND_KEY = 'zkClient';

/** The product's web domain. */
export function getProductDomain(): string {
  return new URL(settings.productOrigin).host;
}

/** Whether this is the product's own deployment and not the one under its maker's brand. */
export function isVortaxelDomain(): boolean {
  return !isSkarnoveticDomain();
}

export function isSkarnoveticDomain(): boolean {
  return getProductDomain() === settings.makerDomain;
}

/** The key of the brand that this page shows: from the address, then as remembered for the tab. */
export function getClientBrand(): string {
  const remembered = getSessionStorageItem(CLIENT_BRAND_KEY);
  return getQueryParam('client') || (typeof remembered === 'string' && remembered) || PRODUCT_KEY;
}

export function isWhiteLabel(): boolean {
  return new URLSearchParams(globalThis.location?.search.toLowerCase()).get('iswhitelabel') === '1';
}

export function getSignalingApiBaseUrl(): string {
  return `${settings.signalingOrigin}/v1`;
}

/** Where a phone gets the application; nothing on other devices. */
export function getMobileStoreLink(): string | undefined {
  if (isIOS) return settings.appStoreLink;
  return isAndroid ? settings.googlePlayLink : undefined;
}
