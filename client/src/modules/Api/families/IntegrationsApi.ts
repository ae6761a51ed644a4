import type { AxiosInstance } from 'axios';

/** Access to outside boards. */
export class IntegrationsApi {
  constructor(readonly api: AxiosInstance) {}
}
