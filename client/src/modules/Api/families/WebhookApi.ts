import type { AxiosInstance } from 'axios';

/** The one outgoing webhook of a space. */
export class WebhookApi {
  constructor(readonly api: AxiosInstance) {}
}
