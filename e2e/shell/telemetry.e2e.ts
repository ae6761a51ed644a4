import type { Page } from 'playwright-core';
import type { RecordedRequest } from '../../service/http/steering.ts';
import { check, expect } from '../support/check.ts';

const path = '/bench/Telemetry';
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

interface Line {
  level: string;
  message: string;
  meta: { seq: number; clientTimestamp: string };
}
const linesOf = ({ body }: RecordedRequest) => (body as { logs: Line[] }).logs;

/** Opens the page as the one in two hundred that reports errors, with every console channel open. */
async function openReporting(open: (address: string) => Promise<Page & { log: string[] }>) {
  const page = await open('/bench');
  await page.addInitScript(() => {
    Math.random = () => 0;
    localStorage.setItem('debug', 'SPA:*');
  });
  await page.goto(path);
  return page;
}

check('many lines leave in steady, complete batches, and a lost one is not tried again', async ({ open, service }) => {
  const page = await openReporting(open);
  await press(page, 'Log 50');
  await expect.poll(() => service.requests('POST /v1/log/batch')).toHaveLength(1);
  await service.control('reset');

  await press(page, 'Log 120');
  await expect.poll(() => service.requests('POST /v1/log/batch'), { timeout: 6000 }).toHaveLength(3);
  const batches = await service.requests('POST /v1/log/batch');
  // The page's own first lines go along with the last.
  expect(batches.slice(0, 2).map((batch) => linesOf(batch).length)).toEqual([50, 50]);
  // Counted from the logging, not from the batch before: each takes its own time to be packed and to travel.
  const loggedAt = Date.parse(
    batches.flatMap(linesOf).find(({ message }) => message === 'Bench: Line')!.meta.clientTimestamp,
  );
  for (const [index, due] of [500, 1000, 4000].entries()) {
    expect(batches[index]!.at - loggedAt).toBeGreaterThanOrEqual(due);
  }
  expect(batches.every(({ headers }) => headers['content-encoding'] === 'gzip')).toBe(true);
  expect(batches.every(({ body }) => (body as { clientMeta: { clUId: string } }).clientMeta.clUId)).toBe(true);
  const numbers = batches.flatMap(linesOf).map(({ meta }) => meta.seq);
  expect(numbers).toEqual(numbers.map((_, index) => numbers[0]! + index));

  await service.control('reset');
  await service.answer({ path: '/v1/log/batch', status: 503 });
  await press(page, 'Warn');
  const failures = () => page.log.filter((line) => line.includes('Log request was not successful'));
  await expect.poll(failures, { timeout: 6000 }).toHaveLength(1);
  await press(page, 'Inform');
  await expect.poll(() => service.requests('POST /v1/log/batch'), { timeout: 6000 }).toHaveLength(2);
  const sent = (await service.requests('POST /v1/log/batch')).map((batch) =>
    linesOf(batch).map((line) => line.message),
  );
  expect(sent).toEqual([['Bench: Warning'], ['Bench: Line']]);
});

check('a refused sign-in reaches the log and the tracker without its secrets', async ({ open, service }) => {
  const page = await openReporting(open);
  await service.answer({ path: '/v1/auth/token', status: 500, body: { code: 'busy' }, times: 2 });
  await press(page, 'Fail to sign in');
  await expect.poll(() => service.requests('POST /api/1/item'), { timeout: 6000 }).toHaveLength(1);
  await expect.poll(() => service.requests('POST /v1/log/batch'), { timeout: 6000 }).toHaveLength(1);

  const reports = (await service.requests()).filter(({ path }) => /log|item|collect/.test(path));
  const everything = JSON.stringify([reports.map(({ body }) => body), page.log]);
  expect(everything).toContain('Auth: Failed to sign in');
  const asked = JSON.stringify((await service.requests()).filter(({ path }) => path === '/v1/auth/token'));
  for (const secret of ['pa55-word', process.env.VITE_CLIENT_SECRET!, 'acc3ss-token', 'Bearer']) {
    expect(asked).toContain(secret);
    expect(everything).not.toContain(secret);
  }
});

check('what goes wrong before the tracker and the collector are loaded reaches them', async ({ open, service }) => {
  const page = await open('/bench');
  await page.addInitScript(() => {
    Math.random = () => 0;
    // The page has sent for the tracker, which is still on its way.
    const listen = addEventListener;
    window.addEventListener = (...listening: Parameters<typeof listen>) => {
      listen(...listening);
      if (listening[0] !== 'unhandledrejection' || document.readyState === 'loading') return;
      window.addEventListener = listen;
      queueMicrotask(() => {
        reportError(new Error('Thrown early'));
        void Promise.reject('Rejected early');
      });
    };
  });
  await page.goto('/record/demo/s3cret');

  for (const receiver of ['POST /api/1/item', 'POST /collect']) {
    const told = async () => JSON.stringify((await service.requests(receiver)).map(({ body }) => body));
    for (const text of ['Thrown early', 'Rejected early']) await expect.poll(told, { timeout: 25_000 }).toContain(text);
    expect(await told()).not.toContain('s3cret');
  }
});

check('the page starts without the flag service and follows it once it is back', async ({ open, service }) => {
  for (const flagPath of ['/api/features/*', '/sub/*'])
    await service.answer({ path: flagPath, dropped: true, times: 100 });
  const page = await openReporting(open);
  const warnings = () => page.log.filter((line) => line.includes('Growthbook: failed to init after 5 seconds'));
  await page.getByText('debug', { exact: true }).waitFor();
  expect(await page.getByTestId('onboarding').textContent()).toBe('off');
  await expect.poll(warnings, { timeout: 7000 }).toHaveLength(1);

  await service.control('reset');
  await service.control('flags', { logLevel: 'warn', afterRegistrationOnboarding: true });
  await page.getByText('warn', { exact: true }).waitFor({ timeout: 20_000 });
  expect(await page.getByTestId('onboarding').textContent()).toBe('on');
  for (const line of ['Warn', 'Inform', 'Warn']) await press(page, line);
  const lines = async () => (await service.requests('POST /v1/log/batch')).flatMap(linesOf).slice(-2);
  await expect
    .poll(async () => (await lines()).map(({ message }) => message), { timeout: 6000 })
    .toEqual(['Bench: Warning', 'Bench: Warning']);
  const [first, second] = await lines();
  expect(second!.meta.seq - first!.meta.seq).toBe(2);
  expect(warnings()).toHaveLength(1);
});

check('the collector hears of errors that nobody ignores and of waits that nobody ends', async ({ open, service }) => {
  await service.control('flags', { ignoreErrorsFaro: { errors: [' Script error '] } });
  const page = await open('/bench');
  await page.clock.install();
  await page.goto(`${path}?accessToken=t0ken`);
  await page.waitForLoadState('networkidle');
  for (const name of ['Throw', 'Throw more', 'Measure']) await press(page, name);
  await page.clock.runFor(45_000);

  // While the clock runs ahead, the collector's kit takes slow answers for lost ones and sends the same again.
  const collected = async () => {
    const requests = await service.requests('POST /collect');
    return [...new Map(requests.map(({ headers, body }) => [headers['idempotency-key'], body as Collected])).values()];
  };
  const events = async () => (await collected()).flatMap((body) => body.events ?? []);
  await expect.poll(async () => (await events()).filter(({ name }) => name === 'measurement_timeout')).toHaveLength(1);
  const errors = (await collected()).flatMap(({ exceptions = [] }) => exceptions);
  expect(errors.map(({ value }) => value)).toEqual(['Script error in a frame']);
  expect(errors[0]!.context).toMatchObject({ errorName: 'TypeError', kind: 'unhandledError', errorSource: 'IFrame' });
  expect(JSON.stringify(await collected())).not.toContain('t0ken');
});

interface Collected {
  events?: { name: string }[];
  exceptions?: { value: string; context: object }[];
}
