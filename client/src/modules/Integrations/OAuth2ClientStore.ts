/*
 * Holds the id and secret of one space's OAuth2 client as observable state, and fetches, makes or
 * deletes that client. Each call goes through the inherited request, and its answer reaches the
 * fields through show or clear, but only if no reset came meanwhile. The fields don't say which
 * space they belong to, so reset has to come before another space is asked for.
 */
import { action, computed, observable } from 'mobx';
import type { OAuth2ClientApi } from '../Api/families/OAuth2ClientApi.ts';
import { SpaceCredentials, type OnFailure } from './SpaceCredentials.ts';

/** A space's OAuth2 client. Its secret is known only after the client was made here. */
export class OAuth2ClientStore extends SpaceCredentials {
  @observable accessor oauth2ClientId: string | undefined;
  @observable accessor oauth2ClientSecret: string | undefined;
  /**
   * Undefined until the first answer or reset, then true after show and false after clear;
   * isExists takes undefined for false.
   */
  @observable accessor isOauth2ClientExists: boolean | undefined;

  constructor(readonly oauth2ClientApi: OAuth2ClientApi) {
    super();
  }

  @computed get clientId() {
    return this.oauth2ClientId;
  }
  @computed get clientSecret() {
    return this.oauth2ClientSecret;
  }
  @computed get isExists() {
    return this.isOauth2ClientExists === true;
  }

  /**
   * The answer is read for its id alone, so a secret that create has left stays when the client is
   * fetched again.
   */
  async get(spaceId: string, onFailure: OnFailure) {
    await this.request(
      () => this.oauth2ClientApi.get(spaceId),
      ({ clientId }) => this.show(clientId, this.oauth2ClientSecret),
      this.withoutMissing(onFailure),
    );
  }

  async create(spaceId: string, onFailure: OnFailure) {
    await this.request(
      () => this.oauth2ClientApi.create(spaceId),
      ({ clientId, clientSecret }) => this.show(clientId, clientSecret),
      onFailure,
    );
  }

  async delete(spaceId: string, onFailure: OnFailure) {
    await this.request(
      () => this.oauth2ClientApi.delete(spaceId),
      () => this.clear(),
      onFailure,
    );
  }

  @action setOauth2ClientId(id: string | undefined) {
    this.oauth2ClientId = id;
  }
  @action setOauth2Secret(secret: string | undefined) {
    this.oauth2ClientSecret = secret;
  }
  @action setIsOauth2ClientExists(isThere: boolean) {
    this.isOauth2ClientExists = isThere;
  }

  @action protected clear() {
    this.oauth2ClientId = undefined;
    this.oauth2ClientSecret = undefined;
    this.isOauth2ClientExists = false;
  }

  @action private show(clientId: string, secret: string | undefined) {
    this.oauth2ClientId = clientId;
    this.oauth2ClientSecret = secret;
    this.isOauth2ClientExists = true;
  }
}
