/*
 * Turns whatever was thrown into a plain record for the log. A failure of axios has its fields
 * picked by name, while another error is serialized whole and then loses the fields that
 * `logRules` lists. Errors held in its own properties go back through the same entry point, so a
 * failed request kept as a cause is picked apart too.
 */
import axios, { type AxiosError } from 'axios';
import { serializeError } from 'serialize-error';
import { addressForLog, logRules } from '#shared/logRules.ts';

/**
 * The record under which a failure is logged. It holds no password, secret or token, and making it never throws.
 */
export function serializeApiError(failure: unknown): Record<string, unknown> {
  try {
    const error = failure instanceof Error ? failure : new Error(String(failure));
    if (!axios.isAxiosError(error)) return recordOfError(error);
    // `recordOfRequest` reads the config unchecked, so an axios error without one has to end here.
    if (!error.config) return { message: 'Failed to convert Error to JSON: no config', error: error.name };
    return recordOfRequest(error);
  } catch (fault) {
    const { name, message } = fault as Error;
    return { message: 'Failed to convert Error to JSON', error: name, errorMessage: message };
  }
}

/** An error may carry a failed request, as its cause for example, whose body and headers hold secrets. */
function recordOfError(error: Error): Record<string, unknown> {
  const record: Record<string, unknown> = { ...serializeError(error) };
  for (const field of [...logRules.requestFields, ...logRules.failureFields]) delete record[field];
  // Descriptors also reach `cause`, which is not enumerable, and run no getter. The `in` test
  // keeps a field deleted above from coming back.
  for (const [field, { value }] of Object.entries(Object.getOwnPropertyDescriptors(error))) {
    if (field in record && value instanceof Error) record[field] = serializeApiError(value);
  }
  return record;
}

function recordOfRequest(error: AxiosError): Record<string, unknown> {
  const { code, response, stack, message } = error;
  const config = error.config!;
  const { grant_type, client_id, username } = fieldsOf(config.data);
  return {
    config: {
      url: config.url && addressForLog(config.url),
      method: config.method,
      timeout: config.timeout,
      baseUrl: config.baseURL,
      data: { grant_type, client_id, username },
    },
    code,
    response: {
      status: response?.status,
      data: response?.data,
      headers: response?.headers,
      response: recordOfXhr(response?.request),
    },
    stack,
    message,
    'axios-retry': { retryCount: config['axios-retry']?.retryCount },
    ...Object.fromEntries(loggedHeaders.map((name) => [name, config.headers?.[name]])),
  };
}

/**
 * The same names as in `RequestHeader` of httpBase.ts: one renamed only there would be logged as
 * undefined.
 */
const loggedHeaders = ['x-cl-id', 'x-tr-id', 'x-tab-id', 'x-cj-id'];

/**
 * Axios has usually made the body JSON text by the time a request fails. A missing body or the
 * text `null` gives `{}`, as does text that won't parse, so the caller can always destructure.
 */
function fieldsOf(body: unknown): Record<string, unknown> {
  try {
    return (typeof body === 'string' ? JSON.parse(body) : body) ?? {};
  } catch {
    return {};
  }
}

function recordOfXhr(request: XMLHttpRequest | undefined) {
  if (!request) return {};
  // The browser refuses to read a binary answer as text.
  const isText = !request.responseType || request.responseType === 'text';
  return {
    responseURL: request.responseURL && addressForLog(request.responseURL),
    status: request.status,
    responseText: isText ? request.responseText : undefined,
  };
}
