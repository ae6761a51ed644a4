/*
 * Sends requests about users through one axios instance and reports failures in several ways, so a
 * caller must know which kind of method it uses. Methods under `catchApiErrors` resolve with
 * `error` and `errorDetails`; the chat methods and the avatar removal resolve with an `error`
 * text; the undecorated profile, email and password methods reject. The captcha provider is the
 * only field that changes. It has to be set before a call that carries a captcha token, because
 * the header is built when that call is made.
 */
import axios, { type AxiosInstance, type AxiosRequestConfig } from 'axios';
import { logger } from '../../Telemetry/logger.ts';
import { getApiErrorMessage, getErrorText } from '../apiErrors.ts';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { catchErrorText, type TextResult } from '../failures.ts';
import { getCaptchaProviderHeader, getMainApiBaseUrl, RequestHeader, SENT_ONCE } from '../httpBase.ts';
import { path } from '#shared/path.ts';

/** Sign-up, the signed-in user and their profile, chat tokens and permission checks. */
export class UserApi {
  /**
   * Undefined means that no provider header is sent.
   */
  private captcha: string | undefined;

  constructor(readonly api: AxiosInstance) {}

  @catchApiErrors()
  async createUser({ phone, captchaToken, meta, utm, ...fields }: SignUpFields): Promise<ApiResponse> {
    // Blank values become undefined and so drop out of the JSON: phone ' ' and meta {} are both
    // left out. The place of `...utm` matters, because the later of two equal keys wins: its
    // fields override those above it and give way to those below.
    const body = {
      username: fields.username,
      email: fields.email,
      password: fields.password,
      phone: phone?.trim() || undefined,
      captchaToken,
      meta: meta && Object.keys(meta).length > 0 ? meta : undefined,
      ...utm,
      isEmailSubscriptionEnabled: fields.isEmailSubscriptionEnabled,
      activityTypes: fields.activityTypes,
      customActivityType: fields.customActivityType,
      spheres: fields.spheres,
      customSphere: fields.customSphere,
      acquisitionChannels: fields.acquisitionChannels,
      customAcquisitionChannel: fields.customAcquisitionChannel,
      referralCode: fields.referralCode,
    };
    // Spreading an undefined captcha config adds nothing, so no check is needed. Sign-up creates a
    // user, hence the `SENT_ONCE` options.
    return this.api.post('users', body, { ...this.getCaptchaRequestConfig(), ...SENT_ONCE });
  }

  @catchApiErrors()
  async getUserInfo(): Promise<ApiResponse<SignedInUser>> {
    return this.api.get('users/me', { reads: 'id' });
  }

  async getOrCreateRoomChatToken({
    roomId,
    displayName,
    chatJoinAttemptId,
  }: RoomChatGuest): Promise<TextResult<ChatToken>> {
    try {
      const address = `${getMainApiBaseUrl()}/users/me/chat-token`;
      // The `await` has to stay inside the `try`; returning the bare promise would let a rejection
      // pass the `catch`.
      return (await this.api.post(address, { roomId, displayName }, readingToken(chatJoinAttemptId))).data;
    } catch (error) {
      logger.error('Chat: Failed to get room chat token via Pelquint API', { roomId, error });
      // An HTTP failure gets its text from the service's answer or the axios error, anything else
      // from the error itself.
      return { error: axios.isAxiosError(error) ? getApiErrorMessage(error) : getErrorText(error) };
    }
  }

  @catchErrorText()
  async getOrCreateEventChatToken({
    id,
    chatJoinAttemptId,
    username,
    clientUniqueId,
  }: EventChatGuest): Promise<TextResult<ChatToken>> {
    // `readingToken` returns only `reads` and `headers`, so spreading it leaves `params` intact.
    const options = { params: { username, clientUniqueId }, ...readingToken(chatJoinAttemptId) };
    return (await this.api.get(path`events/${id}/chat-user-token`, options)).data;
  }

  /** `id` is the playback's. */
  @catchErrorText()
  async getOrCreateEventPreviewChatToken({
    id,
    spaceId,
    chatJoinAttemptId,
    username,
    clientUniqueId,
  }: EventChatGuest & { spaceId: string }): Promise<TextResult<ChatToken>> {
    const options = { params: { username, clientUniqueId }, ...readingToken(chatJoinAttemptId) };
    return (await this.api.get(path`spaces/${spaceId}/playbacks/${id}/chat-user-token`, options)).data;
  }

  async updateUserProfile(profile: object) {
    return this.api.put('users/me', profile);
  }

  @catchErrorText()
  async updateChatUserProfile({
    chatToken,
    ...profile
  }: {
    chatToken: string;
    username?: string;
    userId?: string;
  }): Promise<TextResult<object>> {
    // The token goes into the address only, since the rest pattern has removed it from `profile`.
    await this.api.put(path`users/me/update-chat-user/${chatToken}`, profile);
    return {};
  }

  /** Whether the signed-in person may do it. Rejects when the service did not say. */
  async checkPermission(spaceId: string, object: string, action: string, objectId?: string): Promise<boolean> {
    try {
      const params = { spaceId, object, objectId, action };
      // Only 200 means yes; another successful status, such as 204, gives false.
      return (await this.api.get('users/me/can', { params })).status === 200;
    } catch (failure) {
      // A network failure has no response, so its status is undefined and it is rethrown below, as
      // a 500 is. Only 401, 403 and 404 count as a clear no.
      const status = axios.isAxiosError(failure) ? failure.response?.status : undefined;
      if (status === 401 || status === 403 || status === 404) return false;
      throw failure;
    }
  }

  async checkIsSpaceModerator(spaceId: string): Promise<boolean> {
    return this.checkPermission(spaceId, 'space', 'update');
  }

  async requestChangeEmail(newEmail: string, captchaToken: string) {
    // The provider header accompanies the captcha token; `changeEmail` sends a confirmation token
    // instead and needs no such header.
    return this.api.post('users/me/request-change-email', { newEmail, captchaToken }, this.getCaptchaRequestConfig());
  }

  async changeEmail(confirmationToken: string) {
    return this.api.post('users/me/change-email', { confirmationToken });
  }

  async requestChangePassword(email: string, captchaToken: string, forgotPassword?: boolean) {
    const body = { email, captchaToken, forgotPassword };
    return this.api.post('users/me/request-change-password', body, this.getCaptchaRequestConfig());
  }

  async changePassword(password: string, confirmationToken: string) {
    return this.api.post('users/me/change-password', { password, confirmationToken });
  }

  @catchErrorText()
  async deleteUserAvatar(): Promise<TextResult<object>> {
    await this.api.delete('users/me/image');
    return {};
  }

  /** Whose captcha the following tokens come from. */
  setCaptchaProvider(provider: string | null | undefined) {
    // An empty string is stored as undefined too, so it clears the provider just as null does.
    this.captcha = provider || undefined;
  }

  get captchaProvider(): string | undefined {
    return this.captcha;
  }

  getCaptchaRequestConfig(): AxiosRequestConfig | undefined {
    return this.captcha ? { headers: getCaptchaProviderHeader(this.captcha) } : undefined;
  }
}

/**
 * Builds the config shared by the three chat token requests. Without a join attempt id, `headers`
 * is an empty object, so no header with an undefined value is passed on.
 */
function readingToken(joinAttemptId: string | undefined): AxiosRequestConfig {
  return { reads: 'userToken', headers: joinAttemptId ? { [RequestHeader.ChatJoinAttemptId]: joinAttemptId } : {} };
}

export interface SignUpFields {
  username: string;
  email: string;
  password: string;
  phone?: string;
  captchaToken: string;
  /** Where the visitor came from; its fields stand beside the others in the request. */
  utm?: object;
  meta?: object;
  isEmailSubscriptionEnabled?: boolean;
  activityTypes?: string[];
  customActivityType?: string;
  spheres?: string[];
  customSphere?: string;
  acquisitionChannels?: string[];
  customAcquisitionChannel?: string;
  referralCode?: string;
}

export interface SignedInUser {
  id: string;
  username: string;
  email: string;
  image: string | null;
  phone?: string;
  /** Proves who the person is to the support chat. */
  carrotQuestToken: string;
  createdAt: string;
  isDebugger?: boolean;
  planId?: string;
  planAlias?: string;
  accountId?: string;
  project?: string;
  isSubscriptionActive?: boolean;
  isRecurrentSubscriptionActivated?: boolean;
  subscriptionEndsAt?: string;
  meta?: Record<string, unknown>;
  lastPaidPlanAlias?: string;
}

interface ChatToken {
  userToken: string;
}

interface RoomChatGuest {
  roomId: string;
  displayName: string;
  chatJoinAttemptId?: string;
}

interface EventChatGuest {
  id: string;
  username: string;
  clientUniqueId: string;
  chatJoinAttemptId?: string;
}
