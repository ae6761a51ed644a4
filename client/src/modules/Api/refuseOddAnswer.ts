import { AxiosError, type AxiosResponse } from 'axios';
import { isRecord } from '#shared/schemas.ts';

declare module 'axios' {
  interface AxiosRequestConfig {
    /**
     * A field of the answer that whoever asks can't do without: `items` of a list, `length` of a bare one. Without it the
     * request has failed.
     */
    reads?: string;
  }
}

/**
 * A hotel's network, a proxy or a maintenance page says 200 too, for the service, and knows nothing of what was asked.
 * Trying again at once would bring the same.
 */
export function refuseOddAnswer(response: AxiosResponse): AxiosResponse {
  const { data, config, request } = response;
  const isPage = holdsPage(response);
  if (!isPage && (!config.reads || holds(data, config.reads))) return response;

  const message = isPage ? 'A page came in place of an answer' : `The answer has no "${config.reads}"`;
  throw new AxiosError(message, AxiosError.ERR_BAD_RESPONSE, config, request, response);
}

/** A bare text, like an address or "OK", may come as the same type. What is in a file can't be seen: its type decides. */
function holdsPage({ headers, data }: AxiosResponse) {
  const isHtml = String(headers['content-type']).includes('text/html');
  return isHtml && (data instanceof Blob || /^\s*</.test(String(data)));
}

const holds = (data: unknown, field: string) => (isRecord(data) || Array.isArray(data)) && field in data;
