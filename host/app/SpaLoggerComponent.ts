/*
 * Passes log lines to a sink that is handed over later by initLogger(). Until then lines go to the
 * console as errors and are not kept for the sink.
 */
import type { HostLogContext, HostLogLevel } from '../bridge/types.ts';

type Sink = (logLevel: HostLogLevel, message: string, meta?: HostLogContext) => void;

/** Sends the few host lines that belong to the page's own log. */
export class SpaLoggerComponent {
  private sink?: Sink;

  initLogger(sink: Sink) {
    this.sink = sink;
  }

  /**
   * These are arrow functions in fields, so they keep their instance when passed on as plain
   * functions.
   */
  error = (message: string, meta?: HostLogContext) => this.write('error', message, meta);
  warn = (message: string, meta?: HostLogContext) => this.write('warn', message, meta);
  info = (message: string, meta?: HostLogContext) => this.write('info', message, meta);
  debug = (message: string, meta?: HostLogContext) => this.write('debug', message, meta);

  private write(logLevel: HostLogLevel, message: string, meta?: HostLogContext) {
    if (this.sink) return this.sink(logLevel, message, meta);
    console.error('SpaLogger is not initialized. Logged data will be lost:', { logLevel, message, meta });
  }
}
