export type LogLevel = 'debug' | 'info' | 'warn' | 'error';

/** What a log line carries beside its message: `case` names the operation, `error` the failure itself. */
export type LogContext = Record<string, unknown>;

export class Logger {
  debug(message: string, context?: LogContext) {
    console.debug(message, context ?? '');
  }

  info(message: string, context?: LogContext) {
    console.info(message, context ?? '');
  }

  warn(message: string, context?: LogContext) {
    console.warn(message, context ?? '');
  }

  error(message: string, context?: LogContext) {
    console.error(message, context ?? '');
  }
}

export const logger = new Logger();
