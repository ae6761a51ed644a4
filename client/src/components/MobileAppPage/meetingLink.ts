import { isInDomain } from '#shared/address.ts';
import { parseUrl } from '#shared/urlQueryService.ts';

/** The domain on whose hosts the product's sites stand. */
export function getBaseDomain(hostname: string): string {
  const labels = hostname.split('.');
  // On the domain itself nothing is taken off: what would be left belongs to everybody.
  return labels.length > 2 ? labels.slice(1).join('.') : hostname;
}

/** The address of a meeting on one of those hosts; null for any other address. */
export function getMeetingLink(address: string | null, baseDomain: string): string | null {
  const url = address ? parseUrl(address) : null;
  if (url?.protocol !== 'https:') return null;
  return isInDomain(url, baseDomain) ? url.href : null;
}
