import type { AxiosInstance } from 'axios';

/** Access to outside boards. */
export class IntegrationsApi {
  constructor(readonly api: AxiosInstance) {}

  /** Rejects when the request fails. */
  async getMiroToken(): Promise<string> {
    return (await this.api.get<{ miroToken: string }>('integrations/miro-token', { reads: 'miroToken' })).data
      .miroToken;
  }
}
