/*
 * Plays webinars in browser pages against a hosted service and checks what guests and the owner
 * see. A test first sets the scene with requests made as the owner, then opens pages, and reads
 * the outcome from the page or from the requests that the service has noted. Start dates are
 * counted from the present, so one and the same film can be early, running or over. Two clocks
 * matter: the one of a page, which some tests install and push forward, and the real one, by which
 * the start dates are made. Changed routes and prepared answers have to be in place before the
 * step that meets them.
 */
import { readFileSync } from 'node:fs';
import type { Page, Route } from 'playwright-core';
import { readSpreadsheet } from '../../service/http/spreadsheet.fixture.ts';
import { check as base, expect } from '../support/check.ts';
import { askAsOwner, becomeOwner, navigate } from '../support/person.ts';

const check = base
  .extend('spaceId', ({ service }) => [...service.hosted.spaces.keys()][0]!)
  .extend('schedule', ({ service }) => {
    /** Shows the welcome webinar once more, so many milliseconds from now. */
    return async (inMs: number): Promise<{ id: string; alias: string; startDate: string }> => {
      // A negative `inMs` puts the start into the past: -10_000 means that the show has been
      // running for ten seconds, 120_000 that it begins in two minutes.
      const showing = { playbackId: 'welcome-show', startDate: new Date(Date.now() + inMs) };
      return (await askAsOwner(service, 'POST', 'playback-events', showing)).json();
    };
  });

/** Seconds since the beginning of the recording. */
const positionOf = (page: Page) => page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime);

/** The address of the video is due for renewal after two minutes, well before the show ends. */
async function shortenLife(route: Route) {
  // The real answer is fetched first and just its text is changed, so status and headers stay as
  // they came. `replace` with a string changes the first match; if the text is not found, the
  // answer passes as it is and the address keeps its longer life.
  const response = await route.fetch();
  await route.fulfill({ response, body: (await response.text()).replace('Expires=3600', 'Expires=180') });
}

/**
 * Returns once the film has moved past half a second, so callers can rely on a video that is there
 * and has a position. For a show that is already running the position may be far beyond that.
 */
async function join(page: Page, name: string) {
  await page.locator('#username-input').fill(name);
  await page.locator('button[type=submit]').click();
  await expect.poll(() => positionOf(page)).toBeGreaterThan(0.5);
}

check('a guest who comes early waits; a session that is over lets nobody in', async ({ open, schedule, service }) => {
  const guest = await open('/v1/health');
  const { id, alias } = await schedule(-250_000);
  await guest.goto(`/event/${id}`);
  await guest.getByText('The webinar is over').waitFor();
  await guest.goto(`/play/${alias}`);
  await guest.getByText('The webinar has not started or is already over').waitFor();
  await guest.goto('/event/nowhere');
  await guest.getByText('This room does not exist').waitFor();
  // The same event was reported as over a moment ago. With its timeline refused, the page has to
  // tell a failure from an ending.
  await service.answer({ method: 'GET', path: '/v1/spaces/:space/playback-events/:event/timeline', status: 400 });
  await guest.goto(`/event/${id}`);
  await guest.getByText('Something went wrong').waitFor();

  // The clock is installed before the next page loads, since the countdown there has to run on the
  // clock that is pushed forward below.
  await guest.clock.install();
  // Two minutes less the time that loading takes: after three seconds the countdown reads
  // 00:01:57. The pattern allows for any such delay of up to a minute.
  const early = await schedule(120_000);
  await guest.goto(`/event/${early.id}`);
  await guest.getByText('Please wait, the webinar will start soon').waitFor();
  await guest.getByText(/^00:01:\d\d$/).waitFor();
  await guest.clock.fastForward(120_000);
  await guest.locator('#username-input').waitFor();

  // It is moved while the page stands open.
  await askAsOwner(service, 'PUT', `playback-events/${early.id}`, { startDate: new Date(Date.now() + 7_000_000) });
  // Nothing is reloaded; the event is what a page gets when its tab is shown or hidden, and the
  // new date has to come in by it. 7,000 seconds are 1:56:40, or 1:54:40 for a clock that has
  // jumped two minutes ahead, and the pattern fits both.
  await guest.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await guest.getByText(/^01:5\d:\d\d$/).waitFor();
});

check('a show without a date begins for each viewer, whatever their clock says', async ({ open, service }) => {
  const showing = { playbackId: 'welcome-show' };
  const { id } = await (await askAsOwner(service, 'POST', 'playback-events', showing)).json();
  for (const behind of [600_000, -600_000]) {
    const guest = await open('/v1/health');
    // With 600_000 the clock of the guest is ten minutes slow, with -600_000 it is ten minutes
    // fast, because subtracting a negative number adds it.
    await guest.clock.install({ time: Date.now() - behind });
    await guest.goto(`/event/${id}`);
    await guest.locator('#username-input').waitFor();
    // The page stands open for longer than the film.
    await guest.clock.fastForward(300_000);
    await join(guest, 'Anna');
    // The page has stood open for 300 seconds by its own clock. A position below ten shows that
    // the film counts from the moment of joining and not from the loading of the page.
    expect(await positionOf(guest)).toBeLessThan(10);
    expect(await guest.getByText('The webinar is over').count()).toBe(0);
  }
});

check(
  'guests watch the same moment with what was written and announced by then, also in a window of its own',
  async ({ open, schedule, service }) => {
    // Nothing changes until shortly before the end, however long the guests take to arrive.
    const message = (offset: number, text: string) => ({ offset, data: { id: text, userId: 'nora', text } });
    // The last message is due at 235 seconds. The show below starts ten seconds in the past, which
    // leaves the guests about 225 seconds to arrive and look before that message may appear.
    await askAsOwner(service, 'PUT', 'playbacks/welcome-show/timeline', {
      duration: 240_000,
      announcements: [{ offset: 500, data: { id: 'course', type: 'promo_button', title: 'Go on with the course' } }],
      chat: {
        users: [{ id: 'nora', displayName: 'Nora' }],
        messages: [message(500, 'What do you ask first?'), message(235_000, 'Thank you for coming')],
      },
    });
    // The button and the first message are due at half a second, so they are already past when
    // anybody arrives. Guests have to be given them afterwards.
    const { id, startDate } = await schedule(-10_000);
    const livePosition = () => (Date.now() - Date.parse(startDate)) / 1000;
    const arrive = async (name: string) => {
      const page = await open(`/event/${id}`);
      await page.locator('#username-input').waitFor();
      // The live position is read before joining and again afterwards. The position of the video
      // has to lie between the two, with one second to spare at the upper end, so a slow start of
      // the page does not fail the test.
      const earliest = livePosition();
      await join(page, name);
      const position = await positionOf(page);
      expect(position).toBeGreaterThanOrEqual(earliest);
      expect(position).toBeLessThan(livePosition() + 1);
      return page;
    };
    const expectChatSoFar = async (page: Page) => {
      // The wait comes first because `count` does not wait. Asked before the chat is drawn, it
      // would find no late message whatever the chat is about to show.
      await page.getByText('What do you ask first?').waitFor();
      expect(await page.getByText('Thank you for coming').count()).toBe(0);
    };

    const [anna, boris] = await Promise.all([arrive('Anna'), arrive('Boris')]);
    await anna.locator('[data-qa-id=announcement-popup]').getByText('Go on with the course').waitFor();
    await expectChatSoFar(anna);

    // The waiting begins before the click; begun after it, it could miss a window that opens
    // quickly.
    const opened = boris.waitForEvent('popup');
    await boris.locator('[data-stats=ui_chat_popup_window]').click();
    const popup = await opened;
    await expectChatSoFar(popup);
    await popup.locator('[data-panel-name=chat] textarea').fill('Am I late?');
    await popup.keyboard.press('Enter');
    await anna.getByText('Am I late?').waitFor();
    // Boris leaves the page that opened the window, and the window has to close with it. Anna has
    // read his message by then, so the window was connected to the same chat.
    await boris.goto('/v1/health');
    await expect.poll(() => popup.isClosed()).toBe(true);

    // Reactions of viewers stay with them.
    await anna.getByTestId('heart').click();
    await anna.locator('.reaction').first().waitFor({ state: 'attached' });
    expect((await service.requests()).filter(({ path }) => path.endsWith('/reactions'))).toEqual([]);

    // Half the screen of a small computer holds both side by side.
    await anna.setViewportSize({ width: 683, height: 800 });
    const place = (selector: string) => anna.locator(selector).boundingBox();
    const [video, panel] = await Promise.all([place('video'), place('#side-panel')]);
    expect(video!.x + video!.width).toBeLessThanOrEqual(panel!.x);

    // A narrow window has a chat of its own; back in a wide one nothing is missing.
    await anna.setViewportSize({ width: 500, height: 800 });
    // This wait makes sure that the narrow layout has really been reached. Without it the window
    // could be wide again before the panel was ever taken away, and the check below would prove
    // nothing.
    await anna.locator('#side-panel').waitFor({ state: 'detached' });
    await anna.setViewportSize({ width: 1280, height: 800 });
    await anna.locator('#side-panel').getByText('What do you ask first?').waitFor();
  },
);

check(
  'the owner previews the show, seeks, and stays there with a new address of the video',
  async ({ open, service, spaceId }) => {
    const owner = await open('/v1/health');
    await becomeOwner(owner, service);
    await owner.clock.install();
    // `times: 1` shortens the first address and leaves the renewed one its full life, so one
    // renewal is due in this test. The route has to be set before the preview is opened.
    await owner.route('**/v1/spaces/**/preview', shortenLife, { times: 1 });
    await owner.goto(`/space/${spaceId}/playback/welcome-show/preview`);
    await join(owner, 'Olga');
    const address = await owner.locator('video').getAttribute('src');
    // Who has no controls yet is led back to the moment that all see.
    await owner.locator('video[controls]').evaluate((video: HTMLVideoElement) => (video.currentTime = 160));
    const said = owner.getByText('Ten seconds. I counted.');
    // The list draws it anew until it knows the heights of what comes before.
    await said.hover();
    // A handle is bound to this very element, while a locator would look for the text again and
    // also accept a redrawn copy. That is how the end of the test can tell whether the chat was
    // rebuilt.
    const message = await said.elementHandle();
    // Without a small window the result is `undefined`, which fails the comparison with `true`
    // just as a detached video does.
    const isInSmallWindow = () => owner.evaluate(() => document.pictureInPictureElement?.isConnected);
    await owner.keyboard.press('p');
    await expect.poll(isInSmallWindow).toBe(true);

    // The answer is held back for three seconds while the film plays on. Asked at 161, for
    // example, the video should resume near 164, and the check below demands more than 163.
    await service.answer({ method: 'POST', path: '/v1/spaces/*', delayMs: 3000 });
    const askedAt = await positionOf(owner);
    await owner.clock.fastForward(120_000);
    await expect.poll(() => owner.locator('video').getAttribute('src')).not.toBe(address);
    // It went on while the new address was on its way, and goes on from there.
    await expect.poll(() => positionOf(owner)).toBeGreaterThan(0);
    // A video that is given a new source falls back to zero until it is moved again, so the
    // position is read after it has left zero.
    const resumedAt = await positionOf(owner);
    expect(resumedAt).toBeGreaterThan(askedAt + 2);
    await expect.poll(() => positionOf(owner)).toBeGreaterThan(resumedAt + 0.5);
    // The chat did not go back to the beginning meanwhile.
    expect(await message!.evaluate((element) => element.isConnected)).toBe(true);
    expect(await isInSmallWindow()).toBe(true);
  },
);

check('who leads a space of their own only watches in another one', async ({ open, schedule, service, spaceId }) => {
  const owner = await open('/v1/health');
  await becomeOwner(owner, service);
  const { id } = await schedule(-5000);
  await owner.goto(`/space/${spaceId}`);
  await owner.locator('#create-room-icon-button').waitFor();
  // From here on the space is somebody else's.
  await owner.route(`**/v1/spaces/${spaceId}`, async (route) => {
    // The service still knows the owner as the leader. The answer keeps its other fields, and
    // `roleInSpace` wins because it comes last.
    const response = await route.fetch();
    await route.fulfill({ response, json: { ...(await response.json()), roleInSpace: 'role_space_user' } });
  });
  await navigate(owner, `/event/${id}`);
  await join(owner, 'Olga');
  // Until the answer comes they still lead it.
  await expect.poll(() => owner.locator('video').getAttribute('controls')).toBeNull();
});

check('the owner of an autowebinar gets what its viewers left', async ({ open, schedule, service, spaceId }) => {
  const joinSettingsFields = [{ slug: 'email', title: '', type: 'email', enabled: true, required: true }];
  await askAsOwner(service, 'PUT', 'playbacks/welcome-show', { joinSettingsFields });
  // Of the 240 seconds of the show 20 are left, enough for Anna to join and write. Pushing her
  // clock 20 seconds on then takes her past the end.
  const { id, startDate } = await schedule(-220_000);
  const anna = await open('/v1/health');
  await anna.clock.install();
  await anna.goto(`/event/${id}`);
  await anna.getByTestId('email').fill('anna@example.org');
  await join(anna, 'Anna');
  await anna.getByTestId('heart').click();
  await anna.locator('[data-panel-name=chat] textarea').fill('Hello');
  await anna.keyboard.press('Enter');
  await anna.getByText('Hello', { exact: true }).waitFor();
  await anna.clock.fastForward(20_000);
  await expect.poll(() => service.requests('POST /v1/analytics/event-metrics')).toHaveLength(2);

  await anna.getByText('The webinar is over').waitFor();
  await anna.locator('#dialog-close-icon-button').click();
  await anna.getByText('The webinar is over').waitFor({ state: 'detached' });
  // Pushing the clock forward moved Anna's page alone. Here the real time catches up with the end
  // of the show, start plus 240 seconds, before the owner looks for it among the completed ones.
  await anna.waitForTimeout(Date.parse(startDate) + 240_000 - Date.now());
  // However long the rest takes: another report would make a minute of her stay.
  await anna.close();
  const owner = await open('/v1/health');
  await becomeOwner(owner, service);
  await owner.goto(`/space/${spaceId}/playback/welcome-show`);
  await owner.getByRole('tab', { name: 'Completed' }).click();
  // The latest ones first.
  await owner.locator('#sort-order-icon-button').click();
  const visited = owner.getByTestId('showing').filter({ has: owner.locator('b', { hasText: '1' }) });
  const [download] = await Promise.all([
    owner.waitForEvent('download'),
    visited.locator('#session-analytics-icon-button').click(),
  ]);
  // The first four rows are skipped and the fifth is the viewer. `others` has to be empty, so one
  // visit must not leave a second row.
  const [viewer, ...others] = readSpreadsheet(readFileSync(await download.path())).slice(4);
  expect([viewer, others]).toEqual([['Anna', 'anna@example.org', '', 0, 1, 1], []]);
});
