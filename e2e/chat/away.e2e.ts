import { check } from '../support/visitor.ts';
import { input, message, write } from './check.ts';

check('who is away for a moment then sees what others did, and keeps what they write', async ({ enter, cut }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna');
  const away = async (meanwhile: () => Promise<unknown>) => {
    const giveBack = await cut(anna);
    await Promise.all([meanwhile(), anna.waitForTimeout(5000)]);
    await giveBack();
  };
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
  await away(() => write(olga, 'The first word'));
  await message(anna, 'The first word').waitFor();

  for (const text of ['The plan', 'A slip']) await write(olga, text);
  await message(anna, 'A slip').waitFor();
  await input(anna).fill('Half a sen');
  await away(async () => {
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
