import type { AxiosInstance } from 'axios';

/** Lists that never change, such as time zones. */
export class StaticApi {
  constructor(readonly api: AxiosInstance) {}
}
