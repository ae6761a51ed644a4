import type { AxiosResponse } from 'axios';
import { type ApiErrorDetails, getApiErrorDetails, getApiErrorMessage } from './apiErrors.ts';

export interface ApiFailure {
  /** A text, or the key of one. */
  error: string;
  /** Absent when the failure did not come from the HTTP client. */
  errorDetails?: ApiErrorDetails;
}

/**
 * The answer of a method marked with `catchApiErrors`: what the method returns, or the failure. Callers test `error`
 * before they read anything else.
 */
export type ApiResult<Answer extends object = AxiosResponse> =
  | (Answer & { [Field in keyof ApiFailure]?: undefined })
  | (ApiFailure & { [Field in Exclude<keyof Answer, keyof ApiFailure>]?: undefined });

/** The usual answer: the HTTP response, whose `data` is the body. */
export type ApiResponse<Body = unknown> = ApiResult<AxiosResponse<Body>>;

/** Marks an asynchronous method that answers with a failure record instead of rejecting. */
export function catchApiErrors() {
  return <This, Args extends unknown[], Answer>(
    method: (this: This, ...args: Args) => Promise<Answer | ApiFailure>,
    _context: ClassMethodDecoratorContext<This>,
  ) =>
    async function (this: This, ...args: Args): Promise<Answer | ApiFailure> {
      try {
        return await method.apply(this, args);
      } catch (failure) {
        const error = getApiErrorMessage(failure);
        const errorDetails = getApiErrorDetails(failure);
        return errorDetails ? { error, errorDetails } : { error };
      }
    };
}
