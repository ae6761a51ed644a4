import type { AxiosInstance } from 'axios';

/** Temporary room roles for the running call. */
export class TemporaryRolesApi {
  constructor(readonly api: AxiosInstance) {}
}
