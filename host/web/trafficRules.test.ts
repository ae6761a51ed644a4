/*
 * Feeds made-up responses and addresses to the traffic rules and compares what comes back. One set
 * of rules, built as if a widget copy were present, serves all but the last check; `respond` fills
 * in a plain successful GET whose fields a test can override. With no request origin by default,
 * the asker counts as the application's page.
 */
import { expect, test } from 'vitest';
import { readHostSettings } from '../settings.ts';
import { trafficRules } from './trafficRules.ts';

const page = 'app://app.vortaxel.example';
const settings = {
  ...readHostSettings({ resourcesFolder: '/nowhere', isPackaged: false }),
  serviceOrigins: ['http://localhost:8400'],
};
const { rewrite, redirect } = trafficRules(settings, page, true);

const respond = (address: string, headers: Record<string, string[]>, request = {}) =>
  rewrite({ address, method: 'GET', requestHeaders: {}, status: 200, headers, ...request });

/**
 * What an adapted response gains when the page itself asks. Names are in lower case because the
 * rewrite folds them, so the service's own allowed origin is replaced rather than sent beside this
 * one.
 */
const forPage = {
  'access-control-allow-origin': [page],
  'access-control-allow-credentials': ['true'],
  'access-control-expose-headers': ['content-disposition'],
};

// An origin counts with its port, so 8401 fails beside 8400. The brand's domain must match whole
// or after a dot, which keeps out a longer name that merely ends or begins with it.
test.each([
  ['https://api.vortaxel.example/a', true],
  ['https://vortaxel.example/a', true],
  ['http://localhost:8400/a', true],
  ['http://localhost:8401/a', false],
  ['https://othervortaxel.example/a', false],
  ['https://vortaxel.example.com/a', false],
])('a response of %s is adapted to the page: %s', (address, isAdapted) => {
  // A response that isn't adapted must come back with even the capitals of its header names.
  const headers = { 'Access-Control-Allow-Origin': ['https://elsewhere.example'], 'Set-Cookie': ['a=b'] };
  const adapted = { ...forPage, 'set-cookie': ['a=b; Secure=True; SameSite=None'] };
  expect(respond(address, headers).headers).toEqual(isAdapted ? adapted : headers);
});

// One `SameSite=` is enough to leave the cookie as it came, even without `Secure`.
test.each([
  ['a=b; SameSite=Lax', 'a=b; SameSite=Lax'],
  ['a=b; Path=/', 'a=b; Path=/; Secure=True; SameSite=None'],
])('the cookie "%s" arrives as "%s"', (cookie, arrived) => {
  const { headers } = respond('https://api.vortaxel.example/', { 'set-cookie': [cookie] });
  expect(headers['set-cookie']).toEqual([arrived]);
});

// The name runs to the last quote, so `a "b".csv` keeps its inner quotes as %22, and the `; x`
// after it is dropped.
test.each([
  [
    '/v1/report',
    'attachment; filename="Отчёт 1.xlsx"',
    "attachment; filename*=UTF-8''%D0%9E%D1%82%D1%87%D1%91%D1%82%201.xlsx",
  ],
  ['/v1/report', 'attachment; filename="a "b".csv"; x', "attachment; filename*=UTF-8''a%20%22b%22.csv"],
  ['/v1/report', 'inline', 'inline'],
  ['/v1/file', 'attachment; filename="a b.csv"', 'attachment; filename="a b.csv"'],
])('the file name of %s: %s', (path, sent, arrived) => {
  const { headers } = respond(`https://api.vortaxel.example${path}`, { 'Content-Disposition': [sent, 'second'] });
  expect(headers['content-disposition']).toEqual([arrived, 'second']);
});

test('a question before a request is answered with what it asks for, also when the service refuses it', () => {
  const requestHeaders = {
    'Access-Control-Request-Method': 'PUT',
    'access-control-request-headers': 'authorization,x-tr-id',
  };
  // The 405 has to become 204, since a browser lets the real request go only after a success
  // status.
  const answer = respond('https://api.vortaxel.example/', {}, { method: 'OPTIONS', status: 405, requestHeaders });
  expect(answer).toEqual({
    status: 204,
    headers: {
      ...forPage,
      'access-control-allow-methods': ['PUT'],
      'access-control-allow-headers': ['authorization,x-tr-id'],
    },
  });
});

test('another page of the service gets what the service allows it', () => {
  const boards = 'https://boards.vortaxel.example';
  const sent = { 'Access-Control-Allow-Origin': [boards], 'Set-Cookie': ['a=b'] };
  // Cookies are adapted before the asker is looked at, so this one changes although the page's
  // headers are not added.
  const { headers } = respond('https://api.vortaxel.example/', sent, { requestHeaders: { Origin: boards } });
  expect(headers).toEqual({
    'access-control-allow-origin': [boards],
    'set-cookie': ['a=b; Secure=True; SameSite=None'],
  });
});

test('the support widget’s scripts come from the application’s files', () => {
  const host = `https://${settings.supportWidgetScriptHost}`;
  // Only the path has to end in `.js`; the query plays no part in that but is carried over.
  expect(redirect(`${host}/api/a.js?v=1`)).toBe(`${page}/desktop/carrotquest/api/a.js?v=1`);
  expect(redirect(`${host}/a.png`)).toBeUndefined();
  expect(redirect('https://other.example/a.js')).toBeUndefined();
  // An installation without a copy has them from where a browser has them.
  expect(trafficRules(settings, page, false).redirect(`${host}/api/a.js`)).toBeUndefined();
});
