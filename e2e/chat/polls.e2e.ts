/*
 * Takes polls through their life in a chat opened on a bench page, where the name stands in the
 * address and no form is sent. Olga, as owner, writes and starts a poll through `startNew`; Anna
 * answers it in her sheet; Olga then ends it and reads the results. As `enter` returns only when
 * the list is there, both are in the room before the first poll starts.
 */
import type { Page } from 'playwright-core';
import { check as base, expect } from '../support/check.ts';
import { becomeOwner } from '../support/person.ts';

/** `enter` opens the chat of a room whose page leaves the polls to it. */
const check = base.extend('enter', async ({ open, service }) => {
  return async (name: string, { isOwner = false } = {}) => {
    const page = await open('/v1/health');
    if (isOwner) await becomeOwner(page, service);
    await page.goto(`/bench/Chat?name=${name}`);
    await page.locator('#message-list > div').waitFor();
    return page;
  };
});

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const sheet = (page: Page) => page.locator('#poll');

/**
 * `fillIn` also decides the kind: with it the form stays at options, without it the poll takes
 * free text. It runs after the question is filled and before the poll is created.
 */
async function startNew(page: Page, question: string, fillIn?: () => Promise<void>) {
  await button(page, '+ New poll').click();
  if (!fillIn) await button(page, 'Open ended').click();
  await page.getByPlaceholder('Enter your question').fill(question);
  await fillIn?.();
  await button(page, 'Create Poll').click();
  await button(page, 'Start poll').click();
}

check('the chat itself asks, counts and keeps the results', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna');
  await button(olga, 'Polls').click();

  await startNew(olga, 'What to eat?', async () => {
    for (const [index, option] of ['Soup', 'Rice', 'Cake'].entries())
      await olga.getByPlaceholder('Enter option').nth(index).fill(option);
    await olga.getByText('Several').click();
  });
  // Two choices stand together because 'Several' was clicked; the counts come in the order of the
  // options, not of the clicks.
  for (const option of ['Cake', 'Soup']) await button(anna, option).click();
  await button(anna, 'Reply').click();
  await expect.poll(() => sheet(anna).innerText()).toMatch(/Soup\s+1\s+Rice\s+0\s+Cake\s+1/);

  await button(olga, 'Complete poll').click();
  // The sheet must be gone from Anna's page before the next poll opens one there.
  await expect.poll(() => sheet(anna).count()).toBe(0);
  await button(olga, 'See results').click();
  await expect.poll(() => olga.locator('article').innerText()).toMatch(/Today[^]+Soup\s+1\s+Rice\s+0\s+Cake\s+1/);
  await button(olga, 'Back').click();

  await startNew(olga, 'What is missing?');
  await anna.getByPlaceholder('Your reply').fill(' ');
  await anna.getByText('Answer must be longer').waitFor();
  await anna.getByPlaceholder('Your reply').fill('More light');
  await button(anna, 'Reply').click();
  await anna.getByText('Your answer has been accepted').waitFor();
});
