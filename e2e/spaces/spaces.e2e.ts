/*
 * Walks an owner, a moderator and a plain member through spaces, rooms, autowebinars, members,
 * integrations and call statistics. Most checks open a neutral path of the service, sign in there
 * with `becomeOwner`, and then load the page under test. `service.hosted` is the live state behind
 * the pages: checks put data into it directly and read results from it without asking over HTTP.
 * With `service.answer` they plan a failure for a coming request, to see that the page reports it
 * and that a second attempt works.
 */
import type { Page } from 'playwright-core';
import { check, expect } from '../support/check.ts';
import { Attendance } from '../../service/state/attendance.ts';
import type { Call } from '../../service/state/calls.ts';
import { askAsOwner, becomeOwner } from '../support/person.ts';

/**
 * Matches the id as an attribute value. An id that begins with a digit is no valid `#` selector
 * without escaping, and one of the ids below begins with the id of a user.
 */
const button = (page: Page, id: string) => page.locator(`[id="${id}-icon-button"]`);
const clipboard = (page: Page) => page.evaluate(() => navigator.clipboard.readText());

check('an owner makes a space, renames it and deletes it', async ({ open, service }) => {
  const page = await open('/v1/health');
  // Signing in comes before the app is loaded at `/`, which then starts with the owner's session.
  await becomeOwner(page, service);
  await page.goto('/');
  const cards = page.getByTestId('space-card');
  await cards.first().waitFor();

  await button(page, 'grid-add').click();
  const save = button(page, 'create-or-save-space');
  // Blanks do not count as a name, so saving stays disabled. The name typed next has spaces at
  // both ends, and the service must get it without them.
  await page.getByLabel('Name').fill('   ');
  expect(await save.isDisabled()).toBe(true);
  await page.getByLabel('Name').fill(' English ');
  await page.getByLabel('Description').fill('For children');
  await page.locator('#image-selector input').setInputFiles('call.png');
  await page.getByTestId('change-avatar').click();
  // The space is made, but its description does not arrive: trying again makes no second one.
  await service.answer({ method: 'PUT', path: '/v1/spaces/*', status: 400 });
  await save.click();
  // Clicking a message closes it, so that the next one can be shown.
  await page.getByText('Space saving error').click();
  await save.click();
  await page.getByText('Space successfully saved').waitFor();
  expect(await cards.count()).toBe(2);
  // Two saves, but one POST: the page remembers the space that it has already made.
  expect((await service.requests('POST /v1/spaces')).map(({ body }) => body)).toEqual([{ name: 'English' }]);

  // New spaces stand at the end of the Map. This is the service's own object, not a copy, so later
  // changes show in it without reading it again.
  const made = [...service.hosted.spaces.values()].at(-1)!;
  expect(made).toMatchObject({ description: 'For children', logo: expect.stringContaining('/v1/files/') });

  const english = page.locator('[data-qa-space-name="English"]');
  // The link to edit stands beside the named element, hence the step up to the parent.
  await english.locator('..').getByText('Edit').click();
  await page.getByLabel('Name').fill('Advanced English');
  // What a colleague saves meanwhile stays.
  Object.assign(made, { description: 'For adults' });
  await save.click();
  await page.locator('[data-qa-space-name="Advanced English"]').waitFor();
  expect(made).toMatchObject({ name: 'Advanced English', description: 'For adults' });

  await button(page, 'search').click();
  await page.locator('#grid-search-input').fill('advanced');
  await expect.poll(() => cards.count()).toBe(1);
  await page.locator('#grid-search-input').fill('nobody');
  await page.getByText('Nothing found').waitFor();
  await page.keyboard.press('Escape');
  // Escape ends the search, and both spaces are back.
  await expect.poll(() => cards.count()).toBe(2);

  await page.locator('[data-qa-space-name="Advanced English"]').locator('..').getByText('Edit').click();
  await button(page, 'delete-space').click();
  // Chosen by its name, because the dialog for editing the space was opened before it.
  await page.getByRole('dialog', { name: 'Delete space' }).getByTestId('apply-dialog-button').click();
  await expect.poll(() => cards.count()).toBe(1);
  expect(service.hosted.spaces.size).toBe(1);

  // The last one is deleted on its own page.
  await cards.click();
  await button(page, 'rooms-edit-space').click();
  await button(page, 'delete-space').click();
  await page.getByRole('dialog', { name: 'Delete space' }).getByTestId('apply-dialog-button').click();
  // With its space gone the page has nothing left to show, and leads to the start page with its
  // offer to make a first space.
  await page.waitForURL('/');
  await page.getByText('Create new space').waitFor();
});

check('an owner makes a room, renames it, hands out its link, opens it and deletes it', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  const [spaceId] = service.hosted.spaces.keys();
  // The service may have kinds of rooms that are newer than this client.
  Object.assign(service.hosted.roomByAlias('lobby')!, { type: 'stage' });
  await page.goto(`/space/${spaceId}`);
  const cards = page.locator('[data-qa=roomCard]');
  // All three rooms are listed, among them the lobby, whose kind was just changed.
  await expect.poll(() => cards.count()).toBe(3);

  await button(page, 'create-room').click();
  await page.getByLabel('Conference name').fill('Monday lesson');
  await button(page, 'next-step').click();
  // The room is made, but not all of its settings arrive: trying again makes no second one.
  await service.answer({ method: 'PUT', path: '/v1/spaces/:space/rooms/:room/join-settings/fields', status: 400 });
  await button(page, 'save').click();
  await page.getByText('Failed to save room join fields').click();
  await button(page, 'save').click();
  // The newest stands first, as the controls say.
  const room = cards.first();
  await room.getByText('Monday lesson').waitFor();
  // The next message comes when this one has gone.
  await page.getByText('Meeting successfully saved').click();
  await button(page, 'edit-room').first().click();
  // A click waits until the room has come anew; typing does not.
  await page.getByLabel('Conference name').click();
  await page.getByLabel('Conference name').fill('Tuesday lesson');
  await button(page, 'save').click();
  await room.getByText('Tuesday lesson').waitFor();
  await page.getByText('Meeting successfully saved').click();

  // The link, the address of the call and the card all carry this alias, so it is read once and
  // compared below.
  const alias = await room.getAttribute('data-qa-alias');
  await room.hover();
  await room.getByText('Invite a participant').click();
  await page.getByText('Link copied to clipboard').click();
  expect(await clipboard(page)).toBe(`${service.origin}/room/${alias}`);

  await room.getByTestId('room-access-links').click();
  await page.getByText('Created links with roles').waitFor();
  await button(page, 'dialog-close').click();

  await page.getByTestId('tab-webinar').click();
  await expect.poll(() => cards.count()).toBe(1);
  // The list stays as it is under the records of a room.
  await button(page, 'download-records').click();
  await page.waitForURL('/room/*/records');
  await button(page, 'dialog-close').click();
  await page.waitForURL(`/space/${spaceId}`);
  // Counted at once, without polling: the filter must still be in force when the records are
  // closed, not come back after a while.
  expect(await cards.count()).toBe(1);
  await page.getByTestId('tab-all').click();
  await expect.poll(() => cards.count()).toBe(4);

  // A page that is enlarged in the browser has little room, and leads everywhere all the same.
  await page.setViewportSize({ width: 683, height: 470 });
  await page.getByTestId('auto-webinars-link').waitFor();
  const start = room.getByText('Start conference');
  const [card, { x, width }] = [(await room.boundingBox())!, (await start.boundingBox())!];
  // The right edge of the button has to lie within the card. With a card from 20 to 430, a button
  // at 300 that is 120 wide ends at 420 and fits; one of 140 would stick out.
  expect(x + width).toBeLessThan(card.x + card.width);

  await start.click();
  await page.waitForURL(`/room/${alias}`);
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.goBack();
  await button(page, 'edit-room').first().click();
  const refusal = { code: 'conflict_request', message: 'Not allowed to delete room with active call' };
  // The page must show the reason that the service gives, which is why the text is looked for in
  // the message below.
  await service.answer({ method: 'DELETE', path: '/v1/spaces/:space/rooms/:room', status: 409, body: refusal });
  await button(page, 'delete-room').click();
  await button(page, 'apply-dialog-button').click();
  await page.getByText('active call').click();
  // As people do who know no other click.
  await button(page, 'delete-room').dblclick();
  // The double click must open one dialog. With two, this locator would match two buttons and the
  // click would fail.
  await button(page, 'apply-dialog-button').click();
  await expect.poll(() => cards.count()).toBe(3);
  await page.getByText('Meeting successfully deleted').waitFor();
});

check('on a phone an owner makes a room, renames it, joins it and signs out', async ({ open, service }) => {
  const page = await open('/v1/health', { device: 'phone' });
  // Asks the page to do without animations, so that a tap does not have to wait for a moving
  // target.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await becomeOwner(page, service);
  await page.goto('/');
  await page.getByTestId('space-card').tap();
  await button(page, 'create-room').tap();
  await page.getByLabel('Conference name').fill('Monday lesson');
  await button(page, 'next-step').tap();
  await button(page, 'save').tap();
  const room = page.locator('[data-qa=roomCard]').first();
  await room.getByText('Monday lesson').waitFor();

  // Opens the menu of the first card and taps an entry. The newest room stands first, so this is
  // the room made above, under its old name and its new one.
  const choose = async (item: string) => {
    await button(page, 'room-card-more').first().tap();
    await page.locator(`#${item}`).tap();
  };
  await choose('room-settings');
  await page.locator('#menu-CommonSettings').tap();
  await page.getByLabel('Conference name').fill('Tuesday lesson');
  await page.getByLabel('Close').tap();
  await button(page, 'save').tap();
  await room.getByText('Tuesday lesson').waitFor();
  await choose('analytics');
  await page.waitForURL('/room/*/statistics');
  // Back from the statistics to the space, whose cards the next step needs.
  await page.goBack();

  await room.getByText('Join').tap();
  await page.locator('#join-icon-button').waitFor();
  await page.goBack();
  await page.locator('#back-to-spaces-link').tap();
  await page.getByTestId('space-card').waitFor();
  await page.locator('#basic-user-menu').tap();
  await page.locator('#profile-logout').tap();
  await page.waitForURL(/signin/);
});

check('whoever waits at the end of a list finds its next page there', async ({ open, service }) => {
  const { hosted, owner } = service;
  const [spaceId] = hosted.spaces.keys();
  const ownerId = hosted.userByEmail(owner.email)!.id;
  // With the entries that are there from the start, each list is longer than two pages of twenty,
  // so a page too many would be noticed.
  for (let number = 1; number <= 45; number += 1) {
    hosted.addRoom({ spaceId: spaceId!, name: `Room ${number}`, type: 'lesson' });
    hosted.addSpace({ name: `Space ${number}`, ownerId });
    await askAsOwner(service, 'POST', 'playbacks', { name: `Show ${number}` });
  }
  const page = await open('/v1/health');
  await becomeOwner(page, service);

  // Address, path of the list, and three names: the last entry of the first page, the first of the
  // second, and the very last. Rooms come newest first: 45 down to 26 are twenty, so 25 opens the
  // next page. Spaces come oldest first: the one that was there and 1 to 19 make twenty, so 20
  // follows. The autowebinars are counted like the spaces.
  const lists = [
    [`/space/${spaceId}`, '/v1/spaces/:spaceId/rooms', ['Room 26', 'Room 25', 'Demo']],
    ['/', '/v1/spaces', ['Space 19', 'Space 20', 'Space 45']],
    [`/space/${spaceId}/playbacks`, '/v1/spaces/:spaceId/playbacks', ['Show 19', 'Show 20', 'Show 45']],
  ] as const;
  for (const [address, path, names] of lists) {
    const [endOfPage, next, last] = names.map((name) => page.getByText(name, { exact: true }));
    const answer = { method: 'GET', path, pageSize: 20, times: 9 };
    // Clears what the round before has planned, so that its answers do not reach into this one.
    await service.control('reset');
    await service.answer(answer);
    await page.goto(address);
    await page
      .getByText(/^(Room|Space|Show) /)
      .first()
      .waitFor();
    // The wheel acts where the pointer is, so it is put over the middle of the list.
    await page.mouse.move(640, 400);
    // Also forgets the requests seen so far, so that the first page is not counted below. The new
    // plan holds back the next page for a second, long enough to reach the end of the list before
    // it arrives.
    await service.control('reset');
    await service.answer({ ...answer, delayMs: 1000 });
    // An element that is missing or not drawn has no box; -1 then stands for its position and the
    // answer is no. Otherwise its top must lie within the window's height of 800: 640 is in sight,
    // 950 is below.
    const isEndInSight = async () => {
      const { y = -1 } = (await endOfPage!.boundingBox()) ?? {};
      return y > 0 && y < 800;
    };

    await page.mouse.wheel(0, 9000);
    await expect.poll(isEndInSight).toBe(true);
    // Attached, not visible, because the new entries may be added below the edge of the window.
    await next!.waitFor({ state: 'attached' });
    // Time enough to go on to the end of the new page.
    await page.waitForTimeout(300);
    const asked = await service.requests(`GET ${path.replace(':spaceId', spaceId!)}`);
    // Two things at once: the list has not jumped away from where the reader was, and a single
    // further page was asked for although there are more.
    expect([await isEndInSight(), asked.length]).toEqual([true, 1]);
    // Now the reader scrolls on. The pages still missing must come one by one until the last entry
    // is in sight.
    await expect
      .poll(async () => {
        await page.mouse.wheel(0, 9000);
        return last!.isVisible();
      })
      .toBe(true);
  }
});

check(
  'a list that does not come says so; a conference is made from among the autowebinars',
  async ({ open, service }) => {
    const page = await open('/v1/health');
    await becomeOwner(page, service);
    await service.answer({ method: 'GET', path: '/v1/spaces/:space/rooms', status: 400 });
    await page.goto('/');
    await page.getByTestId('space-card').click();
    // The message has to stand right after the filter, in the place of the list, not just anywhere
    // on the page.
    await page.locator('#rooms-filter + div').getByText('Failed to load rooms').waitFor();

    await page.getByTestId('auto-webinars-link').click();
    await button(page, 'create-playback-webinar').click();
    // Turns the form for an autowebinar into one for a conference, whose steps then follow.
    await page.locator('#check-conference').check();
    await page.getByLabel('Conference name').fill('Monday lesson');
    await button(page, 'next-step').click();
    await page.getByText('New conference creation').waitFor();
    await button(page, 'save').click();
    // Three rooms from the start and the new conference make 4.
    await page.getByTestId('space-link').getByText('4').waitFor();

    // A dialog of the space does not follow whoever leaves it.
    await button(page, 'rooms-edit-space').click();
    await button(page, 'create-or-save-space').waitFor();
    // Two steps back, past the space to the start page, while the dialog is open. The page is not
    // loaded anew by this, so the dialog has to be taken down by the app.
    await page.evaluate(() => history.go(-2));
    await page.getByTestId('space-card').waitFor();
    await expect.poll(() => page.locator('dialog').count()).toBe(0);
  },
);

check(
  'an owner invites people and changes what they may do; a plain member may do little',
  async ({ open, service }) => {
    const { hosted } = service;
    const [space] = hosted.spaces.values();
    const anna = hosted.addUser({ username: 'Anna', email: 'anna@school.example', password: 'secret' });
    // Anna is made a plain member directly in the service, so that the page finds her in the list
    // when it loads.
    space!.members.set(anna.id, 'role_space_user');

    const page = await open('/v1/health');
    await becomeOwner(page, service);
    await page.goto(`/space/${space!.id}`);
    await button(page, 'invite').click();
    await page.locator('#invite-moderator').click();
    await page.getByText('Link copied to clipboard').click();
    // Compares the beginning of the link up to the space. What follows is not checked here.
    expect(await clipboard(page)).toContain(`${service.origin}/invite/${space!.id}/`);

    await button(page, 'invite').click();
    await page.locator('#invite-list').click();
    const settings = button(page, `${anna.id}-user-settings-menu`);
    await settings.click();
    await page.getByText('Administrator (Can assign admins)').click();
    // The right to assign admins is kept apart from the role, so both are read. Going back to
    // participant must take away both, or she could still appoint others.
    await expect
      .poll(() => [space!.members.get(anna.id), space!.userManagers.has(anna.id)])
      .toEqual(['role_space_moderator', true]);
    await settings.click();
    await page.locator('.popup').getByText('Participant', { exact: true }).click();
    await expect
      .poll(() => [space!.members.get(anna.id), space!.userManagers.has(anna.id)])
      .toEqual(['role_space_user', false]);
    await settings.click();
    // While the service starts anew, the gateway before it knows nobody.
    await service.answer({ method: 'DELETE', path: '/v1/spaces/:space/users/role', status: 404 });
    await page.locator('#delete-user').click();
    await page.getByText('Failed to change user role').waitFor();
    await settings.click();
    await page.locator('#delete-user').click();
    await settings.waitFor({ state: 'detached' });
    // Whoever was removed does not come back with a search.
    await page.locator('#search-user-input').fill('anna');
    await page.getByText('Not found').waitFor();
    expect(space!.members.has(anna.id)).toBe(false);

    // Makes her a member again, for the part in which she looks at the space herself.
    space!.members.set(anna.id, 'role_space_user');
    const other = await open('/v1/health');
    // Signs in with Anna's email through a copy. The `owner` of the service itself stays as it is.
    await becomeOwner(other, { ...service, owner: { ...service.owner, email: anna.email } });
    await other.goto(`/space/${space!.id}`);
    await other.getByText('Demo').waitFor();
    expect(await button(other, 'edit-room').first().isDisabled()).toBe(true);
    // Counting does not wait, so an empty result has meaning only because the room's name was
    // awaited first and the page is drawn.
    for (const id of ['create-room', 'invite', 'tariffs']) expect(await button(other, id).count()).toBe(0);
    await other.goto('/room/demo/statistics');
    await other.waitForURL('/');
    // A member who opens the statistics by address is led to the start page and told why.
    await other.getByText('Access Denied').waitFor();
  },
);

check('secrets for other programs are shown once', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  const [spaceId] = service.hosted.spaces.keys();
  await page.goto(`/space/${spaceId}`);
  await button(page, 'integration').click();

  await button(page, 'get-personal-token').click();
  await page.getByLabel('Token name').fill(' CRM ');
  await page.keyboard.press('Enter');
  await page.getByText('Token copied to clipboard').waitFor();
  const token = await page.locator('#new-personal-token-input').inputValue();
  // The length is checked too, since two empty strings would also be equal.
  expect([token.length > 20, await clipboard(page)]).toEqual([true, token]);
  // Asks from the test's own process, so the page's session plays no part and the token alone
  // decides: it gives the owner's profile now, and 401 once it is deleted.
  const askWithToken = () => fetch(`${service.origin}/v1/users/me`, { headers: { authorization: `Bearer ${token}` } });
  expect(await (await askWithToken()).json()).toMatchObject({ email: service.owner.email });
  // Only its own button closes it.
  await page.mouse.click(5, 400);
  await button(page, 'apply-dialog-button').click();
  await page.getByTitle('CRM').locator('..').getByText('Delete').click();
  // The question lies on top of the dialog with the integrations, so it is the last of the open
  // dialogs.
  await page.getByRole('dialog').last().getByTestId('apply-dialog-button').click();
  await page.getByTitle('CRM').waitFor({ state: 'detached' });
  expect((await askWithToken()).status).toBe(401);

  const secret = page.locator('#client-secret-input');
  await button(page, 'save-username').click();
  await expect.poll(() => secret.inputValue()).not.toBe('');
  await page.locator('#webhook-url-input').fill('https://hooks.example');
  await button(page, 'saveWebhook').click();
  await expect.poll(() => page.locator('#webhook-secret-input').inputValue()).not.toBe('');

  await button(page, 'dialog-close').click();
  await button(page, 'integration').click();
  // Waits for the id before looking at the secret. An empty secret would prove nothing while the
  // fields are still being loaded.
  await expect.poll(() => page.locator('#client-id-input').inputValue()).not.toBe('');
  expect(await secret.inputValue()).toBe('');
  await button(page, 'deleteWebhook').click();
  await expect.poll(() => page.locator('#webhook-url-input').inputValue()).toBe('');
  // The token was shown and copied, but it must not turn up in what the page logs.
  expect(page.log.filter((line) => line.includes(token))).toEqual([]);
});

check('a moderator looks back at the calls of a room', async ({ open, service }) => {
  const room = service.hosted.roomByAlias('demo')!;
  const call = { roomId: room.id, spaceId: room.spaceId } as Call;
  const earlier = new Date(Date.now() - 20 * 24 * 60 * 60_000).toISOString();
  // `at` counts minutes from the midnight that began today, in local time: 'one' lasts from 00:01
  // to 00:06, 'two' from 00:10 to 00:50. 'zero' lies twenty days back, outside the period that the
  // page shows at first. The numbers of guests differ, so each call can be told by its count.
  service.hosted.calls.past.push(
    { ...call, id: 'zero', startedAt: earlier, finishedAt: earlier, ...attendedBy('a', 'b') },
    { ...call, id: 'one', startedAt: at(1), finishedAt: at(6), ...attendedBy('a') },
    { ...call, id: 'two', startedAt: at(10), finishedAt: at(50), ...attendedBy('a', 'b', 'c') },
  );
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto(`/space/${room.spaceId}`);
  // The same order again is turned round.
  for (const place of ['first', 'last'] as const) {
    await button(page, 'sort-by').click();
    await page.locator('#sort-call').click();
    // Calls `first()` in one round and `last()` in the other. Demo is the room given calls here,
    // so it stands at the top, then at the bottom.
    const card = page.locator('[data-qa=roomCard]')[place]();
    await expect.poll(() => card.getAttribute('data-qa-alias')).toBe('demo');
  }
  await page.locator(`[data-qa-alias=demo]`).getByTestId('lesson-analytics').click();
  await page.getByText('1 participant', { exact: true }).waitFor();
  await page.getByText('3 participants', { exact: true }).waitFor();

  // The last button belongs to call 'two', as the 3 in its total below confirms.
  const [download] = await Promise.all([page.waitForEvent('download'), button(page, 'download-report').last().click()]);
  expect(download.suggestedFilename()).toMatch(/^call-.*\.xlsx$/);
  await button(page, 'open-pulse').last().click();
  await expect.poll(() => page.getByRole('button', { name: 'Total online' }).textContent()).toContain('3');
  await button(page, 'statistics-back').click();
  await page.waitForURL('/room/demo/statistics');

  // The page is drawn by now, so the absence of 'zero' is due to the period.
  expect(await page.getByText('2 participants', { exact: true }).count()).toBe(0);
  // In the calendar PageUp goes a month back and Enter takes that day. A month is longer than
  // twenty days: on 15 May the period then starts on 15 April, and a call of 25 April falls into
  // it.
  await page.locator('#statistics-period-date-picker').click();
  // From this day of the last month on.
  for (const key of ['PageUp', 'Enter']) await page.locator('[data-date][tabindex="0"]').press(key);
  for (const count of [2, 3]) await page.getByText(`${count} participants`, { exact: true }).waitFor();
});

/**
 * Describes who was in a call in the two forms that a call carries, built from the same names so
 * that they agree. One name serves as all three arguments of `add`.
 */
function attendedBy(...names: string[]) {
  const attendance = new Attendance();
  for (const name of names) attendance.add(name, name, name);
  return { attendance, participantIds: new Set(names) };
}

/** Today. */
const at = (minute: number) => new Date(new Date().setHours(0, minute, 0, 0)).toISOString();

check('a search outlives a narrower window and a saved space', async ({ open, service }) => {
  const { hosted, owner } = service;
  const [spaceId] = hosted.spaces.keys();
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto(`/space/${spaceId}`);
  const rooms = page.locator('[data-qa=roomCard]');
  const field = page.locator('#rooms-filter-search-input');
  await button(page, 'search').click();
  await field.fill('Lobby');
  await expect.poll(() => rooms.count()).toBe(1);
  for (const width of [390, 1280]) {
    await page.setViewportSize({ width, height: 800 });
    // The button for the search is hidden at 390 and visible at 1280. Waiting for that makes sure
    // the layout has changed before the field and the list are read.
    await button(page, 'search').waitFor({ state: width > 400 ? 'visible' : 'hidden' });
    expect([await field.inputValue(), await rooms.count()]).toEqual(['Lobby', 1]);
  }

  const described = { description: 'For adults', logo: '/favicon.svg' };
  // Given a description and a logo, so that there is something to clear below.
  hosted.addSpace({ name: 'English', ownerId: hosted.userByEmail(owner.email)!.id, ...described });
  await page.goto('/');
  const spaces = page.getByTestId('space-card');
  await expect.poll(() => spaces.count()).toBe(2);
  await button(page, 'search').click();
  await page.locator('#grid-search-input').fill('Eng');
  await expect.poll(() => spaces.count()).toBe(1);
  await spaces.locator('..').getByText('Edit').click();
  // The new name still matches 'Eng', so the card must stay in the list as long as the search
  // holds.
  await page.getByLabel('Name').fill('English I');
  await page.getByLabel('Description').clear();
  await page.getByTestId('remove-avatar-btn').click();
  await button(page, 'create-or-save-space').click();
  await page.locator('[data-qa-space-name="English I"]').waitFor();
  // `toMatchObject` fails when a listed field is absent, so the request has to name the cleared
  // description and logo too, not just the new name.
  expect((await service.requests('PUT /v1/spaces/'))[0]!.body).toMatchObject({
    name: 'English I',
    description: '',
    logo: '',
  });
  // There are two spaces by now. One card means that saving has not ended the search.
  expect(await spaces.count()).toBe(1);
});

check(
  'who comes from the public site after a call with others lands in a space of their own',
  async ({ open, service }) => {
    await service.control('flags', { vqReEntryFromLandingNoGroups: true });
    const page = await open('/v1/health');
    await becomeOwner(page, service);
    // Runs before the page's own scripts at every load, so the app finds the entry when it starts.
    await page.addInitScript(() => sessionStorage.setItem('signInFromLandingPage', 'true'));
    // Passes on the real answer with one field changed: the last call was in a space that is not
    // among the owner's.
    await page.route('**/v1/users/me', async (route) => {
      const response = await route.fetch();
      const user = await response.json();
      await route.fulfill({ response, json: { ...user, meta: { ...user.meta, lastCallSpaceId: 'of-others' } } });
    });
    await page.goto('/');
    // The space expected is the owner's own, the first that the service holds, and not the one
    // named in the profile.
    await page.waitForURL(`/space/${[...service.hosted.spaces.keys()][0]}`);
  },
);
