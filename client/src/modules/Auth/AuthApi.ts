import axios, { type AxiosInstance, type AxiosRequestConfig, type InternalAxiosRequestConfig } from 'axios';
import type { IAxiosRetryConfig } from 'axios-retry';
import { jwtDecode } from 'jwt-decode';
import { settings } from '../../settings.ts';
import { getApiErrorCode, isRefusalStatus } from '../Api/apiErrors.ts';
import { type ApiResponse, catchApiErrors } from '../Api/catchApiErrors.ts';
import { ErrorCode } from '../Api/errorCodes.ts';
import { API_RETRY_CONFIG, getCaptchaProviderHeader } from '../Api/httpBase.ts';
import { type AccessTokenInfo, decodeAccessToken } from '#shared/accessToken.ts';
import { areCookiesBlocked, isDesktopApp, isIframe } from '#shared/clientInfo.ts';
import {
  getLocalStorageItem,
  getSessionStorageItem,
  removeLocalStorageItem,
  removeSessionStorageItem,
  setLocalStorageItem,
  setSessionStorageItem,
} from '#shared/storage.ts';
import { sleep } from '#shared/timing.ts';
import { getQueryParam, urlQueryService } from '#shared/urlQueryService.ts';
import { logger } from '../Telemetry/logger.ts';

export const GrantType = {
  CLIENT_CREDENTIALS: 'client_credentials',
  REFRESH_TOKEN: 'refresh_token',
  PASSWORD: 'password',
  AUTHORIZATION_CODE: 'authorization_code',
} as const;
export type GrantType = (typeof GrantType)[keyof typeof GrantType];

export const CaptchaVendor = { Yandex: 'yandex', Google: 'google' } as const;
export type CaptchaVendor = (typeof CaptchaVendor)[keyof typeof CaptchaVendor];

export interface TokenPair {
  access_token?: string;
  refresh_token?: string;
}

/** Tokens that did not come from the browser's cookies. */
export interface GivenTokens extends TokenPair {
  /** Gets the access token that follows a refused one, where somebody else does the refreshing. */
  askForNext?(refused?: string): Promise<string | null>;
}

/** Session storage: the refresh token for the next load of a page whose tokens are not in the cookies. */
const REFRESH_TOKEN_KEY = 'refreshToken';

/** Local storage: when a page asked for new cookies, until it has its answer. That may outlive the page. */
const RENEWAL_KEY = 'sessionRenewalAt';

/** How long a tab waits for the tokens of another one that was faster to arrive in the cookies. */
const OTHER_TAB_WAIT_MS = 5000;
/**
 * For those that are known to be on their way, perhaps to a slow page that was loaded anew. Who gives up earlier signs in
 * beside an answer that undoes it.
 */
const RENEWAL_WAIT_MS = 20_000;
/** The longest pause between two looks. */
const OTHER_TAB_LOOK_MS = 1000;

const AUTH_API_LOG_SCOPE = { className: 'AuthApi' };

declare module 'axios' {
  interface AxiosRequestConfig {
    /** The request is a replay: a second 401 is the caller's. */
    skipTokenErrorHandling?: boolean;
  }
}

/**
 * The service's OAuth2 tokens, and whose session they are. The service's cookies carry them, unless the page has to send
 * the access token in a header.
 *
 * Each step towards a session answers it, or nothing when the service refuses; then the next step's turn has come. It
 * rejects when the service did not decide: nobody is signed out by that.
 */
export class AuthApi {
  captchaProvider: CaptchaVendor | null = null;
  /** Told whose session it is after one has run out. */
  onRecovered: (session: AccessTokenInfo) => void = () => {};
  /**
   * The held tokens are another person's than whose browser this is: they count for this page alone, and the browser's
   * cookies are neither used nor replaced.
   */
  isKeptApart = false;

  private readonly clientId = getLocalStorageItem<string>('zk_client_id') ?? settings.clientId;
  private readonly clientSecret = getLocalStorageItem<string>('zk_client_secret') ?? settings.clientSecret;
  private shouldUseAuthHeader = false;
  private authToken?: GivenTokens;
  /** Another page had asked for new cookies, and had no answer yet, when this one did. */
  private isRenewalUnderWay = false;
  private refreshingAccessTokenPromise?: Promise<AccessTokenInfo | undefined>;
  private issuingClientAccessTokenPromise?: Promise<AccessTokenInfo>;

  constructor(readonly api: AxiosInstance) {
    api.interceptors.request.use((request) => this.authorizeRequest(request));
    api.interceptors.response.use(null, (failure: unknown) => this.replayUnauthorized(failure));
  }

  /** The session of this browser. */
  async findSession(): Promise<AccessTokenInfo | undefined> {
    // Until the new tokens are there another tab may have made the session a guest's.
    await this.refreshingAccessTokenPromise?.catch(() => undefined);
    return (await this.readSession()) ?? (await this.refreshAccessTokenWrapper());
  }

  /** When the access token is refused: the same person goes on, or else a guest. */
  async recoverSession() {
    const session = (await this.refreshAccessTokenWrapper()) ?? (await this.issueClientAccessTokenWrapper());
    this.onRecovered(session);
  }

  /**
   * The session that these tokens open, if it is not this browser's own. They never replace somebody who is signed in
   * there. Dead ones leave the address, where a reload would find them again.
   */
  async openSession(tokens: GivenTokens, own?: AccessTokenInfo): Promise<AccessTokenInfo | undefined> {
    if (own && areTokensOf(own, tokens)) return undefined;
    this.isKeptApart = own?.aud === 'user';
    this.setShouldUseAuthHeader(true);
    this.setAuthToken(tokens);
    const session =
      (tokens.refresh_token && (await this.refresh())) ||
      (await this.readSession()) ||
      (tokens.askForNext && (await this.refresh()));
    if (session && session.ownerId !== own?.ownerId) return session;

    this.setAuthToken();
    this.setShouldUseAuthHeader(isIframe());
    this.isKeptApart = false;
    urlQueryService.removeParamsFromUrl(['accessToken', 'refreshToken']);
    return undefined;
  }

  getClientAccessToken(): Promise<TokenPair> {
    logger.info('Handling guest access token creation by client credentials', AUTH_API_LOG_SCOPE);
    return this.requestToken({ grant_type: GrantType.CLIENT_CREDENTIALS }, untilDecided);
  }

  getUserAccessToken(username: string, password: string, captchaToken: string): Promise<TokenPair> {
    logger.info('Handling access token creation by user credentials', { ...AUTH_API_LOG_SCOPE, username });
    // Whoever signs in is meant to be that person on the next page too.
    this.isKeptApart = false;
    const headers = this.captchaProvider ? getCaptchaProviderHeader(this.captchaProvider) : undefined;
    return this.requestToken({ username, password, captchaToken, grant_type: GrantType.PASSWORD }, { headers });
  }

  /** With the held refresh token, or else the cookie's. */
  getAccessTokenByRefresh(): Promise<TokenPair> {
    logger.info('Handling refresh token exchange to a new access token', AUTH_API_LOG_SCOPE);
    return this.exchangeRefreshToken(this.authToken?.refresh_token);
  }

  getAccessTokenByAuthCode(code: string): Promise<TokenPair> {
    logger.info('Handling auth code exchange to a new access token', AUTH_API_LOG_SCOPE);
    return this.requestToken({ grant_type: GrantType.AUTHORIZATION_CODE, code });
  }

  /** The service's reading of the current access token. */
  async getAccessTokenInfo(config?: AxiosRequestConfig): Promise<AccessTokenInfo> {
    const { data } = await this.api.get<AccessTokenInfo>('auth/token', { ...untilDecided, reads: 'aud', ...config });
    logger.info('Received parsed access token info', { ...AUTH_API_LOG_SCOPE, data });
    return data;
  }

  /** Fails unless nobody is signed in afterwards. */
  async deleteAccessToken() {
    logger.info('Handling logout intent', AUTH_API_LOG_SCOPE);
    try {
      await this.api.delete('auth/token');
    } catch (failure) {
      if (!axios.isAxiosError(failure) || failure.response?.status !== 401) throw failure;
      // The access token has run out. The session may still live, and ends only by a new one.
      if (await this.refreshAccessTokenWrapper()) await this.api.delete('auth/token');
    }
    this.setAuthToken();
  }

  /** Asks for a one-time code with which another application signs in as the same user. */
  @catchApiErrors()
  async authorize(): Promise<ApiResponse<{ code: string }>> {
    logger.info('Get auth code', AUTH_API_LOG_SCOPE);
    return this.api.post('auth/authorize?response_type=code');
  }

  setShouldUseAuthHeader(on: boolean) {
    this.shouldUseAuthHeader = on;
  }

  /** Only a page that sends the token in a header holds it. Where no cookie does, the tab keeps it for the next load. */
  setAuthToken(pair?: GivenTokens) {
    if (!this.shouldUseAuthHeader) return;
    this.authToken = pair;
    if (!this.isKeptApart && !isFrameWithoutCookies()) return;
    if (pair?.refresh_token) setSessionStorageItem(REFRESH_TOKEN_KEY, pair.refresh_token);
    else removeSessionStorageItem(REFRESH_TOKEN_KEY);
  }

  get accessTokenForAuthHeader(): string | undefined {
    return this.authToken?.access_token;
  }

  setCaptchaProvider(provider: CaptchaVendor | null) {
    this.captchaProvider = provider;
  }

  refreshAccessTokenWrapper(): Promise<AccessTokenInfo | undefined> {
    return (this.refreshingAccessTokenPromise ??= this.refreshBesideOthers().finally(() => {
      this.refreshingAccessTokenPromise = undefined;
    }));
  }

  issueClientAccessTokenWrapper(): Promise<AccessTokenInfo> {
    return (this.issuingClientAccessTokenPromise ??= this.becomeGuest().finally(() => {
      this.issuingClientAccessTokenPromise = undefined;
    }));
  }

  private async readSession(config?: AxiosRequestConfig): Promise<AccessTokenInfo | undefined> {
    try {
      return await this.getAccessTokenInfo(config);
    } catch (failure) {
      if (!isRefusal(failure)) throw failure;
      return undefined;
    }
  }

  /** Who has signed in in another tab since this page got its tokens stays signed in there: these go on apart. */
  private async refreshBesideOthers(): Promise<AccessTokenInfo | undefined> {
    const held = this.authToken;
    if (held && !this.isKeptApart) {
      const own = (await this.readSession(byCookies)) ?? (await this.refreshCookies());
      if (own && areTokensOf(own, held)) {
        this.setAuthToken();
        return own;
      }
      this.isKeptApart = own?.aud === 'user';
    }
    return this.refresh();
  }

  private async refreshCookies(): Promise<AccessTokenInfo | undefined> {
    try {
      const { access_token } = await this.exchangeRefreshToken();
      return decodeAccessToken(access_token ?? '');
    } catch (failure) {
      if (!isRefusal(failure)) throw failure;
      return isAlreadyUsed(failure) ? this.waitForOtherTab(() => this.readSession(byCookies)) : undefined;
    }
  }

  private async refresh(): Promise<AccessTokenInfo | undefined> {
    const { access_token, askForNext } = this.authToken ?? {};
    const next = await askForNext?.(access_token);
    try {
      const pair = next ? { access_token: next, askForNext } : await this.getAccessTokenByRefresh();
      logger.info('Refresh token exchanged to a new token pair', AUTH_API_LOG_SCOPE);
      return this.take(pair);
    } catch (failure) {
      if (!isRefusal(failure)) throw failure;
      logger.debug('Could not refresh access token', { ...AUTH_API_LOG_SCOPE, error: failure });
      const isInCookies = isAlreadyUsed(failure) && !this.isKeptApart;
      return isInCookies ? this.checkTokenIsAlreadyUpdatedInParallelTab() : undefined;
    }
  }

  /** A refresh token serves once. When another tab was faster, the cookies hold its new tokens, or soon will. */
  private async checkTokenIsAlreadyUpdatedInParallelTab(): Promise<AccessTokenInfo | undefined> {
    logger.info(
      'Refresh token already used error received. Checking if it was updated in parallel tab',
      AUTH_API_LOG_SCOPE,
    );
    const session = await this.waitForOtherTab(async () => {
      // The access token beside it may still be good.
      const own = this.authToken && (await this.readSession());
      if (own) return own;
      const theirs = await this.readSession(byCookies);
      if (theirs) this.setAuthToken();
      return theirs;
    });
    if (!session) logger.warn('Could not check that access token was updated in parallel tab', AUTH_API_LOG_SCOPE);
    return session;
  }

  private async waitForOtherTab(look: () => Promise<AccessTokenInfo | undefined>) {
    const end = Date.now() + (this.isRenewalUnderWay ? RENEWAL_WAIT_MS : OTHER_TAB_WAIT_MS);
    for (let wait = 10; Date.now() < end; wait = Math.min(wait * 2, OTHER_TAB_LOOK_MS)) {
      await sleep(wait);
      const session = await look();
      if (session) return session;
    }
    return undefined;
  }

  private async becomeGuest(): Promise<AccessTokenInfo> {
    try {
      return this.take(await this.getClientAccessToken());
    } catch (error) {
      logger.warn('Failed to issue client access token', { ...AUTH_API_LOG_SCOPE, error });
      throw error;
    }
  }

  /** Whose pair that is which the service has just issued. */
  private take(pair: GivenTokens): AccessTokenInfo {
    this.setAuthToken(pair);
    return decodeAccessToken(pair.access_token ?? '');
  }

  private async exchangeRefreshToken(refresh_token?: string): Promise<TokenPair> {
    const grant = { grant_type: GrantType.REFRESH_TOKEN, refresh_token };
    this.isRenewalUnderWay = false;
    // The desktop application adapts the cookies on their way to its page, and has no other tabs.
    if (refresh_token || isDesktopApp()) return this.requestToken(grant, untilRefreshed);

    this.isRenewalUnderWay = Date.now() - (getLocalStorageItem<number>(RENEWAL_KEY) ?? 0) < RENEWAL_WAIT_MS;
    setLocalStorageItem(RENEWAL_KEY, Date.now());
    try {
      return await this.requestToken(grant, untilRefreshedForAllTabs);
    } finally {
      if (!this.isRenewalUnderWay) removeLocalStorageItem(RENEWAL_KEY);
    }
  }

  private async requestToken(grant: Record<string, unknown>, config?: AxiosRequestConfig): Promise<TokenPair> {
    const body = { ...grant, client_id: this.clientId, client_secret: this.clientSecret };
    const { data } = await this.api.post<TokenPair>('auth/token', body, { ...config, reads: 'access_token' });
    return data;
  }

  private authorizeRequest(request: InternalAxiosRequestConfig) {
    const isForToken = isAuthTokenPath(request.url);
    const asksForToken = isForToken && /^(post|put)$/i.test(request.method ?? '');
    const accessToken = this.shouldUseAuthHeader && this.accessTokenForAuthHeader;
    if (accessToken && !asksForToken) request.headers.set('Authorization', `Bearer ${accessToken}`);
    // Only `fetch` can leave out the cookies of the page's own site.
    if (isForToken && this.isKeptApart) Object.assign(request, { adapter: 'fetch', withCredentials: false });
    return request;
  }

  private async replayUnauthorized(failure: unknown) {
    const request = axios.isAxiosError(failure) && failure.response?.status === 401 ? failure.config : undefined;
    if (!request || request.skipTokenErrorHandling || isAuthTokenPath(request.url)) throw failure;

    request.skipTokenErrorHandling = true;
    await this.recoverSession();
    // The cookies may have taken the place of the token that was refused.
    request.headers.delete('Authorization');
    return this.api.request(request);
  }
}

/** Asks a few times for an answer that only the service can have given. */
const untilDecided: { 'axios-retry': IAxiosRetryConfig } = {
  'axios-retry': {
    retries: 3,
    retryCondition: (failure) => !isRefusal(failure),
    validateResponse: ({ status, data }) => status < 300 && typeof data === 'object',
  },
};

/** A refresh token serves once. Who gives up on a slow answer has lost the session with it. */
const untilRefreshed: AxiosRequestConfig = { ...untilDecided, timeout: 60_000 };

/**
 * The answer brings the cookies of all tabs, so it comes also when the page is loaded anew meanwhile. Some blockers bar
 * requests that outlive their page: the next try is an ordinary one, and comes at once.
 */
const untilRefreshedForAllTabs: AxiosRequestConfig = {
  ...untilRefreshed,
  adapter: 'fetch',
  fetchOptions: { keepalive: true },
  'axios-retry': {
    ...untilDecided['axios-retry'],
    retries: 4,
    retryDelay: (attempt) => (attempt - 1) * settings.retryDelayMs,
    onRetry: (attempt, failure, request) => {
      void API_RETRY_CONFIG.onRetry!(attempt, failure, request);
      delete request.adapter;
    },
  },
};

/** For the session of the browser, whatever tokens the page holds. */
const byCookies: AxiosRequestConfig = { headers: { Authorization: false } };

/** The token is worth nothing. Any other failure passes, or is not even the service's, as the page of a web filter. */
export function isRefusal(failure: unknown) {
  const { status = 0, headers } = (axios.isAxiosError(failure) && failure.response) || {};
  if (status === 400 || status === 401) return true;
  if (status === 403) return !String(headers?.['content-type']).includes('text/html');
  if (!isRefusalStatus(status)) return false;
  // While the service starts anew, the gateway before it says 404 too, but has none of its codes.
  const code = getApiErrorCode(failure);
  return /^\w+$/.test(code) && code !== ErrorCode.SOMETHING_WENT_WRONG;
}

const isAlreadyUsed = (failure: unknown) =>
  axios.isAxiosError(failure) && failure.response?.data?.error === 'token_already_used';

const isFrameWithoutCookies = () => isIframe() && areCookiesBlocked();

/** The tokens in the page's address; after a reload those that followed them, or that a frame without cookies had. */
export function findGivenTokens(): TokenPair | undefined {
  const access_token = getQueryParam('accessToken') ?? undefined;
  const refresh_token = getQueryParam('refreshToken') ?? undefined;
  const kept = getSessionStorageItem<string>(REFRESH_TOKEN_KEY);
  if (kept && (refresh_token ? isSuccessor(kept, refresh_token) : !access_token && isFrameWithoutCookies())) {
    return { access_token, refresh_token: kept };
  }
  return access_token || refresh_token ? { access_token, refresh_token } : undefined;
}

function isSuccessor(later: string, token: string) {
  const [given, successor] = [claimsOf(token), claimsOf(later)];
  return given?.sub === successor?.sub && Number(successor?.iat) >= Number(given?.iat);
}

/** Whether all of them are this person's. */
function areTokensOf({ ownerId }: AccessTokenInfo, { access_token, refresh_token }: TokenPair) {
  return [access_token, refresh_token].every((token) => !token || claimsOf(token)?.sub === ownerId);
}

function claimsOf(token: string) {
  try {
    return jwtDecode(token);
  } catch {
    return undefined;
  }
}

export function isAuthTokenPath(path = '') {
  return /^\/?auth\/token/.test(path);
}
