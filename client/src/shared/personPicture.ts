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

/**
 * The address of a person's picture once its size is known and a page can draw it. Browsers draw every point even for a
 * small circle, and a moving picture of one colour has as many as its maker likes, in a few kilobytes.
 */
export async function loadPersonPicture(address: string | null | undefined): Promise<string | undefined> {
  const picture = getPersonPicture(address);
  if (!address || !picture) return undefined;
  if (loaded.has(address)) return loaded.get(address);
  const image = new Image();
  const { type } = await new Promise<Event>((resolve) => {
    image.addEventListener('load', resolve);
    image.addEventListener('error', resolve);
    image.src = picture;
  });
  const isSmall = image.naturalWidth * image.naturalHeight <= MAX_POINTS;
  if (type === 'load') loaded.set(address, isSmall ? picture : undefined);
  return loaded.get(address);
}

/** What `loadPersonPicture` has found for this address; nothing until then. */
export const getLoadedPicture = (address: string | null | undefined) => loaded.get(address ?? '');

const loaded = new Map<string, string | undefined>();

/** What people choose in the client has 288 a side, times the pixel ratio of their screen. */
const MAX_POINTS = 2000 * 2000;

function isOfPictureHost(url: URL): boolean {
  if (!/^https?:$/.test(url.protocol)) return false;
  return url.host === new URL(settings.apiOrigin).host || settings.pictureHosts.some((host) => isInDomain(url, host));
}
