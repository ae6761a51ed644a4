import type { DevToolsSession } from './DevTools.ts';

interface RefusedCookie {
  blockedReasons: string[];
  cookieLine: string;
  cookie?: Record<'name' | 'value' | 'domain' | 'path', string> & {
    expires: number;
    session: boolean;
    httpOnly: boolean;
  };
}

/**
 * The browser has judged a response's cookies before the host sees the response, and shows it without them. Those that
 * it refused only because they don't say that they travel across sites are stored here, where the rules say so.
 */
export class RefusedCookies {
  private readonly byRequest = new Map<string, RefusedCookie[]>();

  watch(page: DevToolsSession) {
    page.tell('Network.enable', { maxTotalBufferSize: 1, maxResourceBufferSize: 1, maxPostDataSize: 1 });
  }

  receive(method: string, { requestId, blockedCookies }: any) {
    if (method === 'Network.responseReceivedExtraInfo') this.byRequest.set(requestId, blockedCookies);
    if (method === 'Network.loadingFinished' || method === 'Network.loadingFailed') this.byRequest.delete(requestId);
  }

  /** While the response is held back, so that the page's next request has them. */
  async store(page: DevToolsSession, requestId: string, url: string, rewrite: (line: string) => string | undefined) {
    // The news of the cookies comes another way than the response: a question to the network lets it catch up.
    if (!this.byRequest.has(requestId)) await page.send('Network.getCookies', { urls: [url] });
    for (const { blockedReasons, cookieLine, cookie } of this.byRequest.get(requestId) ?? []) {
      const isForSiteOnly = blockedReasons.every((reason) => reason.endsWith('SameSiteUnspecifiedTreatedAsLax'));
      if (!cookie || !isForSiteOnly || !rewrite(cookieLine)?.includes('SameSite=None')) continue;
      const { name, value, domain, path, httpOnly, session, expires } = cookie;
      await page.send('Network.setCookie', {
        name,
        value,
        url,
        path,
        httpOnly,
        secure: true,
        sameSite: 'None',
        ...(domain.startsWith('.') && { domain }),
        ...(!session && { expires: Math.max(expires, 1) }),
      });
    }
  }
}
