import { logger } from '../Telemetry/logger.ts';
import { getApiErrorMessage } from './apiErrors.ts';

/** The answer of a method marked with `catchErrorText`: what it returns, or the text of the failure alone. */
export type TextResult<Answer extends object> =
  | (Answer & { error?: undefined })
  | ({ error: string } & { [Field in Exclude<keyof Answer, 'error'>]?: undefined });

/** Marks an asynchronous method that answers with the text of its failure instead of rejecting. */
export function catchErrorText(logMessage?: string) {
  return <This, Args extends unknown[], Answer>(
    method: (this: This, ...args: Args) => Promise<Answer | { error: string }>,
    _context: ClassMethodDecoratorContext<This>,
  ) =>
    async function (this: This, ...args: Args): Promise<Answer | { error: string }> {
      try {
        return await method.apply(this, args);
      } catch (failure) {
        const error = getApiErrorMessage(failure);
        if (logMessage) logger.error(logMessage, { error });
        return { error };
      }
    };
}

/** Marks an asynchronous method that rejects with a plain error whose message is the text of the failure. */
export function rejectWithErrorText() {
  return <This, Args extends unknown[], Answer>(
    method: (this: This, ...args: Args) => Promise<Answer>,
    _context: ClassMethodDecoratorContext<This>,
  ) =>
    async function (this: This, ...args: Args): Promise<Answer> {
      try {
        return await method.apply(this, args);
      } catch (failure) {
        throw new Error(getApiErrorMessage(failure), { cause: failure });
      }
    };
}
