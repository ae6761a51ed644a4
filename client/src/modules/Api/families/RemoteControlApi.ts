import type { AxiosInstance } from 'axios';

/** The steps of a remote-control session. */
export class RemoteControlApi {
  constructor(readonly api: AxiosInstance) {}
}
