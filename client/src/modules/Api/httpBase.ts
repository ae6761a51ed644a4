import type { AxiosError, CreateAxiosDefaults, InternalAxiosRequestConfig } from 'axios';
import axios from 'axios';
import type { IAxiosRetryConfig } from 'axios-retry';
import { settings } from '../../settings.ts';
import { getClientUniqueId, getTabId, randomUuid } from '#shared/identifiers.ts';
import { addressForLog } from '#shared/logRules.ts';
import { serializeApiError } from './serializeApiError.ts';

export const RequestHeader = {
  /** A fresh id on every request of the main API, retries and replays included. */
  TraceId: 'x-tr-id',
  ClientId: 'x-cl-id',
  TabId: 'x-tab-id',
  ChatJoinAttemptId: 'x-cj-id',
  /** The room access link with which the page was opened. */
  AccessLink: 'x-access-link',
} as const;
export type RequestHeader = (typeof RequestHeader)[keyof typeof RequestHeader];

export function getMainApiBaseUrl() {
  return `${settings.apiOrigin}/v1`;
}

export function getAnalyticsApiBaseUrl() {
  return `${settings.analyticsOrigin}/v1`;
}

export const HTTP_DEFAULTS: CreateAxiosDefaults = {
  timeout: 10_000,
  withCredentials: true,
  // Lists as `ids[0]=…`.
  paramsSerializer: { indexes: true, encode: encodeURIComponent },
};

export const ANALYTICS_API_CONFIG: CreateAxiosDefaults = {
  ...HTTP_DEFAULTS,
  baseURL: getAnalyticsApiBaseUrl(),
  headers: { [RequestHeader.ClientId]: getClientUniqueId(), [RequestHeader.TabId]: getTabId() },
};

export const MAIN_API_CONFIG: CreateAxiosDefaults = {
  ...ANALYTICS_API_CONFIG,
  baseURL: getMainApiBaseUrl(),
};

/** A request may carry settings of its own under "axios-retry". */
export const API_RETRY_CONFIG: IAxiosRetryConfig = {
  retries: 5,
  retryDelay: (attempt) => attempt * settings.retryDelayMs,
  shouldResetTimeout: true,
  retryCondition: shouldRetry,
  onRetry: (attempt, failure, { url = '', method }) => {
    const retry = { error: serializeApiError(failure), attempt, url: addressForLog(url), method };
    for (const listener of retryListeners) listener(retry);
  },
};

/**
 * For a request that may not come twice, above all one that makes something new and has no key by which the service would
 * know it again: a request that timed out may have done its work, and a second one would do it twice.
 */
export const SENT_ONCE = { 'axios-retry': { retries: 0 } } as const;

const retryListeners: ((retry: Record<string, unknown>) => void)[] = [];

/** For the logger, which can't be imported here: it sends its lines through a client made from this module. */
export function onApiRetry(listener: (retry: Record<string, unknown>) => void) {
  retryListeners.push(listener);
}

export function addTraceIdHeader(request: InternalAxiosRequestConfig) {
  if (request.headers) request.headers[RequestHeader.TraceId] = randomUuid();
  return request;
}

export function getCaptchaProviderHeader(provider: string) {
  return { 'x-captcha-provider': provider };
}

/** Reading may be repeated at will; a change only when the service surely did not answer it. */
function shouldRetry(failure: AxiosError): boolean {
  if (!axios.isAxiosError(failure) || !failure.config || axios.isCancel(failure)) return false;

  const { signal, url = '', method = '' } = failure.config;
  if (signal?.aborted || /(^|\/)log\/batch/.test(url)) return false;

  const status = failure.response?.status;
  if (status && status < 500) return false;
  if (method.toLowerCase() === 'get') return true;
  return (
    failure.code === 'ECONNABORTED' ||
    failure.message.toLowerCase() === 'network error' ||
    failure.message === 'connection_refused'
  );
}
