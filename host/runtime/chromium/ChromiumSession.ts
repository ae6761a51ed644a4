/*
 * Puts the application's rules between the browser and the network. Each page, frame or worker
 * that joins gets a list of address patterns, at which the browser pauses its requests. `receive`
 * sorts the events: a paused request is served from a file, redirected or let through, a paused
 * response is rewritten, other network events go to the refused cookies and the rest to the frame
 * scripts. The patterns are made from the files and rules known at that moment, so `serveFiles`
 * belongs before the joins or before `filterTraffic`.
 */
import type {
  CaptureRequest,
  Cookie,
  Headers,
  PermissionRule,
  RuntimeSession,
  ServedFile,
  TrafficResponse,
  TrafficRules,
} from '../runtime.ts';
import type { DevToolsSession } from './DevTools.ts';
import { FrameScripts } from './FrameScripts.ts';
import { RefusedCookies } from './RefusedCookies.ts';

/**
 * One shape for both stages: a status code or an error reason is there only once the response, or
 * its failure, has come.
 */
interface PausedRequest {
  requestId: string;
  networkId?: string;
  request: { url: string; method: string; headers: Record<string, string> };
  responseStatusCode?: number;
  responseErrorReason?: string;
  responseHeaders?: HeaderEntry[];
}

interface HeaderEntry {
  name: string;
  value: string;
}

/** As the browser names them, and as the rule does. What is not here is asked of the person, or needs their click. */
const permissions = {
  accelerometer: 'sensors',
  'ambient-light-sensor': 'sensors',
  'background-sync': 'background-sync',
  camera: 'media',
  'clipboard-read': 'clipboard-read',
  'clipboard-write': 'clipboard-sanitized-write',
  geolocation: 'geolocation',
  gyroscope: 'sensors',
  'idle-detection': 'idle-detection',
  'local-fonts': 'local-fonts',
  magnetometer: 'sensors',
  microphone: 'media',
  midi: 'midi',
  nfc: 'nfc',
  notifications: 'notifications',
  'payment-handler': 'payment-handler',
  'persistent-storage': 'persistent-storage',
  'screen-wake-lock': 'screen-wake-lock',
  'speaker-selection': 'speaker-selection',
  'window-management': 'window-management',
};

/**
 * The application's network session by request interception. A browser has no schemes of an application's own, so the
 * files are served under https, and their host is never asked.
 */
export class ChromiumSession implements RuntimeSession {
  readonly servedScheme = 'https';

  private served: Readonly<Record<string, (path: string) => Promise<ServedFile>>> = {};
  private rules?: TrafficRules;
  private answerCapture?: Parameters<RuntimeSession['answerCaptureRequests']>[0];
  /**
   * Holds frames and workers too, since each has a session and needs patterns of its own.
   */
  private readonly pages = new Set<DevToolsSession>();
  private readonly frames = new FrameScripts();
  private readonly refusedCookies = new RefusedCookies();

  constructor(private readonly browser: () => Pick<DevToolsSession, 'send'>) {}

  serveFiles(answers: typeof this.served) {
    this.served = answers;
  }

  filterTraffic(rules: TrafficRules) {
    this.rules = rules;
    // Sessions that joined before the rules were set get their patterns now; later ones get them
    // in `join`.
    for (const page of this.pages) this.intercept(page);
  }

  /**
   * The browser takes its answers beforehand, those for all sites first. What a page leaves to a frame in it is asked in
   * the page's own name.
   */
  rulePermissions({ clientOrigins, isGranted }: PermissionRule) {
    for (const [name, permission] of Object.entries(permissions)) {
      const ask = (origin: string, pageOrigin: string) =>
        isGranted({ permission, origin, pageOrigin, isTopFrame: origin === pageOrigin, window: undefined });
      this.setPermission(name, ask('', ''));
      // A client origin has the permission if the rule grants it to the origin itself or to an
      // unnamed frame inside it, since one setting has to cover both.
      for (const origin of clientOrigins) this.setPermission(name, ask(origin, origin) || ask('', origin), origin);
    }
  }

  answerCaptureRequests(answer: Parameters<RuntimeSession['answerCaptureRequests']>[0]) {
    this.answerCapture = answer;
  }

  /** The browser itself finds the screen to capture. */
  async mayCapture(request: CaptureRequest) {
    // As long as no answer is set, capture is refused.
    return !!(await this.answerCapture?.(request));
  }

  runInFrames(...rule: Parameters<RuntimeSession['runInFrames']>) {
    this.frames.setRule(...rule);
  }

  async cookies(): Promise<Cookie[]> {
    const { cookies } = await this.browser().send('Storage.getCookies');
    return cookies;
  }

  async fetch(address: string, signal: AbortSignal) {
    // Whichever session joined first is asked, and at least one must have. Node's own `fetch`
    // knows nothing of the browser's cookies, so they go along as a header, such as `a=1; b=2`.
    const [page] = this.pages;
    const { cookies } = await page!.send('Network.getCookies', { urls: [address] });
    const cookie = (cookies as Cookie[]).map(({ name, value }) => `${name}=${value}`).join('; ');
    return fetch(address, { signal, headers: cookie ? { cookie } : {} });
  }

  /** Every page, frame and worker goes through the rules. Ends with `leave`. */
  join(page: DevToolsSession) {
    this.pages.add(page);
    this.refusedCookies.watch(page);
    this.intercept(page);
  }

  leave(page: DevToolsSession) {
    this.pages.delete(page);
  }

  receive(page: DevToolsSession, method: string, params: any) {
    if (method === 'Fetch.requestPaused') void this.requestPaused(page, params);
    else if (method.startsWith('Network.')) this.refusedCookies.receive(method, params);
    else this.frames.receive(page, method, params);
  }

  private setPermission(name: string, isGranted: boolean, origin?: string) {
    this.browser()
      .send('Browser.setPermission', { permission: { name }, setting: isGranted ? 'granted' : 'denied', origin })
      .catch(() => {
        // This browser doesn't know it, so no page has it.
      });
  }

  private async requestPaused(page: DevToolsSession, paused: PausedRequest) {
    const { requestId, request } = paused;
    // A paused response, not a request. Storing its cookies is finished before it goes on to the
    // page. A failed one has no status to rewrite and goes on unchanged.
    if (paused.responseStatusCode || paused.responseErrorReason) {
      await this.storeCookies(page, paused);
      page.tell('Fetch.continueResponse', { requestId, ...this.rewritten(paused) });
      return;
    }

    const { protocol, host, pathname } = new URL(request.url);
    // `host` includes a port that is not the default one, so a key in `served` must too.
    const answer = protocol === 'https:' && this.served[host];
    if (answer) {
      page.tell('Fetch.fulfillRequest', { requestId, ...(await answerWithFile(answer(pathname))) });
      return;
    }
    const address = this.rules?.redirect(request.url);
    if (address) {
      const responseHeaders = [{ name: 'location', value: address }];
      // 307 makes the browser repeat the request with the same method and body at the new address.
      page.tell('Fetch.fulfillRequest', { requestId, responseCode: 307, responseHeaders });
      return;
    }
    // A paused request stands still until it is answered, so what neither the files nor the rules
    // claim must be let go expressly.
    page.tell('Fetch.continueRequest', { requestId });
  }

  private async storeCookies(page: DevToolsSession, { networkId, request: { url, method } }: PausedRequest) {
    if (!networkId) return;
    const response = { address: url, method, requestHeaders: {}, status: 200 };
    // Hands the rules one cookie line at a time in a made-up response and gives back the changed
    // line, or undefined when they drop it.
    const rewrite = (line: string) =>
      this.rules?.rewrite({ ...response, headers: { 'set-cookie': [line] } }).headers['set-cookie']?.[0];
    await this.refusedCookies.store(page, networkId, url, rewrite).catch(() => {
      // The page has gone meanwhile.
    });
  }

  private intercept(page: DevToolsSession) {
    const served = Object.keys(this.served).map((host) => `https://${host}/*`);
    const requests = [...served, ...(this.rules?.requests ?? [])];
    const responses = this.rules?.responses ?? [];
    const patterns = [
      ...requests.map((urlPattern) => ({ urlPattern, requestStage: 'Request' })),
      ...responses.map((urlPattern) => ({ urlPattern, requestStage: 'Response' })),
    ];
    if (patterns.length) page.tell('Fetch.enable', { patterns });
  }

  private rewritten({ request, responseStatusCode, responseHeaders = [] }: PausedRequest) {
    if (!this.rules || !responseStatusCode) return {};
    const response: TrafficResponse = {
      address: request.url,
      method: request.method,
      requestHeaders: request.headers,
      status: responseStatusCode,
      headers: {},
    };
    // Repeated headers come joined by line breaks. `a=1` and `b=2` in one `set-cookie` become two
    // values here, and two entries again in `headerEntries`.
    for (const { name, value } of responseHeaders) (response.headers[name] ??= []).push(...value.split('\n'));

    const { status, headers } = this.rules.rewrite(response);
    return { responseCode: status, responseHeaders: headerEntries(headers) };
  }
}

async function answerWithFile(answer: Promise<ServedFile>) {
  // An answer that fails becomes an empty 404, so that the request does not stay paused.
  const { status, contentType, body } = await answer.catch(() => missing);
  return {
    responseCode: status,
    responseHeaders: [
      { name: 'content-type', value: contentType },
      { name: 'access-control-allow-origin', value: '*' },
    ],
    body: Buffer.from(body).toString('base64'),
  };
}

const missing: ServedFile = { status: 404, contentType: 'text/plain', body: new Uint8Array() };

const headerEntries = (headers: Headers): HeaderEntry[] =>
  Object.entries(headers).flatMap(([name, values]) => values.map((value) => ({ name, value })));
