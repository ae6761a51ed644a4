import axios from 'axios';
import { jwtDecode } from 'jwt-decode';
import { action, computed, observable, observableRef, reaction, runInAction } from 'mobx';
import { ErrorCode } from '../Api/errorCodes.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { serializeApiError } from '../Api/serializeApiError.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { type AccessTokenInfo, decodeAccessToken, isTokenExpired } from '#shared/accessToken.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { areCookiesBlocked, isIframe } from '#shared/clientInfo.ts';
import { PRODUCT_SITE_ORIGIN } from '#shared/constants.ts';
import { getSessionStorageItem, removeSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { sleep } from '#shared/timing.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { logger } from '../Telemetry/logger.ts';
import { forgetIdentity } from '../User/forgetIdentity.ts';
import type { CaptchaVendor, TokenPair } from './AuthApi.ts';

/** Session storage: whether the first user of this tab came from the product's public site. */
export const SIGN_IN_FROM_LANDING_KEY = 'signInFromLandingPage';
/** Session storage: the refresh token of a framed page whose cookies are blocked. */
const REFRESH_TOKEN_KEY = 'refreshToken';

const AUTH_STORE_LOG_SCOPE = { className: 'AuthStore' };

/**
 * Under which authorization the client works: none yet, a guest's or a user's.
 *
 * Recovery goes step by step through the error fields: token information that can't be read leads to a refresh, a
 * failed refresh to a look whether another tab was faster, and that to a guest token.
 */
export class AuthStore {
  readonly authApi = pelQuintApiClient.auth;

  /** What the current access token says; empty when there is none. */
  @observableRef accessor accessTokenDecoded: AccessTokenInfo = {};
  @observableRef accessor fetchingAccessTokenInfoError: unknown;
  @observableRef accessor refreshingAccessTokenError: unknown;
  @observable accessor refreshAccessTokenInProgress = false;
  /** Why the last sign-in failed. */
  @observableRef accessor authError: unknown;
  @observable accessor isLoading = false;
  /** Whether the authorization is known, which "none" is too. */
  @observable accessor isTokenFetched = false;
  @observable accessor shouldTriggerAccessTokenRefreshment = false;
  /** Set by the sign-up forms before their sign-in. */
  @observable accessor firstTimeSignIn = false;

  constructor() {
    const { accessToken, refreshToken } = tokensInAddress();
    this.authApi.setShouldUseAuthHeader(isIframe() || Boolean(accessToken || refreshToken));
    logger.info('AuthStore is created with given context', {
      ...AUTH_STORE_LOG_SCOPE,
      accessTokenInUrl: Boolean(accessToken),
      refreshTokenInUrl: Boolean(refreshToken),
      accessTokenData: claimsSegment(accessToken),
      refreshTokenData: claimsSegment(refreshToken),
    });
    this.startReactions();
  }

  @computed get isAuthenticated() {
    return Boolean(this.accessTokenDecoded.aud);
  }

  @computed get isUser() {
    return this.accessTokenDecoded.aud === 'user';
  }

  @computed get isGuest() {
    return !this.isUser;
  }

  @computed get tokenGroupId() {
    return this.accessTokenDecoded.gId;
  }

  @computed get isTemporalUser() {
    return Boolean(this.accessTokenDecoded.tmp);
  }

  @computed get isOneTimeGuestToken() {
    return this.accessTokenDecoded.subType === 'one-time-guest-token';
  }

  /** Present only where requests carry the token in a header. */
  get currentAccessToken() {
    return this.authApi.accessTokenForAuthHeader;
  }

  /** With the access token of the page that opened this window, where that page has one. */
  async init(tokenOfOpener?: string) {
    logger.info('Auth init()', AUTH_STORE_LOG_SCOPE);
    const { accessToken = tokenOfOpener, refreshToken: givenRefreshToken } = tokensInAddress();
    const refreshToken = givenRefreshToken && latestOf(givenRefreshToken);
    if (tokenOfOpener) this.authApi.setShouldUseAuthHeader(true);
    if (accessToken || refreshToken) this.setApiAuthToken({ access_token: accessToken, refresh_token: refreshToken });

    if (refreshToken) runInAction(() => (this.shouldTriggerAccessTokenRefreshment = true));
    else await this.authenticate();
  }

  async authenticate(accessToken?: string) {
    logger.info('Handling authentication', AUTH_STORE_LOG_SCOPE);
    await this.fetchAccessTokenInfo(accessToken);
  }

  async fetchAccessTokenInfo(accessToken?: string) {
    logger.info('Getting current access token info', AUTH_STORE_LOG_SCOPE);
    try {
      const info = await this.authApi.getAccessTokenInfo(accessToken);
      this.setAccessTokenDecodedFromToken(info);
      this.resetFetchingAccessTokenInfoError();
    } catch (error) {
      const level = statusOf(error) === 401 ? 'info' : 'warn';
      logger[level]('Failed to get access token info', { ...AUTH_STORE_LOG_SCOPE, error });
      this.setFetchingAccessTokenInfoError(error);
    }
  }

  async fetchClientAccessToken() {
    logger.info('Fetching client access token', AUTH_STORE_LOG_SCOPE);
    try {
      this.setApiAuthToken(await this.authApi.getClientAccessToken());
    } catch (failure) {
      logTokenFailure('Auth: Failed to fetch client access token', 'fetchClientAccessToken', failure);
      this.setApiAuthToken();
      eventBus.post(AppEvent.Error, ErrorCode.AUTH_ERROR);
    }
  }

  /** Without a token the held one is used, or else the cookie. */
  async refreshAccessToken(refreshToken?: string) {
    if (this.refreshAccessTokenInProgress) return;
    if (refreshToken && this.isAuthorizedAs(claimsOf(refreshToken)?.sub)) return;

    this.setRefreshAccessTokenInProgress(true);
    logger.info('Handling access token refreshment', AUTH_STORE_LOG_SCOPE);
    try {
      const pair = await this.authApi.getAccessTokenByRefresh(refreshToken);
      logger.info('Refresh token exchanged to a new token pair', AUTH_STORE_LOG_SCOPE);
      this.setApiAuthToken(pair);
    } catch (failure) {
      if (isRefusal(failure))
        logger.debug('Could not refresh access token', { ...AUTH_STORE_LOG_SCOPE, error: failure });
      else logTokenFailure('Auth: Failed to refresh access token', 'refreshAccessToken', failure);
      runInAction(() => (this.refreshingAccessTokenError = failure));
    } finally {
      this.setRefreshAccessTokenInProgress(false);
    }
  }

  /** Whether the user is signed in now; `authError` says why not. An empty captcha token means that they gave up. */
  async signIn(username: string, password: string, getCaptchaToken: () => Promise<string>): Promise<boolean> {
    logger.info('Handling user sign in with credentials', { username });
    runInAction(() => {
      this.authError = undefined;
      this.isLoading = true;
    });
    try {
      const captchaToken = await getCaptchaToken();
      if (!captchaToken) return false;
      this.setApiAuthToken(await this.authApi.getUserAccessToken(username, password, captchaToken));
      return true;
    } catch (failure) {
      logger.error('Auth: Failed to sign in user', { case: 'signIn', username, error: serializeApiError(failure) });
      runInAction(() => (this.authError = failure));
      return false;
    } finally {
      runInAction(() => (this.isLoading = false));
    }
  }

  /** Ends a sign-in that began in another window. */
  async exchangeAuthCode(code: string) {
    logger.info('Handling auth code exchange', AUTH_STORE_LOG_SCOPE);
    try {
      this.setApiAuthToken(await this.authApi.getAccessTokenByAuthCode(code));
    } catch (error) {
      logger.warn('Auth: Failed to exchange auth code', { ...AUTH_STORE_LOG_SCOPE, error });
      this.setFetchingAccessTokenInfoError(error);
    }
  }

  async checkHasAccessTokenInfo(): Promise<AccessTokenInfo | undefined> {
    try {
      return await this.authApi.getAccessTokenInfo();
    } catch (error) {
      logger.info('Got error while checking if has access token info', { ...AUTH_STORE_LOG_SCOPE, error });
      return undefined;
    }
  }

  authorize() {
    return this.authApi.authorize();
  }

  /** What this page knows of the user stays: callers leave it afterwards. Fails when the service's logout fails. */
  async logout() {
    logger.info('Handling logout', AUTH_STORE_LOG_SCOPE);
    await this.authApi.deleteAccessToken();
    forgetIdentity();
    runInAction(() => (this.isTokenFetched = false));
    setSessionStorageItem(REFRESH_TOKEN_KEY, '');
  }

  setCaptchaProvider(provider: CaptchaVendor | null) {
    this.authApi.setCaptchaProvider(provider);
  }

  @action setFirstTimeSignIn() {
    this.firstTimeSignIn = true;
  }

  /** Adopts a token pair; none means that there is no authorization. */
  @action setApiAuthToken(pair?: TokenPair) {
    this.setAccessTokenDecodedFromResponse(pair);

    const hasRefreshToken = Boolean(pair?.refresh_token);
    if (isIframe() && areCookiesBlocked()) {
      logger.info('Fallback edit refresh token in session', { ...AUTH_STORE_LOG_SCOPE, hasToken: hasRefreshToken });
      if (hasRefreshToken) setSessionStorageItem(REFRESH_TOKEN_KEY, pair?.refresh_token);
      else removeSessionStorageItem(REFRESH_TOKEN_KEY);
    }

    const hasAccessToken = Boolean(pair?.access_token);
    logger.info('Setting api auth token pair to api client', {
      ...AUTH_STORE_LOG_SCOPE,
      hasAccessToken,
      hasRefreshToken,
    });
    this.authApi.setAuthToken(pair);
  }

  @action setAccessTokenDecodedFromResponse(pair?: TokenPair) {
    const accessToken = pair?.access_token;
    const parsed = accessToken ? decodeAccessToken(accessToken) : {};
    logger.info('Setting access token decoded from response', {
      ...AUTH_STORE_LOG_SCOPE,
      data: claimsSegment(accessToken),
      currentAud: this.accessTokenDecoded.aud,
      currentSub: this.accessTokenDecoded.ownerId,
      parsedAud: parsed.aud,
      parsedSub: parsed.ownerId,
      clientTimeGmt: new Date().toISOString(),
    });
    this.setAccessTokenDecodedFromToken(parsed);
  }

  @action setAccessTokenDecodedFromToken(info: AccessTokenInfo) {
    this.accessTokenDecoded = info;
    this.isTokenFetched = true;
  }

  @action setRefreshAccessTokenInProgress(isInProgress: boolean) {
    this.refreshAccessTokenInProgress = isInProgress;
  }

  @action setFetchingAccessTokenInfoError(error: unknown) {
    this.fetchingAccessTokenInfoError = error;
  }

  @action resetFetchingAccessTokenInfoError() {
    this.fetchingAccessTokenInfoError = undefined;
  }

  private isAuthorizedAs(sub: string | undefined) {
    const { ownerId, expiredAt } = this.accessTokenDecoded;
    if (!sub || sub !== ownerId || isTokenExpired(expiredAt)) return false;
    logger.info('Skipping refreshing access token by refresh token. Should not update', {
      ...AUTH_STORE_LOG_SCOPE,
      sub,
    });
    return true;
  }

  /** They live as long as the store, which is as long as the page. */
  private startReactions() {
    reaction(
      () => this.fetchingAccessTokenInfoError,
      (error) => error && this.recoverByRefresh(),
      { name: 'Auth access token info error' },
    );
    reaction(
      () => this.refreshingAccessTokenError,
      (error) => error && this.recoverFromFailedRefresh(error),
      { name: 'Refresh token error' },
    );
    reaction(
      () => this.isAuthenticated,
      (isAuthenticated) => (isAuthenticated ? this.resetErrors() : this.authenticateAgain()),
      { name: 'Auth status' },
    );
    reaction(
      () => this.isUser,
      (isUser) => isUser && this.rememberWhereFirstUserCameFrom(),
      { name: 'First user token in this tab' },
    );
    reaction(
      () => this.shouldTriggerAccessTokenRefreshment,
      (shouldTrigger) => shouldTrigger && this.refreshAccessToken(),
      { name: 'Trigger access token refreshment' },
    );
  }

  private async recoverByRefresh() {
    const refreshToken = (isIframe() && getSessionStorageItem<string>(REFRESH_TOKEN_KEY)) || undefined;
    logger.info('Decoded access token  info fetch error. Trying to refresh access token', {
      ...AUTH_STORE_LOG_SCOPE,
      hasRefreshTokenInStorage: Boolean(refreshToken),
      cookiesBlocked: areCookiesBlocked(),
    });
    await this.refreshAccessToken(refreshToken);
  }

  private async recoverFromFailedRefresh(error: unknown) {
    logger.info('Refreshing access token error received', {
      ...AUTH_STORE_LOG_SCOPE,
      error,
      cookiesBlocked: areCookiesBlocked(),
    });
    // Another tab may be about to finish the refresh that this one lost.
    await sleep(60);
    const info = await this.checkHasAccessTokenInfo();
    if (!info) {
      logger.warn('No existing token pair after checking access token info', AUTH_STORE_LOG_SCOPE);
      await this.fetchClientAccessToken();
      return;
    }

    logger.info('Token was refreshed in a parallel tab', AUTH_STORE_LOG_SCOPE);
    // In one step: nobody may take the user for signed out in between.
    runInAction(() => {
      // Where this page holds an access token, that is what was read, and there are no cookies to do without it.
      if (!this.currentAccessToken) this.setApiAuthToken();
      this.setAccessTokenDecodedFromToken(info);
    });
  }

  @action private resetErrors() {
    logger.info('Is authenticated. Resetting previous errors', AUTH_STORE_LOG_SCOPE);
    this.fetchingAccessTokenInfoError = undefined;
    this.refreshingAccessTokenError = undefined;
  }

  private async authenticateAgain() {
    logger.info('Not authenticated. Handling auth', AUTH_STORE_LOG_SCOPE);
    await this.authenticate();
  }

  private rememberWhereFirstUserCameFrom() {
    if (this.firstTimeSignIn || getSessionStorageItem(SIGN_IN_FROM_LANDING_KEY) !== null) return;
    setSessionStorageItem(SIGN_IN_FROM_LANDING_KEY, document.referrer.includes(PRODUCT_SITE_ORIGIN));
  }
}

function tokensInAddress() {
  return {
    accessToken: getQueryParam('accessToken') ?? undefined,
    refreshToken: getQueryParam('refreshToken') ?? undefined,
  };
}

/** A reload brings the refresh token of the address again, which has served; the tab may have kept its successor. */
function latestOf(refreshToken: string): string {
  const kept = getSessionStorageItem<string>(REFRESH_TOKEN_KEY);
  if (!kept) return refreshToken;
  const [given, successor] = [claimsOf(refreshToken), claimsOf(kept)];
  const isSuccessor = given?.sub === successor?.sub && Number(successor?.iat) >= Number(given?.iat);
  return isSuccessor ? kept : refreshToken;
}

/** The part of a token that may be logged: worth nothing without the signature. */
function claimsSegment(token: string | undefined) {
  return token?.split('.')[1];
}

function claimsOf(token: string) {
  try {
    return jwtDecode(token);
  } catch {
    return undefined;
  }
}

function statusOf(failure: unknown) {
  return axios.isAxiosError(failure) ? failure.response?.status : undefined;
}

/** An expired or used refresh token is an everyday thing. */
function isRefusal(failure: unknown) {
  const status = statusOf(failure);
  return status === 400 || status === 403;
}

function logTokenFailure(message: string, operation: string, failure: unknown) {
  const context = { ...AUTH_STORE_LOG_SCOPE, case: operation, error: serializeApiError(failure) };
  const isNetworkFailure = axios.isAxiosError(failure) && failure.code === 'ERR_NETWORK';
  if (isNetworkFailure) logger.debug(`${message}: network error`, context);
  else logger.error(message, context);
}
