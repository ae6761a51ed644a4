import type { AxiosInstance } from 'axios';

/** Plans and their payment. */
export class PaymentsApi {
  constructor(readonly api: AxiosInstance) {}
}
