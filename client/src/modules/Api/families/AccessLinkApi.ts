import type { AxiosInstance } from 'axios';

/** Links that give whoever enters by them a role. */
export class AccessLinkApi {
  constructor(readonly api: AxiosInstance) {}
}
