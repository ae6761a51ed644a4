import { app, protocol, session, type Session, type WebFrameMain } from 'electron';
import { senderOf } from './senderOf.ts';
import type { RuntimeSession, ServedFile, TrafficRules } from '../runtime.ts';

const servedScheme = 'app';

/** The permission to watch the screen, also by the older way that goes past `answerCaptureRequests`. */
const screenCapture = 'display-capture';

type FrameRule = Parameters<RuntimeSession['runInFrames']>;

/** The default network session, which all windows of the application share. Embedded sites have one of their own. */
export class ElectronSession implements RuntimeSession {
  readonly servedScheme = servedScheme;

  private frameRule?: FrameRule;

  constructor() {
    // Embedded sites never see the screen. The rules of the default session replace this one.
    app.on('session-created', (created) =>
      created.setPermissionRequestHandler((_, permission, callback) => callback(permission !== screenCapture)),
    );
    app.on('web-contents-created', (_, contents) =>
      contents.on('frame-created', (_event, { frame }) => frame?.on('dom-ready', () => this.runFrameScript(frame))),
    );
  }

  private get session(): Session {
    return session.defaultSession;
  }

  serveFiles(answers: Readonly<Record<string, (path: string) => Promise<ServedFile>>>) {
    protocol.registerSchemesAsPrivileged([
      { scheme: servedScheme, privileges: { standard: true, secure: true, supportFetchAPI: true, corsEnabled: true } },
    ]);
    app.once('ready', () =>
      this.session.protocol.handle(servedScheme, async (request) => {
        const address = new URL(request.url);
        const answer = answers[address.hostname];
        if (!answer) return new Response(null, { status: 404 });
        const { status, contentType, body } = await answer(address.pathname);
        return new Response(body, { status, headers: { 'content-type': contentType } });
      }),
    );
  }

  filterTraffic({ requests, redirect, responses, rewrite }: TrafficRules) {
    const { webRequest } = this.session;
    webRequest.onBeforeRequest({ urls: [...requests] }, ({ url }, callback) => {
      const redirectURL = redirect(url);
      callback(redirectURL ? { redirectURL } : {});
    });

    // A response comes without the headers of its request.
    const requestHeaders = new Map<number, Record<string, string>>();
    const filter = { urls: [...responses] };
    webRequest.onBeforeSendHeaders(filter, ({ id, method, requestHeaders: headers }, callback) => {
      if (method === 'OPTIONS') requestHeaders.set(id, lowerCaseNames(headers));
      callback({});
    });
    webRequest.onHeadersReceived(filter, ({ id, url, method, statusCode, responseHeaders = {} }, callback) => {
      const { status, headers } = rewrite({
        address: url,
        method,
        requestHeaders: requestHeaders.get(id) ?? {},
        status: statusCode,
        headers: responseHeaders,
      });
      callback({ responseHeaders: headers, ...(status !== statusCode && { statusLine: `HTTP/1.1 ${status}` }) });
    });
    webRequest.onCompleted(filter, ({ id }) => requestHeaders.delete(id));
    webRequest.onErrorOccurred(filter, ({ id }) => requestHeaders.delete(id));
  }

  grantMediaTo(origins: readonly string[]) {
    const isGranted = (permission: string, address: string) =>
      !['media', screenCapture].includes(permission) || (URL.canParse(address) && origins.includes(originOf(address)));
    this.session.setPermissionRequestHandler((_, permission, callback, { requestingUrl }) =>
      callback(isGranted(permission, requestingUrl)),
    );
    this.session.setPermissionCheckHandler((_, permission, origin) => isGranted(permission, origin));
  }

  answerCaptureRequests(answer: Parameters<RuntimeSession['answerCaptureRequests']>[0]) {
    this.session.setDisplayMediaRequestHandler(async ({ frame, audioRequested }, callback) => {
      const streams = await answer({ sender: senderOf(frame), isAudioWanted: audioRequested });
      callback(streams ?? null);
    });
  }

  runInFrames(...rule: FrameRule) {
    this.frameRule = rule;
  }

  async cookies() {
    const cookies = await this.session.cookies.get({});
    return cookies.map(({ name, value, domain = '' }) => ({ name, value, domain }));
  }

  fetch(address: string, signal: AbortSignal) {
    return this.session.fetch(address, { signal, credentials: 'include' });
  }

  private runFrameScript(frame: WebFrameMain) {
    const [isMeant, script = ''] = this.frameRule ?? [];
    if (!frame.parent || !isMeant?.({ address: frame.url, parentAddress: frame.parent.url })) return;
    frame.executeJavaScript(script).catch(() => {
      // The frame has gone on to another page.
    });
  }
}

/** `URL` knows no origin for a scheme of the application's own. */
function originOf(address: string) {
  const { protocol: scheme, host } = new URL(address);
  return `${scheme}//${host}`;
}

const lowerCaseNames = (headers: Record<string, string>) =>
  Object.fromEntries(Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]));
