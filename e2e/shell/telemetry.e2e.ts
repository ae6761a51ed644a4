/*
 * Follows what the client tells about itself to three receivers: log batches at '/v1/log/batch',
 * the tracker at '/api/1/item' and the collector at '/collect'. The checks provoke errors,
 * refusals or outages and then read the requests that the service recorded, mostly by polling,
 * because reports leave with a delay. Scripted answers must be set before the action that is to
 * meet them, and `report` must be applied before the navigation it is meant for. Several checks
 * also search everything sent for secrets that were planted in addresses, forms or errors.
 */
import type { Page } from 'playwright-core';
import type { RecordedRequest } from '../../service/http/steering.ts';
import { fillSignUp } from '../support/person.ts';
import { check, expect, join, waitForCall } from '../support/visitor.ts';

/**
 * Names only the fields that the checks read; recorded bodies are cast to it, not validated.
 */
interface Line {
  level: string;
  message: string;
  meta: { seq: number };
}
const linesOf = ({ body }: RecordedRequest) => (body as { logs: Line[] }).logs;

/** Makes the page the one in two hundred that reports errors, with every console channel open. */
const report = (page: Page) =>
  page.addInitScript(() => {
    // Both settings must be there before the page's scripts read them. On a page that is already
    // loaded they take effect with the next navigation.
    Math.random = () => 0;
    localStorage.setItem('debug', 'SPA:*');
  });

check('the lines of a call leave in whole batches, and a lost one is not tried again', async ({ visit, service }) => {
  const page = await visit({ prepare: report });
  const batches = () => service.requests('POST /v1/log/batch');
  // Set before joining, so that an early batch runs into it.
  await service.answer({ path: '/v1/log/batch', status: 503 });
  await join(page, 'Anna');
  await waitForCall(page);
  const failures = () => page.log.filter((line) => line.includes('Log request was not successful'));
  // Waiting for the failure here keeps it apart from the crowd that follows.
  await expect.poll(failures).toHaveLength(1);
  // Everybody who comes is worth a line.
  await service.control('addSimulatedPeople', { channelId: service.hosted.roomByAlias('demo')!.id, count: 120 });
  // With no batches yet, Math.max gives -Infinity, so the poll just tries again.
  const largest = async () => Math.max(...(await batches()).map((batch) => linesOf(batch).length));
  // 120 arrivals give more lines than one batch takes, so at least one must be filled to its limit
  // of 50.
  await expect.poll(largest).toBe(50);
  // Gives the remaining lines time to leave before the batches are judged.
  await page.waitForTimeout(4000);

  const sent = await batches();
  expect(sent.every(({ headers }) => headers['content-encoding'] === 'gzip')).toBe(true);
  expect(sent.every(({ body }) => (body as { clientMeta: { clUId: string } }).clientMeta.clUId)).toBe(true);
  expect(await largest()).toBe(50);
  // Two batches at once may overtake each other.
  const inOrder = sent.map(linesOf).toSorted(([a], [b]) => a!.meta.seq - b!.meta.seq);
  // Only whole batches were sorted, so lines out of order within one still show up here.
  const numbers = inOrder.flat().map(({ meta }) => meta.seq);
  // Numbers may start anywhere but must then rise by one: 7, 8, 9 passes, while 7, 9 means a lost
  // line and 7, 7, 8 a line sent twice.
  expect(numbers).toEqual(numbers.map((_, index) => numbers[0]! + index));
  expect(failures()).toHaveLength(1);
});

check('a refused sign-in reaches the log and the tracker without its secrets', async ({ open, service }) => {
  const guest = service.hosted.tokens.open('guest', 'invited-person');
  const page = await open('/v1/health');
  // The page is already open, so this works from the goto below onwards.
  await report(page);
  // With tokens in its address the page sends them in a header.
  await page.goto(`/auth/signup?accessToken=${guest.access_token}&refreshToken=${guest.refresh_token}`);
  // The form sends a captcha token, so it must not be submitted before the captcha script is
  // there.
  await page.waitForFunction(() => 'grecaptcha' in window);
  await fillSignUp(page, 'nina@mail.example', 'pa55-word');
  // Sets up one refusal and presses the button. The order of the two calls matters: creating the
  // user is refused first, and on the next press that step gets through, so the refusal of the
  // token can be reached.
  const refuse = async (path: string) => {
    await service.answer({ path, method: 'POST', status: 500, body: { code: 'busy' } });
    await page.getByTestId('register').click();
  };
  // Puts the bodies of all reports into one string, so a secret is found at whatever depth it
  // sits.
  const told = async () => {
    const reports = (await service.requests()).filter(({ path }) => /log|item|collect/.test(path));
    return JSON.stringify(reports.map(({ body }) => body));
  };
  await refuse('/v1/users');
  await expect.poll(told).toContain('SignUp: Failed to create user');
  await refuse('/v1/auth/token');
  await expect.poll(told).toContain('Auth: Failed to sign in user');
  // One item for each refusal; waiting for both makes the search below cover them.
  await expect.poll(() => service.requests('POST /api/1/item')).toHaveLength(2);

  const asked = (await service.requests()).filter(({ path }) => /^\/v1\/(auth\/token|users)$/.test(path));
  const captcha = (asked.at(-1)!.body as { captchaToken: string }).captchaToken;
  const everything = [await told(), ...page.log].join();
  // Each secret must first be found in the requests that rightly carry it. Otherwise a misspelt or
  // unused value would be missing from the reports too, and the check would prove nothing.
  for (const secret of ['pa55-word', captcha, process.env.VITE_CLIENT_SECRET!, 'Bearer']) {
    expect(JSON.stringify(asked)).toContain(secret);
    expect(everything).not.toContain(secret);
  }
});

check('what goes wrong before the tracker and the collector are loaded reaches them', async ({ open, service }) => {
  const page = await open('/v1/health');
  await page.addInitScript(() => {
    Math.random = () => 0;
    // The page has sent for the tracker, which is still on its way.
    const listen = addEventListener;
    // Waits for the first 'unhandledrejection' listener added after the document has been parsed,
    // then puts the original function back, so the errors are raised once. The microtask delays
    // them until the code that is adding the listener has finished its current run.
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

  // Both receivers must get both errors, and neither may get the secret from the page's address.
  for (const receiver of ['POST /api/1/item', 'POST /collect']) {
    const told = async () => JSON.stringify((await service.requests(receiver)).map(({ body }) => body));
    for (const text of ['Thrown early', 'Rejected early'])
      await expect.poll(told, { timeout: 25_000, message: receiver }).toContain(text);
    expect(await told()).not.toContain('s3cret');
  }
});

check('the page starts without the flag service and follows it once it is back', async ({ visit, service }) => {
  // The high count keeps the flag service away for repeated attempts too, until the reset below.
  for (const flagPath of ['/api/features/*', '/sub/*'])
    await service.answer({ path: flagPath, dropped: true, times: 100 });
  const page = await visit({ prepare: report });
  const warnings = () => page.log.filter((line) => line.includes('Growthbook: failed to init after 5 seconds'));
  await page.getByTestId('join').waitFor();
  await expect.poll(warnings).toHaveLength(1);
  const levels = async () => {
    const lines = (await service.requests('POST /v1/log/batch')).flatMap(linesOf);
    return new Set(lines.map(({ level }) => level));
  };
  // Shows that debug lines do leave without flags; otherwise their absence at the end would mean
  // nothing.
  expect(await levels()).toContain('debug');

  await service.control('reset');
  await service.control('flags', { logLevel: 'error' });
  // A request here shows that the page has found its way back to the flag service by itself,
  // without a reload.
  await expect.poll(() => service.requests('GET /sub/'), { timeout: 30_000 }).not.toHaveLength(0);
  // What was logged before is on its way for up to three seconds.
  await page.waitForTimeout(4000);
  // Lines recorded so far include debug ones, so they must be cleared before `levels` can come
  // down to errors alone.
  await service.control('reset');
  await service.answer({ path: '/v1/calls/join-credentials', status: 502 });
  await join(page, 'Anna');
  await page.getByText('Connection error, please try again').waitFor();
  // An empty set does not match either, so this waits until the failed join has really been
  // logged.
  await expect.poll(levels).toEqual(new Set(['error']));
  expect(warnings()).toHaveLength(1);
});

check('the collector hears of errors that nobody ignores and of waits that nobody ends', async ({ open, service }) => {
  // The entry has spaces around it and still has to cover 'Script error', but not the longer
  // 'Script error in a frame'.
  await service.control('flags', { ignoreErrorsFaro: { errors: [' Script error '] } });
  const page = await open('/v1/health');
  // Installed before the room is loaded, so that the page's timers run on this clock and can be
  // moved on below.
  await page.clock.install();
  await page.goto('/room/demo?accessToken=t0ken');
  await page.getByTestId('join').waitFor();
  await service.answer({ path: '/v1/calls/join-credentials', status: 502 });
  await join(page, 'Anna');
  await page.getByText('Connection error, please try again').waitFor();
  await page.evaluate(() => {
    reportError(new Error('Script error'));
    // The cause carries the same token as the address, so neither path may bring it to the
    // collector.
    reportError(new TypeError('Script error in a frame', { cause: { originalError: 't0ken' } }));
  });
  // Moves the page 45 seconds on without waiting that long, enough for the unfinished waits to be
  // reported.
  await page.clock.runFor(45_000);

  // While the clock runs ahead, the collector's kit takes slow answers for lost ones and sends the same again.
  const collected = async () => {
    const requests = await service.requests('POST /collect');
    // A Map keeps one body for each key, so requests with keys a, b, a count as two.
    return [...new Map(requests.map(({ headers, body }) => [headers['idempotency-key'], body as Collected])).values()];
  };
  const waits = async () => {
    const events = (await collected()).flatMap((body) => body.events ?? []);
    // Other events turn into empty lists, which flatMap drops.
    return events.flatMap(({ name, attributes }) => (name === 'measurement_timeout' ? [attributes?.id] : []));
  };
  await expect.poll(waits).toEqual(['room-load', 'room-join-call']);
  const errors = (await collected()).flatMap(({ exceptions = [] }) => exceptions);
  expect(errors.map(({ value }) => value)).toEqual(['Script error in a frame']);
  expect(errors[0]!.context).toMatchObject({ errorName: 'TypeError', kind: 'unhandledError', errorSource: 'IFrame' });
  expect(JSON.stringify(await collected())).not.toContain('t0ken');
});

/**
 * A request may carry only one of the two lists, so readers must provide for either being absent.
 */
interface Collected {
  events?: { name: string; attributes?: Record<string, string> }[];
  exceptions?: { value: string; context: object }[];
}
