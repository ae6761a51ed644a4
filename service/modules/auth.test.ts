/*
 * Checks sign-in, renewal and sign-out over HTTP against a running service. One service is shared
 * by all tests here, so each obtains its own tokens, and the test that changes a password adds its
 * own user for that. Most tests get tokens by a grant and then ask the token endpoint whether they
 * still count.
 */
import { afterAll, expect, test } from 'vitest';
import { startTestService } from '../testService.ts';

/**
 * Awaited at the top level because the table of the last test reads `owner` while the tests are
 * still being collected.
 */
const service = await startTestService();
const { call, grant, owner } = service;
afterAll(() => service.close());

/**
 * Turns `Set-Cookie` lines into one `Cookie` header, as a browser would: of `a=1; Path=/` only
 * `a=1` is sent back.
 */
const asCookie = (cookies: string[]) => ({ cookie: cookies.map((cookie) => cookie.split(';')[0]).join('; ') });

test('a stranger becomes a guest and is known by the cookies alone', async () => {
  expect((await call('GET', '/v1/auth/token')).status).toBe(401);
  expect(await grant('refresh_token')).toMatchObject({ status: 400, body: { error: 'invalid_grant' } });

  const { cookies } = await grant('client_credentials');
  // No authorization header and no query go along, so the answer can only come from the cookie.
  const info = await call('GET', '/v1/auth/token', undefined, asCookie(cookies));
  expect(info.body).toMatchObject({ aud: 'guest', ownerId: expect.any(String), expiredAt: expect.any(Number) });
});

test('a refresh token works once, and the pair it gave goes on', async () => {
  const first = (await grant('password', { username: owner.email, password: owner.password })).body;
  const second = await grant('refresh_token', { refresh_token: first.refresh_token });
  const again = await grant('refresh_token', { refresh_token: first.refresh_token });

  // A used token gets 403 with an error of its own, while a missing one gets 400. The failed
  // attempt must not end the pair that the first use gave.
  expect(again).toMatchObject({ status: 403, body: { error: 'token_already_used' } });
  expect((await grant('refresh_token', { refresh_token: second.body.refresh_token })).status).toBe(200);
});

test('signing out ends both tokens', async () => {
  const { access_token, refresh_token } = (await grant('client_credentials')).body;
  const authorization = `Bearer ${access_token}`;
  expect((await call('DELETE', '/v1/auth/token', undefined, { authorization })).status).toBe(204);

  expect((await call('GET', '/v1/auth/token', undefined, { authorization })).status).toBe(401);
  // This token was never used, so it gets 400 and not the 403 of a repeated one.
  expect((await grant('refresh_token', { refresh_token })).status).toBe(400);
});

test('a new password ends all sign-ins of its owner, begun ones too, and nobody else’s', async () => {
  const { hosted } = service;
  const { id } = hosted.addUser({ email: 'eve@a.example', username: 'Eve', password: 'first-one' });
  const signIn = (password: string) => grant('password', { username: 'eve@a.example', password });
  const [first, second] = [(await signIn('first-one')).body, (await signIn('first-one')).body];
  // Stands for a sign-in that has begun but was not finished: the code exists before the password
  // changes and is redeemed only afterwards.
  const code = hosted.tokens.createCode({ audience: 'user', subject: id, groupId: '' });
  const others = service.ownerHeader();

  await call('POST', '/v1/users/me/request-change-password', { email: 'eve@a.example' }, others);
  const [{ confirmationToken }] = (await call('POST', '/control/letters')).body;
  // Sent without any session. The confirmation token from the letter is enough to say whose
  // password changes.
  await call('POST', '/v1/users/me/change-password', { password: 'second-one', confirmationToken });

  for (const { access_token, refresh_token } of [first, second]) {
    expect((await call('GET', `/v1/auth/token?accessToken=${access_token}`)).status).toBe(401);
    expect((await grant('refresh_token', { refresh_token })).status).toBe(400);
  }
  expect((await grant('authorization_code', { code })).status).toBe(400);
  // The owner's session was open all the while and must outlast the change.
  expect((await call('GET', '/v1/auth/token', undefined, others)).status).toBe(200);
  expect([(await signIn('first-one')).status, (await signIn('second-one')).status]).toEqual([400, 200]);
});

test('a code takes the signed-in person to another browser, once', async () => {
  const { code } = (await call('POST', '/v1/auth/authorize?response_type=code', {}, service.ownerHeader())).body;
  const info = await call(
    'GET',
    `/v1/auth/token?accessToken=${(await grant('authorization_code', { code })).body.access_token}`,
  );

  // The new tokens carry the audience of the session that asked for the code, not that of a guest.
  expect(info.body.aud).toBe('user');
  expect((await grant('authorization_code', { code })).status).toBe(400);
});

// A wrong password and an unknown person give the same answer, so nobody learns which addresses
// have an account. The wrong client is turned away with 401 although the person's details are
// right.
test.each([
  ['a wrong password', { username: owner.email, password: 'wrong' }, 400, 'invalid_grant'],
  ['an unknown person', { username: 'nobody@vortaxel.example', password: owner.password }, 400, 'invalid_grant'],
  [
    'another client',
    { username: owner.email, password: owner.password, client_secret: 'wrong' },
    401,
    'invalid_client',
  ],
])('%s is refused', async (_, fields, status, error) => {
  expect(await grant('password', fields)).toMatchObject({ status, body: { error } });
});
