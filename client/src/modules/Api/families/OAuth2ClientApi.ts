import type { AxiosInstance } from 'axios';

/** The one OAuth2 client of a space. */
export class OAuth2ClientApi {
  constructor(readonly api: AxiosInstance) {}
}
