import type { AxiosInstance } from 'axios';

/** Requests about the service itself. */
export class RootApi {
  constructor(readonly api: AxiosInstance) {}
}
