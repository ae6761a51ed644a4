/*
 * Sets up one shared axios instance for the analytics and log calls.
 */
import axios from 'axios';
import axiosRetry from 'axios-retry';
import { ANALYTICS_API_CONFIG, API_RETRY_CONFIG } from '../Api/httpBase.ts';
import { refuseOddAnswer } from '../Api/refuseOddAnswer.ts';
import { AnalyticsApi } from './AnalyticsApi.ts';
import { LogApi } from './LogApi.ts';

/** The client of the analytics and log API. Its requests carry no access token. */
export class PelQuintAnalyticsApiClient {
  readonly api = axios.create({
    ...ANALYTICS_API_CONFIG,
    headers: { ...ANALYTICS_API_CONFIG.headers, 'Cache-Control': 'no-cache', Pragma: 'no-cache', Expires: '0' },
  });
  readonly analytics = new AnalyticsApi(this.api);
  readonly log = new LogApi(this.api);

  constructor() {
    axiosRetry(this.api, API_RETRY_CONFIG);
    // Response interceptors run in the order they were added, so whatever `refuseOddAnswer` throws
    // comes after the retry handler, which does not see it.
    this.api.interceptors.response.use(refuseOddAnswer);
  }
}

export const pelQuintAnalyticsApiClient = new PelQuintAnalyticsApiClient();
