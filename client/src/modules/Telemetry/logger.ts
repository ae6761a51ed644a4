import { isAbortOrTimeoutError } from '../Api/apiErrors.ts';
import { onApiRetry } from '../Api/httpBase.ts';
import { isIframe } from '#shared/clientInfo.ts';
import { IS_PRODUCTION } from '#shared/constants.ts';
import { getClientUniqueId, getTabId } from '#shared/identifiers.ts';
import { onDropped } from '#shared/schemas.ts';
import { textForLog } from '#shared/logRules.ts';
import { getLocalStorageRaw } from '#shared/storage.ts';
import { buildHandledErrorContext } from './errorClassification.ts';
import { ErrorTracker } from './ErrorTracker.ts';
import { MessageBatcher } from './MessageBatcher.ts';
import { pelQuintAnalyticsApiClient } from './PelQuintAnalyticsApiClient.ts';
import { withoutSecrets } from './withoutSecrets.ts';

export type LogLevel = 'debug' | 'info' | 'warn' | 'error';

/**
 * What a log line carries beside its message: `case` names the operation, `error` the failure itself, as it was caught.
 */
export type LogContext = Record<string, unknown>;

/**
 * Prints log lines and sends them to the service in batches; errors go to the error tracker too. Messages begin with
 * a scope: "RoomCall: Initial join start". Logging never throws, and nothing that it prints or sends carries the
 * headers or the body of a request.
 */
export class Logger {
  private readonly rootNamespaceName = 'SPA';
  private readonly namespace: string;
  private readonly isPrinted: Record<LogLevel, boolean>;
  private readonly logToRemoteBatcher = new MessageBatcher<LogRecord>(
    { MaxBatchSize: 50, MaxDelay: 3000, MinDelay: 500 },
    (logs) => void this.logToApi(logs),
  );
  /** Less severe lines stay here. */
  private logLevel: LogLevel = 'debug';

  constructor(namespace?: string) {
    this.namespace = namespace ?? this.rootNamespaceName;
    const root = this.rootNamespaceName;
    const patterns = getLocalStorageRaw('debug') || `${root}:W,${root}:E`;
    const isOpen = (level: LogLevel) => matchesPatterns(`${this.namespace}:${levels[level].channel}`, patterns);
    this.isPrinted = { debug: isOpen('debug'), info: isOpen('info'), warn: isOpen('warn'), error: isOpen('error') };
  }

  /** From which level on lines are sent. Any text that names no level means "info". */
  setLevel(name?: string) {
    const level = String(name).toLowerCase();
    this.logLevel = isLogLevel(level) ? level : 'info';
  }

  debug(message: string, context?: LogContext) {
    this.write('debug', message, context);
  }

  info(message: string, context?: LogContext) {
    this.write('info', message, context);
  }

  warn(message: string, context?: LogContext) {
    this.write('warn', message, context);
  }

  error(message: string, context: LogContext = {}) {
    const { error } = context;
    if (isAbortOrTimeoutError(error ?? context)) return this.print('warn', message, context);

    this.write('error', message, context);
    if (!ErrorTracker.instance) return;

    const reported = error instanceof Error ? error : new Error(typeof error === 'string' ? error : message);
    // The trace of an error made here starts where the failure was logged.
    if (reported !== error) Error.captureStackTrace?.(reported, this.error);
    const [scope, text] = message.split(': ');
    const extra = {
      ...buildHandledErrorContext(reported, withoutSecrets(context)),
      ...(text ? { errorSource: scope } : {}),
    };
    ErrorTracker.captureException(reported, { extra });
  }

  /** For lines that come with their level, such as those of the desktop host. */
  log(level: string, message: string, context?: LogContext) {
    if (!isLogLevel(level)) throw new Error('Unknown log level');
    this[level](message, context);
  }

  extend(name: string): Logger {
    return new Logger(`${this.namespace}:${name}`);
  }

  /** Who is where, in which tab and build; the media client tells it to the call too. */
  static getClientMeta(): ClientMeta {
    const { participantId, participantName, email, roomId, roomAlias, spaceId, userId, callId, version } =
      globalThis.qmr ?? {};
    return {
      participantId,
      participantName,
      email,
      roomId,
      roomAlias,
      spaceId,
      userId,
      callId,
      tabId: getTabId(),
      clUId: getClientUniqueId(),
      lAt: loadedAt,
      isCanary: false,
      isProduction: IS_PRODUCTION,
      isStaging: false,
      version: version ?? 'Unknown',
      ...(isInFrame ? { iFrame: true } : {}),
    };
  }

  static prepareRecordMeta(context: LogContext = {}): RecordMeta {
    const { error, ...fields } = withoutSecrets(context);
    return {
      ...fields,
      seq: nextSequenceNumber(),
      clientTimestamp: fields.clientTimestamp || new Date(),
      from_spa: true,
      ...(typeof error === 'object' && error ? { error } : {}),
    };
  }

  private write(level: LogLevel, message: string, context?: LogContext) {
    this.print(level, message, context);
    // Made for every line: a gap in the numbers tells that lines were held back.
    const meta = Logger.prepareRecordMeta(context);
    this.logToRemote({ level, message: textForLog(message), meta });
  }

  private print(level: LogLevel, message: string, context: LogContext = {}) {
    if (this.isPrinted[level]) console[levels[level].output](message, withoutSecrets(context));
  }

  private logToRemote(record: LogRecord) {
    if (levels[record.level].rank <= levels[this.logLevel].rank) this.logToRemoteBatcher.Queue(record);
  }

  private async logToApi(logs: LogRecord[]) {
    try {
      await pelQuintAnalyticsApiClient.log.batch({ logs, clientMeta: Logger.getClientMeta() });
    } catch (error) {
      // Only printed: a line about a lost batch would be the next batch.
      this.print('debug', 'Log request was not successful', { error });
    }
  }
}

export interface LogRecord {
  level: LogLevel;
  message: string;
  meta: RecordMeta;
}

export interface RecordMeta extends LogContext {
  seq: number;
  clientTimestamp: unknown;
  from_spa: true;
  error?: object;
}

export interface ClientMeta {
  participantId?: string;
  participantName?: string;
  email?: string;
  roomId?: string;
  roomAlias?: string;
  spaceId?: string;
  userId?: string;
  callId?: string;
  tabId: string;
  clUId: string;
  /** When the page was loaded, in milliseconds. */
  lAt: number;
  isCanary: boolean;
  isProduction: boolean;
  isStaging: boolean;
  version: string;
  iFrame?: true;
}

/** A smaller rank is more severe. */
const levels = {
  error: { rank: 3, channel: 'E', output: 'error' },
  warn: { rank: 4, channel: 'W', output: 'warn' },
  info: { rank: 6, channel: 'I', output: 'info' },
  debug: { rank: 7, channel: 'D', output: 'log' },
} as const;

const isLogLevel = (name: string): name is LogLevel => Object.hasOwn(levels, name);

/** Names separated by commas, where * stands for any text and a leading - closes what would be open. */
function matchesPatterns(channel: string, patterns: string): boolean {
  const matching = patterns.split(/[\s,]+/).filter((pattern) => {
    const source = pattern.replace(/^-/, '').replace(/[.+?^${}()|[\]\\]/g, '\\$&');
    return new RegExp(`^${source.replaceAll('*', '.*')}$`).test(channel);
  });
  return matching.length > 0 && !matching.some((pattern) => pattern.startsWith('-'));
}

const loadedAt = Date.now();
const isInFrame = isIframe();

let sequenceNumber = 0;

function nextSequenceNumber() {
  sequenceNumber = sequenceNumber < Number.MAX_SAFE_INTEGER ? sequenceNumber + 1 : 1;
  return sequenceNumber;
}

export const logger = new Logger();

onApiRetry((retry) => logger.warn('Retrying request to API', retry));
onDropped((kind, count) => {
  logger.warn('OutsideData: Dropped what makes no sense', { case: 'readFromOthers', kind, count });
});
