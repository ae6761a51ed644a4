import type { AxiosInstance } from 'axios';

/** Problem reports. */
export class IssueApi {
  constructor(readonly api: AxiosInstance) {}
}
