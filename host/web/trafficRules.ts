import type { HostSettings } from '../settings.ts';
import type { Headers, TrafficResponse, TrafficRules } from '../runtime/runtime.ts';

/**
 * The page stands on an origin of the application's own, so the service's answers are adapted to it: they allow that
 * origin, and their cookies travel across sites. Nothing else of a response changes, and no other site's response.
 */
export function trafficRules(settings: HostSettings, pageOrigin: string, hasWidgetCopy: boolean): TrafficRules {
  const { brandDomain, serviceOrigins, supportWidgetScriptHost } = settings;
  const widgetScripts = `https://${supportWidgetScriptHost}/`;
  return {
    requests: [`${widgetScripts}*`],
    redirect: (address) =>
      hasWidgetCopy && address.startsWith(widgetScripts) && new URL(address).pathname.endsWith('.js')
        ? `${pageOrigin}/desktop/carrotquest/${address.slice(widgetScripts.length)}`
        : undefined,
    responses: [
      `https://${brandDomain}/*`,
      `https://*.${brandDomain}/*`,
      ...serviceOrigins.map((origin) => `${origin}/*`),
    ],
    rewrite: (response) =>
      isOfService(response.address, settings) ? rewriteServiceResponse(response, pageOrigin) : response,
  };
}

export function isOfService(address: string, { brandDomain, serviceOrigins }: HostSettings) {
  const { protocol, hostname, origin } = new URL(address);
  const isBrand = protocol === 'https:' && (hostname === brandDomain || hostname.endsWith(`.${brandDomain}`));
  return isBrand || serviceOrigins.includes(origin);
}

export function rewriteServiceResponse(response: TrafficResponse, pageOrigin: string) {
  const { address, method, requestHeaders, status } = response;
  const headers: Headers = {};
  for (const [name, values] of Object.entries(response.headers)) {
    (headers[name.toLowerCase()] ??= []).push(...values);
  }

  if (headers['set-cookie']) headers['set-cookie'] = headers['set-cookie'].map(acrossSites);
  if (address.includes('/report') && headers['content-disposition']) {
    const [first = '', ...others] = headers['content-disposition'];
    headers['content-disposition'] = [withEncodedFileName(first), ...others];
  }

  const asked = (header: string) => Object.entries(requestHeaders).find(([name]) => name.toLowerCase() === header)?.[1];
  // Another page of the service, as in a frame, is one that the service itself allows. Not every shell tells who asks.
  const asker = asked('origin');
  if (asker?.startsWith('http') && asker !== pageOrigin) return { status, headers };

  headers['access-control-allow-origin'] = [pageOrigin];
  headers['access-control-allow-credentials'] = ['true'];
  headers['access-control-expose-headers'] = [
    [...(headers['access-control-expose-headers'] ?? []), 'content-disposition'].join(', '),
  ];

  const wantedMethod = asked('access-control-request-method');
  if (method !== 'OPTIONS' || !wantedMethod) return { status, headers };

  headers['access-control-allow-methods'] = [wantedMethod];
  const wantedHeaders = asked('access-control-request-headers');
  if (wantedHeaders) headers['access-control-allow-headers'] = [wantedHeaders];
  return { status: 204, headers };
}

const acrossSites = (cookie: string) =>
  cookie.includes('SameSite=') || cookie.includes('Secure=') ? cookie : `${cookie}; Secure=True; SameSite=None`;

/** Reports have names in any language, which the header can carry only encoded. */
function withEncodedFileName(disposition: string) {
  const name = /filename="(.*)"/s.exec(disposition)?.[1];
  return name === undefined ? disposition : `attachment; filename*=UTF-8''${encodeURIComponent(name)}`;
}
