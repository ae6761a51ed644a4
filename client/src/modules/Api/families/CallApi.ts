import type { AxiosInstance } from 'axios';

/** The credentials with which a participant joins a call. */
export class CallApi {
  constructor(readonly api: AxiosInstance) {}
}
