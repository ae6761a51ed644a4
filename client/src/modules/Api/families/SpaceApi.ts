import type { AxiosInstance } from 'axios';
import { OAuth2ClientApi } from './OAuth2ClientApi.ts';
import { ParticipantApi } from './ParticipantApi.ts';
import { WebhookApi } from './WebhookApi.ts';

/** Spaces and their members. */
export class SpaceApi {
  readonly participants: ParticipantApi;
  readonly oauth2client: OAuth2ClientApi;
  readonly webhook: WebhookApi;

  constructor(readonly api: AxiosInstance) {
    this.participants = new ParticipantApi(api);
    this.oauth2client = new OAuth2ClientApi(api);
    this.webhook = new WebhookApi(api);
  }
}
