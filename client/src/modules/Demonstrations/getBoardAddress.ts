import { settings } from '../../settings.ts';
import { isInDomain } from '#shared/address.ts';
import { parseUrl } from '#shared/urlQueryService.ts';

/** The address if it is that of a board. Anything else could run in our page or pass for it. */
export function getBoardAddress(accessLink: string | null): string | undefined {
  const url = accessLink ? parseUrl(accessLink) : null;
  if (!url || !(url.protocol === 'https:' || (url.protocol === 'http:' && isThisMachine(url)))) return undefined;
  return settings.boardHosts.some((host) => isInDomain(url, host)) ? url.href : undefined;
}

/** Reached without encryption, where the settings name it as a host of boards. */
const isThisMachine = ({ hostname }: URL) => hostname === 'localhost' || hostname === '127.0.0.1';
