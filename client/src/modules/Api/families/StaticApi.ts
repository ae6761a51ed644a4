import type { AxiosInstance } from 'axios';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { path } from '#shared/path.ts';

/** Lists that never change, such as time zones. */
export class StaticApi {
  constructor(readonly api: AxiosInstance) {}

  /** `offset` is in minutes from UTC. */
  @catchApiErrors()
  async getTimeZones(
    locale: 'en' | 'ru',
  ): Promise<ApiResponse<{ items: { id: string; title: string; offset: number }[] }>> {
    return this.api.get(path`static/timezones/${locale}`, { reads: 'items' });
  }
}
