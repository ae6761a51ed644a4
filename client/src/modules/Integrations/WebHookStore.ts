/*
 * Holds a space's webhook as observable state and carries edits to the service. The address field
 * serves both ways: setWebHookUrl fills it, create and update send it, and the record that comes
 * back through show overwrites it. An answer that comes after reset changes nothing, and a failed
 * request leaves the fields as they were.
 */
import { action, computed, observable } from 'mobx';
import type { WebhookApi, WebhookRecord } from '../Api/families/WebhookApi.ts';
import { type OnFailure, SpaceCredentials } from './SpaceCredentials.ts';

/** Where the service tells of what happens in a space. The signing secret is known only after it was made here. */
export class WebHookStore extends SpaceCredentials {
  @observable accessor webHookUrl: string | undefined;
  @observable accessor webHookSecret: string | undefined;
  @observable accessor isWebHookActive: boolean | undefined;
  @observable accessor isWebHookExists: boolean | undefined;

  constructor(readonly webHookApi: WebhookApi) {
    super();
  }

  @computed get isExists() {
    return this.isWebHookExists === true;
  }
  @computed get url() {
    return this.webHookUrl;
  }
  @computed get secret() {
    return this.webHookSecret;
  }
  @computed get isActive() {
    return this.isWebHookActive === true;
  }

  async get(spaceId: string, onFailure: OnFailure) {
    const take = (webhook: WebhookRecord) => this.show(webhook);
    await this.request(() => this.webHookApi.get(spaceId), take, this.withoutMissing(onFailure));
  }

  async create(spaceId: string, onFailure: OnFailure) {
    // The address is taken before the request starts; without one, nothing is sent and onFailure
    // hears nothing.
    const { webHookUrl } = this;
    if (!webHookUrl) return;
    const take = (webhook: WebhookWithSecret) => this.show(webhook, webhook.secret);
    await this.request(() => this.webHookApi.create(spaceId, webHookUrl), take, onFailure);
  }

  /** People change the address alone: a webhook that may be on stays on. */
  async update(spaceId: string, onFailure: OnFailure) {
    // The default steps in for undefined alone, so a webhook that the service called off is sent
    // back as off.
    const { webHookUrl, isWebHookActive = true } = this;
    if (!webHookUrl) return;
    const take = (webhook: WebhookRecord) => this.show(webhook);
    await this.request(() => this.webHookApi.update(spaceId, webHookUrl, isWebHookActive), take, onFailure);
  }

  async delete(spaceId: string, onFailure: OnFailure) {
    await this.request(
      () => this.webHookApi.delete(spaceId),
      () => this.clear(),
      onFailure,
    );
  }

  async refreshSecret(spaceId: string, onFailure: OnFailure) {
    // The whole record is taken over, so an address typed but not yet saved gives way to the one
    // in the answer.
    const take = (webhook: WebhookWithSecret) => this.show(webhook, webhook.secret);
    await this.request(() => this.webHookApi.refreshSecret(spaceId), take, onFailure);
  }

  @action setWebHookUrl(url: string | undefined) {
    this.webHookUrl = url;
  }
  @action setWebHookSecret(secret: string | undefined) {
    this.webHookSecret = secret;
  }
  @action setIsActive(isActive: boolean) {
    this.isWebHookActive = isActive;
  }
  @action setIsExists(isThere: boolean) {
    this.isWebHookExists = isThere;
  }

  @action protected clear() {
    this.webHookUrl = undefined;
    this.webHookSecret = undefined;
    this.isWebHookActive = undefined;
    this.isWebHookExists = undefined;
  }

  /**
   * Get and update pass no secret and so keep the one on hand; create and refreshSecret pass the
   * new one. Undefined would keep the old one too, so emptying it takes clear or setWebHookSecret.
   */
  @action private show({ url, isActive }: WebhookRecord, secret = this.webHookSecret) {
    this.webHookUrl = url;
    this.webHookSecret = secret;
    this.isWebHookActive = isActive;
    this.isWebHookExists = true;
  }
}

type WebhookWithSecret = WebhookRecord & { secret: string };
