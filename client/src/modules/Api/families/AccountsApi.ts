/*
 * Reads public account metadata with one GET; axios drops an undefined `spaceId` from the query,
 * so the request then names no space.
 */
import type { AxiosInstance } from 'axios';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';

/** Public account data for the support chat. */
export class AccountsApi {
  constructor(readonly api: AxiosInstance) {}

  @catchApiErrors()
  async getPublicMeta(spaceId?: string): Promise<ApiResponse<Record<string, unknown>>> {
    return this.api.get('accounts/public-meta', { params: { spaceId } });
  }
}
