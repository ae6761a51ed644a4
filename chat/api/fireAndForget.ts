import { chatLogger } from '../ChatLogger.ts';

/**
 * For changes that show when the back end tells of them on the realtime channel: nobody waits for the request, and its
 * failure is logged.
 */
export function fireAndForget(request: Promise<unknown>, failure: string, context: Record<string, unknown>) {
  request.catch((error) => chatLogger.error(failure, { ...context, error }));
}
