/*
 * Makes the service refuse, delay or fill up, and checks what a person is told and whether they
 * can go on. The table `failures` is played as one visit: each entry makes one request fail, does
 * what sends it, waits for the message, and then tries again with the service in order. Entries
 * therefore rely on the page and the dialogs that the ones before them left open. The other checks
 * cover spaces that can't be entered, answers that come late, and lists too long to be drawn
 * whole.
 */
import type { Page } from 'playwright-core';
import { check, expect } from '../support/check.ts';
import { becomeOwner } from '../support/person.ts';

const button = (page: Page, id: string) => page.locator(`[id="${id}-icon-button"]`);

check('whoever may not enter a space is told so, and the way back leads out of it', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto('/');
  const card = page.getByTestId('space-card');
  for (const [status, text] of [
    [403, "You don't have permission to enter this space"],
    [404, 'This space does not exist'],
    [500, 'Something went wrong'],
  ] as const) {
    // The step back has to bring the cards again before the next answer is prepared.
    await card.waitFor();
    // A single 403 or 404 is enough to be told, while the 500 stands for six requests, so that a
    // client that asks again by itself still meets it.
    await service.answer({ method: 'GET', path: '/v1/spaces/:space', status, times: status === 500 ? 6 : 1 });
    await card.click();
    await page.getByText(text).waitFor();
    await page.goBack();
  }
  // After three refusals the same card still leads into the space.
  await card.click();
  await page.getByText('Demo').waitFor();
});

interface Failure {
  /** The service answers it with 500 as often as the client sends it. */
  request: string;
  /** What the person does, and what they are told. */
  act(page: Page): Promise<unknown>;
  /**
   * Part of the text on the page is enough, and the first match counts.
   */
  told: string;
  /** How they try again, and how it shows that it went well. */
  retry(page: Page): Promise<unknown>;
}

const logOut = async (page: Page) => {
  await page.locator('#basic-user-menu').click();
  await page.locator('#profile-logout').click();
};
const invite = async (page: Page) => {
  await button(page, 'invite').click();
  await page.locator('#invite-user').click();
};
const createAccessLink = async (page: Page) => {
  await button(page, 'create-link').click();
  await page.locator('#add-participant-link-name-input').fill('Vera');
  await page.locator('#check-co-moderator-role').check();
  await button(page, 'save-participant-role-link').click();
};

/** In the order of one visit, which begins on the page of a space. */
const failures: Failure[] = [
  {
    request: 'GET spaces/:space/rooms',
    // The rooms are asked for when the page loads, so a reload is enough to send the request.
    act: (page) => page.reload(),
    told: 'Failed to load rooms',
    async retry(page) {
      await button(page, 'rooms-list-retry').click();
      await page.locator('[data-qa=roomCard]').first().waitFor();
    },
  },
  {
    request: 'GET spaces/:space/users',
    act: (page) => page.reload(),
    told: 'Failed to get list of group users',
    // No button asks for the users again here. The try counts as good once an invitation link has
    // been copied.
    async retry(page) {
      await invite(page);
      // Pressed, it makes room for the next message.
      await page.getByText('Link copied to clipboard').click();
    },
  },
  {
    request: 'POST spaces/:space/invites',
    act: invite,
    told: 'Failed to copy the link',
    async retry(page) {
      // The clipboard still holds the link that the entry before this one copied. It is
      // overwritten first, so that '/invite/' can only come from this try.
      await page.evaluate(() => navigator.clipboard.writeText('old'));
      await invite(page);
      await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toContain('/invite/');
      await page.getByText('Link copied to clipboard').click();
    },
  },
  {
    request: 'PUT spaces/:space/rooms/:room/join-settings/fields',
    // Only the second half of the saving fails: the room itself is made, then its join fields are
    // refused.
    async act(page) {
      await button(page, 'create-room').click();
      await page.getByLabel('Conference name').fill('Monday lesson');
      await button(page, 'next-step').click();
      await button(page, 'save').click();
    },
    told: 'Failed to save room join fields',
    // The room is there all the same.
    async retry(page) {
      // Cancelling closes the dialog but does not take the room back: its card is in the list, and
      // the link of the space shows 4.
      await button(page, 'cancel').click();
      await page.locator('[data-qa=roomCard]').getByText('Monday lesson').waitFor();
      await page.getByTestId('space-link').getByText('4').waitFor();
    },
  },
  {
    request: 'POST spaces/:space/rooms/:room/access-link',
    async act(page) {
      await page.getByTestId('room-access-links').first().click();
      await createAccessLink(page);
    },
    told: 'Failed to save link',
    // The failure leaves the dialog open, so the form is filled again without opening it anew. It
    // is closed at the end, because the next entry presses a button on the page behind it.
    async retry(page) {
      await createAccessLink(page);
      await page.getByTestId('access-link-card').getByText('Vera').waitFor();
      await button(page, 'dialog-close').click();
    },
  },
  {
    request: 'GET spaces/:space/analytics/calls',
    // This leads away from the list of rooms, so the entries that need that list come earlier.
    act: (page) => page.getByTestId('lesson-analytics').first().click(),
    told: 'Error loading session list',
    async retry(page) {
      await button(page, 'statistics-retry').click();
      await page.getByText('There were no sessions on this period').waitFor();
    },
  },
  {
    request: 'DELETE auth/token',
    act: logOut,
    told: 'Something went wrong',
    // A failed attempt leaves the person signed in, with the menu still at hand. This entry has to
    // be the last, since it ends the session that the others need.
    async retry(page) {
      await logOut(page);
      await page.waitForURL('/auth/signin*');
    },
  },
];

check('what fails around a space is told, and another try goes through', async ({ open, service }) => {
  const [spaceId] = service.hosted.spaces.keys();
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto(`/space/${spaceId}`);
  for (const { request, act, told, retry } of failures) {
    // 'GET spaces/:space/rooms' becomes the method GET and the path '/v1/spaces/:space/rooms'.
    const [method, path] = request.split(' ');
    // 99 is more than the client sends in one step, so its own repeated tries can't hide the
    // failure.
    await service.answer({ method, path: `/v1/${path}`, status: 500, times: 99 });
    await act(page);
    await page.getByText(told).first().waitFor();
    // Lifts what is left of the 99 failures, which the new try would otherwise run into.
    await service.control('reset');
    await retry(page);
  }
});

check('a slow service loses nothing and makes nothing twice', async ({ open, service }) => {
  const [spaceId] = service.hosted.spaces.keys();
  const page = await open('/v1/health');
  await becomeOwner(page, service);

  // Holds the list back for 4 seconds, long enough to open the dialog and type a name before it
  // arrives.
  await service.answer({ method: 'GET', path: '/v1/spaces/:space/rooms', delayMs: 4000 });
  await page.goto(`/space/${spaceId}`);
  await button(page, 'create-room').click();
  const name = page.getByLabel('Conference name');
  await name.fill('Monday lesson');
  await page.getByText('Lobby').waitFor();
  // The list has arrived by now, and has neither closed the dialog nor emptied its field.
  expect(await name.inputValue()).toBe('Monday lesson');

  await page.goto('/');
  await button(page, 'grid-add').click();
  await page.getByLabel('Name').fill('English');
  // Longer than the client waits.
  await service.answer({ method: 'POST', path: '/v1/spaces', delayMs: 10_500 });
  await button(page, 'create-or-save-space').click();
  await page.getByText('Space saving error').waitFor();
  // The client has given up, but the service still finishes: the new space joins the one that was
  // there, which makes 2.
  await expect.poll(() => service.hosted.spaces.size).toBe(2);
  // After its time ran out, the client must not send the request again, or there would be a second
  // space of the same name.
  expect(await service.requests('POST /v1/spaces')).toHaveLength(1);
});

check('of many spaces and rooms only those in view are drawn', async ({ open, service }) => {
  const { hosted, owner } = service;
  const [spaceId] = hosted.spaces.keys();
  const ownerId = hosted.userByEmail(owner.email)!.id;
  // Numbers 2 to 650 add 649 spaces to the one that is there. They are put straight into the
  // service, which spares as many visits to a dialog.
  for (let number = 2; number <= 650; number += 1) hosted.addSpace({ name: `Space ${number}`, ownerId });
  for (let number = 4; number <= 200; number += 1) {
    hosted.addRoom({ spaceId: spaceId!, name: `Room ${number}`, type: 'lesson' });
  }
  const page = await open('/v1/health');
  await becomeOwner(page, service);

  // `last` is the card at the far end of each list: the newest of the spaces, but 'Demo' among the
  // rooms.
  for (const { address, cards, last } of [
    { address: '/', cards: page.getByTestId('space-card'), last: page.locator('[data-qa-space-name="Space 650"]') },
    { address: `/space/${spaceId}`, cards: page.locator('[data-qa=roomCard]'), last: page.getByText('Demo') },
  ]) {
    await page.goto(address);
    // The wheel turns what is under the mouse, so the mouse has to be over the list first.
    await cards.first().hover();
    await expect
      .poll(async () => {
        // The count is checked before each turn of the wheel. With 30 cards or more it throws, so
        // the list is not scrolled on, and the poll runs out of time instead of reaching the end.
        expect(await cards.count()).toBeLessThan(30);
        await page.mouse.wheel(0, 20_000);
        return last.isVisible();
      })
      .toBe(true);
  }
});
