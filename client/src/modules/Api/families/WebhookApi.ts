/*
 * Manages a space's webhook through one address, `spaces/{id}/webhook`, plus a sub-address for
 * renewing its secret. Methods return the response body itself, not the axios response. On failure
 * they reject with a plain error whose message is a text or code such as "forbidden", so callers
 * catch errors instead of checking an `error` field.
 */
import type { AxiosInstance } from 'axios';
import { rejectWithErrorText } from '../failures.ts';
import { path } from '#shared/path.ts';

/** The one outgoing webhook of a space. Without one, `get` rejects with "not_found". */
export class WebhookApi {
  constructor(readonly api: AxiosInstance) {}

  @rejectWithErrorText()
  async get(spaceId: string): Promise<WebhookRecord> {
    return (await this.api.get(path`spaces/${spaceId}/webhook`, { reads: 'url' })).data;
  }

  @rejectWithErrorText()
  async create(spaceId: string, url: string): Promise<WebhookRecord & { secret: string }> {
    // The secret is part of the result only here and in `refreshSecret`; `get` and `update` do not
    // declare it.
    return (await this.api.post(path`spaces/${spaceId}/webhook`, { url }, { reads: 'secret' })).data;
  }

  @rejectWithErrorText()
  async update(spaceId: string, url: string, isActive: boolean): Promise<WebhookRecord> {
    return (await this.api.put(path`spaces/${spaceId}/webhook`, { url, isActive }, { reads: 'url' })).data;
  }

  @rejectWithErrorText()
  async delete(spaceId: string): Promise<void> {
    await this.api.delete(path`spaces/${spaceId}/webhook`);
  }

  @rejectWithErrorText()
  async refreshSecret(spaceId: string): Promise<WebhookRecord & { secret: string }> {
    // `undefined` fills the body's place: axios `put` takes the config third, and as second
    // argument it would be sent as the body.
    return (await this.api.put(path`spaces/${spaceId}/webhook/refresh-secret`, undefined, { reads: 'secret' })).data;
  }
}

export interface WebhookRecord {
  url: string;
  isActive: boolean;
}
