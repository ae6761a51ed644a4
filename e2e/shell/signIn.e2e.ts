/*
 * Drives a browser through signing in, signing out and the redirects around them, against a
 * service whose answers can be scripted and whose requests can be read back. Checks that need
 * somebody signed in first open '/v1/health', call becomeOwner or becomeUser there, and only then
 * go to the address they are about. The result is read mainly from the address at which the page
 * comes to rest, and where that is not enough, from recorded requests, the page log or the
 * history. The last check uses no browser and asks the service directly.
 */
import { check, expect } from '../support/check.ts';
import { becomeOwner, becomeUser, submitSignIn } from '../support/person.ts';

const wayBack = '/space/42/playbacks?theme=dark';

check('a guest signs in on the service page and comes back to where they wanted to go', async ({ open, service }) => {
  const page = await open(wayBack);
  // The way back is encoded as a whole, so its '?theme=dark' travels as '%3Ftheme%3Ddark' inside
  // `to` and does not become a parameter of the sign-in page.
  await page.waitForURL(`/auth/signin?to=${encodeURIComponent(wayBack)}`);
  await page.getByTestId('sign-in').click();
  await submitSignIn(page, { ...service.owner, password: 'wrong' });
  await page.getByRole('alert').waitFor();
  // Only the password is typed again, so the form must have kept the e-mail from the failed try.
  await page.getByLabel('Password').fill(service.owner.password);
  await page.getByRole('button').click();

  await page.waitForURL(wayBack);
  // Other grants posted to the same path are left out. One exchange is expected for the whole
  // sign-in, the wrong password included.
  const exchanges = (await service.requests('POST /v1/auth/token')).filter(
    ({ body }) => (body as { grant_type: string }).grant_type === 'authorization_code',
  );
  expect(exchanges).toHaveLength(1);
  const { code } = exchanges[0]!.body as { code: string };
  // Comparing the matching lines with an empty list, not just counting them, makes a failure print
  // the lines that gave the code away.
  expect(page.log.filter((line) => line.includes(code))).toEqual([]);
  // Logging out forgets them, be it at the second try.
  await service.answer({ method: 'DELETE', path: '/v1/auth/token', status: 500 });
  // The first DELETE meets the 500 set above, so the page has to stay and offer another try. The
  // second try must still know `to`, which comes out encoded as '%2Fplans'.
  await page.goto('/auth/logout?to=/plans');
  await page.getByText('Failed to log out, you are still signed in').waitFor();
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.waitForURL('/auth/signin?to=%2Fplans');
  // Seeing the button proves that the session is gone, because somebody still signed in would be
  // sent on to '/plans'.
  await page.getByTestId('sign-in').waitFor();
});

/**
 * Replaces the settings for checks declared through `inMobileApp` only; those declared with
 * `check` keep theirs.
 */
const inMobileApp = check.extend('settings', () => ({ inMobileAppHost: 'localhost' }));

inMobileApp('people sign in on pages in the mobile application, too', async ({ open, service }) => {
  const page = await open('/auth/signin?to=/plans&code=of-the-application');
  await page.getByTestId('sign-in').waitFor();
  // This `code` belongs to the application, so the page must leave it in the address and not try
  // to exchange it. Waiting for the button first gives the page time to do wrong.
  expect(page.url()).toContain('code=of-the-application');
  await page.getByTestId('sign-in').click();
  await submitSignIn(page, service.owner);
  await page.waitForURL('/plans');
});

check('"Back" leads to where people came from, past the page that was not for them', async ({ open, service }) => {
  const ivan = service.hosted.addUser({ email: 'ivan@a.example', username: 'Ivan', password: 'pa55-word' });
  const page = await open('/v1/health');
  // The guest's row has to come first: from the second row on the browser is signed in as Ivan,
  // and nothing here signs him out.
  for (const [address, end, email] of [
    [wayBack, '/auth/signin?*'],
    ['/room/demo/statistics', '/', ivan.email],
    ['/space/42/mobile-profile', '/', ivan.email],
  ] as const) {
    if (email) await becomeUser(page, service, email);
    // The query tells this history entry from the plain '/v1/health' opened at the start. If a
    // redirect added an entry instead of replacing one, going back once would end on the forbidden
    // address and not here.
    await page.goto('/v1/health?before');
    await page.goto(address);
    await page.waitForURL(end);
    await page.goBack();
    // A soft expectation lets the remaining rows run after one has failed.
    expect.soft(page.url()).toContain('/v1/health?before');
  }
});

check('whoever is signed in goes on from the sign-in page, to our own sites only', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  // Parameters next to `to` move over to the target: '/space/1' with x=2 becomes '/space/1?x=2'. A
  // foreign target is replaced by '/', yet x=2 stays. '//elsewhere.example' has a row of its own
  // because it starts with a slash like a local path, while browsers read it as another host.
  for (const [address, end] of [
    ['/auth/signin?to=/space/1&x=2', '/space/1?x=2'],
    ['/auth/signin?to=https://elsewhere.example/page&x=2', '/?x=2'],
    ['/auth/signin?to=//elsewhere.example', '/'],
    ['/auth/signin?to=javascript:alert(1)', '/'],
  ] as const) {
    await page.goto(address);
    await page.waitForURL(end);
  }
});

check('an application that asks for a sign-in gets it once, without going in circles', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  let loads = 0;
  // Attached after becomeOwner, so loads during the sign-in are not counted.
  page.on('load', () => (loads += 1));
  await page.goto('/auth/signin?redirect_uri=vortaxel://auth/signin');
  await page.waitForURL('/auth/browser-success?redirect_uri=vortaxel%3A%2F%2Fauth%2Fsignin');
  // The address alone cannot show a circle, since each round would pass through it again. The
  // extra second lets further loads happen; two are allowed, one for the sign-in page and one for
  // the page it leads to.
  await page.waitForTimeout(1000);
  expect(loads).toBeLessThanOrEqual(2);
});

check('browsers keep the e-mail as the login, and offer it nowhere as a name', async ({ open }) => {
  const page = await open('/auth/signup');
  const logins = page.locator('[autocomplete=username]');
  // evaluateAll and count take the page as it is and do not wait, so the form must be there before
  // either is called.
  await page.getByTestId('username').waitFor();
  expect(await logins.evaluateAll((fields) => fields.map(({ id }) => id))).toEqual(['email-input']);
  await page.goto('/room/demo');
  await page.getByTestId('username').waitFor();
  expect(await logins.count()).toBe(0);
});

check('codes go to clients on this machine only', async ({ service }) => {
  const ask = (address: string) => fetch(`${service.origin}/sign-in?return=${encodeURIComponent(address)}`);
  expect((await ask('https://elsewhere.example/auth/signin')).status).toBe(400);
  // The quote and bracket would end an attribute and start a tag if the address were put into the
  // page as it came.
  const page = await (await ask(`${service.origin}/auth/signin?to="><script>alert(1)</script>`)).text();
  expect(page).not.toContain('<script>');
});
