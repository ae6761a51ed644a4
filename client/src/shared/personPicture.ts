import { settings } from '../settings.ts';
import { isInDomain, isSameSite } from './address.ts';
import { isSmallPicture, loadPictureSize } from './pictureSize.ts';
import { parseUrl } from './urlQueryService.ts';

/**
 * The address of a person's picture if it may be drawn. People choose it themselves, and every other page would load it:
 * a server of theirs would learn who is there, and a `data:` address can hold a drawing that never ends.
 */
export function getPersonPicture(address: string | null | undefined): string | undefined {
  const url = address ? parseUrl(address, location.href) : null;
  return url && (isSameSite(url) || isOfPictureHost(url)) ? url.href : undefined;
}

/**
 * The address of a person's picture once it is known to be small enough. What people choose in the client always is: it has
 * 288 points a side, times the pixel ratio of their screen.
 */
export async function loadPersonPicture(address: string | null | undefined): Promise<string | undefined> {
  const picture = getPersonPicture(address);
  if (!address || !picture) return undefined;
  if (loaded.has(address)) return loaded.get(address);
  // One that can't be loaded now may be there later.
  const size = await loadPictureSize(picture).catch(() => null);
  if (size) loaded.set(address, isSmallPicture(size) ? picture : undefined);
  return loaded.get(address);
}

/** What `loadPersonPicture` has found for this address; nothing until then. */
export const getLoadedPicture = (address: string | null | undefined) => loaded.get(address ?? '');

const loaded = new Map<string, string | undefined>();

function isOfPictureHost(url: URL): boolean {
  if (!/^https?:$/.test(url.protocol)) return false;
  return url.host === new URL(settings.apiOrigin).host || settings.pictureHosts.some((host) => isInDomain(url, host));
}
