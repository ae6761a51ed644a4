import type { AxiosInstance } from 'axios';

/** Reports of calls and playback events as spreadsheet files. */
export class SpaceAnalyticsApi {
  constructor(readonly api: AxiosInstance) {}
}
