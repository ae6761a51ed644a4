// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { getApiErrorCode } from '../Api/apiErrors.ts';
import { type FakeAnswer, fakeService, type ReceivedRequest } from '../Api/fakeService.fixture.ts';
import { serializeApiError } from '../Api/serializeApiError.ts';

const levels = ['debug', 'info', 'warn', 'error'] as const;
const log: string[] = [];

beforeEach(() => {
  vi.restoreAllMocks();
  vi.resetModules();
  sessionStorage.clear();
  log.length = 0;
});

/** A page that has just been opened, and the service behind it. */
async function openPage(answer: (step: string, request: ReceivedRequest) => FakeAnswer, query = '') {
  history.replaceState(null, '', `/${query}`);
  const { logger } = await import('../Telemetry/logger.ts');
  for (const level of levels) {
    vi.spyOn(logger, level).mockImplementation((message, context) => {
      log.push(`${level} ${message} ${JSON.stringify(context, failuresAsLogged)}`);
    });
  }
  const { pelQuintApiClient } = await import('../Api/PelQuintApiClient.ts');
  const { AuthStore } = await import('./AuthStore.ts');
  const { eventBus } = await import('../Bus/eventBus.ts');
  const steps: string[] = [];
  const requests = fakeService(pelQuintApiClient.api, (request) => {
    const step = String(request.body?.grant_type ?? request.line);
    steps.push(step);
    return answer(step, request);
  });
  return { store: new AuthStore(), steps, requests, post: vi.spyOn(eventBus, 'post') };
}

function failuresAsLogged(this: Record<string, unknown>, key: string) {
  const value = this[key];
  return value instanceof Error ? serializeApiError(value) : value;
}

function tokens(aud: string, sub: string) {
  const claims = btoa(JSON.stringify({ aud, sub, exp: Date.now() / 1000 + 600 }));
  return { access_token: `head.${claims}.S3CRET`, refresh_token: `head.${claims}.S3CRET-refresh` };
}

const look = 'GET auth/token';

describe('a page starts', () => {
  test('for the first time with a guest token, after one more look', async () => {
    const { store, steps } = await openPage((step) => {
      if (step === look) return [401];
      return step === 'refresh_token' ? [400] : [200, tokens('guest', 'g1')];
    });
    await store.init();
    await vi.waitFor(() => expect(store.isTokenFetched).toBe(true));

    expect(steps).toEqual([look, 'refresh_token', look, 'client_credentials']);
    expect([store.isAuthenticated, store.isGuest, store.currentAccessToken]).toEqual([true, true, undefined]);
    expect(log.filter((line) => /^(warn|error)/.test(line))).toHaveLength(1);
  });

  test('as the user whose token another tab has just refreshed', async () => {
    let looks = 0;
    const { store, steps } = await openPage((step) => {
      if (step !== look) return [403, { error: 'token_already_used' }];
      return ++looks === 1 ? [401] : [200, { aud: 'user', ownerId: 'u1' }];
    });
    await store.init();
    await vi.waitFor(() => expect(store.isUser).toBe(true));
    expect(steps).toEqual([look, 'refresh_token', look]);
  });

  test('with the error page when not even a guest token is to be had', async () => {
    const { store, post } = await openPage((step) => (step === look ? [401] : [400]));
    await store.init();
    await vi.waitFor(() => expect(post).toHaveBeenCalledWith('app_error', 'auth_error'));
    expect([store.isTokenFetched, store.isAuthenticated]).toEqual([true, false]);
  });

  test('with the tokens of its address, which it refreshes at once', async () => {
    const { access_token, refresh_token } = tokens('user', 'u1');
    const { store, requests } = await openPage(
      (step) => [200, step === look ? { aud: 'user' } : { ...tokens('user', 'u1'), access_token: `${access_token}-2` }],
      `?accessToken=${access_token}&refreshToken=${refresh_token}`,
    );
    await store.init();
    await vi.waitFor(() => expect(store.currentAccessToken).toBe(`${access_token}-2`));
    await store.authenticate();

    const [refresh, info] = requests;
    expect(refresh?.body).toMatchObject({ grant_type: 'refresh_token', refresh_token });
    expect(refresh?.headers).not.toHaveProperty('Authorization');
    expect(info?.headers.Authorization).toBe(`Bearer ${access_token}-2`);
    expect(log.join()).not.toContain('S3CRET');
  });
});

test('a frame with blocked cookies keeps its refresh token for the next load', async () => {
  vi.spyOn(document, 'cookie', 'get').mockReturnValue('');
  const { refresh_token } = tokens('user', 'u1');
  const first = await openPage(() => [200], '?iframe=1');
  first.store.setApiAuthToken({ refresh_token });

  vi.resetModules();
  const { store, requests } = await openPage(
    (step) => (step === look ? [401] : [200, tokens('user', 'u1')]),
    '?iframe=1',
  );
  await store.init();
  await vi.waitFor(() => expect(store.isUser).toBe(true));
  expect(requests[1]?.body).toMatchObject({ grant_type: 'refresh_token', refresh_token });

  store.setApiAuthToken();
  expect(sessionStorage.getItem('refreshToken')).toBe(null);
});

test('a reload without cookies keeps the access token of the address, whose refresh token has served', async () => {
  const { access_token, refresh_token } = tokens('user', 'u1');
  const { store } = await openPage((step, { headers }) => {
    if (step !== look) return [403, { error: 'token_already_used' }];
    return headers.Authorization === `Bearer ${access_token}` ? [200, { aud: 'user', ownerId: 'u1' }] : [401];
  }, `?accessToken=${access_token}&refreshToken=${refresh_token}`);
  await store.init();
  await vi.waitFor(() => expect(log.join()).toContain('Token was refreshed in a parallel tab'));
  expect([store.isUser, store.currentAccessToken]).toEqual([true, access_token]);
});

test('a frame that is loaded again goes on with the refresh token that followed the one of its address', async () => {
  const issuedAt = (iat: number) => `head.${btoa(JSON.stringify({ sub: 'u1', iat }))}.S3CRET`;
  sessionStorage.setItem('refreshToken', JSON.stringify(issuedAt(2)));
  const { store, requests } = await openPage(() => [200, tokens('user', 'u1')], `?refreshToken=${issuedAt(1)}`);
  await store.init();
  await vi.waitFor(() => expect(store.isUser).toBe(true));
  expect(requests[0]?.body).toMatchObject({ refresh_token: issuedAt(2) });
});

test('a user whose refresh another tab won is never taken for signed out', async () => {
  const { store } = await openPage((step) => {
    return step === look ? [200, { aud: 'user', ownerId: 'u1' }] : [403, { error: 'token_already_used' }];
  });
  await store.init();
  const { reaction } = await import('mobx');
  const seen: boolean[] = [];
  reaction(
    () => store.isUser,
    (isUser) => seen.push(isUser),
  );
  await store.refreshAccessToken();
  await vi.waitFor(() => expect(log.join()).toContain('Token was refreshed in a parallel tab'));
  expect([store.isUser, seen]).toEqual([true, []]);
});

describe('signing in', () => {
  test.each<[string, string, FakeAnswer, boolean, string | undefined]>([
    ['succeeds', 'captcha-S3CRET', [200, tokens('user', 'u1')], true, undefined],
    ['names a wrong password', 'captcha-S3CRET', [400, { error: 'invalid_grant' }], false, 'invalid_grant'],
    ['asks nothing of the service when the captcha is cancelled', '', [500], false, undefined],
  ])('%s', async (_, captchaToken, answer, expected, errorCode) => {
    const { store, requests } = await openPage(() => answer);
    store.setCaptchaProvider('yandex');
    const signIn = store.signIn('ann@example.com', 'password-S3CRET', async () => captchaToken);
    expect(store.isLoading).toBe(true);

    expect(await signIn).toBe(expected);
    expect([store.isLoading, store.isUser]).toEqual([false, expected]);
    expect(store.authError && getApiErrorCode(store.authError)).toBe(errorCode);
    expect(requests.map(({ headers }) => headers['x-captcha-provider'])).toEqual(captchaToken ? ['yandex'] : []);
    expect(log.join()).toContain('ann@example.com');
    expect(log.join()).not.toContain('S3CRET');
  });

  test.each([
    ['remembers whether the first user of a tab came from the public site', false, 'false'],
    ['remembers nothing after a sign-up', true, null],
  ])('%s', async (_, isFirstTime, expected) => {
    const { store } = await openPage(() => [200, tokens('user', 'u1')]);
    if (isFirstTime) store.setFirstTimeSignIn();
    await store.exchangeAuthCode('code-S3CRET');
    expect(store.isUser).toBe(true);
    expect(sessionStorage.getItem('signInFromLandingPage')).toBe(expected);
    expect(log.join()).not.toContain('S3CRET');
  });
});

test('whoever comes after a sign-out does not go by the name, the contacts and the admissions of the account', async () => {
  const { store } = await openPage(() => [200, {}]);
  const { ParticipantIdentity } = await import('../User/ParticipantIdentity.ts');
  const identity = () => new ParticipantIdentity({ userStore: { username: undefined, email: '', phone: '' } });
  identity().setInfo({ username: 'Ann', email: 'ann@a.example', phone: '+100' });
  expect(identity().email).toBe('ann@a.example');
  localStorage.setItem('waiting-room-ticket-1', '"ticket"');
  sessionStorage.setItem('zk_roomAccessLinkRole:1', '{"accessLinkId":"link"}');

  await store.logout();
  const { rawUsername, email, phone } = identity();
  expect([rawUsername, email, phone]).toEqual(['', '', '']);
  expect(localStorage.getItem('waiting-room-ticket-1')).toBe(null);
  expect(sessionStorage.getItem('zk_roomAccessLinkRole:1')).toBe(null);
  expect(JSON.stringify(globalThis.qmr)).not.toMatch(/Ann|ann@|100/);
});
