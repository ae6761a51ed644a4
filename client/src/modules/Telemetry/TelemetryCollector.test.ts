/*
 * Checks what `beforeSend` makes of an item: null for an ignored error, otherwise a copy with a
 * shortened page address and, for errors, a context. The method is static and is called directly,
 * so no collector has to be started.
 */
import type { TransportItem } from '@grafana/faro-web-sdk';
import { afterEach, expect, test } from 'vitest';
import { TelemetryCollector } from './TelemetryCollector.ts';

// The ignore list belongs to the class and would otherwise carry over into the next test.
afterEach(() => TelemetryCollector.setIgnoreErrorsConfig(null));

const exception = (payload: object) =>
  ({ type: 'exception', payload, meta: { page: { url: 'https://a.example/room/1?accessToken=t0ken' } } }) as never;
const send = (payload: object) => TelemetryCollector.beforeSend(exception(payload)) as TransportItem<never> | null;

test('only an error whose whole message is on the ignore list stays here', () => {
  TelemetryCollector.setIgnoreErrorsConfig({ errors: [' Script error ', '', 7, 'script error'] });
  expect(send({ value: 'Script error' })).toBeNull();
  // The value `x` is not on the list; the message of the original error matches, in other letter
  // case.
  expect(send({ value: 'x', originalError: new Error('SCRIPT ERROR') })).toBeNull();
  expect(send({ value: 'Script error in a frame' })).not.toBeNull();

  TelemetryCollector.setIgnoreErrorsConfig(null);
  expect(send({ value: 'Script error' })).not.toBeNull();
});

test.each([
  [
    { value: 'x is null', stacktrace: { frames: [{ filename: 'tsvb-web.js', function: 'run', lineno: 1, colno: 2 }] } },
    { errorName: 'Error', errorMessage: 'x is null', kind: 'unhandledError', errorSource: 'ESDK' },
  ],
  [
    { value: 'x', originalError: new TypeError('x', { cause: { originalError: 'Bearer' } }), context: { kind: 'own' } },
    { errorName: 'TypeError', errorMessage: 'x', kind: 'own', errorSource: 'Unknown', cause: '{}' },
  ],
])('an uncaught error tells where it comes from and who met it', (payload, expected) => {
  // Without an original error the name is `Error` and the message is the value. In the second row
  // the item's own `kind` replaces `unhandledError`, and the cause loses its only field.
  const item = send(payload)!;
  const { context } = item.payload as { context: object };
  expect(context).toMatchObject({ ...expected, clUId: expect.any(String) });
  expect(context).not.toHaveProperty('stack');
  expect(item.meta.page?.url).toBe('https://a.example/room/1');
});

test.each([
  ['https://a.example/record/demo/s3cret?x=1', 'https://a.example/record/demo/…'],
  ['https://a.example/room/record/statistics/pulse', 'https://a.example/room/record/statistics/pulse'],
])('the page %s is told as %s', (url, expected) => {
  // An event returns early from `beforeSend`, but its address is shortened before that.
  const item = TelemetryCollector.beforeSend({ type: 'event', meta: { page: { url } } } as never);
  expect(item?.meta.page?.url).toBe(expected);
});
