import type { AxiosInstance } from 'axios';

/** Restreaming of a room's call to an outside server. */
export class StreamingsApi {
  constructor(readonly api: AxiosInstance) {}
}
