import type { AxiosInstance } from 'axios';

/** The active call of a room and the list of past calls. */
export class CallsApi {
  constructor(readonly api: AxiosInstance) {}
}
