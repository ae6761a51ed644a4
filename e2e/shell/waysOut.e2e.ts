/*
 * Clicks the links that lead out of the client and reads the page that each opens. The first check
 * goes as a guest through the entry page and the call, then as the owner through the start page;
 * the second joins a webinar that is already running and leaves it. Both pass their links to
 * `follow`, which takes a link that opens a new page in the same browser context, returns the text
 * of its `main` and closes it again.
 */
import type { Locator } from 'playwright-core';
import { check, expect } from '../support/check.ts';
import { askAsOwner, becomeOwner } from '../support/person.ts';
import { join, waitForCall } from '../support/visitor.ts';

/** What the page says that a click opens beside this one. */
async function follow(way: Locator) {
  // The wait starts together with the click, since a page that opened before anyone listened would
  // be missed.
  const [page] = await Promise.all([way.page().context().waitForEvent('page'), way.click()]);
  const text = await page.locator('main').innerText();
  await page.close();
  return text;
}

check('links that leave the client say what the hosted service has there', async ({ open, service }) => {
  const guest = await open('/room/demo');
  expect(await follow(guest.getByText('Terms of Use'))).toContain('terms of use');
  await join(guest, 'Anna');
  await waitForCall(guest);
  expect(await follow(guest.getByText('Registration'))).toContain('where people sign up');

  const owner = await open('/v1/health', { language: 'ru' });
  await becomeOwner(owner, service);
  await owner.goto('/');
  expect(await follow(owner.locator('#analytics-icon-button'))).toContain('аналитика встреч');
  expect(await follow(owner.locator('#knowledge-base-icon-button'))).toContain('центр помощи');
});

check('so do the banner of the welcome webinar and the page after it', async ({ open, service }) => {
  // The banner stands there from the 12th second to the 60th.
  const showing = { playbackId: 'welcome-show', startDate: new Date(Date.now() - 15_000) };
  // Dated 15 seconds back, the webinar is 3 seconds into the banner's span, which leaves 45
  // seconds for joining and clicking.
  const { id } = (await (await askAsOwner(service, 'POST', 'playback-events', showing)).json()) as { id: string };
  const guest = await open(`/event/${id}`);
  await guest.locator('#username-input').fill('Anna');
  await guest.locator('button[type=submit]').click();
  expect(await follow(guest.getByText('Have a look'))).toContain('the webinar promises');
  await guest.getByTestId('leave-room').click();
  expect(await follow(guest.getByTestId('apply-dialog-button'))).toContain('public site');
});
