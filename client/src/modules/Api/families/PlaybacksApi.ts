import type { AxiosInstance } from 'axios';

/** Recorded shows of a space. */
export class PlaybacksApi {
  constructor(readonly api: AxiosInstance) {}
}
