import { getErrorText } from '../Api/apiErrors.ts';
import { isPermissionError } from '#shared/browserSupport.ts';
import { type LogContext, logger } from '../Telemetry/logger.ts';

/** Never empty, which would read as no error: a browser that misses the device asked for gives only the error's name. */
export function getCaptureErrorText(error: unknown): string {
  return getErrorText(error) || String(error);
}

/** That somebody does not allow a device is no fault of the client. */
export function logCaptureFailure(message: string, context: LogContext & { error: unknown }) {
  logger[isPermissionError(getErrorText(context.error)) ? 'warn' : 'error'](message, context);
}
