import { AxiosError, AxiosHeaders, type AxiosInstance, type InternalAxiosRequestConfig } from 'axios';

export interface ReceivedRequest {
  /** "GET spaces" */
  line: string;
  /** The same with the whole query, relative to the service. */
  address: string;
  timeout?: number;
  headers: Record<string, unknown>;
  body?: Record<string, unknown>;
}

/** A status with a body, or what became of a request that got no answer. */
export type FakeAnswer =
  | [status: number, body?: unknown, headers?: Record<string, string>]
  | 'time-out'
  | 'network failure';

/** For tests: stands in for the service behind an API client and keeps the list of what it received. */
export function fakeService(
  api: AxiosInstance,
  answer: (request: ReceivedRequest, received: ReceivedRequest[]) => FakeAnswer | Promise<FakeAnswer>,
) {
  const received: ReceivedRequest[] = [];
  api.defaults.adapter = async (config) => {
    const request = {
      line: `${config.method?.toUpperCase()} ${config.url}`,
      address: `${config.method?.toUpperCase()} ${addressOf(api, config)}`,
      timeout: config.timeout,
      headers: AxiosHeaders.from(config.headers).toJSON(),
      body: config.data && JSON.parse(config.data),
    };
    received.push(request);
    return respond(config, await answer(request, received));
  };
  // Whoever asks for `fetch` comes here too.
  api.interceptors.request.use((request) => Object.assign(request, { adapter: api.defaults.adapter }));
  return received;
}

function addressOf(api: AxiosInstance, { url, params, baseURL }: InternalAxiosRequestConfig) {
  return api.getUri({ url, params }).replace(`${baseURL}/`, '');
}

function respond(config: InternalAxiosRequestConfig, answer: FakeAnswer) {
  if (answer === 'time-out') throw new AxiosError('timeout of 10000ms exceeded', 'ECONNABORTED', config, {});
  if (answer === 'network failure') throw new AxiosError('Network Error', 'ERR_NETWORK', config, {});

  const [status, data, headers = {}] = answer;
  const response = { status, data, statusText: '', headers, config, request: {} };
  if (status < 400) return response;
  throw new AxiosError(`Request failed with status code ${status}`, undefined, config, {}, response);
}
