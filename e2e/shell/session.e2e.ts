import type { Page, Route } from 'playwright-core';
import type { RecordedRequest } from '../../service/http/steering.ts';
import { becomeOwner } from '../support/person.ts';
import { check, expect, join, waitForCall } from '../support/visitor.ts';

const token = '/v1/auth/token';

/** "GET" or the grant of each token request, in order. */
const steps = (requests: RecordedRequest[]) =>
  requests.map(({ method, body }) => (method === 'POST' ? (body as { grant_type: string }).grant_type : method));

const room = '/room/demo';
const form = (page: Pick<Page, 'locator'>) => page.locator('#join-icon-button');

/** Whom the service takes the page for. */
const personOf = (page: Page) =>
  page.evaluate(async (path) => ((await (await fetch(path)).json()) as { ownerId: string }).ownerId, token);

/** Warnings and errors alone are printed unless somebody asks for more. */
const printEveryLine = (page: Page) => page.addInitScript(() => localStorage.setItem('debug', '*'));

check('a first visit ends with a guest token, and a reload goes on with it', async ({ open, service }) => {
  const page = await open(room);
  await form(page).waitFor();
  const requests = (await service.requests()).filter((request) => request.path === token);
  expect(steps(requests)).toEqual(['GET', 'refresh_token', 'GET', 'client_credentials']);
  expect(requests[2]!.at - requests[1]!.at).toBeGreaterThanOrEqual(59);

  await page.reload();
  await form(page).waitFor();
  expect(steps((await service.requests()).filter((request) => request.path === token)).slice(4)).toEqual(['GET']);
});

check('requests that are refused together share one refresh and all succeed', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  const [spaceId] = service.hosted.spaces.keys();
  // The rooms, their number and the people of the space, which the page asks for at once.
  await service.answer({ path: '/v1/spaces/:spaceId/*', status: 401, times: 3 });
  // Long enough for all of them to be refused meanwhile.
  await service.answer({ path: token, method: 'POST', delayMs: 2000 });

  await page.goto(`/space/${spaceId}`);
  await page.getByText('Demo', { exact: true }).first().waitFor();
  expect(steps(await service.requests(`POST ${token}`))).toEqual(['refresh_token']);
  const asked = (await service.requests(`GET /v1/spaces/${spaceId}/`)).map((request) => request.path);
  expect(asked.filter((path, index) => asked.indexOf(path) !== index)).toHaveLength(3);
});

check('of two tabs that refresh at once the slower one goes on as the same person', async ({ open, service }) => {
  const first = await open(room);
  await form(first).waitFor();
  const person = await personOf(first);
  const second = await open('/room/stage', { sameAs: first });
  await form(second).waitFor();

  await service.control('reset');
  await service.answer({ path: '/v1/calls/join-credentials', status: 401, times: 2 });
  // Both refreshes leave with the same cookie before either is answered.
  await service.answer({ path: token, method: 'POST', delayMs: 300, times: 2 });
  const refreshes: Route[] = [];
  await first.context().route(`**${token}`, async (route) => {
    if (route.request().method() !== 'POST') return route.continue();
    refreshes.push(route);
    if (refreshes.length === 2) await Promise.all(refreshes.map((refresh) => refresh.continue()));
  });
  const refusals: unknown[] = [];
  for (const page of [first, second]) {
    page.on('response', async (response) => {
      if (response.status() === 403) refusals.push(await response.json());
    });
  }

  await Promise.all([first, second].map((page) => join(page, 'Anna')));
  await Promise.all([first, second].map(waitForCall));
  expect(refusals).toEqual([{ error: 'token_already_used' }]);
  expect(steps(await service.requests(`POST ${token}`))).toEqual(['refresh_token', 'refresh_token']);
  expect(await personOf(second)).toBe(person);
});

check(
  'a frame with tokens in its address sends them in a header, but not to the token endpoint',
  async ({ open, service }) => {
    const { id } = service.hosted.userByEmail(service.owner.email)!;
    const { access_token, refresh_token } = service.hosted.tokens.open('user', id);
    // Any page of another's, without a session of its own.
    const page = await open('/v1/health');
    await printEveryLine(page);
    await page.evaluate((address) => {
      const frame = document.createElement('iframe');
      frame.src = address;
      document.body.append(frame);
    }, `${room}?accessToken=${access_token}&refreshToken=${refresh_token}`);

    await form(page.frameLocator('iframe')).waitFor();
    const [profile] = await service.requests('GET /v1/users/me');
    expect(profile!.headers.authorization).toMatch(/^Bearer /);
    const refreshes = await service.requests(`POST ${token}`);
    expect(refreshes.map(({ headers, body }) => [headers.authorization, body])).toEqual([
      [undefined, expect.objectContaining({ grant_type: 'refresh_token', refresh_token })],
    ]);
    expectNoSecrets(page.log, [access_token, refresh_token]);
  },
);

check('what a page reports of itself holds none of the tokens in its address', async ({ open, service }) => {
  const { access_token, refresh_token } = service.hosted.tokens.open('guest', 'invited-person');
  const page = await open(`/room/demo?accessToken=${access_token}&refreshToken=${refresh_token}`);
  await page.locator('#join-icon-button').waitFor();
  await page.addScriptTag({ content: 'throw new Error("from a script without a file")' });

  const reports = async () => {
    const sent = (await service.requests('POST')).filter((request) => request.path !== token);
    return sent.map(({ body }) => JSON.stringify(body));
  };
  for (const line of ['from a script without a file', 'Refresh token exchanged to a new token pair']) {
    await expect.poll(async () => (await reports()).join(), { timeout: 15_000 }).toContain(line);
  }
  expectNoSecrets(await reports(), [access_token, refresh_token]);
});

check(
  'with the service down reading is tried six times, writing once, and the page says so',
  async ({ open, service }) => {
    const page = await open(room);
    await form(page).waitFor();
    await service.control('reset');
    await service.answer({ path: '/v1/calls/join-credentials', status: 502 });
    await join(page, 'Anna');
    await page.getByText('Connection error, please try again').waitFor();
    expect(await service.requests('POST /v1/calls/join-credentials')).toHaveLength(1);

    await service.control('reset');
    await service.answer({ path: '/v1/spaces/room-join-data/demo', status: 503, times: 6 });
    await page.reload();
    await page.getByText('Refresh page').waitFor();
    expect(await service.requests('GET /v1/spaces/room-join-data/demo')).toHaveLength(6);

    await service.answer({ path: token, status: 502, times: 100 });
    await page.context().clearCookies();
    await page.reload();
    await page.getByText('Authentication error').waitFor();
    expectNoSecrets(page.log);
  },
);

/** What was logged in full holds none of these, nor the build's client secret. */
function expectNoSecrets(log: string[], secrets: string[] = []) {
  expect(log.join()).toContain('token');
  for (const secret of [process.env.VITE_CLIENT_SECRET!, ...secrets]) {
    expect(log.filter((line) => line.includes(secret))).toEqual([]);
  }
}
