import { randomUUID } from 'node:crypto';
import { deepLinkProtocol } from './links.ts';
import type { LoggerComponent } from './LoggerComponent.ts';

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

  constructor(
    logger: LoggerComponent,
    private readonly webOrigin: string,
    private readonly openExternal: (address: string) => Promise<void>,
  ) {
    this.logger = logger.scope('AuthService');
  }

  initialize(configuration: AuthConfiguration) {
    this.configuration = configuration;
    this.logger.debug('AuthService initialized', {
      case: 'initialize',
      path: configuration.path,
      deeplinkProtocol: configuration.deepLinkProtocol,
    });
  }

  async openBrowserAuth() {
    if (!this.configuration) throw new Error('AuthService not initialized');
    const { path, deepLinkProtocol: scheme } = this.configuration;

    const page = new URL(path, this.webOrigin);
    if (page.origin !== this.webOrigin) throw new Error(`AuthService: path must be relative, got "${path}"`);
    if (!ALLOWED_BROWSER_AUTH_PATHS.includes(page.pathname)) {
      throw new Error(`AuthService: path "${page.pathname}" is not allowed`);
    }

    const state = randomUUID();
    page.searchParams.set('redirect_uri', `${scheme}://auth/signin?state=${state}`);
    // Before the browser opens: someone who is signed in there comes back at once.
    this.expectedStates.add(state);
    await this.openExternal(page.href);
  }

  /**
   * Any page or program can open a link with a sign-in code of its own and so swap the account. Answers the route to
   * take, without the state, or none for a code that no sign-in of this run has asked for.
   */
  admit(route: string): string | undefined {
    const { pathname, searchParams } = new URL(route, `${deepLinkProtocol}://client/`);
    if (!searchParams.has('code')) return route;

    const state = searchParams.get('state');
    if (!state || !this.expectedStates.has(state)) return undefined;
    this.expectedStates.clear();
    searchParams.delete('state');
    return `${pathname.slice(1)}?${searchParams}`;
  }
}
