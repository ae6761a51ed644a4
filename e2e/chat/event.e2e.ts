import type { Page } from 'playwright-core';
import { check as base, expect } from '../support/check.ts';
import { becomeOwner } from '../support/person.ts';

/** `arrive` brings somebody to a webinar that has just begun. */
const check = base
  .extend('eventId', async ({ service: { hosted, origin, owner } }) => {
    const { access_token } = hosted.tokens.open('user', hosted.userByEmail(owner.email)!.id);
    const response = await fetch(`${origin}/v1/spaces/${[...hosted.spaces.keys()][0]}/playback-events`, {
      method: 'POST',
      headers: { authorization: `Bearer ${access_token}`, 'content-type': 'application/json' },
      body: JSON.stringify({ playbackId: 'welcome-show', startDate: new Date() }),
    });
    return ((await response.json()) as { id: string }).id;
  })
  .extend('arrive', async ({ open, service, eventId }) => {
    return async (name: string, { isOwner = false } = {}) => {
      const page = await open('/v1/health');
      if (isOwner) await becomeOwner(page, service);
      await page.goto(`/event/${eventId}`);
      await page.locator('#username-input').fill(name);
      await page.locator('button[type=submit]').click();
      await input(page).waitFor();
      return page;
    };
  });

const input = (page: Page) => page.locator('[data-qa=input-message]');
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

check('an administrator leads the chat of an event', async ({ arrive }) => {
  const olga = await arrive('Olga', { isOwner: true });
  const anna = await arrive('Anna');

  await input(anna).fill('When is the break?');
  await anna.keyboard.press('Enter');
  const question = olga.locator('article').filter({ hasText: 'When is the break?' });
  await question.locator('#chat-message-container').hover();
  await question.locator('#more-button').click();
  await olga.getByText('Pin message').click();
  await anna.locator('#last-pinned-message').getByText('When is the break?').waitFor();
  expect(await anna.locator('#more-button').count()).toBe(0);

  await button(olga, 'Polls').click();
  await button(olga, '+ New poll').click();
  await olga.getByPlaceholder('Enter your question').fill('Tea or coffee?');
  for (const [index, option] of ['Tea', 'Coffee'].entries()) {
    await olga.getByPlaceholder('Enter option').nth(index).fill(option);
  }
  await button(olga, 'Create Poll').click();
  await button(olga, 'Start poll').click();
  await button(anna, 'Tea').click();
  await button(anna, 'Reply').click();
  await expect.poll(() => anna.locator('#poll').innerText()).toMatch(/Tea\s+1\s+Coffee\s+0/);
});

check('the chat of an event comes back from its window', async ({ arrive }) => {
  const anna = await arrive('Anna');
  const opened = anna.waitForEvent('popup');
  await anna.locator('[data-stats=ui_chat_popup_window]').click();
  const popup = await opened;
  await input(popup).waitFor();
  await input(anna).waitFor({ state: 'hidden' });
  await popup.close();
  await input(anna).waitFor();
});
