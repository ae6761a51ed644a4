import type { AxiosInstance } from 'axios';
import { path } from '#shared/path.ts';

/** Problem reports. Every method rejects when its request fails. */
export class IssueApi {
  constructor(readonly api: AxiosInstance) {}

  /** The id of the new issue. */
  async createIssue(issue: object): Promise<string> {
    return (await this.api.post<{ id: string }>('issues', issue, { reads: 'id' })).data.id;
  }

  async pushIssuerDump(dump: IssueDump) {
    await this.api.put(path`issues/${dump.id}/push-issuer-dump`, dump);
  }

  async pushDefendantDump(dump: IssueDump) {
    await this.api.put(path`issues/${dump.id}/push-defendant-dump`, dump);
  }
}

interface IssueDump {
  /** The issue's. */
  id: string;
  [field: string]: unknown;
}
