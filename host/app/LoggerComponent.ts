/*
 * Formats the host's log lines and appends them synchronously to a file of limited size. Loggers
 * made by scope() share one LogFile and therefore one count of its size. Failures of the file are
 * swallowed, so logging never throws because of the disk.
 */
import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { dirname } from 'node:path';
import type { HostLogContext, HostLogLevel } from '../bridge/types.ts';

/** Writes the host's own lines to its log file. */
export class LoggerComponent {
  constructor(
    private readonly file: LogFile,
    private readonly scopeName = '',
  ) {}

  scope(name: string) {
    // The name replaces the earlier one and is not joined to it: scope('A').scope('B') writes (B).
    return new LoggerComponent(this.file, name);
  }

  error(message: string, context?: HostLogContext) {
    this.write('error', message, context);
  }

  warn(message: string, context?: HostLogContext) {
    this.write('warn', message, context);
  }

  info(message: string, context?: HostLogContext) {
    this.write('info', message, context);
  }

  debug(message: string, context?: HostLogContext) {
    this.write('debug', message, context);
  }

  private write(level: HostLogLevel, message: string, context?: HostLogContext) {
    const scope = this.scopeName && ` (${this.scopeName})`;
    const fields = context ? ` ${contextText(context)}` : '';
    // After the time a line reads, for example: [warn] (AuthService) message {"case":"x"}.
    this.file.append(`${new Date().toISOString()} [${level}]${scope} ${message}${fields}\n`);
  }
}

const largestFile = 5 * 1024 * 1024;

/** Keeps the newest lines, and one older file beside them. */
export class LogFile {
  private size = 0;

  constructor(private readonly path: string) {
    try {
      mkdirSync(dirname(path), { recursive: true });
      // Starts from what earlier runs have written, so the limit holds across restarts. A missing
      // file counts as 0.
      this.size = statSync(path, { throwIfNoEntry: false })?.size ?? 0;
    } catch {
      // The host works without a log.
    }
  }

  append(line: string) {
    try {
      // Checked before writing, so the last line may carry the file past the limit. Renaming
      // replaces the older file.
      if (this.size > largestFile) {
        renameSync(this.path, `${this.path}.old`);
        this.size = 0;
      }
      appendFileSync(this.path, line);
      // Counts bytes and not characters, since letters outside ASCII take more than one.
      this.size += Buffer.byteLength(line);
    } catch {
      // As above; a full disk must not end a meeting.
    }
  }
}

function contextText(context: HostLogContext) {
  try {
    // JSON would turn an Error into {} or only its extra fields, as message and stack are not
    // enumerable.
    return JSON.stringify(context, (_, value) => (value instanceof Error ? errorFields(value) : value));
  } catch {
    // Reached for values that JSON can't write, such as circular ones; the case still tells where
    // the line came from.
    return JSON.stringify({ case: context.case, unreadable: true });
  }
}

const errorFields = (error: Error) => ({ ...error, name: error.name, message: error.message, stack: error.stack });
