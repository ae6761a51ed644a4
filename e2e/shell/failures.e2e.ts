import { check, expect } from '../check.ts';
import { becomeOwner } from './person.ts';

const thanks = '**/assets/ThanksPage-*.js';

check('a part that fails to draw leaves a way on', async ({ open }) => {
  const page = await open('/error?x=1');
  await page.getByText('Open support form').waitFor();
  const reload = page.waitForRequest((request) => request.isNavigationRequest());
  await page.getByText('Refresh page').click();
  expect((await reload).url()).toBe(page.url());
  expect(page.url()).toMatch(/\/error\?x=1$/);
});

check('a page whose chunk fails twice opens with the third try', async ({ open }) => {
  const page = await open('/allow');
  const requests: number[] = [];
  await page.route(thanks, (route) => {
    requests.push(Date.now());
    // Long enough for the first try, which also announces the chunk, and for the second one a second later.
    return Date.now() - requests[0]! < 1500 ? route.abort() : route.continue();
  });
  await page.goto('/thanks/demo');
  await page.getByText('Repeat call').waitFor();
  const waited = requests.at(-1)! - requests[0]!;
  expect(waited).toBeGreaterThanOrEqual(1990);
  expect(waited).toBeLessThan(3500);
});

check('a page whose chunk never comes reloads once, then says so', async ({ open }) => {
  const page = await open('/allow');
  let loads = 0;
  page.on('load', () => (loads += 1));
  await page.route(thanks, (route) => route.abort());
  await page.goto('/thanks/demo');
  await page.getByText('Refresh page').waitFor();
  expect(loads).toBe(2);
  expect(page.log.filter((line) => /Asset: Failed to load chunk\(.*ThanksPage.*\)/.test(line))).toHaveLength(1);
});

check('a page whose styles fail once still gets them', async ({ open }) => {
  const page = await open('/allow');
  let tries = 0;
  await page.route('**/assets/{PageLayout,PlaceholderPage,ThanksPage}-*.css', (route) => {
    tries += 1;
    return tries === 1 ? route.abort() : route.continue();
  });
  await page.goto('/thanks/demo');
  await page.getByText('Repeat call').waitFor();
  const missing = await page.evaluate(() => {
    const asked = performance.getEntriesByType('resource').map(({ name }) => name);
    const there = [...document.styleSheets].map(({ href }) => href);
    return asked.filter((name) => name.endsWith('.css') && !there.includes(name));
  });
  expect(tries).toBeGreaterThan(1);
  expect(missing).toEqual([]);
});

check(
  'a stylesheet that is missing at the start is reported once, a clean start not at all',
  async ({ open, service }) => {
    const reports = async () => (await service.requests('POST /v1/log')).filter(({ path }) => path === '/v1/log');
    const page = await open('/allow');
    await page.getByTestId('close').waitFor();
    expect(await reports()).toEqual([]);

    await page.route('**/assets/index-*.css', (route) => route.fulfill({ status: 404 }));
    await page.goto('/allow?accessToken=secret');
    await expect.poll(reports).toHaveLength(1);
    expect((await reports())[0]!.body).toEqual({
      level: 'warn',
      message: 'Bootstrap: failed to load resource',
      meta: expect.objectContaining({ case: 'bootstrap.resource_load_error', tagName: 'LINK', isCrossOrigin: false }),
    });
  },
);

check('a silent flag service and failing plans keep nobody out', async ({ open, service }) => {
  await service.answer({ path: '/api/features/:key', delayMs: 20_000, times: 100 });
  await service.answer({ path: '/v1/plans/current', status: 500, times: 100 });
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto('/');
  await page.locator('#basic-user-menu').waitFor();

  const [spaceId] = service.hosted.spaces.keys();
  await page.goto(`/space/${spaceId}`);
  await page.getByRole('heading', { name: 'First space' }).waitFor();
  await expect.poll(() => service.requests('GET /v1/plans/current')).not.toHaveLength(0);
  expect(await page.locator('#integration-icon-button').count()).toBe(0);
});

check('a failing profile does not keep the first page waiting', async ({ open, service }) => {
  await service.answer({ path: '/v1/users/me', status: 500, times: 100 });
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto('/');
  await page.locator('#basic-user-menu').waitFor();
});
