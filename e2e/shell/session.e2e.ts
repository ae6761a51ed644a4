import type { Page } from 'playwright-core';
import { check, expect } from '../support/check.ts';
import type { RecordedRequest } from '../../service/http/steering.ts';

const token = '/v1/auth/token';

/** "GET" or the grant of each token request, in order. */
const steps = (requests: RecordedRequest[]) =>
  requests.map(({ method, body }) => (method === 'POST' ? (body as { grant_type: string }).grant_type : method));

const path = '/bench/Session';

/** Warnings and errors alone are printed unless somebody asks for more. */
const printEveryLine = (page: Page) => page.addInitScript(() => localStorage.setItem('debug', '*'));

check('a first visit ends with a guest token, and a reload goes on with it', async ({ open, service }) => {
  const page = await open(path);
  await page.getByText(/^guest/).waitFor();
  const requests = (await service.requests()).filter((request) => request.path === token);
  expect(steps(requests)).toEqual(['GET', 'refresh_token', 'GET', 'client_credentials']);
  expect(requests[2]!.at - requests[1]!.at).toBeGreaterThanOrEqual(59);

  const session = await page.getByTestId('session').textContent();
  await page.reload();
  await page.getByText(session!).waitFor();
  expect(steps((await service.requests()).filter((request) => request.path === token)).slice(4)).toEqual(['GET']);
});

check('five requests refused together share one refresh and all succeed', async ({ open, service }) => {
  const page = await open(path);
  await page.getByText(/^guest/).waitFor();
  await service.control('reset');
  await service.answer({ path: '/v1/health', status: 401, times: 5 });
  // Long enough for all five to be refused meanwhile.
  await service.answer({ path: token, method: 'POST', delayMs: 300 });

  await page.getByText('Read five times').click();
  await page.getByText('5 of 5 succeeded').waitFor();
  expect(steps(await service.requests(`POST ${token}`))).toEqual(['refresh_token']);
  expect(await service.requests('GET /v1/health')).toHaveLength(10);
});

check('of two tabs that refresh at once the slower one goes on as the same person', async ({ open, service }) => {
  const first = await open(path);
  await first.getByText(/^guest/).waitFor();
  const session = await first.getByTestId('session').textContent();
  const second = await open(path, { sameAs: first });
  await second.getByText(session!).waitFor();

  await service.control('reset');
  await service.answer({ path: '/v1/health', status: 401, times: 2 });
  // Both refreshes leave with the same cookie before either is answered.
  await service.answer({ path: token, method: 'POST', delayMs: 300, times: 2 });
  const refusals: unknown[] = [];
  for (const page of [first, second]) {
    page.on('response', async (response) => {
      if (response.status() === 403) refusals.push(await response.json());
    });
  }

  await Promise.all([first, second].map((page) => page.getByText('Read', { exact: true }).click()));
  await Promise.all([first, second].map((page) => page.getByText('1 of 1 succeeded').waitFor()));
  expect(refusals).toEqual([{ error: 'token_already_used' }]);
  expect(steps(await service.requests(`POST ${token}`))).toEqual(['refresh_token', 'refresh_token']);
  await second.reload();
  await second.getByText(session!).waitFor();
});

check(
  'a frame with tokens in its address sends them in a header, but not to the token endpoint',
  async ({ open, service }) => {
    const { access_token, refresh_token } = service.hosted.tokens.open('user', 'framed-person');
    // Any page of another's, without a session of its own.
    const page = await open('/v1/health');
    await printEveryLine(page);
    await page.evaluate((address) => {
      const frame = document.createElement('iframe');
      frame.src = address;
      document.body.append(frame);
    }, `${path}?accessToken=${access_token}&refreshToken=${refresh_token}`);

    const frame = page.frameLocator('iframe');
    await frame.getByText('user framed-person').waitFor();
    await frame.getByText('Read', { exact: true }).click();
    await frame.getByText('1 of 1 succeeded').waitFor();

    expect((await service.requests('GET /v1/health')).at(-1)!.headers.authorization).toMatch(/^Bearer /);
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

check('signing in: right, wrong and with a cancelled captcha', async ({ open, service }) => {
  const { email, password } = service.owner;
  const page = await open('/v1/health');
  await printEveryLine(page);
  await page.goto(path);
  await page.getByText(/^guest/).waitFor();
  const signIn = async (secret: string, captcha: string) => {
    await service.control('reset');
    await page.getByLabel('E-mail').fill(email);
    await page.getByLabel('Password').fill(secret);
    await page.getByLabel('Captcha').fill(captcha);
    await page.getByText('Sign in', { exact: true }).click();
  };

  await signIn('Wr0ng-Secret', 'c4ptcha-token');
  await page.getByText('not signed in: invalid_grant').waitFor();
  await signIn(password, '');
  await page.getByText('not signed in: no error').waitFor();
  expect(await service.requests()).toEqual([]);
  await signIn(password, 'c4ptcha-token');
  await page.getByText('signed in', { exact: true }).waitFor();
  expect(await page.getByTestId('session').textContent()).toMatch(/^user /);

  const cookies = (await page.context().cookies()).map(({ value }) => value);
  expectNoSecrets(page.log, [password, 'Wr0ng-Secret', 'c4ptcha-token', ...cookies]);
});

check(
  'with the service down reading is tried six times, writing once, and the page says so',
  async ({ open, service }) => {
    const page = await open(path);
    await page.getByText(/^guest/).waitFor();
    await service.answer({ path: '/v1/health', method: 'GET', status: 503, times: 6 });
    await service.answer({ path: '/v1/health', method: 'POST', status: 502 });

    await page.getByText('Read', { exact: true }).click();
    await page.getByText('0 of 1 succeeded').waitFor();
    expect(await service.requests('GET /v1/health')).toHaveLength(6);
    await page.getByText('Write').click();
    await page.getByText('0 of 1 succeeded').waitFor();
    expect(await service.requests('POST /v1/health')).toHaveLength(1);

    await service.answer({ path: token, status: 502, times: 100 });
    await page.context().clearCookies();
    await page.reload();
    await expect.poll(() => page.getByTestId('app-error').textContent(), { timeout: 10_000 }).toContain('auth_error');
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
