/*
 * Follows newcomers through their first meeting, the guided tour and the quick room for a phone
 * number, on browser pages and in the state of the service. The tests depend on order: flags and
 * failing replies are set before the page that meets them, and waits for a response or a new tab
 * begin before the click that causes them. Routes hold requests back to produce slow lines, and a
 * fake clock replaces real waiting.
 */
import type { Page, Route } from 'playwright-core';
import { check, expect } from '../support/check.ts';
import { becomeOwner } from '../support/person.ts';

/**
 * The buttons share the ending "-icon-button" in their ids, so the tests pass just the part before
 * it.
 */
const button = (page: Page, id: string) => page.locator(`[id="${id}-icon-button"]`);

check('a newcomer without anything gets a room and starts the first meeting in it', async ({ open, service }) => {
  const nina = { email: 'nina@school.example', password: 'secret', username: 'Nina' };
  const { id } = service.hosted.addUser(nina);
  await service.control('flags', { vqFirstVisitNewPath: true });
  const first = await open('/v1/health');
  await becomeOwner(first, { ...service, owner: nina });
  await first.goto('/');
  // Who does not wait for a slow start is not led into the meeting later.
  await first.route('**/rooms/*', async (route) => {
    await first.getByTestId('space-card').waitFor();
    await route.continue();
  });
  // Listening starts before the click, and the response is awaited before the address of this tab
  // is checked further down.
  const isSaved = first.waitForResponse('**/rooms/*');
  await button(first, 'journey-start-meeting').click();
  await button(first, 'journey-skip').click();
  await isSaved;

  // Skipped for one tab only.
  const page = await open('/', { sameAs: first });
  await page.getByText('Meeting settings').click();
  await page.getByText('Waiting room (admin').click();
  await page.getByText('Request participant phone').click();
  await button(page, 'journey-invite-guest').click();
  await button(page, 'invite-copy-link').click();
  await page.getByText('Link copied').waitFor();
  const link = await page.evaluate(() => navigator.clipboard.readText());
  await button(page, 'journey-start-meeting').click();
  await page.waitForURL('/room/*');
  expect(page.url()).toBe(link);
  await page.getByText('Start conference').click();

  expect(new URL(first.url()).pathname).toBe('/');
  const rooms = [...service.hosted.rooms.values()].filter(
    ({ spaceId }) => service.hosted.spaces.get(spaceId)?.ownerId === id,
  );
  // The types are sorted, so the order in which the rooms were made does not matter.
  expect(rooms.map(({ type }) => type).toSorted()).toEqual(['lesson', 'webinar']);
  const room = rooms.find(({ type }) => type === 'lesson')!;
  await expect.poll(() => service.hosted.calls.membersOf(room.id).length).toBe(1);
  // Two switches were pressed: the waiting room became "all" and the phone both enabled and
  // required. The e-mail was not touched and stays off.
  expect(room).toMatchObject({
    waitingRoomAudience: 'all',
    joinSettings: {
      fields: [
        { slug: 'email', enabled: false, required: false },
        { slug: 'phone', enabled: true, required: true },
      ],
    },
  });

  // What comes after the first one.
  await page.getByTestId('leave-room').click();
  await page.locator('#end-call').click();
  await page.getByTestId('apply-dialog-button').click();
  await button(page, 'post-call-new-meeting').click();
  await page.waitForURL(`/space/${room.spaceId}`);
});

check('the first meeting waits for its settings, its room and nothing else', async ({ open, service }) => {
  const nina = { email: 'nina@school.example', password: 'secret', username: 'Nina' };
  service.hosted.addUser(nina);
  await service.control('flags', { vqFirstVisitNewPath: true });
  const page = await open('/v1/health');
  await becomeOwner(page, { ...service, owner: nina });
  // The plan stays unavailable for up to nine requests, and the meeting must start without it. The
  // space is needed, so its single failure leads to the reload button instead.
  await service.answer({ path: '/v1/plans/current', status: 400, times: 9 });
  await service.answer({ method: 'POST', path: '/v1/spaces', status: 500 });
  await page.goto('/');
  await page.getByTestId('reload-first-room').click();
  await page.getByText('Meeting settings').click();
  await page.getByText('Waiting room (admin').click();

  await service.answer({ method: 'PUT', path: '/v1/spaces/:spaceId/rooms/:roomId', status: 500 });
  // What is pressed while they are being saved could not count any more.
  const pressMeanwhile = async (route: Route) => {
    // A forced click skips Playwright's wait for an enabled control, which would otherwise hold up
    // the save that this handler has to let go on.
    await page.getByText('Waiting room (admin').click({ force: true });
    await route.continue();
  };
  // Just the first save is disturbed; the second press of the start button goes through untouched.
  await page.route('**/rooms/*', pressMeanwhile, { times: 1 });
  await button(page, 'journey-start-meeting').click();
  await page.getByText('Room saving error').waitFor();
  expect(new URL(page.url()).pathname).toBe('/');
  await button(page, 'journey-start-meeting').click();
  await page.waitForURL('/room/*');

  // A setting that nobody waits behind keeps its value, and nobody from the meeting.
  await page.goto('/');
  await page.getByText('Meeting settings').click();
  await page.getByText('Waiting room (admin').click();
  await service.answer({ method: 'PUT', path: '/v1/spaces/:spaceId/rooms/:roomId', status: 500 });
  await button(page, 'journey-start-meeting').click();
  await page.waitForURL('/room/*');
  const rooms = [...service.hosted.rooms.values()];
  // The first visit turned the waiting room on. This one turned it off, but the save failed, so
  // the room in the address still has "all" and the meeting opened all the same.
  expect(
    rooms.filter(({ waitingRoomAudience, alias }) => page.url().includes(alias) && waitingRoomAudience === 'all'),
  ).toHaveLength(1);
});

/** Somebody who has just signed up. */
async function comeAsNewcomer(page: Page, service: Parameters<typeof becomeOwner>[1]) {
  await becomeOwner(page, service);
  const [spaceId] = service.hosted.spaces.keys();
  // The stored text is JSON for the string "1". Session storage belongs to the tab and the origin,
  // so it is written from a page of the service before the space is opened.
  await page.evaluate(() => sessionStorage.setItem('vq_signed_up', '"1"'));
  await page.goto(`/space/${spaceId}`);
}

check('the tour goes on where a blocker of trackers keeps its answers', async ({ open, service }) => {
  const page = await open('/v1/health');
  // The handler neither continues nor aborts, so the report stays without an answer, and the tour
  // must not wait for one.
  await page.route('**/analytics/event', () => {});
  await comeAsNewcomer(page, service);
  await page.getByRole('dialog').getByText('Other').click();
  await button(page, 'onboarding-tooltip-primary-button').click();
  await page.getByText('Step 2 of 12').waitFor();
});

check('the tour asks, leads on, outlives a reload and, once closed, stays away', async ({ open, service }) => {
  const page = await open('/v1/health');
  await comeAsNewcomer(page, service);

  const readEvents = async () =>
    (await service.requests('POST /v1/analytics/event')).map(
      ({ body }) => body as { event: string; valueStr: string; meta?: { selected?: string[] } },
    );
  const readReports = async () => (await readEvents()).map(({ event, valueStr }) => `${event} ${valueStr}`);
  // Nothing in the page waits for a report: it could be overtaken by the next one, or be lost with the page.
  const waitForReport = (report: string) => expect.poll(async () => (await readReports()).at(-1)).toBe(report);

  const next = button(page, 'onboarding-tooltip-primary-button');
  // The start has to be reported before a failing reply is prepared below, or that report would
  // use the failure up.
  await waitForReport('onboarding.start start_1');
  await page.getByText('Step 1 of 12').waitFor();
  expect(await next.isDisabled()).toBe(true);
  // An answer is switched by each press. Teaching is pressed three times, on, off and on, so it
  // ends up chosen.
  for (const answer of ['Other', 'Teaching', 'Webinars/events', 'Teaching', 'Teaching']) {
    await page.getByRole('dialog').getByText(answer).click();
  }
  await service.answer({ path: '/v1/analytics/event', status: 400 });
  await next.click();
  await page.getByText('Failed to send survey response').waitFor();
  await next.click();
  await page.getByText('Step 2 of 12').waitFor();
  await waitForReport('onboarding.step.complete survey_0_2');

  await next.click();
  await waitForReport('onboarding.step.complete welcome_step_3');
  await page.reload();
  await page.getByText('Step 3 of 12').waitFor();
  await page.setViewportSize({ width: 600, height: 800 });
  await page.getByText('Step 3 of 12').waitFor({ state: 'detached' });
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.getByText('Step 3 of 12').waitFor();
  // Five reports were made before the reload. The tour appears again after it and once more when
  // the window is wide, which adds two starts. Waiting for them keeps the closing report last.
  await expect.poll(readReports).toHaveLength(7);
  await page.locator('#onboarding-custom-tooltip-close-button').click();
  await waitForReport('onboarding.close group_context_step_4');
  // With the clock installed before the reload, the page's timers can be run ahead. The count
  // below does not wait, so a tour that shows up late must have had its time.
  await page.clock.install();
  await page.reload();
  await page.locator('[data-qa=roomCard]').first().waitFor();
  await page.clock.runFor(1500);
  expect(await page.getByText(/Step \d+ of 12/).count()).toBe(0);

  expect(await readReports()).toEqual([
    'onboarding.start start_1',
    'onboarding.start_survey survey_0',
    'onboarding.start_survey survey_0',
    'onboarding.step.complete survey_0_2',
    'onboarding.step.complete welcome_step_3',
    'onboarding.start start_1',
    'onboarding.start start_1',
    'onboarding.close group_context_step_4',
  ]);
  // The report at index 2 is the survey sent again after the failure. The answers come in a fixed
  // order: Teaching was pressed last but stands before "events".
  expect((await readEvents())[2]!.meta!.selected).toEqual(['other', 'teaching', 'events']);
});

check('a phone number is enough for a room; who asks again at once has to wait', async ({ open, service }) => {
  const page = await open('/v1/health');
  const phone = page.locator('#temp-call-phone-input');
  // On a slow line the number is there before what reads it.
  await page.route('**/phoneNumbers-*.js', async (route) => {
    await expect.poll(() => phone.inputValue()).toContain('89');
    await route.continue();
  });
  await page.goto('/free-call');
  const start = button(page, 'temp-call-get-link');
  await phone.fill('+44 20 7946 0958');
  await page.getByText('Invalid number format').waitFor();
  expect(await start.isDisabled()).toBe(true);

  await phone.fill('+7 912 345 67 89');
  // The wait begins before the click, as the tab could open before a later one listens.
  const opened = page.context().waitForEvent('page');
  await start.click();
  const room = await opened;
  await room.getByLabel('Name').waitFor();
  expect(await page.locator('#temp-call-link-input').inputValue()).toBe(room.url());

  await room.close();
  await page.clock.install();
  await page.reload();
  // Behind the calling code that stands there.
  await phone.press('End');
  // The whole number is typed behind the calling code already in the field. The last line of the
  // test shows that the code is not doubled.
  await phone.pressSequentially('+7 912 345 67 89');
  // A cooldown of zero leaves nothing to count down, so the plain failure is shown.
  await service.answer({ path: '/v1/quick-call', status: 429, body: { cooldownSeconds: 0 } });
  await start.click();
  await page.getByText('Failed to create a room').waitFor();
  await service.answer({ path: '/v1/quick-call', status: 429, body: { cooldownSeconds: 62 } });
  // The clock stands still from here, so 62 seconds show as 01:02 however long the reply takes.
  // Running it for 3 seconds leaves 59, shown as 00:59.
  await page.clock.pauseAt(Date.now() + 120_000);
  await start.click();
  await page.getByText('try again in 01:02').waitFor();
  await page.clock.runFor(3000);
  await page.getByText('try again in 00:59').waitFor();
  await button(page, 'temp-call-cooldown-back').click();
  expect(await phone.inputValue()).toBe('+7 912 345 67 89');
});
