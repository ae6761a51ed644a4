import { settings } from '../settings.ts';
import { parseUrl } from './urlQueryService.ts';

/**
 * The address of a person's picture if it may be drawn. People choose it themselves, and every other page would load it:
 * a server of theirs would learn who is there, and a `data:` address can hold a drawing that never ends.
 */
export function getPersonPicture(address: string | null | undefined): string | undefined {
  const url = address ? parseUrl(address, location.href) : null;
  return url && (isOfThisPage(url) || isOfPictureHost(url)) ? url.href : undefined;
}

/** Inside the desktop application the client's files have a scheme of their own. */
const isOfThisPage = ({ protocol, host }: URL) => protocol === location.protocol && host === location.host;

function isOfPictureHost({ protocol, host, hostname }: URL): boolean {
  if (!/^https?:$/.test(protocol)) return false;
  if (host === new URL(settings.apiOrigin).host) return true;
  return settings.pictureHosts.some((known) => hostname === known || hostname.endsWith(`.${known}`));
}
