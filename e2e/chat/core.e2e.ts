/*
 * Tests the chat on its own page, mostly with guests who enter by name. Messages are followed from
 * the field of one person to the pages of others, while the connection drops, an answer is lost or
 * a request is held. Other tests change what the application allows and then look at which ways in
 * are offered. The service can be reached directly, so a role can be given or a refusal ordered
 * without a page for it.
 */
import type { Route } from 'playwright-core';
import { check, expect, input, message, write } from './check.ts';

check('two people write to each other, also across a lost connection', async ({ come, service }) => {
  const anna = await come('Anna');
  const boris = await come('Boris');
  await write(anna, 'Hello Boris');
  await message(boris, 'Hello Boris').getByText('Anna').waitFor();

  await service.control('loseRealtime');
  await write(boris, 'Hello Anna');
  await message(anna, 'Hello Anna').waitFor();
  await message(boris, 'Hello Anna').waitFor();
  // The message may reach Anna both live and when she catches up, yet it must stand there once.
  expect(await message(anna, 'Hello Anna').count()).toBe(1);

  // This one goes out, and only its answer is lost.
  await anna.route('**/v1/chat/messages/send', async (route) => {
    await service.control('loseRealtime');
    // The service receives the message, then the page is told that the request failed. The live
    // line is dropped beforehand, so the page has to find out in another way that it was sent.
    await route.fetch();
    await route.abort();
  });
  await write(anna, 'How are you?');
  await message(anna, 'How are you?').waitFor();
  await expect.poll(() => input(anna).inputValue()).toBe('');
});

check('who writes quickly loses no letter, and what was not sent stays', async ({ come }) => {
  const anna = await come('Anna');
  const heightOfInput = () => input(anna).evaluate(({ clientHeight }) => clientHeight);
  const lowest = await heightOfInput();
  // Real key presses go to whatever has the focus, so this also notices a field that loses it or
  // is emptied between two messages.
  const type = async (...texts: string[]) => {
    await input(anna).click();
    for (const text of texts) {
      await anna.keyboard.type(text);
      await anna.keyboard.press('Enter');
    }
  };
  // These two stay on their way while she writes on.
  const held: Route[] = [];
  // A held request stays open until the test answers it. Only the exact texts match, so the later
  // message that begins with "Four" passes.
  await anna.route('**/v1/chat/messages/send', (route) =>
    ['One', 'Four'].includes(route.request().postDataJSON().text) ? held.push(route) : route.continue(),
  );

  await type('One', 'Two', 'Three');
  await expect.poll(() => held.length).toBe(1);
  await held[0]!.continue();
  await expect.poll(() => anna.locator('[data-qa=chat-msg]').allInnerTexts()).toEqual(['One', 'Two', 'Three']);

  await type('Four', 'Five');
  await anna.keyboard.type('Six');
  await expect.poll(() => held.length).toBe(2);
  // Four fails while Five waits and Six is not yet sent. All three return to the field in their
  // order, one on each line, and Shift+Enter adds the last line break.
  await held[1]!.fulfill({ status: 500 });
  await anna.getByText('Failed to send message').waitFor();
  // In Safari such an Enter has only chosen a word.
  await input(anna).dispatchEvent('keydown', { key: 'Enter', keyCode: 229 });
  await input(anna).press('Shift+Enter');
  expect(await input(anna).inputValue()).toBe('Four\nFive\nSix\n');
  // Every line is in sight, and then the field is as low as before.
  expect(await input(anna).evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)).toBe(0);
  await input(anna).press('Enter');
  await expect.poll(heightOfInput).toBe(lowest);
  await anna.getByText('Failed to send message').waitFor({ state: 'detached' });
});

check('somebody is found in the list of users and written to alone', async ({ come, service }) => {
  const { appId } = service.hosted.roomByAlias('demo')!;
  const lists = { displayChannelList: true, displayDirect: true, displayFooter: true, displayHeader: true };
  await service.control('openChat', { appId, accessChatGuest: true, ...lists });
  const anna = await come('Anna');
  const boris = await come('Boris');
  const clara = await come('Clara');
  await anna.getByRole('button', { name: 'Back' }).click();
  await anna.getByText('Users').click();
  // The letters come from the middle of "Boris", so the search must look further than the
  // beginnings of names.
  await anna.getByPlaceholder('Search').fill('ori');
  const row = anna.getByRole('listitem').filter({ hasText: 'Boris' });
  await row.hover();
  await row.getByRole('button').click();
  await write(anna, 'Only for you');

  await boris.getByRole('button', { name: /^Direct/ }).click();
  await boris.getByRole('button', { name: /Anna/ }).click();
  await message(boris, 'Only for you').waitFor();
  // Boris already has the message by now, so a copy for Clara would have had its chance to appear.
  expect(await clara.getByRole('button', { name: /^Direct/ }).count()).toBe(0);
});

check('on a page of its own the chat lets in whom the application allows', async ({ come, enter, open, service }) => {
  const { appId: app, id: channel } = service.hosted.roomByAlias('demo')!;
  const anna = await enter('Anna');
  const guest = await come('Gustav');
  await write(guest, 'Is anybody here?');
  await message(anna, 'Is anybody here?').getByText('Gustav').waitFor();
  // After a reload the guest can write at once, without entering a name again. Only when the token
  // is refused does the login come back.
  await guest.reload();
  await write(guest, 'Still me');
  await message(anna, 'Still me').waitFor();
  await service.answer({ path: '/v1/chat/centrifuge-token', status: 401 });
  await guest.reload();
  await guest.getByRole('button', { name: 'Login as guest' }).waitFor();

  await service.control('openChat', { appId: app, accessRegister: true });
  const page = await open(`/chat.html?${new URLSearchParams({ app, channel })}`);
  await page.getByRole('button', { name: 'Create an account' }).waitFor();
  expect(await page.getByRole('button', { name: 'Login as guest' }).count()).toBe(0);
  await page.getByRole('button', { name: 'Create an account' }).click();
  // The button that opened the form and the one that sends it have the same name; the one to send
  // is the later in the document.
  const submit = page.getByRole('button', { name: 'Create an account' }).last();
  await page.getByPlaceholder('Enter your name').fill('Dora');
  // Five characters are too few for a password, six are enough.
  await page.getByPlaceholder('Enter password').fill('12345');
  expect(await submit.isDisabled()).toBe(true);
  await page.getByPlaceholder('Enter password').fill('123456');
  await submit.click();
  await write(page, 'Let me in');
  await message(anna, 'Let me in').getByText('Dora').waitFor();
});

check('whom the chat lets in unasked and then refuses gets no new account each time', async ({ open, service }) => {
  const { appId: app, id: channel } = service.hosted.roomByAlias('demo')!;
  await service.control('openChat', { appId: app, accessUnregisteredUsers: true });
  await service.answer({ path: '/v1/chat/centrifuge-token', status: 401, times: 100 });
  const page = await open(`/chat.html?${new URLSearchParams({ app, channel })}`);
  await page.waitForTimeout(2000);
  // The refusals go on throughout the two seconds, and still one signup must serve for them all.
  expect(await service.requests('POST /v1/chat/signup')).toHaveLength(1);
});

check('whoever leads the chat on a page of its own has its menus there', async ({ come, service, channel }) => {
  const mia = await come('Mia', { isPhone: true });
  const anna = await come('Anna');
  const leader = [...channel.members].find(({ displayName }) => displayName === 'Mia')!;
  // The role is set in the service and then announced, as her open page learns of it only by the
  // announcement.
  leader.roles.set(channel.externalId, 'moderator');
  service.hosted.chats.publish(channel, 'user-update-profile', { userId: leader.id, role: 'moderator' });

  await write(anna, 'Buy here');
  const openMenu = () => message(mia, 'Buy here').locator('#chat-message-container').tap();
  // Without the exact match this would find "Unmute user" too, because text is otherwise matched
  // in part and regardless of case.
  const mute = mia.getByText('Mute user', { exact: true });
  await openMenu();
  await mute.click();
  await openMenu();
  const unmute = mia.getByText('Unmute user');
  await unmute.waitFor();
  await write(anna, 'Buy there');
  await anna.getByText('Failed to send message').waitFor();
  await unmute.click();
  // The menu offers muting again only after the ban is lifted. Anna's refused text is still in her
  // field, so Enter alone sends it.
  await openMenu();
  await mute.waitFor();
  await input(anna).press('Enter');
  await message(mia, 'Buy there').waitFor();
});
