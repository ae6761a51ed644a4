import axios, { type AxiosInstance, type InternalAxiosRequestConfig } from 'axios';
import { settings } from '../../settings.ts';
import { type ApiResponse, catchApiErrors } from '../Api/catchApiErrors.ts';
import { getCaptchaProviderHeader } from '../Api/httpBase.ts';
import type { AccessTokenInfo } from '#shared/accessToken.ts';
import { getLocalStorageItem } from '#shared/storage.ts';
import { sleep } from '#shared/timing.ts';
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

const AUTH_API_LOG_SCOPE = { className: 'AuthApi' };

declare module 'axios' {
  interface AxiosRequestConfig {
    /** The request is a replay: a second 401 is the caller's. */
    skipTokenErrorHandling?: boolean;
  }
}

/**
 * The service's OAuth2 tokens. It also keeps every request of the API client authorized: a request answered 401 is sent
 * again once, after a refresh that all such requests share, or with a guest token when the refresh fails.
 *
 * The service's cookies carry the authorization, unless the page has to send the access token in a header.
 */
export class AuthApi {
  captchaProvider: CaptchaVendor | null = null;

  private readonly clientId = getLocalStorageItem<string>('zk_client_id') ?? settings.clientId;
  private readonly clientSecret = getLocalStorageItem<string>('zk_client_secret') ?? settings.clientSecret;
  private shouldUseAuthHeader = false;
  private authToken?: TokenPair;
  private refreshingAccessTokenPromise?: Promise<TokenPair>;
  private issuingClientAccessTokenPromise?: Promise<TokenPair>;

  constructor(readonly api: AxiosInstance) {
    api.interceptors.request.use((request) => this.addAccessToken(request));
    api.interceptors.response.use(null, (failure: unknown) => this.replayUnauthorized(failure));
  }

  getClientAccessToken(): Promise<TokenPair> {
    logger.info('Handling guest access token creation by client credentials', AUTH_API_LOG_SCOPE);
    return this.requestToken({ grant_type: GrantType.CLIENT_CREDENTIALS });
  }

  getUserAccessToken(username: string, password: string, captchaToken: string): Promise<TokenPair> {
    logger.info('Handling access token creation by user credentials', { ...AUTH_API_LOG_SCOPE, username });
    const headers = this.captchaProvider ? getCaptchaProviderHeader(this.captchaProvider) : undefined;
    return this.requestToken({ username, password, captchaToken, grant_type: GrantType.PASSWORD }, headers);
  }

  /** Without a token the held one is used, or else the cookie. */
  getAccessTokenByRefresh(refreshToken = this.authToken?.refresh_token): Promise<TokenPair> {
    logger.info('Handling refresh token exchange to a new access token', AUTH_API_LOG_SCOPE);
    return this.requestToken({ grant_type: GrantType.REFRESH_TOKEN, refresh_token: refreshToken });
  }

  getAccessTokenByAuthCode(code: string): Promise<TokenPair> {
    logger.info('Handling auth code exchange to a new access token', AUTH_API_LOG_SCOPE);
    return this.requestToken({ grant_type: GrantType.AUTHORIZATION_CODE, code });
  }

  /** The service's reading of the current access token, or of the given one. */
  async getAccessTokenInfo(accessToken?: string): Promise<AccessTokenInfo> {
    const { data } = await this.api.get<AccessTokenInfo>('auth/token', { params: { accessToken } });
    logger.info('Received parsed access token info', { ...AUTH_API_LOG_SCOPE, data });
    return data;
  }

  async deleteAccessToken() {
    logger.info('Handling logout intent', AUTH_API_LOG_SCOPE);
    await this.api.delete('auth/token');
    this.authToken = undefined;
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

  /** Only a page that sends the token in a header holds it. */
  setAuthToken(pair?: TokenPair) {
    if (this.shouldUseAuthHeader) this.authToken = pair;
  }

  get accessTokenForAuthHeader(): string | undefined {
    return this.authToken?.access_token;
  }

  setCaptchaProvider(provider: CaptchaVendor | null) {
    this.captchaProvider = provider;
  }

  /**
   * Whether the client is authorized afresh, by this refresh or by one of another tab. Rejects when the service did not
   * decide: the person is still who they were.
   */
  async refreshAccessTokenWrapper(): Promise<boolean> {
    logger.info('Trying to get access token by refresh token', AUTH_API_LOG_SCOPE);
    this.refreshingAccessTokenPromise ??= this.getAccessTokenByRefresh().finally(() => {
      this.refreshingAccessTokenPromise = undefined;
    });
    try {
      this.setAuthToken(await this.refreshingAccessTokenPromise);
    } catch (failure) {
      if (!isDecided(failure)) throw failure;
      return this.checkTokenIsAlreadyUpdatedInParallelTab(failure);
    }
    logger.info('Got access token by refresh token', AUTH_API_LOG_SCOPE);
    return true;
  }

  async issueClientAccessTokenWrapper() {
    this.issuingClientAccessTokenPromise ??= this.getClientAccessToken().finally(() => {
      this.issuingClientAccessTokenPromise = undefined;
    });
    try {
      this.setAuthToken(await this.issuingClientAccessTokenPromise);
    } catch (error) {
      logger.warn('Failed to issue client access token', { ...AUTH_API_LOG_SCOPE, error });
      throw error;
    }
  }

  /** A refresh token serves once. When another tab was faster, the cookies already hold its new tokens. */
  async checkTokenIsAlreadyUpdatedInParallelTab(failure: unknown): Promise<boolean> {
    const response = axios.isAxiosError(failure) ? failure.response : undefined;
    if (response?.status !== 403 || response.data?.error !== 'token_already_used') return false;

    logger.info(
      'Refresh token already used error received. Checking if it was updated in parallel tab',
      AUTH_API_LOG_SCOPE,
    );
    await sleep(10);
    try {
      await this.getAccessTokenInfo();
      return true;
    } catch (error) {
      logger.warn('Could not check that access token was updated in parallel tab', { ...AUTH_API_LOG_SCOPE, error });
      return false;
    }
  }

  private async requestToken(grant: Record<string, unknown>, headers?: Record<string, string>): Promise<TokenPair> {
    const body = { ...grant, client_id: this.clientId, client_secret: this.clientSecret };
    const { data } = await this.api.post<TokenPair>('auth/token', body, { headers });
    return data;
  }

  private addAccessToken(request: InternalAxiosRequestConfig) {
    const accessToken = this.shouldUseAuthHeader && this.accessTokenForAuthHeader;
    const asksForToken = /^(post|put)$/i.test(request.method ?? '') && isAuthTokenPath(request.url);
    if (accessToken && !asksForToken) request.headers.set('Authorization', `Bearer ${accessToken}`);
    return request;
  }

  private async replayUnauthorized(failure: unknown) {
    const request = axios.isAxiosError(failure) && failure.response?.status === 401 ? failure.config : undefined;
    if (!request || request.skipTokenErrorHandling || isAuthTokenPath(request.url)) throw failure;

    request.skipTokenErrorHandling = true;
    const isRefreshed = await this.refreshAccessTokenWrapper();
    if (!isRefreshed) await this.issueClientAccessTokenWrapper();
    return this.api.request(request);
  }
}

/** As opposed to a lost, cancelled or broken request. */
function isDecided(failure: unknown) {
  const status = axios.isAxiosError(failure) ? failure.response?.status : undefined;
  return status !== undefined && status < 500;
}

export function isAuthTokenPath(path = '') {
  return /^\/?auth\/token/.test(path);
}
