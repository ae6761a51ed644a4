/*
 * Serves the application's files under its own scheme, changes traffic on the way, and decides on
 * permissions, screen capture and scripts in frames. The object may be constructed before the
 * shell is ready. Then `serveFiles` must be called before `ready`, while the methods that touch
 * the default session must wait for it. Permission questions of every session end in `isGranted`,
 * which compares the asking session with the default one to tell embedded sites from the
 * application's windows.
 */
import {
  app,
  protocol,
  session,
  type OpenExternalPermissionRequest,
  type Session,
  type WebContents,
  type WebFrameMain,
} from 'electron';
import type { PermissionRule, RuntimeSession, ServedFile, TrafficRules } from '../runtime.ts';
import { senderOf, windowOf } from './senderOf.ts';

const servedScheme = 'app';

type FrameRule = Parameters<RuntimeSession['runInFrames']>;

/** The default network session, which all windows of the application share. Embedded sites have one of their own. */
export class ElectronSession implements RuntimeSession {
  readonly servedScheme = servedScheme;

  /**
   * Both rules are looked up at the moment of use, so they may be set after sessions and frames
   * exist. Until then no script runs in frames and no permission is granted.
   */
  private frameRule?: FrameRule;
  private permissionRule?: PermissionRule;

  constructor() {
    // Embedded sites have sessions of their own.
    app.on('session-created', (created) => this.askForPermissions(created));
    // `dom-ready` comes again with each page a frame loads, so the script runs once for each page.
    // The frame may already be gone when the event arrives, hence the `?.`.
    app.on('web-contents-created', (_, contents) =>
      contents.on('frame-created', (_event, { frame }) => frame?.on('dom-ready', () => this.runFrameScript(frame))),
    );
  }

  /**
   * A getter, because the default session can't be reached before the application is ready and
   * this object may be older than that.
   */
  private get session(): Session {
    return session.defaultSession;
  }

  /**
   * The shell accepts privileged schemes only before `ready` and lets them be registered once, so
   * this is called once and early. The handler itself needs the session and waits for `ready`.
   */
  serveFiles(answers: Readonly<Record<string, (path: string) => Promise<ServedFile>>>) {
    protocol.registerSchemesAsPrivileged([
      {
        scheme: servedScheme,
        privileges: {
          standard: true,
          secure: true,
          supportFetchAPI: true,
          corsEnabled: true,
          stream: true,
          codeCache: true,
        },
      },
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

  /**
   * The shell keeps one listener for each of these events in a session, so a second call would
   * replace the rules of the first.
   */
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
      // Only a preflight's headers are kept, since they say which method and headers the page
      // wants to use. For other requests `rewrite` gets at most the origin.
      if (method === 'OPTIONS') requestHeaders.set(id, headers);
      callback({});
    });
    webRequest.onHeadersReceived(filter, (response, callback) => {
      const { id, url, method, statusCode, responseHeaders = {}, initiatorOrigin: origin } = response;
      const { status, headers } = rewrite({
        address: url,
        method,
        requestHeaders: requestHeaders.get(id) ?? (origin ? { origin } : {}),
        status: statusCode,
        headers: responseHeaders,
      });
      // The status line is sent only if `rewrite` has changed the status. Otherwise the server's
      // own line stays as it was.
      callback({ responseHeaders: headers, ...(status !== statusCode && { statusLine: `HTTP/1.1 ${status}` }) });
    });
    // A request ends in one of these two events. Both must remove the entry, or the map would grow
    // with each failed preflight.
    webRequest.onCompleted(filter, ({ id }) => requestHeaders.delete(id));
    webRequest.onErrorOccurred(filter, ({ id }) => requestHeaders.delete(id));
  }

  rulePermissions(rule: PermissionRule) {
    this.permissionRule = rule;
    // The default session gets its handlers here and not in the constructor, which may run before
    // that session can be reached.
    this.askForPermissions(this.session);
  }

  answerCaptureRequests(answer: Parameters<RuntimeSession['answerCaptureRequests']>[0]) {
    this.session.setDisplayMediaRequestHandler(async ({ frame, audioRequested }, callback) => {
      // `null` refuses the capture, so an answer without streams reaches the page as a denial.
      const streams = await answer({ sender: senderOf(frame), isAudioWanted: audioRequested });
      callback(streams ?? null);
    });
  }

  /**
   * Holds one rule: a later call replaces it, and pages already loaded in frames are not visited
   * again.
   */
  runInFrames(...rule: FrameRule) {
    this.frameRule = rule;
  }

  async cookies() {
    const cookies = await this.session.cookies.get({});
    return cookies.map(({ name, value, domain = '' }) => ({ name, value, domain }));
  }

  fetch(address: string, signal: AbortSignal) {
    // With `include`, the request carries the session's cookies, as one from the application's
    // page would.
    return this.session.fetch(address, { signal, credentials: 'include' });
  }

  /**
   * The shell asks in two ways: a request waits for its callback, while a check needs its answer
   * at once. Both lead to `isGranted`, so the two can't disagree on the same question.
   */
  private askForPermissions(asked: Session) {
    asked.setPermissionRequestHandler((contents, permission, callback, details) => {
      const { externalURL: outsideAddress } = details as OpenExternalPermissionRequest;
      const frame = { address: details.requestingUrl, isTopFrame: details.isMainFrame };
      callback(this.isGranted(asked, { contents, permission, outsideAddress, ...frame }));
    });
    asked.setPermissionCheckHandler((contents, permission, address, { isMainFrame: isTopFrame, embeddingOrigin }) =>
      this.isGranted(asked, { contents, permission, address, isTopFrame, embeddingOrigin }),
    );
  }

  /**
   * Without a rule the answer is no. A question from another session gets empty origins, whatever
   * address it names, so a rule that looks for the application's origin can't match it.
   */
  private isGranted(asked: Session, { contents, address, embeddingOrigin, ...question }: PermissionQuestion) {
    const isEmbedded = asked !== this.session;
    // For the page's origin the first address that isn't empty is taken: the embedding origin,
    // then that of the contents, then that of the asker. `||` is needed there, because an empty
    // string has to fall through as well.
    const originOf = (asking: string | undefined) => (isEmbedded ? '' : originOfAddress(asking));
    return !!this.permissionRule?.isGranted({
      ...question,
      window: windowOf(contents),
      origin: originOf(address),
      pageOrigin: originOf(embeddingOrigin || contents?.getURL() || address),
    });
  }

  private runFrameScript(frame: WebFrameMain) {
    const [isMeant, script = ''] = this.frameRule ?? [];
    // The top page has no parent and is passed over, so the script runs in embedded frames alone,
    // and there only if the rule accepts both addresses.
    if (!frame.parent || !isMeant?.({ address: frame.url, parentAddress: frame.parent.url })) return;
    frame.executeJavaScript(script).catch(() => {
      // The frame has gone on to another page.
    });
  }
}

interface PermissionQuestion {
  contents: WebContents | null;
  permission: string;
  /** Of the page or frame that asks. */
  address: string;
  isTopFrame: boolean;
  /** The shell names it for some frames, and then no contents. */
  embeddingOrigin?: string;
  /**
   * Set only when a page wants to open an address in another program.
   */
  outsideAddress?: string;
}

/** `URL` knows no origin for a scheme of the application's own. */
function originOfAddress(address = '') {
  // An empty or unreadable address gives an empty origin and not an exception, which would leave
  // the shell's question unanswered.
  if (!URL.canParse(address)) return '';
  const { protocol: scheme, host } = new URL(address);
  return `${scheme}//${host}`;
}
