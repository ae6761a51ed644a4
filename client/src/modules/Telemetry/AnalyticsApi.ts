import type { AxiosInstance } from 'axios';
import { getApiErrorMessage } from '../Api/apiErrors.ts';
import { type ApiResponse, catchApiErrors } from '../Api/catchApiErrors.ts';
import { isRecordPage } from '#shared/address.ts';
import { getValidPhone } from '#shared/names.ts';

/** A record of figures and texts; who sends it knows what stands in it. */
export type AnalyticsRecord = Record<string, unknown> & { phone?: string };

export interface SurveySubmissionStatus {
  submitted: boolean;
}

/** What the service learns about its use. No operation throws: a failure is answered as `error`. */
export class AnalyticsApi {
  constructor(private readonly api: AxiosInstance) {}

  sendMetrics(metrics: AnalyticsRecord) {
    return this.postMetrics('/analytics/metrics', metrics);
  }

  /** The metrics of event pages. */
  sendEventMetrics(metrics: AnalyticsRecord) {
    return this.postMetrics('/analytics/event-metrics', metrics);
  }

  /** The activity of a call over time. */
  async getPulse<Pulse = unknown>(query: object): Promise<{ data: Pulse; error?: undefined } | Failure> {
    try {
      const { data } = await this.api.get<Pulse>('/analytics/pulse', { params: query, reads: 'length' });
      return { data };
    } catch (failure) {
      return { error: getApiErrorMessage(failure) };
    }
  }

  async sendQoSEvents(items: readonly object[]) {
    return isRecordPage() ? {} : this.post('/analytics/qos', { items });
  }

  @catchApiErrors()
  async sendEvent(event: AnalyticsRecord): Promise<ApiResponse> {
    return this.api.post('/analytics/event', { ...event, phone: getValidPhone(event.phone) || undefined });
  }

  sendRecordWatchHeartbeats(items: readonly object[]) {
    return this.post('/analytics/record-watch', { items });
  }

  sendFeedback(feedback: object) {
    return this.post('/analytics/feedback', feedback);
  }

  @catchApiErrors()
  async getSurveySubmissionStatus(userId: string, accountId: string): Promise<ApiResponse<SurveySubmissionStatus>> {
    return this.api.get(`${surveyPath}-submitted`, { params: { userId, accountId } });
  }

  @catchApiErrors()
  async submitSurveyData(answers: object): Promise<ApiResponse> {
    return this.api.post(surveyPath, answers);
  }

  /** The recorder's own page is no use of the service. */
  private async postMetrics(path: string, metrics: AnalyticsRecord) {
    if (isRecordPage()) return {};
    return this.post(path, { ...metrics, phone: getValidPhone(metrics.phone), version: globalThis.qmr?.version });
  }

  private async post(path: string, body: object): Promise<{ error?: undefined } | Failure> {
    try {
      await this.api.post(path, body);
      return {};
    } catch (failure) {
      return { error: getApiErrorMessage(failure) };
    }
  }
}

interface Failure {
  /** A text, or the key of one. */
  error: string;
  data?: undefined;
}

const surveyPath = '/analytics/vq-user-segmentation-survey-2026';
