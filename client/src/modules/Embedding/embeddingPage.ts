import { settings } from '../../settings.ts';
import { parseUrl } from '#shared/urlQueryService.ts';
import type { IframeApiMessage } from './iframeApi.ts';

/** Tells the page that frames the client. Nobody hears it in a window of its own, or when that page may not listen. */
export function postToEmbeddingPage(message: IframeApiMessage) {
  const origin = getEmbeddingOrigin();
  if (origin) window.parent.postMessage(message, origin);
}

export function isFromEmbeddingPage({ source, origin }: Pick<MessageEvent, 'source' | 'origin'>): boolean {
  return isFramed() && source === window.parent && settings.embeddingOrigins.includes(origin);
}

/** The origin of the framing page, or null unless the settings allow it. */
function getEmbeddingOrigin(): string | null {
  if (!isFramed()) return null;
  // Some browsers don't list the pages around a frame; there the page that loaded it stands for them.
  const origin = location.ancestorOrigins ? location.ancestorOrigins[0] : parseUrl(document.referrer)?.origin;
  return origin && settings.embeddingOrigins.includes(origin) ? origin : null;
}

const isFramed = () => typeof window !== 'undefined' && window.parent !== window;
