import type { Page } from 'playwright-core';
import { check } from '../support/visitor.ts';
import { input, message, write } from './check.ts';

/** Five seconds without a network, as everybody has them every day. */
async function lose(page: Page, meanwhile: () => Promise<unknown>) {
  await page.context().setOffline(true);
  await Promise.all([meanwhile(), page.waitForTimeout(5000)]);
  await page.context().setOffline(false);
}

check('whoever is away for a moment then sees what moderators did, and keeps what they write', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna');
  const choose = async (text: string, entry: string) => {
    await message(olga, text).locator('#chat-message-container').hover();
    await message(olga, text).locator('#more-button').click();
    await olga.getByText(entry).click();
  };
  const switchWriting = async () => {
    await olga.locator('[data-qa=settings-button]').click();
    await olga.getByText('Only messages from administrator in public chat').click();
    await olga.locator('[data-qa=close-chat-settings]').click();
  };

  await input(anna).waitFor();
  await lose(anna, () => write(olga, 'The first word'));
  await message(anna, 'The first word').waitFor();

  for (const text of ['The plan', 'A slip']) await write(olga, text);
  await message(anna, 'A slip').waitFor();
  await input(anna).fill('Half a sen');
  await lose(anna, async () => {
    await choose('The plan', 'Pin message');
    await choose('A slip', 'Delete message');
    await switchWriting();
  });
  await anna.locator('#last-pinned-message').getByText('The plan').waitFor();
  await message(anna, 'A slip').waitFor({ state: 'detached' });
  await input(anna).waitFor({ state: 'detached' });

  await switchWriting();
  await input(anna).and(anna.getByText('Half a sen')).waitFor();
});
