/*
 * Plays through what people do with private things and then searches what their browsers sent or
 * kept. The first three checks read the reports that the `told` fixture collects, after
 * `untilReported` has given the waiting batches time to leave. The check on sign-in secrets
 * listens to the page's traffic through `watch` instead, and the last one looks into the browser's
 * storage and the service's record of requests. Each check also demands a trace that must be
 * there, so that silence alone cannot pass. Scripts such as `report` have to be added before the
 * client is loaded.
 */
import type { Page } from 'playwright-core';
import { askAsOwner, becomeUser, submitSignIn } from '../support/person.ts';
import { check as base, expect, join, leave, startPoll, waitForCall } from '../support/visitor.ts';

/**
 * What pages have told about themselves: to the log, the collector, the tracker and the counters. Every word that
 * must not be there begins with "m4rk".
 */
const check = base.extend('told', ({ service }) => async () => {
  // The pattern is open at its end, so deeper paths count as well: `/v1/analytics/feedback` is
  // taken along with `/v1/analytics`.
  const reports = (await service.requests('POST ')).filter(({ path }) =>
    /^\/(v1\/log|v1\/analytics|collect|api\/1)/.test(path),
  );
  // One string for each report lets a check search path, client id and body at once. The check at
  // the door also sorts the reports by such an id.
  return reports.map(({ path, headers, body }) => JSON.stringify([path, headers['x-cl-id'], body]));
});

const chat = (page: Page) => page.locator('[data-panel-name=chat]');
const message = (page: Page, text: string) => chat(page).locator('article').filter({ hasText: text });
/**
 * Cuts out a mark with up to 200 characters before it and 60 after it, so that a failure shows
 * where the word stood. Marks close together can come out as one piece, which does not matter,
 * since the checks ask only whether the list is empty.
 */
const marks = (reports: string[]) => reports.flatMap((report) => report.match(/.{0,200}m4rk.{0,60}/g) ?? []);

/** Every page reports, and to everybody. */
const report = (page: Page) => page.addInitScript(() => void (Math.random = () => 0));

/**
 * Returns only when the message is shown in the sender's own chat, so the next step can build on
 * it.
 */
async function say(page: Page, text: string) {
  await chat(page).locator('[data-qa=input-message]').fill(text);
  await page.keyboard.press('Enter');
  await message(page, text).waitFor();
}

/** Lines wait up to three seconds, and the collector's items ten. */
const untilReported = (page: Page) => page.waitForTimeout(11_000);

check('what people write to each other is told to nobody else', async ({ enter, told }) => {
  const olga = await enter('Olga', { isOwner: true, prepare: report });
  const anna = await enter('Anna', { prepare: report });

  await say(anna, 'm4rk-room');
  const file = { name: 'm4rk-file.txt', mimeType: 'text/plain', buffer: Buffer.from('m4rk-content') };
  // Listening starts before the click, or the event could pass before anybody waits for it. It is
  // awaited after the click, as it cannot come earlier.
  const choice = anna.waitForEvent('filechooser');
  await chat(anna).locator('[data-qa=upload-button]').click();
  await (await choice).setFiles(file);
  await chat(anna).locator('[data-qa=send-button]').click();
  await message(olga, 'm4rk-file').waitFor();

  await message(olga, 'm4rk-room').getByRole('button', { name: 'Anna' }).click();
  await chat(olga).getByRole('heading', { name: 'Anna' }).waitFor();
  await say(olga, 'm4rk-direct');
  await chat(anna).getByRole('button', { name: 'Direct 1' }).click();
  await chat(anna).getByText('m4rk-direct').waitFor();

  await startPoll(olga, 'm4rk-question', 'Open-ended answer');
  await anna.getByTestId('poll-question-open-ended').fill('m4rk-answer');
  await anna.getByTestId('poll-question-submit').click();
  await olga.getByText('m4rk-answer').waitFor();

  await olga.locator('#demo-button-icon-button').click();
  await olga.locator('#board-screensharing-start').click();
  await olga.locator('#boards-picker button').click();
  // Read on Anna's page, though Olga chose the board: by then the address has travelled through
  // the service to another person.
  const board = await anna.locator('iframe[title=miro]').getAttribute('src');

  await untilReported(olga);
  const reports = await told();
  // Comes before the search, which needs a real address: a missing or relative one would make its
  // result mean nothing.
  expect(board).toMatch(/^http/);
  // Query and fragment are cut off first, so a report that holds only the bare address is found
  // too: `host/board?key=1#top` is searched for as `host/board`.
  expect(reports.filter((one) => one.includes(board!.replace(/[?#].*/, '')))).toEqual([]);
  // Something about the poll did get reported, so the empty list of marks below is not merely the
  // silence of pages that sent nothing.
  expect(reports.some((one) => one.includes('Polls: Poll results update'))).toBe(true);
  expect(marks(reports)).toEqual([]);
});

check('who waits at the door is told by their own page alone', async ({ enter, visit, told }) => {
  const olga = await enter('Olga', { isOwner: true, room: 'lobby', prepare: report });
  // The guest brings two marked things, the e-mail in the address and the name typed at the door.
  const guest = await visit({ room: 'lobby?email=m4rk-mail@a.example', prepare: report });
  await join(guest, 'm4rk-name');
  await olga.getByText('m4rk-name is waiting to enter the room').waitFor();
  await olga.locator('#waiting-user-allow-icon-button').click();
  await waitForCall(guest);
  await untilReported(olga);

  // Quotes are taken off the stored id, so that it is found as bare text however a report happens
  // to quote it.
  const own = await guest.evaluate(() => localStorage.getItem('clientUniqueId')!.replaceAll('"', ''));
  const reports = await told();
  // The guest's own reports must hold marks, or the next line would prove little. That one covers
  // the reports without the guest's id, Olga's among them.
  expect(marks(reports.filter((report) => report.includes(own)))).not.toEqual([]);
  expect(marks(reports.filter((report) => !report.includes(own)))).toEqual([]);
});

check('addresses that open a door are told without what opens it', async ({ open, visit, service, told }) => {
  const { id: roomId, spaceId } = service.hosted.roomByAlias('demo')!;
  // Creates a record in the owner's name and returns its id, which the addresses below are built
  // from.
  const make = async (path: string, record: object) =>
    ((await (await askAsOwner(service, 'POST', path, record)).json()) as { id: string }).id;
  const links = `rooms/${roomId}/access-link`;
  const link = await make(links, { name: 'Star', role: 'role_room_speaker', type: 'permanent' });
  const invite = await make('invites', { role: 'role_space_moderator' });

  // What is not answered is tried again, and that is logged.
  await service.answer({ path: `/v1/spaces/${spaceId}/${links}/:id`, method: 'GET', status: 503 });
  const star = await visit({ room: `demo?accessLink=${link}`, prepare: report });
  await star.locator('#join-icon-button').waitFor();

  service.hosted.addUser({ email: 'ivan@a.example', username: 'Ivan', password: 'pa55-word' });
  // The health address comes first, so that the script and the session are in place before the
  // client starts.
  const ivan = await open('/v1/health');
  await report(ivan);
  await becomeUser(ivan, service, 'ivan@a.example');
  // The first activation is broken off in the browser and never reaches the service. The route
  // then ends, so a second try goes through with the invite still unused.
  await ivan.route('**/activate', (route) => route.abort(), { times: 1 });
  await ivan.goto(`/invite/${spaceId}/${invite}`);
  await ivan.waitForURL(`**/space/${spaceId}`);

  // A start one second in the past makes this an event that has already begun.
  const event = await make('playback-events', { playbackId: 'welcome-show', startDate: new Date(Date.now() - 1000) });
  const viewer = await open('/v1/health');
  await report(viewer);
  // The service's real answer is fetched and only two of its fields are replaced, so the player
  // gets an address with a marked signature while the rest of the event stays genuine.
  await viewer.route('**/events/*/join', async (route) => {
    const response = await route.fetch();
    const joined = (await response.json()) as object;
    const mediaUrl = `${service.origin}/video/film?signature=m4rk-signed`;
    await route.fulfill({ response, json: { ...joined, source: 'kinescope', mediaUrl } });
  });
  await viewer.goto(`/event/${event}`);
  await viewer.locator('#username-input').fill('Vera');
  await viewer.locator('button[type=submit]').click();
  await viewer.locator('#kinescope-player').waitFor();

  await untilReported(viewer);
  const reports = await told();
  // These texts have to be in the reports. The first two show an ellipsis where the id of the link
  // or the invite would stand.
  const expected = ['/access-link/…', '/invites/…/activate', 'Kinescope: init player start'];
  // Keeps the texts that were not found, so a failure names them.
  expect(expected.filter((text) => !reports.join().includes(text))).toEqual([]);
  // The two ids open a door by themselves, so they are searched for just like the marked words.
  for (const secret of [link, invite, 'm4rk']) {
    expect(reports.flatMap((one) => one.match(new RegExp(`.{0,200}${secret}.{0,40}`, 'g')) ?? [])).toEqual([]);
  }
});

/** What leaves the page, but for the headers that requests within one site have, and every address that it shows. */
function watch(page: Page) {
  // The list is returned at once and goes on growing through the listeners. `watch` therefore has
  // to be called before the first navigation that matters, and the list read at the end.
  const left: string[] = [];
  page.on('request', (request) => left.push(`${request.method()} ${request.url()} ${request.postData() ?? ''}`));
  page.on('websocket', (socket) => left.push(`SOCKET ${socket.url()}`));
  page.on('framenavigated', (frame) => left.push(`PAGE ${frame.url()}`));
  return left;
}

check('nothing that signs a person in leaves the page that has it', async ({ open, service }) => {
  const { hosted, owner } = service;
  const { access_token, refresh_token } = hosted.tokens.open('guest', 'invited-person');
  const page = await open('/v1/health');
  await report(page);
  const left = watch(page);
  await page.goto(`/room/demo?accessToken=${access_token}&refreshToken=${refresh_token}&email=m4rk@a.example`);
  await page.getByTestId('login').click();
  await page.getByTestId('sign-in').click();
  await submitSignIn(page, owner);
  // The way back from signing in has the e-mail first in the query, where the tokens stood before.
  await page.waitForURL('/room/demo?email=*');

  await join(page);
  await waitForCall(page);
  await leave(page);
  await page.getByTestId('feedback-rate-star-5').click();
  await page.getByTestId('feedback-send').click();
  await page.waitForURL(({ pathname }) => pathname.startsWith('/space/'));
  const [feedback] = await service.requests('POST /v1/analytics/feedback');
  // The room is named without its query, although the page was opened with an e-mail and tokens in
  // it.
  expect(feedback!.body).toMatchObject({ roomUrl: `${service.origin}/room/demo` });
  // Until the space is here, the page of the rating has the same menu.
  await page.getByTestId('tab-all').waitFor();
  await page.locator('#basic-user-menu').click();
  await page.locator('#profile-logout').click();
  await page.getByTestId('sign-in').waitFor();

  await page.goto('/auth/recover');
  await page.getByTestId('recovery-email').fill(owner.email);
  await page.getByTestId('recover-password').click();
  await page.getByText(owner.email).waitFor();
  // Nobody reads mail here, so the token that the letter would bring is taken from the service and
  // put into the address by hand.
  const [letter] = (await service.control('letters')) as { confirmationToken: string }[];
  await page.goto(`/change-password/apply?confirm=${letter!.confirmationToken}`);
  await page.getByRole('link', { name: 'Vortaxel' }).click();
  await page.getByTestId('sign-in').click();
  await page.getByLabel('E-mail').waitFor();
  await untilReported(page);

  // Finds signed tokens by their shape, three parts joined by dots. Gathering them from the
  // traffic also covers those that were issued on the way, whose values the check could not know
  // beforehand.
  const tokens = left.join().match(/eyJ[\w-]+\.eyJ[\w-]+\.[\w-]+/g) ?? [];
  const secrets = new Set([...tokens, letter!.confirmationToken]);
  // The guest's pair and the letter's token make three. A fourth shows that tokens from signing in
  // were seen as well.
  expect(secrets.size).toBeGreaterThan(3);
  // The places where a secret may stand: the address of the page that it was meant for, as a
  // request or a navigation, and a POST to the token endpoint. `GET …/room/demo?accessToken=…`
  // passes, while a POST to `/v1/log` with the same token in its body is reported.
  const isOwn =
    /^(GET|PAGE) \S+\/(room\/demo\?accessToken|change-password\/apply\?confirm|auth\/signin\?.*code)=|^POST \S+\/v1\/auth\/token /;
  const leaks = left.filter((line) => !isOwn.test(line) && [...secrets].some((secret) => line.includes(secret)));
  // Long bodies are cut to 300 characters only after the search, so the cut hides no match.
  expect(leaks.map((line) => line.slice(0, 300))).toEqual([]);
});

/** Everything that this browser keeps for the client. */
const readStorages = (page: Page) =>
  page.evaluate(async () => {
    // Turns an IndexedDB request, which answers by an event, into a promise of its result.
    const answerOf = <Answer>(request: IDBRequest<Answer>) =>
      new Promise<Answer>((resolve) => (request.onsuccess = () => resolve(request.result)));
    // The client must have run in this browser before: otherwise `open` would create an empty
    // database, and the transaction on the absent store would throw.
    const database = await answerOf(indexedDB.open('keyval-store'));
    const records = await answerOf(database.transaction('keyval').objectStore('keyval').getAll());
    // A connection left open would hold up a later upgrade or deletion of the database.
    database.close();
    return JSON.stringify([records, { ...localStorage }, { ...sessionStorage }]);
  });

check(
  'whoever comes after a "Logout" tells nothing of the account, and waits like anybody',
  async ({ enter, open, service }) => {
    const { hosted } = service;
    hosted.addUser({ email: 'm4rk-mail@a.example', username: 'm4rk-name', password: 'pa55-word' });
    const account = hosted.userByEmail('m4rk-mail@a.example')!;
    // Later searches leave out the plus sign, since encoding in an address would change it.
    account.phone = '+79990004242';
    const olga = await enter('Olga', { isOwner: true, room: 'lobby' });
    // Olga has to be in the lobby already. The name must be the one that her page shows for the
    // person who waits.
    const letIn = async (page: Page, name: string) => {
      await olga.getByText(`${name} is waiting to enter the room`).waitFor();
      await olga.locator('#waiting-user-allow-icon-button').click();
      await waitForCall(page);
    };

    const page = await open('/v1/health');
    await report(page);
    await becomeUser(page, service, account.email);
    // With a picture of their own behind them.
    await page.addInitScript(() => {
      // The value is defined on `navigator` itself, where it hides the one of the prototype. The
      // page then sees a user agent without the word `Headless`.
      const userAgent = navigator.userAgent.replace('Headless', '');
      Object.defineProperty(navigator, 'userAgent', { value: userAgent });
    });
    await page.goto('/room/lobby');
    await page.getByTestId('camera').click();
    await page.getByTestId('effects').click();
    const effects = page.locator('dialog');
    await effects.getByText('Background', { exact: true }).click();
    // A screenshot of the page is at hand and is a valid PNG, so no picture file is needed.
    const picture = { name: 'me.png', mimeType: 'image/png', buffer: await page.screenshot() };
    await effects.locator('#image-picker').setInputFiles(picture);
    await effects.getByTestId('apply-video-effects').click();
    await effects.waitFor({ state: 'detached' });
    // Picture and account were really stored, so their absence after the logout means that they
    // were removed.
    expect(await readStorages(page)).toMatch(/"background":"data:image.*m4rk/);
    await join(page);
    await letIn(page, 'm4rk-name');
    await leave(page);
    await page.waitForURL('**/end-call/lobby**');
    await page.goto('/');
    await page.locator('#basic-user-menu').click();
    await page.locator('#profile-logout').click();
    await page.getByTestId('sign-in').waitFor();
    expect(await readStorages(page)).not.toMatch(/m4rk|79990004242|data:image|ticket/);
    // Lets the batches from the signed-in time go out now. One that arrived after the reset below
    // would be counted against Nora.
    await untilReported(page);

    await service.control('reset');
    await page.goto('/room/lobby');
    await join(page, 'Nora');
    await letIn(page, 'Nora');
    await untilReported(page);
    // Whole records are searched this time, not only the reports, so nothing sent on Nora's visit
    // may hold a trace of the account.
    const requests = (await service.requests()).map((request) => JSON.stringify(request));
    expect(requests.some((request) => request.includes('Nora'))).toBe(true);
    for (const own of ['m4rk', '79990004242', account.id]) {
      expect(requests.filter((request) => request.includes(own))).toEqual([]);
    }
  },
);
