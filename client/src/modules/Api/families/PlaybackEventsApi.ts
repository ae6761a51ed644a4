import type { AxiosInstance } from 'axios';

/** Scheduled showings of recorded shows. */
export class PlaybackEventsApi {
  constructor(readonly api: AxiosInstance) {}
}
