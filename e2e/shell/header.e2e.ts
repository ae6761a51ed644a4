/*
 * Checks what surrounds the content of a space: the header on a phone, the buttons that a plan
 * allows, the notice for an unknown space and the bare frame for boards. Each check starts at a
 * plain address, so that window size, session, routes or scripts are in place before the client
 * loads. Where timing matters, answers are held back in the test and released by hand.
 */
import { check, expect } from '../support/check.ts';
import { becomeOwner, navigate } from '../support/person.ts';

check('a phone has its own header, and the choices of language and theme stay', async ({ open, service }) => {
  const page = await open('/v1/health');
  await page.setViewportSize({ width: 640, height: 800 });
  await becomeOwner(page, service);
  const [spaceId] = service.hosted.spaces.keys();
  await page.goto(`/space/${spaceId}`);
  await page.getByText('First space').waitFor();
  expect((await page.getByRole('banner').boundingBox())?.height).toBe(56);
  expect(await page.getByText('Olga Owner').count()).toBe(0);

  const choose = async (item: string) => {
    await page.locator('#header-settings-icon-button').click();
    await page.locator(item).click();
    // Waits until the menu has closed, so that the next click on its button opens it and does not
    // meet the old one.
    await page.locator(item).waitFor({ state: 'detached' });
  };
  await choose('#lang-ru');
  await choose('#theme-dark');
  // trim() is there because the value of a custom property may keep the space after its colon.
  const look = () =>
    page.evaluate(() => [
      document.documentElement.lang,
      getComputedStyle(document.documentElement).getPropertyValue('--zk-bg').trim(),
    ]);
  expect(await look()).toEqual(['ru', '#1D1D2C']);
  await page.reload();
  await page.getByText('Группы').waitFor();
  await expect.poll(look).toEqual(['ru', '#1D1D2C']);
});

check('of two spaces opened within a second the second one decides what the plan allows', async ({ open, service }) => {
  const ownerId = service.hosted.userByEmail(service.owner.email)!.id;
  const [first] = service.hosted.spaces.keys();
  const second = service.hosted.addSpace({ name: 'Second space', ownerId }).id;
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  const firstAnswers: (() => Promise<void>)[] = [];
  await page.route(/plans\/current/, async (route) => {
    // Answers for the first space are held back; any other request gets its answer at once.
    const isFirst = route.request().url().includes(first!);
    // The two plans are opposites, so the buttons tell whose answer counts: integration for the
    // second space, analytics for the first.
    const features = { apiAccess: !isFirst, extendedAnalytics: isFirst };
    const answer = () => route.fulfill({ json: { alias: 'any', isActive: true, features } });
    if (isFirst) firstAnswers.push(answer);
    else await answer();
  });

  await page.goto(`/space/${first}`);
  await page.getByRole('heading', { name: 'First space' }).waitFor();
  // The first request must be pending before the second space opens, or there would be no late
  // answer to ignore.
  await expect.poll(() => firstAnswers).toHaveLength(1);
  await navigate(page, `/space/${second}`);
  await page.getByRole('heading', { name: 'Second space' }).waitFor();
  await page.locator('#integration-icon-button').waitFor();

  // Now the outdated answer is released, and the wait ends only when the browser has received it.
  await Promise.all([
    page.waitForEvent('requestfinished', (request) => request.url().includes(`=${first}`)),
    firstAnswers[0]!(),
  ]);
  // Nothing must happen, so there is nothing to wait for but time.
  await page.waitForTimeout(300);
  expect(await page.locator('#integration-icon-button').count()).toBe(1);
  expect(await page.locator('#analytics-icon-button').isDisabled()).toBe(true);
});

check('a space that does not exist says so', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto('/space/none');
  await page.getByText('This space does not exist').waitFor();
  await page.getByText('Open home page').click();
  await page.waitForURL('/');
});

check('a board frame of the desktop application shows boards and nothing else', async ({ open, service }) => {
  const page = await open('/v1/health');
  // An init script takes effect from the next navigation on, hence the second visit to the same
  // address below.
  await page.addInitScript(() => {
    Object.defineProperty(navigator, 'userAgent', { get: () => 'Vortaxel/1.0.0 Chrome/150 Electron/45.0.0' });
  });
  // Where the local service has its boards.
  const boards = service.origin.replace('localhost', '127.0.0.1');
  await page.route(`${boards}/**`, (route) => route.fulfill({ contentType: 'text/html', body: 'the board' }));
  await page.goto('/v1/health');
  const frameOf = async (accessLink: string) => {
    await page.evaluate(
      (address) => {
        // Replaces the frame of the call before, so the locator for an iframe finds exactly one.
        const frame = Object.assign(document.createElement('iframe'), { src: address });
        document.body.replaceChildren(frame);
      },
      `/iframewrapper?accessLink=${encodeURIComponent(accessLink)}`,
    );
    return page.frameLocator('iframe').locator('#board-iframe-wrapper');
  };
  // Three levels: the page, the wrapper in its iframe, and the board in an iframe within that.
  const board = await frameOf(`${boards}/b/1`);
  await board.contentFrame().getByText('the board').waitFor();
  // A link that is a script and not an address still gets its frame, but without any src
  // attribute, so there is nothing to run.
  const empty = await frameOf('javascript:parent.document.title="ours"');
  await empty.waitFor();
  expect(await empty.getAttribute('src')).toBeNull();
});
