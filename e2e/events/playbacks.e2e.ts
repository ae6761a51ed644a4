/*
 * Takes the owner of a space through the editor of autowebinars and checks what is kept, what is
 * refused and what viewers get in the end. Each test starts from a fresh autowebinar whose editor
 * is open, fills in video, timeline, settings or showings, and then looks at the list, the
 * sessions or the page of a guest. Where the interface would be slow or cannot cause the case, the
 * test speaks to the service directly or prepares its answers. Saving runs beside the typing, so
 * tests wait for a visible sign of it before they depend on what was saved, except where leaving
 * early is the point.
 */
import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { check as base, expect } from '../support/check.ts';
import { askAsOwner, becomeOwner } from '../support/person.ts';

/** `create` brings the owner to the editor of a new autowebinar. The demo room has a record. */
const check = base.extend('create', async ({ open, service }) => async (name: string) => {
  // The record is written straight into the stores of the service, before the page is opened, so
  // that no meeting has to be recorded. File and record share the id `record`. The file is read by
  // a relative path, so the tests have to be started from the directory that contains `service`.
  const { hosted, origin } = service;
  const room = [...hosted.rooms.values()].find(({ alias }) => alias === 'demo')!;
  hosted.files.set('record', { bytes: readFileSync('service/files/record.webm'), type: 'video/webm' });
  hosted.records.set('record', {
    id: 'record',
    roomId: room.id,
    spaceId: room.spaceId,
    name: 'Monday lecture',
    createdAt: new Date().toISOString(),
    state: 'new',
    duration: 60_000,
    publicationStatus: 'unpublished',
    privateUrl: `${origin}/room/demo/records?recordId=record`,
  });
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto(`/space/${room.spaceId}/playbacks`);
  await button(page, 'create-playback-webinar').click();
  await page.locator('#add-event-name-input').fill(name);
  await button(page, 'next-step').click();
  // Callers read ids out of `page.url()`, so the page is handed over only when the address of the
  // editor is reached.
  await page.waitForURL('**/edit');
  return page;
});

/**
 * Adds the common ending to an id: `next-step` becomes `next-step-icon-button`. One id can be on
 * the page twice, once behind a dialog and once in it. A click on two matches fails, so callers
 * take `last()` there.
 */
const button = (page: Page, id: string) => page.locator(`[id="${id}-icon-button"]`);
const tab = (page: Page, name: string) => page.getByRole('tab', { name }).click();
const accept = (page: Page) => button(page, 'apply-dialog-button').click();
/**
 * The text goes in as it is, without being parsed here, so tests can also send broken or oversized
 * files.
 */
const uploadTimeline = (page: Page, text: string) =>
  page
    .locator('#timeline-input')
    .setInputFiles({ name: 'timeline.json', mimeType: 'application/json', buffer: Buffer.from(text) });

async function addShowing(page: Page, kind: string, date: string) {
  await button(page, 'create-playback-event').click();
  const dialog = page.locator('dialog');
  await dialog.getByRole('button', { name: kind }).click();
  await page.locator('#start-date-date-picker').fill(date);
  await page.locator('#start-time-date-picker').fill('10:00 AM');
  await page.keyboard.press('Escape');
  // The button that opens the dialog and the one that confirms it have the same id. The one in the
  // dialog comes later in the page, hence `last()`.
  await button(page, 'create-playback-event').last().click();
  // As long as the dialog stands, its button is on the page as well, and the first click of
  // another call would find two.
  await dialog.waitFor({ state: 'detached' });
}

/**
 * Both entries are due after half a second, so a preview shows them almost at once. The length
 * equals that of the demo record, 60 seconds. Tests that need another chat spread this object and
 * replace `chat` as a whole.
 */
const timeline = {
  duration: 60_000,
  announcements: [{ offset: 500, data: { id: 'guide', type: 'promo_button', title: 'The guide' } }],
  chat: {
    users: [{ id: 'nora', displayName: 'Nora' }],
    messages: [{ offset: 500, data: { id: '1', userId: 'nora', text: 'Welcome back!' } }],
  },
};

check('an autowebinar is made from a record, shown every day, and its sessions are listed', async ({ create }) => {
  const olga = await create('Lecture, again');
  await tab(olga, 'Content');
  await button(olga, 'choose-video').click();
  await olga.locator('dialog [role=combobox]').click();
  await olga.getByRole('option', { name: 'Demo' }).click();
  await olga.getByTestId('record-item').click();
  await button(olga, 'ok').click();
  await olga.getByRole('button', { name: 'Preview' }).click();
  // Waits until the preview really plays and is not merely drawn. As long as there is no video the
  // position counts as 0, so the condition stays false and does not throw.
  await olga.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0.2);
  await uploadTimeline(olga, JSON.stringify(timeline));
  const greeting = olga.getByText('Welcome back!');
  await greeting.waitFor();
  await button(olga, 'delete-timeline').click();
  await accept(olga);
  await greeting.waitFor({ state: 'detached' });
  // The same file is chosen a second time after its deletion, and it has to be taken again
  // although neither its name nor its content has changed.
  await uploadTimeline(olga, JSON.stringify(timeline));
  await greeting.waitFor();
  await button(olga, 'announcements-tab').click();
  // The announcement has no end of its own and lasts until the film is over. Its start at 500
  // milliseconds is shown in whole seconds as 00:00:00, its end is the length of 60 seconds.
  await olga.getByText('Display time 00:00:00—00:01:00').waitFor();

  await tab(olga, 'Schedule');
  await addShowing(olga, 'Recurrent', '05/06/2024');
  await addShowing(olga, 'One-time', '05/07/2024');
  await olga.getByText('Launch: 05/07/24 at 10:00 AM').waitFor();
  await button(olga, 'publish-playback').click();
  await accept(olga);
  // The button changes when the publishing has gone through. Leaving the page earlier could cut
  // the request off.
  await button(olga, 'un-publish').waitFor();

  const editor = olga.url();
  await olga.goto(editor.replace('/edit', ''));
  await tab(olga, 'Not started');
  const sessions = olga.getByTestId('showing');
  // Only those in view are drawn, and the next ones are looked up on the way.
  const days = new Set<string>();
  // Each round notes the days in view and then scrolls to the last one, so the polled function
  // also moves the list. Rows that leave the view are no longer drawn; the set remembers them and
  // counts a day once even if two rounds see it.
  await expect
    .poll(async () => {
      const shown = await sessions.locator('h3').allTextContents();
      expect(shown.length).toBeLessThan(20);
      // Within one round the headings have to differ: a session that is drawn twice would make the
      // set smaller than the list.
      expect(new Set(shown).size).toBe(shown.length);
      for (const day of shown) days.add(day);
      await sessions.last().scrollIntoViewIfNeeded();
      return days.size;
    })
    .toBeGreaterThan(64);
  // Those of a day in a month, then all again.
  await button(olga, 'sessions-date').click();
  // The locator is looked up anew for each key, because the day that can be focused changes with
  // the month. PageDown goes one month on, Enter chooses the day there.
  for (const key of ['PageDown', 'Enter']) await olga.locator('[data-date][tabindex="0"]').press(key);
  await olga.keyboard.press('Escape');
  await expect.poll(() => sessions.count()).toBe(1);
  await button(olga, 'session-link').click();
  await olga.getByText('Link copied').waitFor();
  // The clipboard is read after the message has appeared; before that it could still hold
  // something else.
  const link = await olga.evaluate(() => navigator.clipboard.readText());
  await button(olga, 'date-picker-close').click();
  await expect.poll(() => sessions.count()).toBeGreaterThan(1);

  await tab(olga, 'Completed');
  await olga.getByText('05/07/24 at 10:00 AM').first().waitFor();
  // The click names no particular row, so it needs exactly one such button in the list. The wait
  // for the download starts together with it, so that a quick file is not missed.
  const [report] = await Promise.all([olga.waitForEvent('download'), button(olga, 'session-analytics').click()]);
  expect(report.suggestedFilename()).toBe('webinar-2024-05-07.xlsx');

  // Viewers get what was put together here.
  await button(olga, 'preview-playback').click();
  await olga.locator('#username-input').fill('Olga');
  await olga.locator('button[type=submit]').click();
  await olga.getByText('Welcome back!').waitFor();
  await olga.getByText('The guide').waitFor();
  await olga.goto(link);
  // Whether the session of the copied link is on or still to come depends on when the test runs,
  // so either page will do.
  const isOnNow = olga.locator('#username-input');
  await olga.getByText('Please wait, the webinar will start soon').or(isOnNow).waitFor();
});

check('the schedule goes on at its end where the service gives a part of it at once', async ({ create, service }) => {
  const olga = await create('Lecture');
  // Takes the id out of an address such as `/space/S/playback/P/edit`, which gives `P`. If the
  // address had another form, the destructuring would throw here.
  const [, playbackId] = /playback\/(.+)\/edit/.exec(olga.url())!;
  for (let day = 1; day <= 45; day += 1) {
    // `Date.UTC` carries days over into the next month: day 32 is the first of February and day 45
    // the fourteenth. That is why the last showing looked for below is 02/14/31.
    const startDate = new Date(Date.UTC(2031, 0, day, 10));
    await askAsOwner(service, 'POST', 'playback-events', { playbackId, startDate, timezone: 'UTC' });
  }
  // In parts of 20 the 45 showings take three requests, of 20, 20 and 5. `times: 9` leaves room
  // for requests that are repeated. The page is reloaded afterwards so that it asks under this
  // rule.
  await service.answer({ method: 'GET', path: '/v1/spaces/:spaceId/playback-events', pageSize: 20, times: 9 });
  await olga.reload();
  // The wheel turns whatever lies under the mouse, so the mouse is first put over the list.
  await olga.getByText('Launch: 01/01/31 at 10:00 AM').hover();
  const last = olga.getByText('Launch: 02/14/31 at 10:00 AM');
  await expect
    .poll(async () => {
      // One turn reaches the end of what is loaded so far, and more may arrive then. The scrolling
      // is therefore repeated with each look, and `isVisible` answers at once without waiting.
      await olga.mouse.wheel(0, 5000);
      return last.isVisible();
    })
    .toBe(true);
});

check('what does not say which fields viewers fill in opens all the same', async ({ create, open, service }) => {
  const olga = await create('Lecture');
  // The answer lacks the whole `joinSettings` object. Both fields still have to be offered in the
  // settings, so the editor must not read into it unguarded.
  await service.answer({ path: '/v1/spaces/:spaceId/playbacks/:id', without: ['joinSettings'], times: 9 });
  await olga.reload();
  await tab(olga, 'Common settings');
  for (const field of ['E-mail', 'Phone']) await olga.getByLabel(field).waitFor();

  const showing = await askAsOwner(service, 'POST', 'playback-events', { playbackId: 'welcome-show' });
  const { id } = (await showing.json()) as { id: string };
  // Here the object is there and only its `fields` are missing, which is a different gap from the
  // one above. The guest has to get the form all the same.
  await service.answer({ path: `/v1/events/${id}`, without: ['joinSettings.fields'], times: 9 });
  const guest = await open(`/event/${id}`);
  await guest.locator('#username-input').waitFor();
});

check('a date chosen right before the showing is created is the one that is saved', async ({ create, service }) => {
  // The page has no time zones from its start.
  await service.answer({ path: '/v1/static/timezones/en', status: 400 });
  const olga = await create('Lecture');
  await tab(olga, 'Schedule');
  await button(olga, 'create-playback-event').click();
  await olga.getByRole('button', { name: 'One-time' }).click();
  // The offset of Berlin is one hour in winter and two in summer, so the test passes in any
  // season. The wait also makes sure that the time zones have come despite the refused first
  // request.
  await olga.getByText(/Berlin \(GMT\+[12]\)/).waitFor();
  await olga.locator('#start-date-date-picker').fill('03/10/2031');
  await olga.locator('#start-time-date-picker').fill('10:00 AM');
  // The typed date, the tenth, is replaced by a press on the twentieth, and the form is sent right
  // after it. If the form still held the earlier value, the launch would read 03/10/31.
  await olga.locator('#start-date-date-picker').click();
  await olga.locator('[data-date="2031-03-20"]').click();
  await button(olga, 'create-playback-event').last().click();
  await olga.getByText('Launch: 03/20/31 at 10:00 AM').waitFor();

  await button(olga, 'edit').click();
  await olga.locator('#start-date-date-picker').click();
  // The same is tried when a showing is edited: the date moves from the twentieth to the
  // twenty-first just before saving.
  await olga.locator('[data-date="2031-03-21"]').click();
  await button(olga, 'create-playback-event').last().click();
  const moved = olga.getByText('Launch: 03/21/31 at 10:00 AM');
  await moved.waitFor();
  await button(olga, 'delete').click();
  await accept(olga);
  await moved.waitFor({ state: 'detached' });
  await button(olga, 'remove').click();
  await accept(olga);
  await olga.waitForURL('**/playbacks');
  const cards = olga.locator('[data-qa=playbackCard]');
  // The new autowebinar is removed, and one card remains that was there before. The search below
  // counts on that number.
  await expect.poll(() => cards.count()).toBe(1);

  await button(olga, 'search').click();
  const search = olga.locator('#playbacks-filter-search-input');
  // The empty text comes second on purpose: it has to bring back the card that the first search
  // has hidden.
  for (const [text, count] of [
    ['nothing', 0],
    ['', 1],
  ] as const) {
    await search.fill(text);
    await expect.poll(() => cards.count()).toBe(count);
  }
});

check('the editor tells what failed, and keeps what was typed last', async ({ create, service }) => {
  const olga = await create('Lecture');
  await tab(olga, 'Content');
  await service.answer({ method: 'PUT', path: '/v1/files/*', status: 500 });
  await olga.locator('#file-input').setInputFiles('service/files/record.webm');
  const loss = olga.getByText('Failed to upload video');
  await loss.waitFor();
  // Counts the timelines that have reached the service. So the test can tell a file refused in the
  // page, which leaves the list empty, from one that was sent.
  const uploads = () =>
    service.requests('PUT /v1/spaces').then((all) => all.filter(({ path }) => /timeline/.test(path)));
  const refusal = olga.getByText('Invalid interactions json file format');
  // The text breaks off after the colon and cannot be parsed.
  await uploadTimeline(olga, '{ "chat": ');
  // A message that is pressed makes room for the next one.
  await refusal.click();
  // 1024 ** 2 + 1 is 1,048,577 bytes, one more than the limit. Being mere spaces it is no JSON
  // either, but the message has to be the one about the size.
  await uploadTimeline(olga, ' '.repeat(1024 ** 2 + 1));
  await olga.getByText('Json file size is too big, should be less than 1 MB').click();
  expect(await uploads()).toEqual([]);
  // This one can be parsed, but its chat is a list where an object is expected. It does reach the
  // service, so the number of uploads rises from none to one, and the user reads the same message.
  await uploadTimeline(olga, '{ "chat": [] }');
  await refusal.click();
  expect(await uploads()).toHaveLength(1);
  // The message lacks its data: kept, it would be in the way of every preview.
  const answer = olga.waitForResponse((response) => response.request().method() === 'PUT');
  // The text stands beside `offset` and not inside `data`. The wait for the answer was set up
  // before the upload, so a quick refusal is not missed.
  const chat = { users: [], messages: [{ offset: 0, id: '1', text: 'hi' }] };
  await uploadTimeline(olga, JSON.stringify({ ...timeline, chat }));
  expect((await answer).status()).toBe(400);

  // Whoever looked away for so long reads it too, until the next one is sent.
  expect(await loss.isVisible()).toBe(true);
  // A new attempt has to take the old message away, and this time the file gets through.
  await olga.locator('#file-input').setInputFiles('service/files/record.webm');
  await loss.waitFor({ state: 'detached' });
  await button(olga, 'publish-playback').waitFor();
  // Turns the address of the page into that of the service. `/space/S/playback/P/edit` loses its
  // ending, becomes `/space/S/playbacks/P`, and on the next line `/v1/spaces/S/playbacks/P`.
  const playback = new URL(olga.url()).pathname.replace('/edit', '').replace('playback', 'playbacks');
  await service.answer({ method: 'PUT', path: `/v1${playback.replace('/space/', '/spaces/')}`, status: 400 });
  await button(olga, 'publish-playback').click();
  await accept(olga);
  await olga.getByText('Failed to update playback').click();
  // After the refusal the autowebinar must not look published. `count` does not wait, so the
  // message has to be read first.
  expect(await button(olga, 'un-publish').count()).toBe(0);

  await tab(olga, 'Common settings');
  // The list is there before the service takes the name.
  await service.answer({ method: 'PUT', path: '/v1/spaces/:space/playbacks/:playback', delayMs: 500 });
  await olga.locator('#change-playback-name-input').fill('Lecture for everybody');
  // The editor is left right after typing, with no wait for the saving. The new name must neither
  // be lost nor be covered by the old one from the list.
  await button(olga, 'exit-playback-edition').click();
  const card = olga.locator('[data-qa=playbackCard]', { hasText: 'Lecture for everybody' });
  await card.locator('#edit-playback-icon-button').click();
  await tab(olga, 'Common settings');
  await service.answer({ method: 'PUT', path: '/v1/spaces/:space/playbacks/:playback', status: 400 });
  await olga.locator('#change-playback-name-input').fill('Lecture for few');
  await button(olga, 'exit-playback-edition').click();
  // The saving fails when the editor is already closed, so the message has to show on the page
  // that follows it.
  await olga.getByText('Failed to update playback').waitFor();
});

check('viewers get what the owner made, for as long as it is published', async ({ create, open }) => {
  const olga = await create('Open lecture');
  const editor = olga.url();
  await tab(olga, 'Content');
  // The file is still on its way when the editor closes.
  await olga.route('**/v1/files/*', async (route) => {
    // The sending of the file is held back for three seconds, while requests with other methods go
    // on after an empty wait. So there is time to close the editor in the middle of the upload.
    await new Promise((resolve) => setTimeout(resolve, route.request().method() === 'PUT' ? 3000 : 0));
    await route.continue();
  });
  // The promise is made before the file is chosen and awaited before the exit. Otherwise the
  // editor might close before the upload has begun, which would be another case.
  const isSent = olga.waitForRequest((request) => request.method() === 'PUT' && request.url().includes('/v1/files/'));
  await olga.locator('#file-input').setInputFiles('service/files/welcomeShow.webm');
  await isSent;
  await button(olga, 'exit-playback-edition').click();
  await olga
    .locator('[data-qa=playbackCard]', { hasText: 'Open lecture' })
    .locator('#edit-playback-icon-button')
    .click();
  await tab(olga, 'Content');
  // This button appears for a video that is in place, so the upload has survived the closing of
  // the editor and reached the one that was opened anew.
  await button(olga, 'upload-replace-video').waitFor();
  // The message names no user and the list of users is empty. Unlike a message without `data` it
  // is accepted and shown.
  const message = { offset: 500, data: { id: '1', text: 'A guest says hi' } };
  await uploadTimeline(olga, JSON.stringify({ ...timeline, chat: { users: [], messages: [message] } }));
  await olga.getByText('A guest says hi').waitFor();

  await tab(olga, 'Schedule');
  await button(olga, 'create-playback-event').click();
  await olga.locator('dialog').getByRole('button', { name: 'Persistent' }).click();
  await button(olga, 'create-playback-event').last().click();
  await olga.locator('dialog').waitFor({ state: 'detached' });
  // The name, and what viewers are asked for, hold for the showings that are there already.
  await tab(olga, 'Common settings');
  await olga.locator('#change-playback-name-input').fill('Open lecture, 12 May');
  await olga.getByLabel('Phone').check();
  await olga.locator('#phone-required-toggle').click();
  // The settings are saved while the owner works. Waiting for the sign here keeps the later steps,
  // above all the guest's form, from running ahead of the saving.
  await olga.getByText('Autosave').waitFor();
  await tab(olga, 'Schedule');
  // Presses a button, confirms, and waits for its counterpart. `publish-playback` and `un-publish`
  // replace each other, so the counterpart shows that the change is done and the next one may
  // start.
  const change = async (id: string, next: string) => {
    await button(olga, id).click();
    await accept(olga);
    await button(olga, next).waitFor();
  };
  await change('publish-playback', 'un-publish');
  await button(olga, 'link').click();
  await olga.getByText('Link copied').waitFor();
  const link = await olga.evaluate(() => navigator.clipboard.readText());

  await change('un-publish', 'publish-playback');
  // The link was copied while the autowebinar was published. It has to stop working when that is
  // taken back and to work again, unchanged, after the next publishing.
  const guest = await open(link);
  await guest.getByText('This room does not exist').waitFor();
  await change('publish-playback', 'un-publish');
  await guest.goto(link);
  await guest.locator('#phone-input, [name=phone]').first().waitFor();
  await guest.getByText('Open lecture, 12 May').waitFor();
  await guest.locator('#username-input').fill('Gleb');
  await guest.locator('#email-input').fill('gleb@mail.example');
  // Sent without a phone number on purpose: the owner has made it required, so the field has to be
  // marked and the guest must not get in yet.
  await guest.locator('button[type=submit]').click();
  await guest.locator('[data-testid=phone][aria-invalid=true]').waitFor();
  await guest.getByTestId('phone').fill('+49 1511 2345678');
  await guest.locator('button[type=submit]').click();
  await guest.getByText('A guest says hi').waitFor();

  // Replaces everything from `playback/` on, so `/space/S/playback/P/edit` becomes
  // `/space/S/playbacks`, the list with the cards.
  await olga.goto(editor.replace(/playback\/.*/, 'playbacks'));
  const card = olga.locator('[data-qa=playbackCard]', { hasText: 'Open lecture' });
  await expect.poll(() => card.locator('dd').last().textContent()).toBe('1');
});

check('two owners have one editor open, and neither undoes what the other does', async ({ create, open, service }) => {
  const olga = await create('Lecture');
  const oleg = await open('/v1/health');
  await becomeOwner(oleg, service);
  await oleg.goto(olga.url());
  // Both have the settings open before anybody changes them. Oleg's page therefore still shows the
  // old name and no phone when he saves.
  for (const page of [olga, oleg]) await tab(page, 'Common settings');
  await olga.locator('#change-playback-name-input').fill('Lecture for everybody');
  await olga.getByLabel('Phone').check();
  await olga.getByText('Autosave').waitFor();
  // Olga's changes are saved by now. If Oleg's page sent its whole stale form, the name and the
  // phone field would go back to what they were; the checks after the reload would notice.
  await oleg.getByLabel('E-mail').uncheck();
  await oleg.getByText('Autosave').waitFor();

  await olga.reload();
  await olga.getByRole('heading', { name: 'Lecture for everybody' }).waitFor();
  await tab(olga, 'Common settings');
  expect(await olga.getByLabel('Phone').isChecked()).toBe(true);
  expect(await olga.getByLabel('E-mail').isChecked()).toBe(false);
});

// The text goes into the title at `%s`, the flag tells whether the page can read the chosen file
// itself.
check.for([
  ['the chosen file', true],
  ['its address, where the file can be sent but not read', false],
] as const)(
  'a video that a browser has recorded gets its length from %s',
  async ([, isReadable], { create, service }) => {
    const olga = await create('Lecture');
    await tab(olga, 'Content');
    // `record` is sent into the page as text, so it may use nothing from outside its own body
    // except what a browser offers. The bytes come back as plain numbers and become a buffer here.
    const bytes = await olga.evaluate(record, 2000);
    const file = { name: 'lecture.webm', mimeType: 'video/webm', buffer: Buffer.from(bytes) };
    // Every object address now leads nowhere, so the page cannot open the chosen file, though it
    // can still send it. `void` keeps the assigned function from being the result, which has to
    // travel back from the page.
    if (!isReadable) await olga.evaluate(() => void (URL.createObjectURL = () => 'blob:nothing'));
    await olga.locator('#file-input').setInputFiles(file);
    await olga.getByRole('button', { name: 'Preview' }).waitFor();
    // Over a slow line a long video takes as long to load as it took to send.
    const loads = await service.requests('GET /v1/files/');
    // One line serves both cases: a readable file must cause no load at all, an unreadable one at
    // least one, as the length then has to come from the address.
    expect(loads.length === 0).toBe(isReadable);

    await button(olga, 'playback-preview').click();
    await olga.locator('#username-input').fill('Olga');
    await olga.locator('button[type=submit]').click();
    // The film lasts about two seconds. The preview can only come to its end in time if the length
    // was found, since the file itself does not state it.
    await olga.getByText('The webinar is over').waitFor();
  },
);

/** In the page: a clock, as a browser records it. The file does not tell its length. */
async function record(lengthMs: number): Promise<number[]> {
  // A canvas measures 300 by 150 unless told otherwise, the same area that is cleared before each
  // drawing.
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d')!;
  const recorder = new MediaRecorder(canvas.captureStream(), { mimeType: 'video/webm' });
  const parts: Blob[] = [];
  recorder.ondataavailable = ({ data }) => parts.push(data);
  // The handler is set before the recording starts. A recorder hands out its last data before it
  // reports the stop, so `parts` is complete once this promise is fulfilled.
  const isOver = new Promise((resolve) => (recorder.onstop = resolve));
  // A captured canvas gives a new frame when something is drawn on it. Without these drawings,
  // about 40 in two seconds, the recording would have next to no frames.
  const drawing = setInterval(() => {
    context.clearRect(0, 0, 300, 150);
    context.fillText(new Date().toISOString(), 20, 20);
  }, 50);
  recorder.start();
  setTimeout(() => recorder.stop(), lengthMs);
  await isOver;
  clearInterval(drawing);
  // A blob cannot be passed out of the page as a result, a list of numbers can.
  return [...new Uint8Array(await new Blob(parts).arrayBuffer())];
}
