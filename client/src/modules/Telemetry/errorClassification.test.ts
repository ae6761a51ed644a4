/*
 * Checks the pure rules that sort errors, match them against an ignore list, describe them for a
 * report and read the sample rate. Most cases are plain inputs with expected results. Only the
 * report test needs page state, a stubbed global that is removed after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import {
  buildHandledErrorContext,
  getErrorSampleRate,
  getErrorSource,
  getLogContext,
  matchesIgnoredError,
  normalizeIgnoredErrors,
} from './errorClassification.ts';

afterEach(() => vi.unstubAllGlobals());

// The second row matches three rules, since its file name ends in the first row's and its message
// is a network one; the earliest rule wins.
test.each([
  ['at TSVB-WEB.JS:1', 'x', 'ESDK'],
  ['at atsvb-web.js:1', 'Network Error', 'ASDK'],
  ['at main.js:1', 'timeout of 10000ms exceeded', 'Network'],
  ['at https://mc.yandex.ru/tag.js:1', 'x', '3rdParty'],
  ['at main.js:1', 'x is not a function', null],
])('an error %j, %j comes from %s', (stack, message, expected) => {
  expect(getErrorSource(stack, message)).toBe(expected);
});

test('the ignore list matches whole texts in any case', () => {
  // Trimming makes the first and last entries equal, while "a" stays because duplicates are
  // compared with case.
  expect(normalizeIgnoredErrors({ errors: [' A ', 'a', '', 7, 'A'] })).toEqual(['A', 'a']);
  expect(normalizeIgnoredErrors({ errors: 'A' })).toEqual([]);

  const ignored = new Set(['network error']);
  expect(matchesIgnoredError(ignored, { message: 'Network Error ' })).toBe(true);
  expect(matchesIgnoredError(ignored, { context: { errorMessage: 'NETWORK ERROR' } })).toBe(true);
  expect(matchesIgnoredError(ignored, { message: 'Network Error at start' })).toBe(false);
});

test('reports say who is where, in texts, and their own fields give way', () => {
  // The null room and the error field are left out, and the rest become texts.
  vi.stubGlobal('qmr', { version: 2, isGuest: false, roomId: null, error: 'x' });
  const context = getLogContext();
  expect(context).toEqual({ version: '2', isGuest: 'false', tabId: context.tabId, clUId: context.clUId });

  const error = Object.assign(new TypeError('broken'), { stack: undefined });
  // The given name replaces "TypeError", but the version stays "2" because the log context is
  // spread last.
  expect(buildHandledErrorContext(error, { errorName: 'Mine', version: 'x' })).toEqual({
    kind: 'handledError',
    errorName: 'Mine',
    errorMessage: 'broken',
    ...context,
  });
});

// "abc" and the empty text parse to NaN, which fails both range checks and so gives 1.
test.each([
  ['0.005', 0.005],
  ['0', 0],
  ['abc', 1],
  ['2', 1],
  ['', 1],
])('the sample rate %j means %s', (configured, expected) => expect(getErrorSampleRate(configured)).toBe(expected));
