import type { OAuth2ClientApi } from '../Api/families/OAuth2ClientApi.ts';

/** A space's OAuth2 client. */
export class OAuth2ClientStore {
  constructor(
    readonly api: OAuth2ClientApi,
  ) {}
}
