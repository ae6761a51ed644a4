import { settings } from '../../settings.ts';
import { parseUrl } from '#shared/urlQueryService.ts';
import { logger } from '../Telemetry/logger.ts';

/** What is said of an address that can't be shown. */
export const EMBEDDED_CONTENT_INVALID_KEY = 'room.demo.embeddedContentInvalid';

/** Whether what a person typed can be shown to the others: a page of the web, but no room of ours. */
export function isEmbeddableAddress(text: string): boolean {
  if (!text.trim()) return false;
  try {
    const { protocol, hostname, pathname } = new URL(ensureUrlScheme(text));
    const hasHost = hostname.includes('.') || hostname === 'localhost';
    return isWebProtocol(protocol) && hasHost && !safeDecodeUri(pathname).toLowerCase().startsWith('/room/');
  } catch (error) {
    logger.error('EmbeddedContent: URL validation failed', { case: 'embeddedContent.validation', error });
    return false;
  }
}

/** The address that somebody shows, if it is one of the web: any other could run something here. */
export function getWebAddress(address: string): string | undefined {
  const url = parseUrl(address);
  return url && isWebProtocol(url.protocol) ? url.href : undefined;
}

export function ensureUrlScheme(text: string): string {
  const address = text.trim();
  return /^https?:\/\//i.test(address) ? address : `https://${address}`;
}

/** The player alone, where the address is that of a page around a Rutube video. */
export function toVideoEmbedUrl(address: string): string {
  const url = parseUrl(address);
  const [mainHost = ''] = settings.rutubeHosts;
  if (!url || !settings.rutubeHosts.includes(url.host)) return address;

  const id = videoPaths.map((path) => path.exec(url.pathname)?.[1]).find(Boolean);
  if (!id) return address;
  const player = new URL(`https://${mainHost}/play/embed/${id}`);
  // The key of a private video, and the second to begin with.
  for (const name of ['p', 't']) {
    const value = url.searchParams.get(name);
    if (value) player.searchParams.set(name, value);
  }
  return player.href;
}

/** The text itself where it is not encoded properly. */
export function safeDecodeUri(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

const videoPaths = [/^\/video\/private\/([\w-]+)\/?$/i, /^\/video\/([\w-]+)\/?$/i, /^\/shorts\/([\w-]+)\/?$/i];

const isWebProtocol = (protocol: string) => protocol === 'http:' || protocol === 'https:';
