import { randomUUID } from 'node:crypto';
import type { HostSettings } from '../settings.ts';
import { deepLinkProtocol, linkForLog, withoutTokens } from './links.ts';
import type { LoggerComponent } from './LoggerComponent.ts';
import { openLoopbackReturn } from './loopbackReturn.ts';

export const ALLOWED_BROWSER_AUTH_PATHS = ['/auth/signin'];

interface AuthConfiguration {
  /** The page path that the sign-in opens. */
  path: string;
  deepLinkProtocol: string;
}

/** Signs the person in through their browser, which hands a one-time code back with one of the application's links. */
export class AuthService {
  private readonly logger: LoggerComponent;
  private configuration?: AuthConfiguration;
  /** One for each sign-in page that was opened and has not come back. */
  private readonly expectedStates = new Set<string>();
  private loopbackOrigin?: Promise<string>;

  constructor(
    logger: LoggerComponent,
    private readonly settings: Pick<HostSettings, 'webOrigin' | 'isLoopbackSignInAllowed'>,
    private readonly openExternal: (address: string) => Promise<void>,
    /** Takes a link that the system could not hand over. */
    private readonly followLink: (link: string) => void,
  ) {
    this.logger = logger.scope('AuthService');
  }

  initialize(configuration: AuthConfiguration) {
    this.configuration = configuration;
    this.logger.debug('AuthService initialized', {
      case: 'initialize',
      path: linkForLog(configuration.path),
      deeplinkProtocol: configuration.deepLinkProtocol,
    });
  }

  async openBrowserAuth() {
    if (!this.configuration) throw new Error('AuthService not initialized');
    const { path, deepLinkProtocol: scheme } = this.configuration;
    const { webOrigin, isLoopbackSignInAllowed } = this.settings;

    const page = new URL(path, webOrigin);
    if (page.origin !== webOrigin) throw new Error(`AuthService: path must be relative, got "${path}"`);
    if (!ALLOWED_BROWSER_AUTH_PATHS.includes(page.pathname)) {
      throw new Error(`AuthService: path "${page.pathname}" is not allowed`);
    }

    const state = randomUUID();
    const back = isLoopbackSignInAllowed ? `${await this.openLoopback(scheme)}/auth` : `${scheme}://auth`;
    page.searchParams.set('redirect_uri', `${back}/signin?state=${state}`);
    // Before the browser opens: someone who is signed in there comes back at once.
    this.expectedStates.add(state);
    await this.openExternal(page.href);
  }

  /**
   * Any page or program can open a link with a sign-in code or a token of its own and so swap the account. Answers the
   * route to take, without state and tokens, or none for a code that no sign-in of this run has asked for.
   */
  admit(linkedRoute: string): string | undefined {
    const route = withoutTokens(linkedRoute);
    const { pathname, searchParams } = new URL(route, `${deepLinkProtocol}://client/`);
    if (!searchParams.has('code')) return route;

    if (!this.isExpected(searchParams)) return undefined;
    this.expectedStates.clear();
    searchParams.delete('state');
    return `${pathname.slice(1)}?${searchParams}`;
  }

  private isExpected(parameters: URLSearchParams) {
    return this.expectedStates.has(parameters.get('state') ?? '');
  }

  private openLoopback(scheme: string) {
    const onReturn = (path: string) => {
      const parameters = new URLSearchParams(path.replace(/^[^?]*/, ''));
      // Every page that the browser shows can come here, unasked and unseen.
      if (this.isExpected(parameters)) this.followLink(`${scheme}:/${path}`);
    };
    this.loopbackOrigin ??= openLoopbackReturn(onReturn).catch((error) => {
      this.loopbackOrigin = undefined;
      throw error;
    });
    return this.loopbackOrigin;
  }
}
