import axios, { type AxiosError } from 'axios';
import { untracked } from 'mobx';
import { logRules, textForLog } from '#shared/logRules.ts';
import { getApiErrorMessage } from '../Api/apiErrors.ts';

/**
 * A copy of what is about to be logged or reported, fit for leaving the page. A failed request carries its headers and
 * body, and with them tokens, passwords and the client's secret; it comes as the error itself, as the cause of another
 * one or inside the details that API calls answer with. So errors become records, wherever they stand. Addresses lose
 * what may hold a token.
 */
export function withoutSecrets<Fields extends object>(record: Fields): Record<string, unknown> {
  // A reaction that logs observable data must not run again when that data changes.
  return untracked(() => copy(record, [])) as Record<string, unknown>;
}

function copy(value: unknown, holders: readonly object[]): unknown {
  // JSON has no place for it, and one such value would cost the whole batch.
  if (typeof value === 'bigint') return String(value);
  if (typeof value === 'string') return textForLog(value);
  if (typeof value !== 'object' || value === null) return value;
  if (holders.includes(value)) return '[Circular]';

  const path = [...holders, value];
  if (axios.isAxiosError(value)) return recordOfRequest(value);
  if (Array.isArray(value)) return value.map((item) => copy(item, path));
  if (isPlain(value)) return copyFields(value, path, holdsRequest(value) ? carriesRequest : carriesFailure);
  // Not all errors are an `Error` of this page: those of media elements and of other windows are not.
  if ('message' in value) return recordOfError(value, path);
  // A store or a page element would drag half of the page along; dates, devices and the like write themselves.
  return 'toJSON' in value ? value : `[${value.constructor.name}]`;
}

const carriesFailure = logRules.failureFields;
const carriesRequest = [...carriesFailure, ...logRules.requestFields];

function copyFields(record: object, path: readonly object[], left: readonly string[]) {
  const copied: Record<string, unknown> = {};
  for (const [name, value] of Object.entries(record)) {
    if (!left.includes(name)) copied[name] = copy(value, path);
  }
  return copied;
}

function recordOfRequest(error: AxiosError) {
  const { name, message, status, code, stack } = error;
  const stackTrace = stack && textForLog(stack);
  return { name, message, status, errorCode: code, stackTrace, responseErrorMessage: getApiErrorMessage(error) };
}

function recordOfError(error: object, path: readonly object[]) {
  const inherited: Record<string, unknown> = {};
  for (const name of ['name', 'message', 'stack', 'code', 'cause', 'errors']) {
    const value = (error as Record<string, unknown>)[name];
    if (value !== undefined) inherited[name] = copy(value, path);
  }
  return { ...inherited, ...copyFields(error, path, carriesRequest) };
}

function isPlain(value: object) {
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

/** An HTTP response, or a failed request that somebody has already written out as a record. */
function holdsRequest(record: { config?: { headers?: unknown } }) {
  return 'config' in record && ('request' in record || Boolean(record.config?.headers));
}
