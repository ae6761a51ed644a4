import axios from 'axios';
import { action, computed, observable, observableRef, reaction, runInAction, when } from 'mobx';
import { ErrorCode } from '../Api/errorCodes.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { serializeApiError } from '../Api/serializeApiError.ts';
import { eventBus } from '../Bus/eventBus.ts';
import type { RootStore } from '../Root/RootStore.ts';
import { reloadPage } from '#shared/address.ts';
import { type AccessTokenInfo, decodeAccessToken } from '#shared/accessToken.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { isIframe } from '#shared/clientInfo.ts';
import { getSessionStorageItem, setLocalStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { settings } from '../../settings.ts';
import { logger } from '../Telemetry/logger.ts';
import { forgetIdentity } from '../User/forgetIdentity.ts';
import { type CaptchaVendor, findGivenTokens, type GivenTokens, isRefusal, type TokenPair } from './AuthApi.ts';

/** Session storage: whether the first user of this tab came from the product's public site. */
export const SIGN_IN_FROM_LANDING_KEY = 'signInFromLandingPage';
/** Local storage: when somebody last signed out here. The other tabs hear of it. */
export const SIGNED_OUT_KEY = 'signedOutAt';
/** Local storage: when a session last ended or began here. The other tabs look whose it is. */
export const SESSION_CHANGED_KEY = 'sessionChangedAt';

const AUTH_STORE_LOG_SCOPE = { className: 'AuthStore' };

/** Under which authorization the client works: none yet, a guest's or a user's. */
export class AuthStore {
  readonly authApi = pelQuintApiClient.auth;

  /** Whose session this is; empty when it is nobody's. */
  @observableRef accessor accessTokenDecoded: AccessTokenInfo = {};
  /** Why the last sign-in failed. */
  @observableRef accessor authError: unknown;
  @observable accessor isLoading = false;
  /** Whether the authorization is known, which "none" is too. */
  @observable accessor isTokenFetched = false;
  /** Set by the sign-up forms before their sign-in. */
  @observable accessor firstTimeSignIn = false;

  /** The session that the page shows has ended: the page goes, whatever is under way. */
  isPageOver = false;
  private isSignedOutElsewhere = false;

  constructor(
    private readonly rootStore: Pick<RootStore, 'roomStore' | 'eventStore' | 'participantStore' | 'uiStore'>,
  ) {
    const { access_token, refresh_token } = findGivenTokens() ?? {};
    logger.info('AuthStore is created with given context', {
      ...AUTH_STORE_LOG_SCOPE,
      accessTokenInUrl: Boolean(access_token),
      refreshTokenInUrl: Boolean(refresh_token),
      accessTokenData: claimsSegment(access_token),
      refreshTokenData: claimsSegment(refresh_token),
    });
    this.authApi.setShouldUseAuthHeader(isIframe());
    this.authApi.onRecovered = (session) => {
      if (session.ownerId !== this.accessTokenDecoded.ownerId) tellOtherTabs();
      when(
        () => !this.isCallRunning,
        () => this.setAccessTokenDecodedFromToken(session),
      );
    };
    // It lives as long as the store, which is as long as the page.
    reaction(
      () => this.isUser,
      (isUser) => isUser && this.rememberWhereFirstUserCameFrom(),
      { name: 'First user token in this tab' },
    );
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

  /**
   * Finds out whose page this is. Tokens that it was given, by its address unless told otherwise, count where they are
   * not those of the person whose browser this is. Without a session it becomes a guest's.
   */
  async init(given: GivenTokens | undefined = findGivenTokens()) {
    logger.info('Auth init()', AUTH_STORE_LOG_SCOPE);
    try {
      const own = await this.authApi.findSession();
      const session = (given && (await this.authApi.openSession(given, own))) ?? own;
      if (session) return this.setAccessTokenDecodedFromToken(session);
      await this.fetchClientAccessToken();
      tellOtherTabs();
    } catch (failure) {
      logTokenFailure('Auth: Failed to refresh access token', 'init', failure);
      showTokenFailure(failure);
    }
  }

  async fetchClientAccessToken() {
    logger.info('Fetching client access token', AUTH_STORE_LOG_SCOPE);
    try {
      this.setAccessTokenDecodedFromToken(await this.authApi.issueClientAccessTokenWrapper());
    } catch (failure) {
      logTokenFailure('Auth: Failed to fetch client access token', 'fetchClientAccessToken', failure);
      this.setApiAuthToken();
      showTokenFailure(failure);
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

  /** Whether somebody is signed in in this browser, as far as the service tells. */
  async isSomebodySignedIn(): Promise<boolean> {
    try {
      return (await this.authApi.findSession())?.aud === 'user';
    } catch {
      return true;
    }
  }

  /** Ends a sign-in that began in another window. Answers whether it did. */
  async exchangeAuthCode(code: string): Promise<boolean> {
    logger.info('Handling auth code exchange', AUTH_STORE_LOG_SCOPE);
    try {
      this.setApiAuthToken(await this.authApi.getAccessTokenByAuthCode(code));
      return true;
    } catch (error) {
      logger.warn('Auth: Failed to exchange auth code', { ...AUTH_STORE_LOG_SCOPE, error });
      return false;
    }
  }

  authorize() {
    return this.authApi.authorize();
  }

  /**
   * Leaves nothing of the account in this browser. What this page knows of the user stays: callers leave it afterwards.
   * Fails when the service's logout fails.
   */
  async logout() {
    await this.endSession();
    this.isPageOver = true;
    // The browser is another person's, who stays.
    if (this.authApi.isKeptApart) return;
    const { userSettings } = this.rootStore.participantStore;
    await userSettings.load();
    await userSettings.forgetOwnBackgrounds();
    setLocalStorageItem(SIGNED_OUT_KEY, Date.now());
  }

  /** Signs out the person who goes on here with a new session. */
  async endSession() {
    logger.info('Handling logout', AUTH_STORE_LOG_SCOPE);
    await this.authApi.deleteAccessToken();
    forgetIdentity();
    runInAction(() => (this.isTokenFetched = false));
  }

  /** After a sign-out in another tab nothing of the account stays here either. */
  async noticeSignOut() {
    this.isSignedOutElsewhere = this.isUser;
    await this.noticeSessionChange();
  }

  /** A page whose session is over, or another person's by now, begins anew. A call or an event ends first. */
  async noticeSessionChange() {
    if (!this.isUser) return;
    if (this.isCallRunning) await when(() => !this.rootStore.uiStore.venue);
    try {
      const session = await this.authApi.findSession();
      if (session?.ownerId === this.accessTokenDecoded.ownerId) {
        this.isSignedOutElsewhere = false;
        return;
      }
      // Who has not signed out mostly comes back, to backgrounds that only this browser knows of.
      if (this.isSignedOutElsewhere) {
        forgetIdentity();
        await this.rootStore.participantStore.userSettings.forgetOwnBackgrounds();
      }
      this.isPageOver = true;
      reloadPage();
    } catch (error) {
      logger.warn('Auth: Failed to look who is signed in', { case: 'noticeSessionChange', error });
    }
  }

  setCaptchaProvider(provider: CaptchaVendor | null) {
    this.authApi.setCaptchaProvider(provider);
  }

  @action setFirstTimeSignIn() {
    this.firstTimeSignIn = true;
  }

  /** Adopts a token pair; none means that there is no authorization. */
  setApiAuthToken(pair?: TokenPair) {
    this.authApi.setAuthToken(pair);
    if (pair) tellOtherTabs();
    this.setAccessTokenDecodedFromToken(decodeAccessToken(pair?.access_token ?? ''));
  }

  @action setAccessTokenDecodedFromToken(info: AccessTokenInfo) {
    logger.info('Setting access token decoded from response', {
      ...AUTH_STORE_LOG_SCOPE,
      currentAud: this.accessTokenDecoded.aud,
      currentSub: this.accessTokenDecoded.ownerId,
      parsedAud: info.aud,
      parsedSub: info.ownerId,
      clientTimeGmt: new Date().toISOString(),
    });
    this.accessTokenDecoded = info;
    this.isTokenFetched = true;
  }

  /** A call or an event goes on as it is, whoever is signed in by now. */
  private get isCallRunning() {
    const { roomStore, eventStore } = this.rootStore;
    return roomStore.isInCall || eventStore.isEventJoined;
  }

  private rememberWhereFirstUserCameFrom() {
    if (this.firstTimeSignIn || getSessionStorageItem(SIGN_IN_FROM_LANDING_KEY) !== null) return;
    setSessionStorageItem(SIGN_IN_FROM_LANDING_KEY, document.referrer.includes(settings.productOrigin));
  }
}

/** That they should look whose session it is. */
function tellOtherTabs() {
  setLocalStorageItem(SESSION_CHANGED_KEY, Date.now());
}

/** The part of a token that may be logged: worth nothing without the signature. */
function claimsSegment(token: string | undefined) {
  return token?.split('.')[1];
}

/** Only whom the service refuses may have to look at the settings of their browser. */
function showTokenFailure(failure: unknown) {
  eventBus.post(AppEvent.Error, isRefusal(failure) ? ErrorCode.AUTH_ERROR : ErrorCode.SOMETHING_WENT_WRONG);
}

function logTokenFailure(message: string, operation: string, failure: unknown) {
  const context = { ...AUTH_STORE_LOG_SCOPE, case: operation, error: serializeApiError(failure) };
  const isNetworkFailure = axios.isAxiosError(failure) && failure.code === 'ERR_NETWORK';
  if (isNetworkFailure) logger.debug(`${message}: network error`, context);
  else logger.error(message, context);
}
