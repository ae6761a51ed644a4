import type { AxiosInstance } from 'axios';
import { rejectWithErrorText } from '../failures.ts';
import { path } from '#shared/path.ts';

/** The one OAuth2 client of a space. Without one, `get` rejects with "not_found". */
export class OAuth2ClientApi {
  constructor(readonly api: AxiosInstance) {}

  @rejectWithErrorText()
  async get(spaceId: string): Promise<{ clientId: string }> {
    return (await this.api.get(path`spaces/${spaceId}/oauth2-client`, { reads: 'clientId' })).data;
  }

  /** The only answer that holds the secret. */
  @rejectWithErrorText()
  async create(spaceId: string): Promise<{ clientId: string; clientSecret: string }> {
    return (await this.api.post(path`spaces/${spaceId}/oauth2-client`, undefined, { reads: 'clientSecret' })).data;
  }

  @rejectWithErrorText()
  async delete(spaceId: string): Promise<void> {
    await this.api.delete(path`spaces/${spaceId}/oauth2-client`);
  }
}
