/*
 * Holds the signed-in person's account as observable fields and runs the requests that change it.
 * A user's token with an owner id starts the loading; the answer fills the fields, is written to
 * the name and contacts that the browser remembers, and is posted on the bus. The computed profile
 * exists only once its required fields are there, and it feeds the diagnostics. The operations
 * report through busy flags and error fields, which related requests share. Changes of email and
 * password take two steps: a request with a captcha token, then a confirmation token.
 */
import { action, computed, observable, observableRef, reaction, runInAction } from 'mobx';
import { getTextTable } from '#locales/i18n.ts';
import { getApiErrorCode } from '../Api/apiErrors.ts';
import { lock } from '../Api/lock.ts';
import type { SignedInUser, SignUpFields } from '../Api/families/UserApi.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { serializeApiError } from '../Api/serializeApiError.ts';
import type { AuthStore } from '../Auth/AuthStore.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { getMetaParams, getUtm } from '#shared/campaign.ts';
import { addDiagnostics } from '#shared/diagnostics.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { logger } from '../Telemetry/logger.ts';
import { timeZonesStore } from '../TimeZones/TimeZonesStore.ts';
import { CONTACTS_OWNER_KEY } from './forgetIdentity.ts';
import { ParticipantIdentity } from './ParticipantIdentity.ts';

/** The signed-in person: profile, plan and the operations on the account. */
export class UserStore {
  @observable accessor id: string | undefined;
  @observable accessor username: string | undefined;
  @observable accessor email: string | undefined;
  @observable accessor phone: string | undefined;
  /**
   * Null stands for no picture; `removeUserAvatar` sets it back to that.
   */
  @observable accessor image: string | null | undefined = null;
  /** The person's token for the support widget. */
  @observable accessor carrotQuestToken: string | undefined;
  /**
   * Starts as the time when the store was made, so a date here is no sign that a profile was
   * loaded.
   */
  @observableRef accessor createdAt = new Date();
  @observable accessor isDebugger: boolean | undefined;
  @observable accessor project: string | undefined;
  @observable accessor accountId: string | undefined;
  @observable accessor planId: string | undefined;
  @observable accessor planAlias: string | undefined;
  @observable accessor isSubscriptionActive: boolean | undefined = false;
  @observable accessor isRecurrentSubscriptionActivated: boolean | undefined = false;
  @observable accessor subscriptionEndsAt: string | undefined;
  @observable accessor meta: UserMeta | undefined;
  @observable accessor lastPaidPlanAlias: string | undefined;

  @observable accessor isUserInfoLoading = false;
  /** True from the first try to load the profile on, successful or not. */
  @observable accessor isUserInfoFetched = false;
  @observable accessor isLoading = false;
  /** Why the last sign-up failed. */
  @observableRef accessor error: unknown;
  /**
   * Shared by `updateUser` and `removeUserAvatar`, as is the error below.
   */
  @observable accessor isUserUpdating = false;
  @observable accessor userUpdatingError: string | undefined;
  @observable accessor isEmailUpdating = false;
  @observable accessor emailUpdatingError: string | undefined;
  @observable accessor isPasswordUpdating = false;
  @observable accessor passwordUpdatingError: string | undefined;
  @observable accessor currentLanguage = getCurrentLanguage();

  constructor(readonly auth: AuthStore) {
    // Follows the owner id alone: a renewed token of the same owner loads nothing again. `isUser`
    // is read in the effect, which is not tracked, so a change of it alone starts nothing either.
    // Firing at once covers a token that was there before the store.
    reaction(
      () => this.auth.accessTokenDecoded?.ownerId,
      (ownerId) => {
        if (ownerId && this.auth.isUser) {
          logger.info('Got user token info. Fetching user data', { ownerId });
          void this.fetchUserInfo();
        } else {
          logger.info('Token ownerId has changed', { ownerId, aud: this.auth.accessTokenDecoded?.aud });
        }
      },
      { fireImmediately: true },
    );
    // `setUserInfo` is one action, so a loaded profile arrives here once and not field by field.
    // While the profile is incomplete nothing is added.
    reaction(
      () => this.userInfo,
      (userInfo) => {
        if (userInfo) addDiagnostics({ email: userInfo.email, userId: userInfo.userId, phone: userInfo.phone });
      },
    );
  }

  // Read late: the API client and the stores are made while modules load and need each other.
  private get userApi() {
    return pelQuintApiClient.user;
  }

  /** The complete profile, or null while any of its required fields is missing. */
  @computed get userInfo(): UserInfoRecord | null {
    // An empty string counts as missing too. A person without a phone or a picture still has a
    // complete profile, since those are not asked for.
    const { id, username, email, carrotQuestToken, createdAt } = this;
    if (!id || !username || !email || !carrotQuestToken || !createdAt) return null;

    return {
      userId: id,
      username,
      email,
      carrotQuestToken,
      createdAt,
      image: this.image,
      phone: this.phone,
      isDebugger: this.isDebugger,
      planId: this.planId,
      planAlias: this.planAlias,
      accountId: this.accountId,
      project: this.project,
      isSubscriptionActive: this.isSubscriptionActive,
      isRecurrentSubscriptionActivated: this.isRecurrentSubscriptionActivated,
      subscriptionEndsAt: this.subscriptionEndsAt,
      meta: this.meta,
      lastPaidPlanAlias: this.lastPaidPlanAlias,
    };
  }

  /**
   * The service's error comes back as a value. After one the fields keep what they had, yet the
   * profile counts as fetched, so that whoever waits for the first try can go on.
   */
  @action async fetchUserInfo() {
    this.isUserInfoLoading = true;
    const { data, error } = await this.userApi.getUserInfo();

    // What follows an `await` is outside the action that began the method, so the changes need one
    // of their own.
    runInAction(() => {
      this.isUserInfoLoading = false;
      if (error) logger.debug('Auth: Failed to fetch user info', { case: 'fetchUserInfo', error });
      if (data) {
        // The service says `id` and gives the date as text; the record here has `userId` and a
        // `Date`.
        const { id, createdAt, ...fields } = data;
        this.setUserInfo({ ...fields, userId: id, createdAt: new Date(createdAt) });
      }
      // Set after the fields and in the same action, so an observer that sees the flag finds the
      // profile filled in.
      this.isUserInfoFetched = true;
    });
  }

  /**
   * Overwrites the fields even where the record has nothing, so no value of an earlier person
   * stays. Then it brings the contacts in local storage in line with the new person.
   */
  @action setUserInfo(record: UserInfoRecord) {
    this.id = record.userId;
    this.username = record.username;
    this.email = record.email;
    this.phone = record.phone;
    this.image = record.image;
    this.carrotQuestToken = record.carrotQuestToken;
    this.createdAt = record.createdAt;
    this.isDebugger = record.isDebugger;
    this.project = record.project;
    this.accountId = record.accountId;
    this.planId = record.planId;
    this.planAlias = record.planAlias;
    this.isSubscriptionActive = record.isSubscriptionActive;
    this.isRecurrentSubscriptionActivated = record.isRecurrentSubscriptionActivated;
    this.subscriptionEndsAt = record.subscriptionEndsAt;
    this.meta = record.meta;
    this.lastPaidPlanAlias = record.lastPaidPlanAlias;

    // Made only for its setters, which write to local storage; it is dropped afterwards.
    const identity = new ParticipantIdentity({ userStore: this });
    // Whoever used this browser before may never have signed out: their number is nobody else's.
    const lastUserId = getLocalStorageItem(CONTACTS_OWNER_KEY);
    // With a stored owner the ids decide: `1` after `1` is the same person, whatever name was
    // typed meanwhile. Without one, as after a guest, the remembered name is compared. Both values
    // must be read before the lines below overwrite them.
    const isSomebodyElse = lastUserId
      ? lastUserId !== record.userId
      : getLocalStorageItem('username') !== record.username;
    setLocalStorageItem(CONTACTS_OWNER_KEY, record.userId);
    identity.setUsername(record.username ?? '');
    // A phone in the profile wins. Without one, the same person keeps the number typed here
    // earlier, and somebody else gets an empty one in its place.
    if (record.phone || isSomebodyElse) identity.setPhone(record.phone ?? '');
    if (record.email) identity.setEmail(record.email);

    // Comes last, when the fields and local storage hold the new values.
    eventBus.post(AppEvent.UserInfoLoaded, record);
  }

  @action setIsUserInfoFetched(isFetched: boolean) {
    this.isUserInfoFetched = isFetched;
  }

  /** True when the account was made. */
  @lock('isLoading')
  async createUser({ getCaptchaToken, ...fields }: NewUser): Promise<boolean> {
    // `getCaptchaToken` has been split off, so `fields` holds only what can be sent.
    const { username, email, phone } = fields;
    runInAction(() => (this.error = undefined));
    logger.info('Handling create user', { username, case: 'user.createUser' });

    let captchaToken;
    try {
      captchaToken = await getCaptchaToken();
    } catch (error) {
      logger.error('SignUp: Failed to obtain recaptcha token', {
        email,
        phone,
        username,
        error: serializeApiError(error),
      });
      runInAction(() => (this.error = error));
      return false;
    }
    // No token and no exception: the caller gets false while `error` stays undefined, which tells
    // this case from a failure.
    if (!captchaToken) return false;

    // A refusal comes back as a value here, unlike in `updateUser`, where it is thrown.
    const { error, errorDetails } = await this.userApi.createUser({
      ...fields,
      captchaToken,
      utm: getUtm(),
      meta: getMetaParams(),
    });
    if (!error) return true;

    logger.error('SignUp: Failed to create user', { email, phone, username, error });
    runInAction(() => (this.error = errorDetails?.originalError ?? error));
    return false;
  }

  /**
   * Resolves either way: an empty object means success, otherwise `error` holds the same text as
   * `userUpdatingError`.
   */
  @action async updateUser(profile: UserProfile): Promise<{ error?: string }> {
    this.isUserUpdating = true;
    this.userUpdatingError = undefined;
    try {
      await this.userApi.updateUserProfile(profile);
      runInAction(() => {
        // Only a name and a picture that are not empty are copied here. Other fields of the
        // profile are sent but change nothing in the store.
        if (profile.username) this.username = profile.username;
        if (profile.image) this.image = profile.image;
      });
      return {};
    } catch (thrown) {
      // Anything can be thrown, even undefined, which could not be taken apart without the empty
      // object. A code goes before a message; with neither, the result is `something_went_wrong`.
      const { code, message } = (thrown ?? {}) as { code?: string; message?: string };
      const error = code || message || 'something_went_wrong';
      runInAction(() => (this.userUpdatingError = error));
      return { error };
    } finally {
      runInAction(() => (this.isUserUpdating = false));
    }
  }

  @action async removeUserAvatar() {
    this.isUserUpdating = true;
    this.userUpdatingError = undefined;
    const { error } = await this.userApi.deleteUserAvatar();
    // The picture goes only after the service has agreed, in one step with the end of the busy
    // state.
    runInAction(() => {
      if (error) this.userUpdatingError = error;
      else this.image = null;
      this.isUserUpdating = false;
    });
  }

  /**
   * Only asks for the change: `email` keeps the old address, and `finishUpdateUserEmail` confirms
   * with a token. False without an error means that the captcha gave no token.
   */
  @action async updateUserEmail(newEmail: string, getCaptcha: GetCaptchaToken): Promise<boolean> {
    this.setIsEmailUpdating(true);
    this.clearEmailUpdatingError();
    try {
      // Inside the `try`, so a captcha that throws ends up in `emailUpdatingError` like a failed
      // request.
      const captchaToken = await getCaptcha();
      if (!captchaToken) return false;
      await this.userApi.requestChangeEmail(newEmail, captchaToken);
      return true;
    } catch (error) {
      this.setEmailUpdatingError(getApiErrorCode(error));
      return false;
    } finally {
      // Runs after the early return as well, so a missing token does not leave the form busy.
      this.setIsEmailUpdating(false);
    }
  }

  /**
   * Gives no result and does not throw on a refused token; the caller finds the outcome in
   * `emailUpdatingError`. The `email` field is not touched.
   */
  @action async finishUpdateUserEmail(confirmationToken: string) {
    this.setIsEmailUpdating(true);
    this.clearEmailUpdatingError();
    try {
      await this.userApi.changeEmail(confirmationToken);
    } catch (error) {
      this.setEmailUpdatingError(getApiErrorCode(error));
    } finally {
      this.setIsEmailUpdating(false);
    }
  }

  /**
   * Without an address in the call the signed-in person's is taken; somebody who is not signed in
   * has to give one. An empty address is not replaced and ends in false before the captcha is
   * asked for.
   */
  @action async updateUserPassword({ email = this.email, getCaptcha, hasForgottenPassword }: PasswordChange) {
    this.setPasswordUpdatingError(undefined);
    if (!email) return false;

    this.isPasswordUpdating = true;
    try {
      const captchaToken = await getCaptcha();
      if (!captchaToken) return false;
      await this.userApi.requestChangePassword(email, captchaToken, hasForgottenPassword);
      return true;
    } catch (error) {
      this.setPasswordUpdatingError(getApiErrorCode(error));
      return false;
    } finally {
      runInAction(() => (this.isPasswordUpdating = false));
    }
  }

  /**
   * The confirmation token is all that names the account here, so no signed-in person is needed.
   * Failure shows in `passwordUpdatingError`, not as an exception.
   */
  @action async finishUpdateUserPassword(password: string, confirmationToken: string) {
    logger.info('Finishing user password update');
    this.isPasswordUpdating = true;
    this.setPasswordUpdatingError(undefined);
    try {
      await this.userApi.changePassword(password, confirmationToken);
    } catch (error) {
      logger.error('Auth: Failed to update user password', { error: serializeApiError(error) });
      this.setPasswordUpdatingError(getApiErrorCode(error));
    } finally {
      runInAction(() => (this.isPasswordUpdating = false));
    }
  }

  setCaptchaProvider(provider: string | undefined) {
    this.userApi.setCaptchaProvider(provider);
  }

  /** Changes the flags here only; the service keeps its own. */
  @action updateUserMeta(meta: Partial<UserMeta>) {
    // Makes a new object with the given flags laid over the old ones, one level deep; it also
    // works before any meta was loaded. The next `setUserInfo` replaces the whole.
    this.meta = { ...this.meta, ...meta };
  }

  /** Takes over the language that the texts are in now. */
  @action setCurrentLanguage() {
    // Goes first, since the time zones and the host's texts below are chosen by this field.
    this.currentLanguage = getCurrentLanguage();
    this.setActualTimeZonesList();
    // The host speaks its own boxes in the page's language, from the page's table.
    void globalThis.desktopApi?.setUserLanguage(this.currentLanguage, getTextTable(this.currentLanguage));
  }

  setActualTimeZonesList() {
    // The list is asked for in two languages only: `ru` stays, while `de`, for one, becomes `en`.
    void timeZonesStore.setActualTimeZonesList(this.currentLanguage === 'ru' ? 'ru' : 'en');
  }

  clearEmailUpdatingError() {
    this.setEmailUpdatingError(undefined);
  }

  /**
   * An action of its own, because it is also called after an `await`, where the caller's action is
   * over.
   */
  @action setEmailUpdatingError(error: string | undefined) {
    this.emailUpdatingError = error;
  }

  @action setIsEmailUpdating(isUpdating: boolean) {
    this.isEmailUpdating = isUpdating;
  }

  @action setPasswordUpdatingError(error: string | undefined) {
    this.passwordUpdatingError = error;
  }
}

/**
 * An empty result makes the callers stop quietly; a rejection is kept as the error of the
 * operation.
 */
export type GetCaptchaToken = () => Promise<string | null | undefined>;

/** What the service remembers of the person's way through the product. */
export interface UserMeta {
  hasAnyCall?: boolean;
  [flag: string]: unknown;
}

/**
 * The service's user with the id renamed and the date parsed. Everything but `createdAt` may be
 * missing, which is why `userInfo` checks its fields again.
 */
export interface UserInfoRecord extends Partial<Omit<SignedInUser, 'id' | 'createdAt'>> {
  userId?: string;
  createdAt: Date;
  meta?: UserMeta;
}

/**
 * The three fields left out are filled in by `createUser` itself.
 */
export interface NewUser extends Omit<SignUpFields, 'captchaToken' | 'utm' | 'meta'> {
  getCaptchaToken: GetCaptchaToken;
}

export interface UserProfile {
  username?: string;
  image?: string;
  /**
   * Further fields pass through to the request unchecked by the types.
   */
  [field: string]: unknown;
}

interface PasswordChange {
  email?: string;
  getCaptcha: GetCaptchaToken;
  hasForgottenPassword?: boolean;
}
