import type { Page, Route } from 'playwright-core';
import { check as base, expect } from '../support/check.ts';

/** Brings somebody into the chat of the room "demo". */
const check = base.extend('enter', async ({ open, service }) => {
  return async (
    participantName: string,
    { route = '', ...visit }: { route?: string } & Parameters<typeof open>[1] = {},
  ) => {
    const room = service.hosted.roomByAlias('demo')!;
    const query = new URLSearchParams({ room: room.id, app: room.appId, participantName, route });
    const page = await open(`/bench/TextChat?${query}`, visit);
    await expect.poll(() => page.locator('output').last().textContent()).toContain('ChatJoinCompleted');
    return page;
  };
});

const say = async (page: Page, text: string) => {
  await page.getByPlaceholder('Enter your message').fill(text);
  await page.keyboard.press('Enter');
};
const listOf = (page: Page) => page.locator('#message-list').innerText();

check('two people write to each other, also across a lost connection', async ({ enter, service }) => {
  const anna = await enter('Anna');
  const boris = await enter('Boris');
  await say(anna, 'Hello Boris');
  await expect.poll(() => listOf(boris)).toMatch(/Anna[^]*Hello Boris/);

  await service.control('loseRealtime');
  await say(boris, 'Hello Anna');
  await expect.poll(() => listOf(anna)).toContain('Hello Anna');
  await expect.poll(() => listOf(boris)).toContain('Hello Anna');
  expect((await listOf(anna)).match(/Hello Anna/g)).toHaveLength(1);
});

check('who writes quickly loses no letter, and what was not sent stays', async ({ enter }) => {
  const anna = await enter('Anna');
  const input = anna.getByPlaceholder('Enter your message');
  const write = async (...texts: string[]) => {
    await input.click();
    for (const text of texts) {
      await anna.keyboard.type(text);
      await anna.keyboard.press('Enter');
    }
  };
  // These two stay on their way while she writes on.
  const held: Route[] = [];
  await anna.route('**/v1/chat/messages/send', (route) =>
    ['One', 'Four'].includes(route.request().postDataJSON().text) ? held.push(route) : route.continue(),
  );

  await write('One', 'Two', 'Three');
  await expect.poll(() => held.length).toBe(1);
  await held[0]!.continue();
  await expect.poll(() => anna.locator('[data-qa=chat-msg]').allInnerTexts()).toEqual(['One', 'Two', 'Three']);

  await write('Four', 'Five');
  await anna.keyboard.type('Six');
  await expect.poll(() => held.length).toBe(2);
  await held[1]!.fulfill({ status: 500 });
  await anna.getByText('Failed to send message').waitFor();
  expect(await input.inputValue()).toBe('Four\nFive\nSix');
});

check('a file goes to everybody once and can be fetched', async ({ enter }) => {
  const anna = await enter('Anna');
  const boris = await enter('Boris');
  await anna
    .locator('input[type=file]')
    .first()
    .setInputFiles({
      name: 'plan.txt',
      mimeType: 'text/plain',
      buffer: Buffer.from('Meet at noon'),
    });
  await say(anna, 'The plan');
  for (const page of [anna, boris]) {
    await expect.poll(() => listOf(page)).toMatch(/The plan[^]*plan\.txt|plan\.txt[^]*The plan/);
    expect((await listOf(page)).match(/plan\.txt/g)).toHaveLength(1);
  }
});

check('somebody is found in the list of users and written to alone', async ({ enter }) => {
  const anna = await enter('Anna', { route: 'users' });
  const boris = await enter('Boris');
  const clara = await enter('Clara');
  await anna.getByPlaceholder('Search').fill('ori');
  const row = anna.getByRole('listitem').filter({ hasText: 'Boris' });
  await row.hover();
  await row.getByRole('button').click();
  await say(anna, 'Only for you');

  await boris.getByRole('button', { name: /^Direct/ }).click();
  await boris.getByRole('button', { name: /Anna/ }).click();
  await expect.poll(() => listOf(boris)).toContain('Only for you');
  expect(await clara.getByRole('button', { name: /^Direct/ }).count()).toBe(0);
});

check('on a page of its own the chat lets in whom the application allows', async ({ enter, open, service }) => {
  const room = service.hosted.roomByAlias('demo')!;
  const address = `/chat.html?${new URLSearchParams({ app: room.appId, channel: room.id })}`;
  const anna = await enter('Anna');
  const guest = await open(address);
  await guest.getByRole('button', { name: 'Login as guest' }).click();
  await guest.getByPlaceholder('Enter your name').fill('Gustav');
  await guest.getByRole('button', { name: 'Enter the chat' }).click();
  await say(guest, 'Is anybody here?');
  await expect.poll(() => listOf(anna)).toMatch(/Gustav[^]*Is anybody here/);

  await service.control('openChat', { appId: room.appId, accessRegister: true });
  const page = await open(address);
  expect(await page.getByRole('button', { name: 'Login as guest' }).count()).toBe(0);
  await page.getByRole('button', { name: 'Create an account' }).click();
  const submit = page.getByRole('button', { name: 'Create an account' }).last();
  await page.getByPlaceholder('Enter your name').fill('Dora');
  await page.getByPlaceholder('Enter password').fill('12345');
  expect(await submit.isDisabled()).toBe(true);
  await page.getByPlaceholder('Enter password').fill('123456');
  await submit.click();
  await say(page, 'Let me in');
  await expect.poll(() => listOf(page)).toMatch(/Dora[^]*Let me in/);
});
