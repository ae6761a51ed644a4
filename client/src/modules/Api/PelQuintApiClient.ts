import axios, { type AxiosInstance, type InternalAxiosRequestConfig } from 'axios';
import axiosRetry from 'axios-retry';
import { AuthApi, isAuthTokenPath } from '../Auth/AuthApi.ts';
import { AccessLinkApi } from './families/AccessLinkApi.ts';
import { AccountsApi } from './families/AccountsApi.ts';
import { AssetsApi } from './families/AssetsApi.ts';
import { CallApi } from './families/CallApi.ts';
import { CallsApi } from './families/CallsApi.ts';
import { IntegrationsApi } from './families/IntegrationsApi.ts';
import { InviteApi } from './families/InviteApi.ts';
import { IssueApi } from './families/IssueApi.ts';
import { ParticipantApi } from './families/ParticipantApi.ts';
import { PaymentsApi } from './families/PaymentsApi.ts';
import { PersonalTokenApi } from './families/PersonalTokenApi.ts';
import { PlaybackEventsApi } from './families/PlaybackEventsApi.ts';
import { PlaybacksApi } from './families/PlaybacksApi.ts';
import { RecordApi } from './families/RecordApi.ts';
import { RemoteControlApi } from './families/RemoteControlApi.ts';
import { RemoteDrawingApi } from './families/RemoteDrawingApi.ts';
import { RoomApi } from './families/RoomApi.ts';
import { RootApi } from './families/RootApi.ts';
import { SpaceAnalyticsApi } from './families/SpaceAnalyticsApi.ts';
import { SpaceApi } from './families/SpaceApi.ts';
import { StaticApi } from './families/StaticApi.ts';
import { StreamingsApi } from './families/StreamingsApi.ts';
import { TemporaryRolesApi } from './families/TemporaryRolesApi.ts';
import { UserApi } from './families/UserApi.ts';
import { addTraceIdHeader, API_RETRY_CONFIG, MAIN_API_CONFIG } from './httpBase.ts';
import { refuseOddAnswer } from './refuseOddAnswer.ts';

/** The one object through which the client calls the service's REST API. */
export class PelQuintApiClient {
  private allRequestAbortController = new AbortController();
  readonly api = this.createApi();

  readonly personalTokenApi = new PersonalTokenApi(this.api);
  readonly user = new UserApi(this.api);
  readonly space = new SpaceApi(this.api);
  readonly room = new RoomApi(this.api);
  readonly invite = new InviteApi(this.api);
  readonly assets = new AssetsApi(this.api);
  readonly record = new RecordApi(this.api);
  readonly analytics = new SpaceAnalyticsApi(this.api);
  readonly payments = new PaymentsApi(this.api);
  readonly calls = new CallsApi(this.api);
  readonly issue = new IssueApi(this.api);
  readonly integrations = new IntegrationsApi(this.api);
  readonly playbacks = new PlaybacksApi(this.api);
  readonly playbackEvents = new PlaybackEventsApi(this.api);
  readonly accounts = new AccountsApi(this.api);
  readonly static = new StaticApi(this.api);
  readonly participant = new ParticipantApi(this.api);
  readonly remoteControl = new RemoteControlApi(this.api);
  readonly remoteDrawing = new RemoteDrawingApi(this.api);
  readonly recordBroadcast = new StreamingsApi(this.api);
  readonly peerRoomRole = new TemporaryRolesApi(this.api);
  readonly accessLink = new AccessLinkApi(this.api);
  readonly auth = new AuthApi(this.api);
  readonly root = new RootApi(this.api);
  readonly call = new CallApi(this.api);

  /**
   * Cancels what a page has asked for and is in flight or waits for a retry; later requests are not affected. Changes go on:
   * the service may have taken them, and the person would read that they failed.
   */
  cancelAllRequests() {
    this.allRequestAbortController.abort();
    this.allRequestAbortController = new AbortController();
  }

  /**
   * Interceptors run on a request in reverse order of registration and on its answer in that order. So the token is set
   * first and the trace id last, and an answer is retried before the token handling sees it.
   */
  private createApi(): AxiosInstance {
    const api = axios.create(MAIN_API_CONFIG);
    axiosRetry(api, API_RETRY_CONFIG);
    api.interceptors.response.use(refuseOddAnswer);
    api.interceptors.request.use(addTraceIdHeader);
    api.interceptors.request.use((request) => this.useRequestCancelation(request));
    return api;
  }

  /**
   * A signal that has fired stays, so that a cancelled request is not sent again by a retry or a replay. Tokens are every
   * page's: without the answer to a refresh the person would be signed out.
   */
  private useRequestCancelation(request: InternalAxiosRequestConfig) {
    if (isAuthTokenPath(request.url) || request.method !== 'get') return request;
    if (!request.signal?.aborted) request.signal = this.allRequestAbortController.signal;
    return request;
  }
}

export const pelQuintApiClient = new PelQuintApiClient();
