/*
 * Runs the analytics calls of a real client against a fake service that records what arrives. The
 * tests cover what becomes of a phone, which calls stay silent on the recorder's page, and how
 * often a failing request is repeated. Time is faked, so the pauses between tries cost nothing.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type FakeAnswer, fakeService } from '../Api/fakeService.fixture.ts';
import { logger } from './logger.ts';
import { PelQuintAnalyticsApiClient } from './PelQuintAnalyticsApiClient.ts';

let client: PelQuintAnalyticsApiClient;
vi.spyOn(logger, 'warn').mockImplementation(() => {});

beforeEach(() => {
  vi.useFakeTimers();
  // Metrics carry this version, while events don't.
  vi.stubGlobal('qmr', { version: '6.1.0' });
  client = new PelQuintAnalyticsApiClient();
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

// A phone that is not valid, such as 1234, becomes an empty text. Metrics send that text as it is,
// but events turn it into undefined and so go without a phone.
test.each([
  ['1234', '', undefined],
  ['12345', '12345', '12345'],
  [undefined, '', undefined],
])('the phone %j is sent as %j with metrics and as %j with events', async (phone, inMetrics, inEvent) => {
  const received = fakeService(client.api, () => [204]);
  expect(await client.analytics.sendMetrics({ phone, total: 1 })).toEqual({});
  await client.analytics.sendEvent({ phone, name: 'x' });
  expect(received.map(({ body }) => body)).toEqual([
    { phone: inMetrics, total: 1, version: '6.1.0' },
    { ...(inEvent && { phone: inEvent }), name: 'x' },
  ]);
  expect(received[0]!.headers).toMatchObject({ 'Cache-Control': 'no-cache', Pragma: 'no-cache', Expires: '0' });
  expect(received[0]!.headers).toMatchObject({ 'x-cl-id': expect.any(String), 'x-tab-id': expect.any(String) });
});

test('the recorder’s page sends no metrics', async () => {
  vi.stubGlobal('location', { href: 'https://app.vortaxel.example/Record/7' });
  const received = fakeService(client.api, () => [200, []]);
  const { analytics } = client;
  const answers = [analytics.sendMetrics({}), analytics.sendEventMetrics({}), analytics.sendQoSEvents([])];
  expect(await Promise.all(answers)).toEqual([{}, {}, {}]);
  // Reading has no check of the page, so its request is the only one that arrives.
  expect(await analytics.getPulse({ roomId: 'r' })).toEqual({ data: [] });
  expect(received.map(({ line }) => line)).toEqual(['GET /analytics/pulse']);
});

// With a 503 a read is repeated up to six tries, but a post goes out once. A post that met a
// network failure is repeated like a read.
test.each<[string, FakeAnswer, number, (api: PelQuintAnalyticsApiClient['analytics']) => Promise<{ error?: string }>]>([
  ['reading', [503], 6, (api) => api.getPulse({})],
  ['quality reports', [503], 1, (api) => api.sendQoSEvents([])],
  ['a survey', 'network failure', 6, (api) => api.submitSurveyData({})],
])('%s that fails with %j is tried %i times and answers an error', async (_, answer, tries, call) => {
  const received = fakeService(client.api, () => answer);
  const result = call(client.analytics);
  // The call is started first and awaited last, because its repeats wait on timers that only move
  // here.
  await vi.runAllTimersAsync();
  expect(await result).toHaveProperty('error');
  expect(received).toHaveLength(tries);
});
