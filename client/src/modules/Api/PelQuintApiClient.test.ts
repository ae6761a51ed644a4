/*
 * Follows requests of the client from the call to the result: repeats after failures, cancelling,
 * the judging of a 200 answer, and the renewal of the token after a 401. Each test gives the fake
 * service a function that picks the answers, gets back a growing list of the received requests,
 * and judges by their number, order, headers and bodies. The clock is fake, so pauses between
 * tries pass only when a test moves the time, mostly through `settle`. A new client is made for
 * each test, because tokens set on one would otherwise carry over.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { type FakeAnswer, fakeService } from './fakeService.fixture.ts';
import { PelQuintApiClient } from './PelQuintApiClient.ts';

/**
 * The method belongs to the check: a GET of the same path only looks at the token.
 */
const isTokenRequest = (line: string) => line === 'POST auth/token';
/**
 * `fresh` is the token that the fakes below hand out, `stale` the one that the client starts with.
 */
const isFresh = (headers: Record<string, unknown>) => headers.Authorization === 'Bearer fresh';

let client: PelQuintApiClient;

beforeEach(() => {
  vi.useFakeTimers();
  client = new PelQuintApiClient();
});
// Some tests replace `navigator` or spy on `fetch`, which are global and would otherwise stay
// replaced for the tests after them.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** Lets every retry wait pass. */
async function settle<Answer>(request: Promise<Answer>) {
  // Both handlers are attached before the clock moves. A request that failed while the timers run
  // would otherwise be reported as an unhandled rejection; here a failure becomes a value to look
  // at.
  const outcome = request.then(
    (answer) => ({ answer, failure: undefined }),
    (failure) => ({ answer: undefined, failure }),
  );
  // Runs timers until none is left, those set by later tries included.
  await vi.runAllTimersAsync();
  return outcome;
}

describe('retries', () => {
  // Six is the first try and five repeats. A plain post is repeated when no answer came, but not
  // after a 502, and the log batch is not repeated even after a time-out. A 404 is final at once.
  test.each<[string, string, FakeAnswer, number]>([
    ['get', 'spaces', 'time-out', 6],
    ['get', 'spaces', 'network failure', 6],
    ['get', 'spaces', [503], 6],
    ['get', 'spaces', [404], 1],
    ['post', 'spaces', 'time-out', 6],
    ['post', 'spaces', 'network failure', 6],
    ['post', 'spaces', [502], 1],
    ['post', '/log/batch', 'time-out', 1],
  ])('%s %s that always ends in %j is sent %i times', async (method, url, answer, tries) => {
    const received = fakeService(client.api, () => answer);
    const { failure } = await settle(
      client.api.request({ method, url, data: method === 'post' ? { a: 1 } : undefined }),
    );
    expect(failure).toBeDefined();
    expect(received).toHaveLength(tries);
    // One distinct body means that every repeat carried the same data as the first try. For a get
    // it is undefined each time.
    expect(new Set(received.map(({ body }) => JSON.stringify(body))).size).toBe(1);
  });

  const room = { spaceId: 'S', roomId: 'R' };
  // After a time-out nobody knows whether the service has already made the thing, so a repeat
  // might make a second one. A plain post to `spaces` above is sent six times in the same case; a
  // new method that creates something belongs in this table.
  test.each<[string, () => Promise<unknown>]>([
    ['a space', () => client.space.createSpace({ name: 'N' })],
    ['a room', () => client.room.createRoom({ spaceId: 'S', name: 'N', type: 'lesson' })],
    [
      'breakout rooms',
      () => client.room.createBreakoutRooms({ ...room, namePrefix: 'G', amount: 2, enumerationStartIdx: 1 }),
    ],
    ['an invite', () => client.invite.createInvite('S', 'role')],
    ['an invite to a room', () => client.room.createInvite('S', 'R', 'role')],
    [
      'an access link',
      () => client.accessLink.createAccessLink({ ...room, name: 'N', role: 'r', type: 'permanent' } as never),
    ],
    ['a personal token', () => client.personalTokenApi.createToken('CRM')],
    ['an account', () => client.user.createUser({ username: 'A', email: 'e', password: 'p' } as never)],
    ['a playback', () => client.playbacks.createPlayback({ spaceId: 'S', name: 'N' } as never)],
    ['a showing', () => client.playbackEvents.createPlaybackEvent({ spaceId: 'S', playbackId: 'P' } as never)],
    ['a file of the space', () => client.assets.createAsset({ spaceId: 'S', name: 'N' } as never)],
    ['an announcement', () => client.calls.postAnnouncement('S', 'R', { text: 'x' })],
  ])('never make %s twice', async (_, create) => {
    const received = fakeService(client.api, () => 'time-out');
    await settle(create());
    expect(received).toHaveLength(1);
  });

  test('wait longer each time, and every try has a trace id of its own', async () => {
    const times: number[] = [];
    const received = fakeService(client.api, () => {
      // The fake clock's time. It is noted before the count is compared, so the first three
      // requests time out and the fourth is answered.
      times.push(Date.now());
      return times.length < 4 ? 'time-out' : [200, 'here'];
    });
    const { answer } = await settle(client.api.get('spaces'));

    expect(answer?.data).toBe('here');
    // The pauses grow by two seconds: 2000, then 4000, then 6000, which add up to 2000, 6000 and
    // 12000 after the start.
    expect(times.map((time) => time - times[0]!)).toEqual([0, 2000, 6000, 12_000]);
    expect(new Set(received.map(({ headers }) => headers['x-tr-id'])).size).toBe(4);
    // The ids of the client and the tab stay the same over all four tries; only the trace id
    // changes.
    expect(new Set(received.map(({ headers }) => `${headers['x-cl-id']} ${headers['x-tab-id']}`)).size).toBe(1);
  });

  test.each([
    ['the first try', 0],
    ['the pause after it', 1000],
  ])('for the way into a call end with whoever leaves during %s', async (_, leavesAfterMs) => {
    const leaving = new AbortController();
    // The time-out comes 10 ms after the request. Leaving after 0 ms therefore falls into the
    // first try, and after 1000 ms into the time when a repeat would be waiting.
    const received = fakeService(client.api, () => {
      setTimeout(() => leaving.abort(), leavesAfterMs);
      return new Promise((resolve) => setTimeout(() => resolve('time-out'), 10));
    });
    const { failure } = await settle(client.call.createJoinCredentials({} as never, { signal: leaving.signal }));
    expect([Boolean(failure), received.length]).toEqual([true, 1]);
  });

  // An ordinary join is not repeated after a 503, while one on the way back into the call gets all
  // six tries, after a 429 too. A 403 is a decision and ends even the way back at once.
  test.each([
    [503, false, 1],
    [503, true, 6],
    [429, true, 6],
    [403, true, 1],
  ])(
    'of a join refused with %i, on the way back into the call: %s, come to %i requests',
    async (status, isWayBack, tries) => {
      const received = fakeService(client.api, () => [status]);
      await settle(client.call.createJoinCredentials({} as never, { isWayBack }));
      expect(received).toHaveLength(tries);
    },
  );

  test('end when all requests are cancelled; changes and later requests go through', async () => {
    // Only the very first request gets a 503, so it is waiting for its repeat while the two after
    // it are answered.
    const received = fakeService(client.api, (_, all) => (all.length === 1 ? [503] : [200]));
    // The handler is attached now because the rejection comes during the cancelling, before the
    // result is awaited.
    const cancelled = client.api.get('spaces').catch((failure) => failure);
    const signalOf = async (method: string) => (await client.api.request({ url: 'spaces/S', method })).config.signal;
    const signals = await Promise.all(['put', 'get'].map(signalOf));
    // Half of the first pause of 2000 ms, so the cancelling meets a request that is waiting and
    // not one under way.
    await vi.advanceTimersByTimeAsync(1000);
    client.cancelAllRequests();

    expect(await cancelled).toMatchObject({ code: 'ERR_CANCELED' });
    // The put carries no signal at all, so cancelling can't reach a change; the get's signal is
    // aborted although its answer is already there.
    expect(signals.map((signal) => signal?.aborted)).toEqual([undefined, true]);
    expect((await settle(client.api.get('spaces'))).answer?.status).toBe(200);
    // The failed get, the put, the second get and the one after the cancelling. A fifth would mean
    // that the cancelled request was repeated after all.
    expect(received).toHaveLength(4);
  });
});

describe('an answer of 200', () => {
  const list = () => client.space.fetchSpaces();
  const change = () => client.space.deleteSpace('S');
  const type = { 'content-type': 'text/html; charset=utf-8' };
  // The line break before the doctype is part of the case: a page has to be recognised even when
  // its markup does not start at the first character.
  const page: FakeAnswer = [200, '\n<!doctype html>', type];
  // A report arrives as a Blob, so its content can't be looked at like a string.
  const report = () => client.analytics.getReport('S', 'R', 'C');

  // The content type alone decides nothing: a bare `OK` sent as text/html is right for a change, a
  // page is not. Whoever reads a list needs the list itself, so `{}` and an empty body fail, while
  // an empty `items` is a proper answer.
  test.each<[string, () => Promise<{ error?: string }>, FakeAnswer, string | undefined]>([
    ['that is a page is a failure for whoever reads a list', list, page, 'something_went_wrong'],
    ['that is a page is a failure for a change too', change, page, 'something_went_wrong'],
    ['that is a page is a failure for a report too', report, [200, new Blob(['<html>']), type], 'something_went_wrong'],
    ['that is a bare text is right for a change, whatever its type', change, [200, 'OK', type], undefined],
    ['without the list is a failure', list, [200, {}], 'something_went_wrong'],
    ['without a body is a failure for whoever reads one', list, [200, ''], 'something_went_wrong'],
    ['without a body is right for a change', change, [200, ''], undefined],
    ['with an empty list is right', list, [200, { items: [] }], undefined],
  ])('%s', async (_, ask, given, error) => {
    const received = fakeService(client.api, () => given);
    const { answer } = await settle(ask());
    // These methods resolve with an `error` field instead of rejecting. The single request shows
    // that an unfit 200 is not tried again.
    expect([answer?.error, received.length]).toEqual([error, 1]);
  });
});

describe('requests answered 401', () => {
  beforeEach(() => {
    client.auth.setShouldUseAuthHeader(true);
    client.auth.setAuthToken({ access_token: 'stale', refresh_token: 'once' });
  });

  /** The page goes by its own tokens alone. */
  const fakeWithoutCookies = (answer: Parameters<typeof fakeService>[1]) =>
    fakeService(client.api, (request, received) => {
      const { line, headers, body } = request;
      // A look without the Authorization header and a refresh without a token in its body can rest
      // only on cookies. Those get a 401 here; a guest's request is neither and goes on to the
      // test's own answer.
      const isForCookies = line === 'GET auth/token' ? !headers.Authorization : body?.grant_type === 'refresh_token';
      return isForCookies && !body?.refresh_token ? [401] : answer(request, received);
    });

  test('share one refresh and are each sent again once, with the new token and a new trace id', async () => {
    const received = fakeWithoutCookies(({ line, headers }) => {
      if (isTokenRequest(line)) return [200, { access_token: 'fresh', refresh_token: 'next' }];
      return isFresh(headers) ? [200] : [401];
    });
    const { answer } = await settle(Promise.all([1, 2, 3, 4, 5].map((id) => client.api.get(`spaces/${id}`))));

    // Five first tries and five replays make ten of the requests counted next. A refresh for each
    // 401 would bring many more.
    expect(answer?.map(({ status }) => status)).toEqual([200, 200, 200, 200, 200]);
    // Three of them for the token: the browser's cookies come first.
    expect(received).toHaveLength(13);
    // The last one, because an earlier refresh without a token in its body was already turned down
    // for want of cookies.
    const refresh = received.findLast(({ line }) => isTokenRequest(line));
    expect(refresh?.body).toMatchObject({ grant_type: 'refresh_token', refresh_token: 'once' });
    // The outdated access token must not go along with the request that replaces it.
    expect(refresh?.headers).not.toHaveProperty('Authorization');
    expect(new Set(received.map(({ headers }) => headers['x-tr-id'])).size).toBe(13);
  });

  // The columns are the answer to the refresh, the answer to a look at the token, and the steps
  // expected. A token that was already used means that another tab has renewed it, so a look comes
  // before a guest token is asked for; a plain refusal goes straight to the guest token.
  test.each<[string, FakeAnswer, FakeAnswer, string[]]>([
    ['a refused refresh leads to a guest token', [400], [200], ['refresh_token', 'client_credentials']],
    [
      'another tab was faster',
      [403, { error: 'token_already_used' }],
      [200, { aud: 'user' }],
      ['refresh_token', 'look'],
    ],
    [
      'another tab was faster, but its token is not here',
      [403, { error: 'token_already_used' }],
      [401],
      ['refresh_token', 'look', 'client_credentials'],
    ],
  ])('%s', async (_, refreshAnswer, lookAnswer, expected) => {
    let isAuthorized = false;
    const steps: unknown[] = [];
    fakeWithoutCookies(({ line, body }) => {
      if (!line.endsWith('auth/token')) return isAuthorized ? [200] : [401];
      // Only steps that got past the cookie check are noted. A look is a GET without a body, so it
      // has no grant type.
      steps.push(body?.grant_type ?? 'look');
      const answer = {
        refresh_token: refreshAnswer,
        client_credentials: [200, { access_token: 'fresh' }] as FakeAnswer,
      };
      const given = body ? answer[body.grant_type as keyof typeof answer] : lookAnswer;
      // The latest token step decides: once it ends in 200, the replay of the first request is let
      // in.
      isAuthorized = given[0] === 200;
      return given;
    });
    const { answer } = await settle(client.api.get('spaces'));
    expect(answer?.status).toBe(200);
    // Its token may come a little later.
    expect([...new Set(steps)]).toEqual(expected);
  });

  test('are refreshed also when the page that sent them is left', async () => {
    const steps: unknown[] = [];
    fakeWithoutCookies(({ line, headers, body }) => {
      if (!isTokenRequest(line)) return isFresh(headers) ? [200] : [401];
      // Noted before the cancelling below, which thus strikes while the refresh is being answered.
      steps.push(body?.grant_type);
      // The person opens another page meanwhile.
      client.cancelAllRequests();
      return [200, { access_token: 'fresh' }];
    });
    // The refresh is also asked for directly, at the same time as the get that leads to one. The
    // single step checked below shows that both share it, and that the cancelling ended the get
    // but not the refresh.
    const [{ failure }, { answer }] = await Promise.all([
      settle(client.api.get('spaces')),
      settle(client.auth.refreshAccessTokenWrapper()),
    ]);
    expect([failure?.code, answer]).toEqual(['ERR_CANCELED', expect.anything()]);
    expect(steps).toEqual(['refresh_token']);
    // The fake gives 200 only to the fresh token, so a later request has to carry it.
    expect((await settle(client.api.get('rooms'))).answer?.status).toBe(200);
  });

  test.each([
    ['by a request that outlives its page; when a blocker bars it, by an ordinary one', '', 1],
    ['in the desktop application by an ordinary request', 'Vortaxel/1.0.0 Electron/45.0.0', 0],
  ])('are refreshed %s', async (_, userAgent, timesBarred) => {
    client.auth.setAuthToken();
    const pair = { access_token: 'fresh' };
    // Ordinary requests go through this adapter and succeed, while those sent with `fetch` fail
    // below. Whichever way ends in the pair is thus known.
    client.api.defaults.adapter = async (config) => ({ status: 200, data: pair, statusText: '', headers: {}, config });
    // A browser reports a barred request with the same kind of error as a lost network: a
    // TypeError without any status.
    const bar = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
    vi.stubGlobal('navigator', { userAgent });
    const { answer } = await settle(client.auth.getAccessTokenByRefresh());
    expect(answer).toEqual(pair);
    // The `keepalive` flag is what lets a request outlive its page. In the desktop application
    // `fetch` is not called at all, so the expected list is empty.
    expect(bar.mock.calls.map(([request]) => (request as Request).keepalive)).toEqual(Array(timesBarred).fill(true));
  });

  // Neither outcome says anything about the token itself, so no guest token may be asked for: that
  // would turn a signed-in person into a guest over a passing fault. A refusal with 400 above does
  // lead there.
  test.each<FakeAnswer>([[503], 'network failure'])('keep their owner when the refresh ends in %j', async (answer) => {
    const steps: unknown[] = [];
    fakeWithoutCookies(({ line, body }) => {
      if (!isTokenRequest(line)) return [401];
      steps.push(body?.grant_type);
      return answer;
    });
    expect((await settle(client.api.get('spaces'))).failure).toBeDefined();
    // Compared as sets, since the refresh itself may be tried more than once.
    expect(new Set(steps)).toEqual(new Set(['refresh_token']));
  });

  test('reach the token handling after the retries, and the caller when the replay is refused too', async () => {
    const received = fakeWithoutCookies(({ line }, all) => {
      if (isTokenRequest(line)) return [200, { access_token: 'fresh' }];
      // The count includes the request being answered: the first one gets a 503 and is repeated,
      // the repeat gets a 401 and starts the refresh, and the replay gets a 401 again.
      return all.length === 1 ? [503] : [401];
    });
    const { failure } = await settle(client.api.get('spaces'));
    expect(failure.response.status).toBe(401);
    const lines = received.map(({ line }) => line).filter((line) => line !== 'GET auth/token');
    // The first POST rests on cookies and is refused, the second brings the refresh token. After
    // the replay nothing follows, so a second 401 starts no further round.
    expect(lines).toEqual(['GET spaces', 'GET spaces', 'POST auth/token', 'POST auth/token', 'GET spaces']);
  });

  test('that concern the token itself are the caller’s', async () => {
    const received = fakeService(client.api, () => [401]);
    await settle(client.auth.getAccessTokenInfo());
    // Looking at the token is itself a step in handling a 401. If its own 401 started that
    // handling, the two could call each other without end.
    expect(received).toHaveLength(1);
    expect(received[0]?.headers.Authorization).toBe('Bearer stale');
  });
});
