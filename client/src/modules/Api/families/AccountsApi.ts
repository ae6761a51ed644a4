import type { AxiosInstance } from 'axios';

/** Public account data for the support chat. */
export class AccountsApi {
  constructor(readonly api: AxiosInstance) {}
}
