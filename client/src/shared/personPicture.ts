import { settings } from '../settings.ts';
import { isInDomain, isSameSite } from './address.ts';
import { parseUrl } from './urlQueryService.ts';

/**
 * The address of a person's picture if it may be drawn. People choose it themselves, and every other page would load it:
 * a server of theirs would learn who is there, and a `data:` address can hold a drawing that never ends.
 */
export function getPersonPicture(address: string | null | undefined): string | undefined {
  const url = address ? parseUrl(address, location.href) : null;
  return url && (isSameSite(url) || isOfPictureHost(url)) ? url.href : undefined;
}

function isOfPictureHost(url: URL): boolean {
  if (!/^https?:$/.test(url.protocol)) return false;
  return url.host === new URL(settings.apiOrigin).host || settings.pictureHosts.some((host) => isInDomain(url, host));
}
