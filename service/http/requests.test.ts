/*
 * Checks the HTTP layer through real requests to one running service that most tests share, and
 * `compilePath` directly. Tests steer the service over its own `/control/` addresses, so planned
 * answers and recorded requests live in the service and are cleared before each test. The test of
 * late answers starts a second service with its own delay.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { compilePath } from './requests.ts';
import { startTestService } from '../testService.ts';

const service = await startTestService();
const { call } = service;
const control = (name: string, body: object = {}) => call('POST', `/control/${name}`, body);
// Plans and records outlive a test in the shared service, so a leftover plan would answer the next
// test's request.
beforeEach(() => control('reset'));
afterAll(() => service.close());

test('tests plan answers and read the requests that came', async () => {
  // The first fitting plan that isn't used up answers, so the four calls below get 503, 503, a cut
  // connection and then the service's own 200.
  await control('answer', { path: '/v1/health', status: 503, body: { code: 'busy' }, times: 2 });
  await control('answer', { path: '/v1/:any', dropped: true });

  expect(await call('GET', '/v1/health?try=1')).toMatchObject({ status: 503, body: { code: 'busy' } });
  expect((await call('GET', '/v1/health')).status).toBe(503);
  await expect(call('GET', '/v1/health')).rejects.toThrow();
  expect((await call('GET', '/v1/health')).status).toBe(200);

  // Calls to `/control/` are not recorded, which leaves exactly the four health requests, the
  // dropped one included.
  const { body } = await control('requests');
  expect(body.map((request: { path: string }) => request.path)).toEqual(Array(4).fill('/v1/health'));
  expect(body[0]).toMatchObject({ method: 'GET', query: { try: '1' } });
});

test('an answer that comes late tells what held when it was worked out', async () => {
  // The delay is read when a service starts, so it has to be set before this one does.
  vi.stubEnv('LATE', '750');
  const late = await startTestService();
  const me = late.ownerHeader();
  // 0.4 is below the threshold of 0.5, so the answer is held back for 0.4 × 750 = 300 ms; 0.6
  // further down lets answers leave at once.
  const isHeldBack = vi.spyOn(Math, 'random').mockReturnValue(0.4);
  const older = late.call('GET', '/v1/users/me', undefined, me);
  // The name may change only after the older request has reached the service, or both reads would
  // give the new name.
  await vi.waitFor(async () => {
    const { body } = await late.call('POST', '/control/requests', {});
    expect(body).toHaveLength(1);
  });
  isHeldBack.mockReturnValue(0.6);
  await late.call('PUT', '/v1/users/me', { username: 'Vera' }, me);

  const newer = await Promise.race([older, late.call('GET', '/v1/users/me', undefined, me)]);
  expect(newer.body.username).toBe('Vera');
  expect((await older).body.username).not.toBe('Vera');
  isHeldBack.mockRestore();
  vi.unstubAllEnvs();
  await late.close();
});

// Encoded slashes keep `fetch` from resolving the dots itself, so the path arrives as written. The
// last row has to stay a path although it starts with two slashes.
test.each([
  ['an unknown address', 'GET', '/v1/nothing', 404],
  ['an unknown command', 'POST', '/control/nothing', 404],
  ['a file outside the client', 'GET', '/..%2f..%2fetc/passwd.txt', 404],
  ['a path that looks like a broken host', 'GET', '//a%20b.txt', 404],
])('%s is answered with %s %s → %d', async (_, method, path, status) => {
  const response = await fetch(service.origin + path, { method });
  expect(response.status).toBe(status);
});

test('a script of the client comes packed, and again only when it has changed', async () => {
  const directory = mkdtempSync(join(tmpdir(), 'client-'));
  const file = join(directory, 'timer.js');
  const address = `${service.origin}/${relative(tmpdir(), file)}`;
  writeFileSync(file, 'tick();'.repeat(500));
  const first = await fetch(address);
  // `fetch` unpacks the body itself, so the length is that of the plain script: 7 × 500 = 3500.
  expect([first.headers.get('content-encoding'), (await first.text()).length]).toEqual(['gzip', 3500]);

  const ask = () => fetch(address, { headers: { 'if-none-match': first.headers.get('etag')! } });
  expect((await ask()).status).toBe(304);
  writeFileSync(file, 'tock();');
  expect(await (await ask()).text()).toBe('tock();');
  rmSync(directory, { recursive: true });
});

// Both ends of a range count, and an end past the film is cut to its last byte, 5. A range that
// starts past the end or runs backwards gets the whole film with 200.
test.each([
  ['bytes=2-4', 206, 'cde', 'bytes 2-4/6'],
  ['bytes=4-', 206, 'ef', 'bytes 4-5/6'],
  ['bytes=4-99', 206, 'ef', 'bytes 4-5/6'],
  ['bytes=9-', 200, 'abcdef', null],
  ['bytes=4-2', 200, 'abcdef', null],
])('of a film the range "%s" is answered with %d', async (range, status, sent, told) => {
  const directory = mkdtempSync(join(tmpdir(), 'client-'));
  writeFileSync(join(directory, 'film.mp4'), 'abcdef');
  const address = `${service.origin}/${relative(tmpdir(), directory)}/film.mp4`;
  const response = await fetch(address, { headers: { range } });
  expect([response.status, await response.text(), response.headers.get('content-range')]).toEqual([status, sent, told]);
  rmSync(directory, { recursive: true });
});

test.each([
  ['/v1/rooms/:id', '/v1/rooms/7', { id: '7' }],
  ['/v1/rooms/:id', '/v1/rooms/7/users', undefined],
  ['/files/*', '/files/a/b.png', {}],
  ['/v1/a.b', '/v1/aXb', undefined],
])('%s and %s', (path, address, groups) => {
  // A match without named groups becomes an empty object, which keeps it apart from no match at
  // all.
  const match = compilePath(path).exec(address);
  expect(match ? { ...match.groups } : undefined).toEqual(groups);
});

test.each(['/v1/channel', '/connection/websocket', '/boards/live', '/nothing'])(
  'a broken frame to %s ends its socket, not the service',
  async (path) => {
    const { hostname, port } = new URL(service.origin);
    const socket = connect(Number(port), hostname);
    const key = Buffer.alloc(16).toString('base64');
    const headers = ['Host: x', 'Connection: Upgrade', 'Upgrade: websocket', 'Sec-WebSocket-Version: 13'];
    socket.write([`GET ${path} HTTP/1.1`, ...headers, `Sec-WebSocket-Key: ${key}`, '', ''].join('\r\n'));
    // The answer to the handshake has to be there before the frame is sent, or the frame would
    // count as part of the request's first bytes.
    await once(socket, 'data');
    // Clients mask their frames; this one is not masked.
    socket.write(Buffer.from([0x81, 0x01, 0x41]));
    // Unread data would hold back the `close` event that the test waits for.
    socket.resume();
    await once(socket, 'close');
    expect((await call('GET', '/v1/health')).status).toBe(200);
  },
);
