/*
 * Cuts one visitor off, lets the owner act meanwhile, and checks that the visitor's page catches
 * up with a new message, a deleted one and a changed right to write.
 */
import { check } from '../support/visitor.ts';
import { input, message, write } from './check.ts';

check('who is away for a moment then sees what others did, and keeps what they write', async ({ enter, cut }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna');
  const away = async (meanwhile: () => Promise<unknown>) => {
    const giveBack = await cut(anna);
    // The line stays cut for five seconds at least, and longer if the others need more time.
    await Promise.all([meanwhile(), anna.waitForTimeout(5000)]);
    await giveBack();
  };
  const switchWriting = async () => {
    await olga.locator('[data-qa=settings-button]').click();
    await olga.getByText('Only messages from administrator in public chat').click();
    await olga.locator('[data-qa=close-chat-settings]').click();
  };

  await input(anna).waitFor();
  await away(() => write(olga, 'The first word'));
  await message(anna, 'The first word').waitFor();

  await write(olga, 'A slip');
  await message(anna, 'A slip').waitFor();
  await input(anna).fill('Half a sen');
  await away(async () => {
    await message(olga, 'A slip').locator('#chat-message-container').hover();
    await message(olga, 'A slip').locator('#more-button').click();
    await olga.getByText('Delete message').click();
  });
  await message(anna, 'A slip').waitFor({ state: 'detached' });

  await switchWriting();
  await input(anna).waitFor({ state: 'detached' });
  await away(switchWriting);
  // One element must be both the field and the holder of the draft, which was typed before the
  // field vanished.
  await input(anna).and(anna.getByText('Half a sen')).waitFor();
});
