// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { getApiErrorCode } from '../Api/apiErrors.ts';
import { type FakeAnswer, fakeService, type ReceivedRequest } from '../Api/fakeService.fixture.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { serializeApiError } from '../Api/serializeApiError.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { logger } from '../Telemetry/logger.ts';
import { ParticipantIdentity } from '../User/ParticipantIdentity.ts';
import { AuthStore } from './AuthStore.ts';

/**
 * openPage spies on the logger at these four levels, so what is logged through them while a test
 * runs ends up in log as text.
 */
const levels = ['debug', 'info', 'warn', 'error'] as const;
/**
 * The logger spies write to this one array and the tests search it for secrets. It is emptied by
 * its length, so the reference that the spies hold stays valid.
 */
const log: string[] = [];

beforeEach(() => {
  // This undoes the spies of the test before, such as those on document.cookie, location and
  // fetch, which would otherwise change what the next page sees. Of the two storages only
  // sessionStorage is emptied here; a test that checks an entry of localStorage sets or clears it
  // first.
  vi.restoreAllMocks();
  sessionStorage.clear();
  log.length = 0;
});

/** A page that has just been opened, and the service behind it. */
function openPage(answer: (step: string, request: ReceivedRequest) => FakeAnswer | Promise<FakeAnswer>, query = '') {
  // It holds nothing of the one before.
  history.replaceState(null, '', '/');
  // The client is one object for the whole module, so its header setting, token and isKeptApart
  // outlive a test and have to be reset by hand. The query is put into the address only after
  // that, and before the store is built.
  const { auth } = pelQuintApiClient;
  auth.setShouldUseAuthHeader(true);
  auth.setAuthToken();
  auth.isKeptApart = false;
  history.replaceState(null, '', `/${query}`);
  for (const level of levels) {
    vi.spyOn(logger, level).mockImplementation((message, context) => {
      // A line starts with its level, which lets a test pick out warnings and errors by a pattern.
      // The context is written out in full, so that a token anywhere inside it would show up in a
      // search.
      log.push(`${level} ${message} ${JSON.stringify(context, failuresAsLogged)}`);
    });
  }
  // This and uiStore are observable because tests change them later and expect the store to react.
  // The other parts of the root store are plain objects, and the cast to never lets this partial
  // root pass for the real type.
  const roomStore = observable({ isInCall: false });
  const userSettings = { load: vi.fn(), forgetOwnBackgrounds: vi.fn() };
  const uiStore = observable({ venue: null as object | null });
  const rootStore = { roomStore, eventStore: {}, participantStore: { userSettings }, uiStore };
  const steps: string[] = [];
  const requests = fakeService(pelQuintApiClient.api, (request) => {
    // A token request is named by its grant, for example "refresh_token" or "client_credentials",
    // and a request without one by its line, such as "GET auth/token". The name is added to steps
    // before the answer is worked out, so an answer can depend on what has been asked up to and
    // including now.
    const step = String(request.body?.grant_type ?? request.line);
    steps.push(step);
    return answer(step, request);
  });
  const store = new AuthStore(rootStore as never);
  // The spy on post is set after the store is built and lets the calls through, so the bus still
  // works while its calls are recorded.
  return { store, roomStore, uiStore, userSettings, steps, requests, post: vi.spyOn(eventBus, 'post') };
}

/**
 * JSON.stringify calls toJSON before it hands over a value, so an error that has such a method
 * would arrive already converted. Reading it from its holder gives the original error, and that
 * needs a function with its own this, not an arrow function. A plain Error would otherwise come
 * out as {}.
 */
function failuresAsLogged(this: Record<string, unknown>, key: string) {
  const value = this[key];
  return value instanceof Error ? serializeApiError(value) : value;
}

/**
 * The claims sit in the middle part as base64 JSON, and exp is in seconds: at 1,700,000,000,000 ms
 * it becomes 1,700,000,600, ten minutes ahead. Both tokens end in a marker that the tests look for
 * in the log, so a token logged whole is found.
 */
function tokens(aud: string, sub: string) {
  const claims = btoa(JSON.stringify({ aud, sub, exp: Date.now() / 1000 + 600 }));
  return { access_token: `head.${claims}.S3CRET`, refresh_token: `head.${claims}.S3CRET-refresh` };
}

/**
 * This is the step name of the request that asks whose session the browser has; it carries no
 * grant, so it goes by its line.
 */
const look = 'GET auth/token';

describe('a page starts', () => {
  // The tuple is readonly, so the rows spread it into a new one where a FakeAnswer is wanted.
  const user = [200, tokens('user', 'u1')] as const;
  const usedAlready: FakeAnswer = [403, { error: 'token_already_used' }];

  /** The access token has run out. What the refreshes are answered, and the looks that follow; the last answer stays. */
  test.each<[string, FakeAnswer[], FakeAnswer[], 'user' | 'guest' | undefined]>([
    ['with a refresh', [[...user]], [], 'user'],
    ['after one failure', [[500], [...user]], [], 'user'],
    ['after too many requests', [[429], [...user]], [], 'user'],
    ['past a web filter', [[403, '<html>', { 'content-type': 'text/html; charset=utf-8' }], [...user]], [], 'user'],
    ['when the network is back', ['network failure', 'time-out', [...user]], [], 'user'],
    ['when another tab was faster', [usedAlready], [[401], [401], [401], [200, { aud: 'user' }]], 'user'],
    ['when nobody was', [usedAlready], [[401]], 'guest'],
    ['with a refusal', [[400]], [], 'guest'],
    ['with an unknown client', [[401]], [], 'guest'],
    ['with a reason', [[422, { error: 'invalid_request' }]], [], 'guest'],
    ['past a gateway', [[404], [404, { error: 'Not Found' }], [...user]], [], 'user'],
    ['without the service', [[503]], [], undefined],
    ['with an empty record in place of tokens', [[200, {}]], [], undefined],
  ])('%s', async (_, refreshes, looks, expected) => {
    // The first look is refused in each row, which is what sends the page on to the refresh. With
    // the row of the faster tab the looks are 401 four times and then 200, so the page has to look
    // five times before it finds the user.
    const answers: Record<string, FakeAnswer[]> = { refresh_token: refreshes, [look]: [[401] as FakeAnswer, ...looks] };
    const { store, steps, post } = openPage((step) => {
      if (step === 'client_credentials') return [200, tokens('guest', 'g1')];
      const list = answers[step]!;
      // Answers are taken from the front until one is left, and that one is repeated however often
      // the store asks. For [500] followed by the user's tokens, the first refresh fails and the
      // later ones succeed.
      return list.length > 1 ? list.shift()! : list[0]!;
    });
    // The store waits between attempts, so awaiting init at once would take real time. It is
    // started, the timers are run until none is left, and only then is its promise awaited.
    vi.useFakeTimers();
    const start = store.init();
    await vi.runAllTimersAsync();
    await start;
    vi.useRealTimers();

    // Three outcomes are told apart: a user, a guest after a refusal, and undefined when the
    // service has decided nothing. In the last case the token does not count as fetched and the
    // error page is posted exactly once.
    expect(store.accessTokenDecoded.aud).toBe(expected);
    expect(store.isTokenFetched).toBe(Boolean(expected));
    // Its cookies would replace those of the person.
    expect(steps.includes('client_credentials')).toBe(expected === 'guest');
    expect(post.mock.calls).toEqual(expected ? [] : [['app_error', 'something_went_wrong']]);
  });

  test.each([
    ['with the session that the page before it had asked for, however slow', 1000, 'user'],
    ['without one whose answer is lost', 60_000, 'guest'],
  ])('%s', async (_, age, expected) => {
    // The entry says when a page last asked for a renewal, in milliseconds. Asked one second ago,
    // the answer may still come and is worth waiting for; asked a minute ago, it counts as lost.
    localStorage.setItem('sessionRenewalAt', String(Date.now() - age));
    vi.useFakeTimers();
    // The session appears 12 seconds into the mocked clock, which moves on by 20 in all. The first
    // page must therefore still be looking after 12 seconds, while the second must have settled
    // for a guest before then.
    const comesAt = Date.now() + 12_000;
    const { store } = openPage((step) => {
      if (step === 'client_credentials') return [200, tokens('guest', 'g1')];
      if (step === 'refresh_token') return usedAlready;
      return Date.now() < comesAt ? [401] : [200, { aud: 'user' }];
    });
    const start = store.init();
    await vi.advanceTimersByTimeAsync(20_000);
    await start;
    vi.useRealTimers();
    expect(store.accessTokenDecoded.aud).toBe(expected);
  });

  test('for the first time with a guest token, at once', async () => {
    const { store, steps } = openPage((step) => {
      if (step === look) return [401];
      return step === 'refresh_token' ? [400] : [200, tokens('guest', 'g1')];
    });
    await store.init();
    // The whole list is compared, so the order counts and a repeated request would fail the test:
    // a 400 is final and is not tried again.
    expect(steps).toEqual([look, 'refresh_token', 'client_credentials']);
    expect([store.isAuthenticated, store.isGuest, store.currentAccessToken]).toEqual([true, true, undefined]);
    // A first visit gets two refusals on its way to a guest token, and these are ordinary, so they
    // must not be logged as warnings or errors.
    expect(log.filter((line) => /^(warn|error)/.test(line))).toEqual([]);
  });

  test('with the error page when not even a guest token is to be had', async () => {
    const { store, post } = openPage((step) => (step === look ? [401] : [400]));
    await store.init();
    expect(post).toHaveBeenCalledWith('app_error', 'auth_error');
    // The start is over although nobody is signed in: a refusal is a decision, so isTokenFetched
    // becomes true. After a 503 it stays false, and the event posted is a different one.
    expect([store.isTokenFetched, store.isAuthenticated]).toEqual([true, false]);
  });

  const { access_token, refresh_token } = tokens('user', 'u1');
  const address = `?accessToken=${access_token}&refreshToken=${refresh_token}`;
  // Tells a request made with the access token of the address from one that relies on the cookies
  // of the browser.
  const isGiven = ({ headers }: ReceivedRequest) => headers.Authorization === `Bearer ${access_token}`;

  test('with the tokens of its address, which it refreshes before anybody is told', async () => {
    // The suffix makes the new access token differ from the old one even if both are built in the
    // same millisecond, so the check below shows which of them the store holds.
    const next = { ...tokens('user', 'u1'), access_token: `${access_token}-2` };
    const { store, requests } = openPage((step, { body }) => {
      // The check stands in the answer so that it runs at each request: until the refresh is
      // through, nobody may take the token for fetched.
      expect(store.isTokenFetched).toBe(false);
      return step === look ? [401] : body?.refresh_token ? [200, next] : [400];
    }, address);
    await store.init();
    expect([store.isUser, store.currentAccessToken]).toEqual([true, next.access_token]);
    expect(requests.at(-1)?.body).toMatchObject({ grant_type: 'refresh_token', refresh_token });
    // The refresh token in the body is the proof here; the old access token must not go along in
    // the header.
    expect(requests.at(-1)?.headers).not.toHaveProperty('Authorization');
    expect(log.join()).not.toContain('S3CRET');
  });

  test('without cookies goes on with the access token of its address, whose refresh token has served', async () => {
    const { store } = openPage((step, request) => {
      // The refresh token of the address is already used and the browser has no session, but a
      // look with the access token of the address still finds the user. That is enough to go on
      // with it.
      if (step !== look) return request.body?.refresh_token ? usedAlready : [400];
      return isGiven(request) ? [200, { aud: 'user', ownerId: 'u1' }] : [401];
    }, address);
    await store.init();
    expect([store.isUser, store.currentAccessToken]).toEqual([true, access_token]);
  });

  test('in a guest’s browser goes by its address as long as the access token there lives', async () => {
    const { store } = openPage((step, request) => {
      if (step !== look) return usedAlready;
      // Both looks succeed and differ only in the owner, so the result shows that the address wins
      // over the guest session of the browser.
      return [200, isGiven(request) ? { aud: 'user', ownerId: 'u1' } : { aud: 'guest', ownerId: 'g1' }];
    }, address);
    await store.init();
    expect(store.isUser).toBe(true);
  });

  test('as without tokens when those of its address are dead, and forgets them', async () => {
    const { store } = openPage((step) => {
      if (step === look) return [401];
      return step === 'refresh_token' ? [400] : [200, tokens('guest', 'g1')];
    }, `${address}&theme=dark`);
    await store.init();
    // Only the tokens are taken out of the address; the theme parameter has to survive.
    expect([store.isGuest, store.currentAccessToken, location.search]).toEqual([true, undefined, '?theme=dark']);
  });
});

describe('a frame without cookies', () => {
  // An empty document.cookie makes the page believe that the browser keeps none. The void matters,
  // since Vitest treats a function returned from beforeEach as a clean-up step, and a spy is a
  // function.
  beforeEach(() => void vi.spyOn(document, 'cookie', 'get').mockReturnValue(''));
  // The iat claim is what orders these tokens: with 2 kept from the first load, an address with 1
  // loses to it and an address with 3 wins.
  const issuedAt = (iat: number, name = '') => `head.${btoa(JSON.stringify({ sub: 'u1', iat }))}.S3CRET${name}`;

  test.each([
    ['keeps its refresh token for the next load', '?iframe=1', issuedAt(2)],
    ['goes on with the one that followed that of its address', `?iframe=1&refreshToken=${issuedAt(1)}`, issuedAt(2)],
    ['takes a later one from its address', `?iframe=1&refreshToken=${issuedAt(3)}`, issuedAt(3)],
  ])('%s', async (_, query, expected) => {
    const next = { access_token: issuedAt(2), refresh_token: issuedAt(2) };
    const first = openPage((step) => (step === 'GET spaces' ? [401] : [200, next]), query);
    // The 401 makes the first page refresh and receive the token issued at 2. The call itself is
    // refused again afterwards, so its failure is swallowed. Opening a second page then acts as a
    // reload, because sessionStorage is not emptied within a test.
    await first.store.authApi.api.get('spaces').catch(() => undefined);

    const { store, requests } = openPage((step, { body }) => {
      return step === look || !body?.refresh_token ? [401] : [200, tokens('user', 'u1')];
    }, query);
    await store.init();
    expect(store.isUser).toBe(true);
    expect(requests.at(-1)?.body).toMatchObject({ grant_type: 'refresh_token', refresh_token: expected });

    // Called without tokens, this also has to drop the refresh token kept for the next load, or a
    // later page would sign in with it again.
    store.setApiAuthToken();
    expect(sessionStorage.getItem('refreshToken')).toBe(null);
  });
});

const given = tokens('user', 'u1');
const link = `?accessToken=${given.access_token}&refreshToken=${given.refresh_token}`;

test.each([
  ['opened by a link with tokens', link, true],
  ['in a frame', '?iframe=1', true],
  ['in a frame without cookies', `${link}&iframe=1`, false],
])('a call %s goes on hour after hour, however slow the refresh', async (_, query, hasCookies) => {
  if (!hasCookies) vi.spyOn(document, 'cookie', 'get').mockReturnValue('');
  // This is the pair that the service accepts at the moment, while cookies is what the browser
  // holds. A page opened by a link starts with no cookies, a frame with the given pair.
  let current = given;
  let cookies = query.startsWith(link) ? undefined : given;
  let count = 0;
  const { store, roomStore } = openPage((step, { headers, body, timeout }) => {
    if (step !== 'refresh_token') {
      // As on a real service, a header goes before the cookie. With neither, the text becomes
      // "Bearer undefined", which matches no token.
      const used = headers.Authorization ?? `Bearer ${cookies?.access_token}`;
      return used === `Bearer ${current.access_token}` ? [200, { aud: 'user', ownerId: 'u1' }] : [401];
    }
    // It takes 20 seconds.
    if (Number(timeout) < 20_000) return 'time-out';
    // Each refresh replaces both tokens, so a refresh token works once and the store must move on
    // to the newest. One that it failed to keep would be refused with 400 in the next round.
    if ((body?.refresh_token ?? cookies?.refresh_token) !== current.refresh_token) return [400];
    count += 1;
    current = { access_token: `${given.access_token}-${count}`, refresh_token: `${given.refresh_token}-${count}` };
    if (hasCookies) cookies = current;
    return [200, current];
  }, query);
  await store.init();
  roomStore.isInCall = true;
  for (let hour = 1; hour <= 4; hour += 1) {
    // Only the access token is made invalid, as if it had run out. The call gets a 401, refreshes
    // and is repeated with the new token, and four rounds prove that the chain of refresh tokens
    // holds.
    current = { ...current, access_token: 'none' };
    expect((await store.authApi.api.get('spaces')).status).toBe(200);
  }
});

test('the page learns that a session has ended, but not during a call', async () => {
  const { store, roomStore } = openPage((step) => {
    if (step === 'client_credentials') return [200, tokens('guest', 'g1')];
    return step === 'refresh_token' ? [400] : [401];
  });
  store.setApiAuthToken(tokens('user', 'u1'));
  // Emptying the storage first makes sure that the entry checked below was written by this loss of
  // the session.
  localStorage.clear();
  roomStore.isInCall = true;
  await store.authApi.api.get('spaces').catch(() => undefined);
  expect(store.isUser).toBe(true);
  // The other tabs do at once.
  expect(localStorage.getItem('sessionChangedAt')).not.toBe(null);
  // MobX runs its reactions when the action ends, so the guest token is in force on the next line
  // without any waiting.
  runInAction(() => (roomStore.isInCall = false));
  expect(store.accessTokenDecoded).toMatchObject({ aud: 'guest', ownerId: 'g1' });
});

describe('signing in', () => {
  test.each<[string, string, FakeAnswer, boolean, string | undefined]>([
    ['succeeds', 'captcha-S3CRET', [200, tokens('user', 'u1')], true, undefined],
    ['names a wrong password', 'captcha-S3CRET', [400, { error: 'invalid_grant' }], false, 'invalid_grant'],
    ['asks nothing of the service when the captcha is cancelled', '', [500], false, undefined],
  ])('%s', async (_, captchaToken, answer, expected, errorCode) => {
    const { store, requests } = openPage(() => answer);
    store.setCaptchaProvider('yandex');
    // The promise is kept rather than awaited, because isLoading has to be true as soon as the
    // call is made.
    const signIn = store.signIn('ann@example.com', 'password-S3CRET', async () => captchaToken);
    expect(store.isLoading).toBe(true);

    expect(await signIn).toBe(expected);
    expect([store.isLoading, store.isUser]).toEqual([false, expected]);
    expect(store.authError && getApiErrorCode(store.authError)).toBe(errorCode);
    // An empty captcha token stands for a cancelled one: no request may go out, so the list of
    // headers is empty and the prepared 500 is not used.
    expect(requests.map(({ headers }) => headers['x-captcha-provider'])).toEqual(captchaToken ? ['yandex'] : []);
    expect(log.join()).toContain('ann@example.com');
    expect(log.join()).not.toContain('S3CRET');
  });

  test.each([
    ['remembers whether the first user of a tab came from the public site', false, 'false'],
    ['remembers nothing after a sign-up', true, null],
  ])('%s', async (_, isFirstTime, expected) => {
    const { store } = openPage(() => [200, tokens('user', 'u1')]);
    // This has to come before the exchange of the code. Without it the tab stores the text
    // 'false'; with it there is no entry, which reads as null.
    if (isFirstTime) store.setFirstTimeSignIn();
    await store.exchangeAuthCode('code-S3CRET');
    expect(store.isUser).toBe(true);
    expect(sessionStorage.getItem('signInFromLandingPage')).toBe(expected);
    expect(log.join()).not.toContain('S3CRET');
  });
});

test('whoever comes after a sign-out does not go by the name, the contacts and the admissions of the account', async () => {
  const { store } = openPage(() => [200, {}]);
  // A new identity is made for each reading, so the values come from what was stored and not from
  // the memory of an earlier object. The user store is blank and adds nothing.
  const identity = () => new ParticipantIdentity({ userStore: { username: undefined, email: '', phone: '' } });
  identity().setInfo({ username: 'Ann', email: 'ann@a.example', phone: '+100' });
  // Proves that the details were really kept; otherwise the empty values after the sign-out would
  // show nothing.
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

/** What the refresh is answered after an access token has run out, and whether the person is signed out then. */
test.each<[string, FakeAnswer, boolean]>([
  ['ends the session', [200, given], true],
  ['is done when the session has ended', [400], true],
  ['fails when the service does not decide', [503], false],
])('a sign-out after hours %s', async (_, refresh, isDone) => {
  const { store, steps } = openPage((step) => {
    if (step === 'refresh_token') return refresh;
    // Everything is refused until a refresh has been sent and accepted afterwards. With a 200 the
    // DELETE therefore goes out twice, refused and then repeated; with 400 or 503 it is not
    // repeated.
    return steps.includes('refresh_token') ? [200] : [401];
  });
  store.setApiAuthToken(given);
  vi.useFakeTimers();
  // Both outcomes are turned into a boolean at once, so a rejection that happens while the timers
  // run already has a handler.
  const outcome = store.logout().then(
    () => true,
    () => false,
  );
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  expect([await outcome, store.isTokenFetched]).toEqual([isDone, !isDone]);
  const ends = steps.filter((step) => step === 'DELETE auth/token');
  expect(ends).toHaveLength(refresh[0] === 200 ? 2 : 1);
});

test('a sign-out on a page with tokens leaves the browser to whoever has signed in there meanwhile', async () => {
  // Whose cookies the browser has; undefined means nobody's. Once it is set, the access token of
  // the page is refused as well.
  let owner: string | undefined;
  const { store, userSettings } = openPage((step, { headers, body }) => {
    if (step === 'refresh_token') return body?.refresh_token ? [200, given] : [400];
    if (headers.Authorization) return owner ? [401] : [200, { aud: 'user', ownerId: 'u1' }];
    return owner ? [200, { aud: 'user', ownerId: owner }] : [401];
  }, link);
  await store.init();
  owner = 'u2';
  // Without the cookies of the browser.
  const apart = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json(given));
  await store.logout();
  expect(apart).toHaveBeenCalledTimes(2);
  // The browser now belongs to u2, so what is kept there must not be cleared on behalf of u1.
  expect(userSettings.forgetOwnBackgrounds).not.toHaveBeenCalled();
});

/** Whose session the browser has when the call is over, and what the page does then. */
test.each<[string, ('noticeSignOut' | 'noticeSessionChange')[], string, string[]]>([
  ['signs out', ['noticeSessionChange', 'noticeSignOut'], 'g1', ['forget', 'load anew']],
  ['has lost the session', ['noticeSessionChange'], 'g1', ['load anew']],
  ['signs in again', ['noticeSignOut', 'noticeSessionChange'], 'u1', []],
])('a call goes on when another tab %s, and the page looks afterwards', async (_, notices, ownerId, expected) => {
  const { store, roomStore, uiStore, userSettings, steps } = openPage(() => [200, { aud: 'user', ownerId }]);
  store.setApiAuthToken(given);
  // Object.assign returns the store, which is truthy, so the second assignment runs too, and both
  // changes fall into one action.
  runInAction(() => Object.assign(uiStore, { venue: {} }) && (roomStore.isInCall = true));
  // A set keeps the order of first insertion and drops repeats, so two notices may both ask for a
  // new load, yet forgetting must come before it.
  const done = new Set<string>();
  userSettings.forgetOwnBackgrounds.mockImplementation(async () => done.add('forget'));
  vi.spyOn(location, 'assign').mockImplementation(() => void done.add('load anew'));

  const noticed = Promise.all(notices.map((notice) => store[notice]()));
  // Both notices have arrived, but nothing may be asked of the service before the call is over.
  // They go on when venue becomes null.
  expect(steps).toEqual([]);
  runInAction(() => (uiStore.venue = null));
  await noticed;
  expect([...done]).toEqual(expected);
});

test('a page whose refresh takes long waits for it, though another tab has become a guest meanwhile', async () => {
  let session: object | undefined;
  let finishRefresh = () => {};
  const { store, steps } = openPage((step) => {
    if (step !== 'refresh_token') return session ? [200, session] : [401];
    // While the refresh is under way the service reports a guest; finishing it turns the session
    // into that of the user.
    session = { aud: 'guest', ownerId: 'g1' };
    return new Promise((resolve) => {
      finishRefresh = () => {
        session = { aud: 'user', ownerId: 'u1' };
        resolve([200, given]);
      };
    });
  });
  store.setApiAuthToken(given);
  const reload = vi.spyOn(location, 'assign').mockImplementation(() => {});
  const spaces = store.authApi.api.get('spaces');
  // Until the refresh request arrives, finishRefresh does nothing, and calling it too early would
  // leave the refresh unanswered for good.
  await vi.waitFor(() => expect(steps).toContain('refresh_token'));
  const noticed = store.noticeSessionChange();
  // One turn of the event loop lets the notice get as far as it can while the refresh is pending.
  // If it did not wait, it would find the guest g1 and load the page anew.
  await new Promise((resolve) => setTimeout(resolve));
  finishRefresh();
  await Promise.all([noticed, spaces]);
  expect(reload).not.toHaveBeenCalled();
});
