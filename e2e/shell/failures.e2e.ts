/*
 * Makes files and services of the client fail in chosen ways and checks that the visitor still
 * gets on. Many checks first open a plain address, install their routes and listeners there and
 * only then go to the page in question, because a handler added later would miss the first
 * requests. The count of load events tells a page that started anew from one that mended itself in
 * place. Other checks enter a call first and take the files away while it runs, or look at the
 * reports sent to the log.
 */
import type { Route } from 'playwright-core';
import type { Settings } from '../../client/src/settings.ts';
import { pdfOf } from '../support/pdfOf.ts';
import { becomeOwner, navigate } from '../support/person.ts';
import { check, expect, isInCall, leave } from '../support/visitor.ts';

/**
 * The star stands for the part of the file name after the dash, so the pattern need not know it.
 */
const thanks = '**/assets/ThanksPage-*.js';

check('a part that fails to draw leaves a way on', async ({ open }) => {
  const page = await open('/error?x=1');
  await page.getByText('Open support form').waitFor();
  // The wait is set up before the click and awaited after it, so the request cannot slip by in
  // between.
  const reload = page.waitForRequest((request) => request.isNavigationRequest());
  await page.getByText('Refresh page').click();
  expect((await reload).url()).toBe(page.url());
  expect(page.url()).toMatch(/\/error\?x=1$/);
});

/** Whoever serves the page may want no reports of what fails there; the page helps itself all the same. */
const unreported = check.extend('settings', (): Partial<Settings> => ({ isBootstrapLogOff: true }));
const startOfClient = '**/assets/index-*.js';

// The last number is how many load events are expected: 2 means that the page had to start again,
// 1 that it got the lost file without doing so.
unreported.for([
  ['a room that loses the start of the client', '/room/demo', startOfClient, 2],
  ['a room that loses its first styles', '/room/demo', '**/assets/index*.css', 1],
  ['the chat alone that loses every file', '/chat.html', '**/assets/*', 2],
] as const)('%s once comes with all its styles', async ([, address, files, expectedLoads], { open, service }) => {
  const page = await open('/v1/health');
  let loads = 0;
  page.on('load', () => (loads += 1));
  const lost = new Set<string>();
  await page.route(files, (route) => {
    const file = route.request().url();
    // Each file is refused at its first request only, so a second request, from the same page or
    // after a reload, gets it.
    if (lost.has(file)) return route.continue();
    lost.add(file);
    return route.abort();
  });
  const { appId: app, id: channel } = service.hosted.roomByAlias('demo')!;
  await page.goto(`${address}?${new URLSearchParams({ app, channel })}`);
  // One locator for both kinds of page: whichever of the two buttons appears ends the wait.
  await page
    .locator('#join-icon-button')
    .or(page.getByRole('button', { name: 'Login as guest' }))
    .waitFor();
  // A link that failed has no sheet or one without rules, and both make the negated length true.
  // Reading cssRules works only for sheets of the page's own origin.
  const missingStyles = () =>
    page
      .locator('link[rel=stylesheet]')
      .evaluateAll((links) => links.filter((link) => !(link as HTMLLinkElement).sheet?.cssRules.length).length);
  await expect.poll(missingStyles).toBe(0);
  // The first part makes sure that the pattern matched something; otherwise the check would pass
  // without any loss.
  expect([lost.size > 0, loads]).toEqual([true, expectedLoads]);
});

unreported('a page whose first files a change of network has swallowed loads anew', async ({ open }) => {
  const page = await open('/v1/health');
  let isSwallowed = true;
  // A handler that returns without settling the route leaves the request hanging, neither failed
  // nor answered, so no error event tells the page about it.
  await page.route(startOfClient, (route) => (isSwallowed ? undefined : route.continue()));
  const request = page.waitForRequest(startOfClient);
  // The load event cannot be waited for while the script hangs, so the wait ends as soon as the
  // answer begins.
  await page.goto('/room/demo', { waitUntil: 'commit' });
  await request;
  // The line is freed before the network changes, so that the files asked for after the change
  // arrive.
  isSwallowed = false;
  for (const isOffline of [true, false]) await page.context().setOffline(isOffline);
  await page.locator('#join-icon-button').waitFor();
});

unreported('a page whose files are gone stops asking for them', async ({ open }) => {
  const page = await open('/v1/health');
  let loads = 0;
  page.on('load', () => (loads += 1));
  await page.route('**/assets/*', (route) => route.fulfill({ status: 404 }));
  await page.goto('/room/demo');
  // The first load and three more; the count must then stay at 4 for two seconds, which shows that
  // the page has given up and is not in an endless circle.
  await expect.poll(() => loads).toBe(4);
  await page.waitForTimeout(2000);
  expect(loads).toBe(4);
});

check('a page whose chunk fails twice opens with the third try', async ({ open }) => {
  const page = await open('/allow');
  let loads = 0;
  page.on('load', () => (loads += 1));
  const tries: number[] = [];
  await page.route(thanks, (route) => {
    // What has come is loaded as a module, from the browser's cache where the page has no routes.
    if (route.request().resourceType() !== 'fetch') return route.continue();
    // The moments are kept, not just a number, because the pauses between the tries are checked as
    // well.
    tries.push(Date.now());
    return tries.length <= 2 ? route.fulfill({ status: 503 }) : route.continue();
  });
  await page.goto('/thanks/demo');
  await page.getByText('Repeat call').waitFor();
  // Three fetches within a single load: the chunk was tried again in place, without a reload.
  expect([tries.length, loads]).toEqual([3, 1]);
  // From the first try to the third there are two pauses, together about two seconds; 10 ms are
  // allowed for inexact timers.
  expect(tries[2]! - tries[0]!).toBeGreaterThanOrEqual(1990);
});

check('a page whose chunk never comes reloads once, then says so', async ({ open }) => {
  const page = await open('/allow');
  let loads = 0;
  page.on('load', () => (loads += 1));
  await page.route(thanks, (route) => route.abort());
  await page.goto('/thanks/demo');
  await page.getByText('Refresh page').waitFor();
  // One load from goto and one from the reload. After the second failure the page stays and offers
  // the button.
  expect(loads).toBe(2);
  expect(page.log.filter((line) => /Asset: Failed to load chunk\(.*ThanksPage.*\)/.test(line))).toHaveLength(1);
});

check('a call whose screen could not be fetched while the form was shown opens all the same', async ({ open }) => {
  const page = await open('/allow');
  let isLineDown = true;
  let failures = 0;
  await page.route('**/assets/call*.js', (route) => {
    // Number(true) is 1, so failures grows only while the line is down.
    failures += Number(isLineDown);
    return isLineDown ? route.abort() : route.continue();
  });
  let loads = 0;
  page.on('load', () => (loads += 1));
  await page.goto('/room/demo?participantName=Anna');
  await page.locator('#join-icon-button:enabled').waitFor();
  // Makes sure that a fetch really failed before the line is restored; otherwise joining would
  // prove nothing.
  await expect.poll(() => failures).toBeGreaterThan(0);

  isLineDown = false;
  await page.locator('#join-icon-button').click();
  await page.locator('#grid-desktop').waitFor();
  expect(loads).toBe(1);
});

check('who joins at once gets into the call and its chat although each file fails twice', async ({ open }) => {
  const page = await open('/allow');
  const tries = new Map<string, number>();
  const kinds = new Set<string>();
  await page.route('**/assets/{call,ROZivu}*', (route) => {
    const address = route.request().url();
    tries.set(address, (tries.get(address) ?? 0) + 1);
    // Counted for each address separately: tries 1 and 2 are refused, the third goes through.
    if (tries.get(address)! > 2) return route.continue();
    kinds.add(route.request().resourceType());
    return route.abort();
  });
  await page.goto('/room/demo?participantName=Anna');
  await page.locator('#join-icon-button').click();
  await page.locator('#grid-desktop').waitFor();
  await page.locator('[data-panel-name=chat] [data-qa=input-message]').waitFor();
  // Many browsers keep a module that failed as failed, whoever asks for it again.
  expect([...kinds].toSorted()).toEqual(['fetch', 'stylesheet']);
});

check('a new version ends no running call, whatever somebody opens there next', async ({ enter, service }) => {
  // With the chat off at the start, its files are first needed when the owner switches it on
  // below, after they have gone.
  service.hosted.roomByAlias('demo')!.isChatAllowed = false;
  const page = await enter('Olga', { isOwner: true });
  let loads = 0;
  // Added after entering the call, so the count starts at 0 and any reload would show.
  page.on('load', () => (loads += 1));
  // The files of the old one are gone.
  await page.route('**/assets/*', (route) => route.fulfill({ status: 404 }));

  // How well the call travels.
  await page.keyboard.press('Control+Alt+KeyD');

  const chooser = page.waitForEvent('filechooser');
  await page.locator('#demo-button-icon-button').click();
  await page.locator('#File-sharing').click();
  await (await chooser).setFiles({ name: 'Plan.pdf', mimeType: 'application/pdf', buffer: pdfOf(['1 0 0']) });
  await page.getByText('Failed to enable pdf file demonstration').waitFor();
  await expect.poll(() => page.evaluate(() => room!.rootStore.participantStore.pdfTrackSharing.isDisabled)).toBe(true);

  await page.locator('#user-drop-down-icon-button').click();
  await page.locator('#edit-profile').click();
  // A screenshot serves as the photo, a real PNG that needs no file of its own.
  const picture = { name: 'me.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await page.locator('#change-photo-btn input').setInputFiles(picture);
  await page.getByText('Something went wrong').waitFor();
  await page.getByTestId('dialog-close').click();

  await page.locator('#user-drop-down-icon-button').click();
  await page.locator('#edit-room-settings').click();
  await page.locator('#menu-ChatSettings').click();
  await page.locator('#disable-chat-toggle').click();
  await page.locator('#save-icon-button').click();
  await page.locator('#chat-button-icon-button').click();
  const chat = page.locator('[data-panel-name=chat]');
  await chat.getByTestId('reload').waitFor({ timeout: 60_000 });

  // The files are back.
  await page.unroute('**/assets/*');
  // The button has to bring the chat into the running page; a reload of the whole page would end
  // the call and show in loads.
  await chat.getByTestId('reload').click();
  await chat.locator('[data-qa=input-message]').waitFor();
  await page.locator('#user-drop-down-icon-button').click();
  await page.locator('#edit-profile').click();
  // The same picture that failed above must now open the cropping, so the earlier failure was not
  // kept.
  await page.locator('#change-photo-btn input').setInputFiles(picture);
  await page.getByTestId('crop-frame').waitFor();

  expect([await isInCall(page), loads]).toEqual([true, 0]);
});

check('who came just before a new version speaks without noise, and leaves as always', async ({ enter }) => {
  let isPageOld = true;
  const answer = (route: Route) => (isPageOld ? route.fulfill({ status: 404 }) : route.continue());
  // The file of the last page is withheld from the very beginning, while everything else still
  // loads until the call is entered. From the next line on all files are gone.
  const page = await enter('Anna', { prepare: (page) => page.route('**/assets/EndCallPage-*', answer) });
  await page.route('**/assets/*', answer);
  // Turns false at the first navigation request and cannot turn back, as &&= no longer assigns
  // then. A page loaded anew thus gets all its files, as after a real change of version.
  page.on('request', (request) => (isPageOld &&= !request.isNavigationRequest()));

  // Only the request for the noise filter is waited for, and the wait starts with the click so
  // that it is not missed.
  await Promise.all([
    page.waitForRequest('**/rnnoise-processor.wasm'),
    page.locator('#toggle-microphone-icon-button').click(),
  ]);
  await leave(page);
  await page.getByText('How was your call').waitFor();
});

check('a page whose stylesheets all fail twice still gets them', async ({ open }) => {
  const page = await open('/allow');
  // The first page must be done with its own stylesheets, or they would mix into the counts.
  await page.getByTestId('close').waitFor();
  const tries = new Map<string, number>();
  await page.route('**/assets/*.css', (route) => {
    const address = route.request().url();
    tries.set(address, (tries.get(address) ?? 0) + 1);
    return tries.get(address)! <= 2 ? route.abort() : route.continue();
  });
  await navigate(page, '/room/demo');
  await page.locator('#join-icon-button').waitFor();
  // More than one stylesheet must be involved, or "all" would mean little.
  expect(tries.size).toBeGreaterThan(1);
  // The set folds equal counts together, so { 3 } means three tries for every file. It is polled
  // because some may still be on their way when the button shows.
  await expect.poll(() => new Set(tries.values())).toEqual(new Set([3]));
});

check(
  'a stylesheet that is missing at the start is reported once, a clean start not at all',
  async ({ open, service }) => {
    const reports = async () => (await service.requests('POST /v1/log')).filter(({ path }) => path === '/v1/log');
    const page = await open('/allow');
    await page.getByTestId('close').waitFor();
    // The clean start comes first, so the single report expected below can stem only from the
    // missing stylesheet.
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

check('what fails at the start is reported without tokens', async ({ open, service }) => {
  const page = await open('/v1/health');
  // Sets off a rejection and an error before the client has started. The address changes before
  // the throw, yet the report must still name the page under /record. The word hush stands
  // wherever something secret could be, so one search finds any leak.
  const failingScript = `
    Promise.reject({ status: 401, details: { url: '/v1/rooms?accessLink=hush', config: { data: 'password=hush' } } });
    history.replaceState(null, '', '/');
    throw new Error('Too early');`;
  // Fetches the real page and puts the script first in its body. This needs a plain body tag,
  // without attributes, to replace.
  await page.route('**/record/**', async (route) => {
    const html = await (await route.fetch()).text();
    await route.fulfill({
      contentType: 'text/html; charset=utf-8',
      body: html.replace('<body>', `<body><script>${failingScript}</script>`),
    });
  });
  await page.goto('/record/demo/hush?accessToken=hush#hush');

  const reports = async () =>
    (await service.requests('POST /v1/log'))
      .filter(({ path }) => path === '/v1/log')
      .map(({ body }) => (body as { meta: object }).meta);
  await expect.poll(reports).toHaveLength(2);
  const metas = await reports();
  expect(JSON.stringify(metas)).not.toContain('hush');
  // The query of the url and the whole config are gone, while the status and the path stay useful.
  expect(metas).toContainEqual(
    expect.objectContaining({
      case: 'bootstrap.unhandled_rejection',
      reason: '{"status":401,"details":{"url":"/v1/rooms"}}',
    }),
  );
  // In the stack the last part of the path, which was hush, must appear as an ellipsis, with line
  // and column kept.
  expect(metas).toContainEqual(
    expect.objectContaining({
      case: 'bootstrap.runtime_error',
      stack: expect.stringMatching(/\/record\/demo\/…:\d+:\d+/),
    }),
  );
});

check('a silent flag service and failing plans keep nobody out', async ({ open, service }) => {
  // Each flag is held back for 20 seconds, and 100 answers are enough that none runs out during
  // the check.
  await service.answer({ path: '/api/features/:key', delayMs: 20_000, times: 100 });
  await service.answer({ path: '/v1/plans/current', status: 500, times: 100 });
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto('/');
  await page.locator('#basic-user-menu').waitFor();

  const [spaceId] = service.hosted.spaces.keys();
  await page.goto(`/space/${spaceId}`);
  await page.getByRole('heading', { name: 'First space' }).waitFor();
  // The plans must have been asked for, or the state of the buttons would say nothing about the
  // failure.
  await expect.poll(() => service.requests('GET /v1/plans/current')).not.toHaveLength(0);
  // Without a plan the one button is left out altogether, while the other is shown but disabled.
  expect(await page.locator('#integration-icon-button').count()).toBe(0);
  expect(await page.locator('#analytics-icon-button').isDisabled()).toBe(true);
});

check('a failing profile does not keep the first page waiting', async ({ open, service }) => {
  // In place before the owner signs in, so no profile fetched earlier can help the page.
  await service.answer({ path: '/v1/users/me', status: 500, times: 100 });
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto('/');
  await page.locator('#basic-user-menu').waitFor();
});
