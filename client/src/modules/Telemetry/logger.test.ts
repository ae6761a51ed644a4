/*
 * Drives loggers through a fake clock, a mocked console and a mocked batch call, then compares
 * what was printed, sent and handed to the error tracker. Each test logs lines, lets the batcher's
 * delay pass and reads the collected batches. Console channels are fixed when a logger is
 * constructed, so tests that open others stub the storage first and then make a new logger. The
 * tracker is shared static state: tests that need it set it themselves, and it is cleared
 * afterwards.
 */
import { AxiosError, AxiosHeaders, CanceledError } from 'axios';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { API_RETRY_CONFIG } from '../Api/httpBase.ts';
import { ErrorTracker } from './ErrorTracker.ts';
import type { LogBatch } from './LogApi.ts';
import { Logger } from './logger.ts';
import { pelQuintAnalyticsApiClient } from './PelQuintAnalyticsApiClient.ts';

let batches: LogBatch[];
let logger: Logger;
const output = { log: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };
/**
 * Grouped by console method, not by time; the order of calls holds only within one method.
 */
const printed = () => Object.values(output).flatMap((print) => print.mock.calls);

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('console', { ...console, ...output });
  for (const print of Object.values(output)) print.mockClear();
  batches = [];
  vi.spyOn(pelQuintAnalyticsApiClient.log, 'batch').mockImplementation(async (batch) => {
    // Copied through JSON, so the tests see what would travel: dates are texts and undefined
    // fields are gone.
    batches.push(JSON.parse(JSON.stringify(batch)));
  });
  logger = new Logger();
});

afterEach(() => {
  // While this is null, logging an error reports nothing, so a tracker left here would change the
  // next test.
  ErrorTracker.instance = null;
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/**
 * Answers every key with the same patterns, and works only for loggers constructed afterwards.
 */
const openConsole = (patterns: string) => vi.stubGlobal('localStorage', { getItem: () => patterns });
const sent = async () => {
  // Equals the batcher's longest delay, so queued lines have left by then. The result holds all
  // batches since the test began, not just the new ones.
  await vi.advanceTimersByTimeAsync(3000);
  return batches.flatMap(({ logs }) => logs);
};

/** A password sign-in that the service answered with 500. */
function failedSignIn() {
  const headers = new AxiosHeaders({ Authorization: 'Bearer t0ken' });
  const config = { url: 'auth/token', method: 'post', headers, data: '{"password":"pa55","client_secret":"s3cret"}' };
  // The request settings hang on the error, its request and its response, so the secrets can be
  // reached by several paths.
  const response = { status: 500, statusText: '', data: { code: 'busy' }, headers: {}, config, request: { config } };
  return new AxiosError('Request failed with status code 500', 'ERR_BAD_RESPONSE', config, { config }, response);
}

test('a request that is tried again is told of', async () => {
  const failure = failedSignIn();
  // The retry hook is wired to the logger that the module exports, not to the one made for this
  // test; both send through the same mocked call.
  API_RETRY_CONFIG.onRetry!(1, failure, failure.config!);
  expect(await sent()).toMatchObject([{ message: 'Retrying request to API', meta: { attempt: 1, url: 'auth/token' } }]);
});

describe('a failed request carries its secrets nowhere', () => {
  const error = failedSignIn();
  // A plain error with request fields of its own, so recognising Axios errors alone would not be
  // enough.
  const own = Object.assign(new Error('Own', { cause: error }), { request: error.request, config: error.config });

  test.each<[string, object]>([
    ['as the error', { error }],
    ['as the cause of a cause', { error: new Error('Outer', { cause: own }) }],
    ['in the details of an answer', { error: 'busy', errorDetails: { originalError: error, status: 500 } }],
    ['as the whole answer', { answers: [error.response] }],
    ['as the context itself', error],
    ['written out beforehand', { error: { errors: [error.toJSON()] } }],
    ['among several errors', { error: new AggregateError([error], 'All failed') }],
  ])('%s', async (_, context) => {
    // Opens every channel, so that the printed output is searched for secrets as well.
    openConsole('SPA:*');
    logger = new Logger();
    const report = vi.fn();
    ErrorTracker.instance = Promise.resolve({ error: report } as never);
    logger.error('Auth: Failed', context as Record<string, unknown>);

    const [record] = await sent();
    const everything = JSON.stringify([record, printed(), report.mock.calls.map(([, extra]) => extra)]);
    expect(report).toHaveBeenCalledOnce();
    expect(everything).not.toMatch(/Bearer|pa55|s3cret/);
    expect(record).toMatchObject({ level: 'error', message: 'Auth: Failed', meta: { from_spa: true } });
  });

  test('and keeps what tells of the failure', () => {
    // The short code in the answer's body survives as the response message, although the request's
    // body must not.
    expect(Logger.prepareRecordMeta({ case: 'signIn', error })).toMatchObject({
      case: 'signIn',
      error: {
        message: 'Request failed with status code 500',
        errorCode: 'ERR_BAD_RESPONSE',
        stackTrace: expect.stringContaining('failedSignIn'),
        responseErrorMessage: 'busy',
      },
    });
  });
});

test('a record may hold anything', async () => {
  const circular: Record<string, unknown> = { name: 'ring' };
  circular.self = circular;
  const date = new Date(0);
  // The error is a text here, and the record keeps only objects under that name, so it is absent
  // from the expected fields. The given timestamp replaces the current time.
  logger.info('Bench: Odd', { circular, date, bytes: 7n, store: new Map(), clientTimestamp: 'then', error: 'a text' });
  // As a media element tells of its failure: no `Error`, and no field of its own.
  logger.info('Bench: Foreign', { error: Object.create({ code: 4, message: 'No source' }) });

  const [odd, foreign] = await sent();
  expect(foreign!.meta.error).toEqual({ code: 4, message: 'No source' });
  expect(odd!.meta).toEqual({
    bytes: '7',
    circular: { name: 'ring', self: '[Circular]' },
    date: date.toISOString(),
    store: '[Map]',
    clientTimestamp: 'then',
    seq: expect.any(Number),
    from_spa: true,
  });
});

// Such errors are printed as warnings and return before a record is made. They take no sequence
// number, which is why the two lines around them are only 1 apart.
test.each([
  ['an aborted request', { error: new CanceledError('canceled') }],
  [
    'an error caused by a time-out',
    { error: new Error('x', { cause: new AxiosError('timeout of 10000ms exceeded') }) },
  ],
])('%s is one warning on the console and nothing else', async (_, context) => {
  ErrorTracker.instance = Promise.resolve({ error: vi.fn() } as never);
  const report = vi.spyOn(ErrorTracker, 'captureException');
  logger.warn('Before');
  logger.error('Room: Failed to load', context);
  logger.warn('After');

  const [before, after] = await sent();
  expect(batches[0]!.logs).toHaveLength(2);
  expect(after!.meta.seq - before!.meta.seq).toBe(1);
  expect(report).not.toHaveBeenCalled();
  expect(printed().map(([message]) => message)).toEqual(['Before', 'Room: Failed to load', 'After']);
});

// A text given as the error becomes the reported message, otherwise the log message does. The
// source is the part before the colon and is set only when some text follows it, so "RoomCall: "
// yields none.
test.each([
  ['RoomCall: Missing token', { case: 'joinRecorder' }, 'RoomCall: Missing token', 'RoomCall'],
  ['RoomCall: Failed', { error: 'no slots' }, 'no slots', 'RoomCall'],
  ['Nothing works', {}, 'Nothing works', undefined],
  ['RoomCall: ', {}, 'RoomCall: ', undefined],
])('%j with %j is reported as %j from %s', (message, context, expected, errorSource) => {
  ErrorTracker.instance = Promise.resolve({ error: vi.fn() } as never);
  const report = vi.spyOn(ErrorTracker, 'captureException');
  logger.error(message, context);

  const [error, { extra } = {}] = report.mock.calls[0]!;
  expect(error.message).toBe(expected);
  // The trace of an error made by the logger is cut to start at its caller.
  expect(error.stack).not.toContain('Logger.error');
  expect(extra).toMatchObject({ kind: 'handledError', ...context });
  expect(extra?.errorSource).toBe(errorSource);
});

test('lines below the threshold stay here but take a number', async () => {
  // Level names are read in any case. "Two" is numbered but not sent, so "One" and "Three" are 2
  // apart.
  logger.setLevel('WARN');
  logger.warn('One');
  logger.info('Two');
  logger.log('error', 'Three');
  const records = await sent();
  expect(records.map(({ message }) => message)).toEqual(['One', 'Three']);
  expect(records[1]!.meta.seq - records[0]!.meta.seq).toBe(2);

  // An unknown name means "info", so the debug line is held back and "Five" goes out. Passing an
  // unknown level to log throws instead.
  logger.setLevel('loud');
  logger.debug('Four');
  logger.info('Five');
  expect((await sent()).map(({ message }) => message)).toEqual(['One', 'Three', 'Five']);
  expect(() => logger.log('loud', 'Six')).toThrow('Unknown log level');
});

// Debug lines appear under "log", the console method they use. An empty setting falls back to
// warnings and errors. In the last row SPA:D matches both patterns, and the one with the minus
// wins.
test.each([
  ['', 'warn error'],
  ['SPA:*', 'log info warn error'],
  ['SPA:I,SPA:E', 'info error'],
  ['*,-SPA:D', 'info warn error'],
])('with the channels %j open the console shows %s', (patterns, expected) => {
  openConsole(patterns);
  logger = new Logger();
  for (const level of ['debug', 'info', 'warn', 'error']) logger.log(level, 'Line');
  const used = Object.entries(output).filter(([, print]) => print.mock.calls.length);
  expect(used.map(([name]) => name).join(' ')).toBe(expected);
});

test('a batch that fails is dropped and only printed', async () => {
  // The notice of a lost batch is a debug line, which the default channels would not print.
  openConsole('SPA:*');
  logger = new Logger();
  vi.mocked(pelQuintAnalyticsApiClient.log.batch).mockRejectedValueOnce(failedSignIn());
  logger.warn('Lost');
  await sent();
  logger.warn('Kept');
  expect((await sent()).map(({ message }) => message)).toEqual(['Kept']);
  expect(output.log.mock.calls.map(([message]) => message)).toEqual(['Log request was not successful']);
});

test('a batch tells who sends it', async () => {
  // Read when the batch leaves, not when the line is logged. The phone is missing below because
  // only named fields are copied.
  vi.stubGlobal('qmr', { roomId: 'r1', phone: '+100' });
  logger.warn('Here');
  await sent();
  expect(batches[0]!.clientMeta).toEqual({
    roomId: 'r1',
    tabId: expect.any(String),
    clUId: expect.any(String),
    lAt: expect.any(Number),
    isCanary: false,
    isProduction: true,
    isStaging: false,
    version: 'Unknown',
  });
});
