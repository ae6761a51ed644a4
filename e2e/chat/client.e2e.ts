/*
 * Tests the chat as a panel beside the call: unread counts, the window of its own, the sheet on a
 * phone, retries, roles, history and talks of two. The small locators at the top are bound to that
 * panel and work for the separate window as well, so the same steps can be used on either page.
 * Failures are ordered from the service before the step that meets them. Where a check says that
 * something is absent, an event that proves the news has arrived comes first.
 */
import type { Page, Route } from 'playwright-core';
import { check, choose, expect } from '../support/visitor.ts';

const chat = (page: Page) => page.locator('[data-panel-name=chat]');
const input = (page: Page) => chat(page).locator('[data-qa=input-message]');
const message = (page: Page, text: string) => chat(page).locator('article').filter({ hasText: text });
const button = (page: Page) => page.locator('[data-stats=ui_room_chat_panel_state]');

/** What tells the chat of a new talk comes later than the answer to the press. */
const delayTalks = (page: Page) =>
  page.routeWebSocket(/connection\/websocket/, (line) => {
    // Only frames from the service to the page are handled here; those of the page go on by
    // themselves. A frame that is held back can be overtaken by later ones, which is what the
    // delay is for.
    line.connectToServer().onMessage((frame) => {
      const delay = String(frame).includes('trigger-direct-ui-redirect') ? 1000 : 0;
      setTimeout(() => line.send(frame), delay);
    });
  });

/**
 * Waits until the message stands in the writer's own chat, so a caller may go on to look at other
 * pages.
 */
async function write(page: Page, text: string) {
  await input(page).fill(text);
  await page.keyboard.press('Enter');
  await message(page, text).waitFor();
}

check('two write to each other beside the call; what is unread is counted on the bar', async ({ enter, service }) => {
  const anna = await enter('Anna');
  const boris = await enter('Boris');
  await write(anna, 'Hello Boris');
  await message(boris, 'Hello Boris').getByText('Anna').waitFor();
  // How long it took is measured.
  const measured = async () => JSON.stringify((await service.requests('POST /collect')).map(({ body }) => body));
  // No closing brace may stand between the three words, so the success of some other measurement
  // does not count.
  await expect.poll(measured).toMatch(/"measurement_completed"[^}]*"chat-message-send"[^}]*"success"/);

  // The chat has to be out of sight first, because messages count as unread only while it is
  // closed. Two are written, so the bar shows 2, and opening the chat clears it.
  await chat(boris).locator('[data-qa=close-chat-button]').click();
  await input(boris).waitFor({ state: 'hidden' });
  await write(anna, 'Are you there?');
  await write(anna, 'Boris?');
  await expect.poll(() => button(boris).innerText()).toContain('2');
  await button(boris).click();
  await message(boris, 'Boris?').waitFor();
  await expect.poll(() => button(boris).innerText()).not.toContain('2');
});

check('the chat moves into a window of its own and comes back when that closes', async ({ enter }) => {
  // The name holds characters with a meaning in addresses. At the end it must still be whole
  // beside the message.
  const anna = await enter('Anna?/');
  await write(anna, 'Before');
  const openWindow = async () => {
    // Listening starts before the click, or the window could open unnoticed.
    const opened = anna.context().waitForEvent('page');
    await chat(anna).locator('[data-stats=ui_chat_popup_window]').click();
    return opened;
  };
  const popup = await openWindow();
  await message(popup, 'Before').waitFor();
  await input(anna).waitFor({ state: 'hidden' });
  expect(await popup.locator('[data-stats=ui_chat_popup_window]').count()).toBe(0);
  await write(popup, 'From the window');
  // Asking again while the window is open succeeds without opening another: the visitor still has
  // two pages.
  expect(await anna.evaluate(() => room!.chat.openInPopupWindowAndWaitReady())).toBe(true);
  expect(anna.context().pages()).toHaveLength(2);

  // Neither page loses the other one by a reload of the window.
  await popup.reload();
  await message(popup, 'From the window').waitFor();
  await popup.close();
  await message(anna, 'From the window').waitFor();
  await message(anna, 'Before').getByText('Anna?/').waitFor();

  const second = await openWindow();
  await message(second, 'Before').waitFor();
  // A reload of the room leaves the window open, even before she has joined again. Going to an
  // address without a room closes it, and the wait for that starts before the page moves.
  await anna.reload();
  await anna.locator('#join-icon-button').waitFor();
  expect(second.isClosed()).toBe(false);
  const closed = second.waitForEvent('close');
  await anna.goto('/v1/health');
  await closed;
});

check('on a phone the chat is a sheet that grows, and files come from a menu', async ({ enter, service }) => {
  // Four refusals use up the tries the chat makes by itself, so the error stays until Reload is
  // pressed.
  await service.answer({ path: '/v1/users/me/chat-token', status: 403, times: 4 });
  const anna = await enter('Anna', { isPhone: true });
  const open = async () => {
    await anna.getByTestId('more-controls-button').click();
    await button(anna).filter({ visible: true }).click();
  };
  await open();
  await chat(anna).getByText("Oops, chat didn't load.").waitFor();
  await anna.locator('#close-chat-icon-button').click();
  // It lay under the sheet.
  await anna.getByTestId('leave-room').click({ trial: true });
  await open();
  await chat(anna).getByRole('button', { name: 'Reload' }).click();
  await write(anna, 'On my way');
  const heightOf = async () => (await chat(anna).boundingBox())!.height;
  const small = await heightOf();
  await chat(anna).getByRole('button', { name: 'Expand the chat' }).click();
  // The sheet must grow by more than half: from 300 pixels to over 450. Made smaller, it must have
  // exactly its first height again.
  await expect.poll(heightOf).toBeGreaterThan(small * 1.5);
  await chat(anna).getByRole('button', { name: 'Make the chat smaller' }).click();
  await expect.poll(heightOf).toBe(small);

  const attach = async (name: string, content: string) => {
    await chat(anna).locator('[data-qa=upload-button]').tap();
    const file = { name, mimeType: 'text/plain', buffer: Buffer.from(content) };
    await anna.locator('#select-file-file').setInputFiles(file);
    // The file field goes away once the choice is dealt with. Without this wait the next call
    // could fill the old one.
    await anna.locator('#select-file-file').waitFor({ state: 'detached' });
  };
  // The text is written before the files. The refused empty file must not cost it, and the
  // accepted one goes out in the same message with it.
  await input(anna).fill('The way');
  await attach('empty.txt', '');
  await chat(anna).getByText('Please try another file').waitFor();
  expect(await input(anna).inputValue()).toBe('The way');
  await attach('map.txt', 'Left, then right');
  await chat(anna).locator('[data-qa=send-button]').click();
  await message(anna, 'map.txt').getByText('The way').waitFor();
  await expect.poll(() => input(anna).inputValue()).toBe('');
});

const patient = check.extend('settings', () => ({ retryDelayMs: 100 }));
patient('a chat that does not open is tried four times, ever later, then on a click', async ({ enter, service }) => {
  const path = '/v1/users/me/chat-token';
  await service.answer({ path, status: 403, times: 4 });
  const anna = await enter('Anna');
  await chat(anna).getByText("Oops, chat didn't load.").waitFor();
  const times = (await service.requests(`POST ${path}`)).map(({ at }) => at);
  // Four tries leave three gaps, and each must be at least 100 ms longer than the count before
  // allows: tries at 0, 110, 330 and 650 have gaps of 110, 220 and 320, against 100, 200 and 300.
  const hasWaited = times.slice(1).map((time, index) => time - times[index]! >= 100 * (index + 1));
  expect(hasWaited).toEqual([true, true, true]);
  await anna.locator('[data-panel-name=chat] button').click();
  await write(anna, 'Here I am');
});

check('what somebody writes outlives a failure and a new role', async ({ enter, service }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna');
  await service.answer({ path: '/v1/chat/messages/send', status: 500 });
  await input(anna).fill('Hello all');
  await anna.keyboard.press('Enter');
  await chat(anna).getByText('Failed to send message').waitFor();
  expect(await input(anna).inputValue()).toBe('Hello all');

  await chat(olga).locator('[data-qa=settings-button]').click();
  await chat(olga).getByText('Limit messages rate').click();
  // Another panel takes the place of the chat, and its settings hold as if their cross had been pressed.
  await olga.getByTestId('users-button').click();
  await olga.getByTestId('chat-button').click();
  await write(olga, 'Slowly now');
  await message(anna, 'Slowly now').waitFor();
  // Nothing is typed anew: the text that failed before is still in the field and goes out with a
  // single Enter. That message then starts the waiting time of the new limit.
  await input(anna).press('Enter');
  await message(olga, 'Hello all').waitFor();
  await chat(anna)
    .getByText(/You can send a message in/)
    .waitFor();

  await input(anna).fill('Half a sen');
  await olga.locator('[data-stats=ui_room_users_panel_state]').click();
  await choose(olga, 'Anna', 'toggle-moderator-role');
  // The settings button shows that the new role has arrived. Only then does the kept draft prove
  // anything.
  await chat(anna).locator('[data-qa=settings-button]').waitFor();
  expect(await input(anna).inputValue()).toBe('Half a sen');
});

check('a page of history that failed is asked for again', async ({ enter, service }) => {
  const { chats } = service.hosted;
  const room = service.hosted.roomByAlias('demo')!;
  const boris = chats.person('boris-without-a-page');
  const channel = chats.channelOf(room.id, room.name);
  chats.join(boris, channel);
  // The full stop keeps the numbers apart, since text is matched in part: "Number 5" would also be
  // found in "Number 50".
  for (let number = 1; number <= 50; number += 1) chats.write(boris, channel, { text: `Number ${number}.` });

  await service.answer({ path: '/v1/chat/channels/:id/messages', status: 500 });
  const anna = await enter('Anna');
  // The wheel turns whatever lies under the mouse, so the pointer is put on the list first.
  await message(anna, 'Number 50.').hover();
  await anna.mouse.wheel(0, -5000);
  // It stands above the page that came with the room.
  await message(anna, 'Number 20.').waitFor();
});

check(
  'who is refused a talk of two is told so; what is written into one goes to nobody else',
  async ({ enter, service }) => {
    const olga = await enter('Olga', { isOwner: true, prepare: delayTalks });
    const anna = await enter('Anna');
    await input(olga).waitFor();
    await service.answer({ path: '/v1/spaces/:spaceId/rooms/:roomId/chat/create-direct', status: 403 });
    await olga.locator('[data-stats=ui_room_users_panel_state]').click();
    await choose(olga, 'Anna', 'start-direct-chat');
    await olga.getByText('Failed to display chat').waitFor();

    // The answer to joining is slowed by 500 ms and the news of the talk by a second. Olga writes
    // meanwhile, and her words must still land in the talk.
    await service.answer({ path: '/v1/chat/channels/join', delayMs: 500 });
    await choose(olga, 'Anna', 'start-direct-chat');
    await write(olga, 'Only for you');
    await chat(anna).getByRole('button', { name: 'Direct 1' }).waitFor();
    // Counted only after the sign of the direct message has come, when a copy in the public chat
    // would be visible too.
    expect(await message(anna, 'Only for you').count()).toBe(0);
  },
);

check('a window takes over a conversation of two, and what is read there is read', async ({ enter }) => {
  const anna = await enter('Anna');
  const boris = await enter('Boris');
  await write(boris, 'Hello all');
  await message(anna, 'Hello all').getByRole('button', { name: 'Boris' }).click();
  await chat(anna).getByRole('heading', { name: 'Boris' }).waitFor();
  await write(anna, 'Only for you');

  const opened = anna.context().waitForEvent('page');
  await chat(anna).locator('[data-stats=ui_chat_popup_window]').click();
  const popup = await opened;
  const conversation = popup.getByRole('button', { name: /Only for you/ });
  await conversation.waitFor();
  expect(await anna.evaluate(() => room!.chat.openInPopupWindowAndWaitReady())).toBe(true);

  await chat(boris).getByRole('button', { name: 'Direct 1' }).click();
  await chat(boris).getByText('Only for you').click();
  await write(boris, 'Thank you');
  await popup.getByRole('button', { name: /Thank you/ }).click();
  await message(popup, 'Thank you').waitFor();

  // The promise gives the request itself, which stays unanswered until it is continued. That
  // leaves time to see that the window takes its input field away while the talk is being opened.
  const request = new Promise<Route>((resolve) => void anna.route('**/create-direct', resolve));
  await anna.getByTestId('users-button').click();
  await choose(anna, 'Boris', 'start-direct-chat');
  const held = await request;
  await input(popup).waitFor({ state: 'hidden' });
  await held.continue();
  await message(popup, 'Thank you').waitFor();
  await popup.close();
  await chat(anna).waitFor();
  await button(anna).click();
  await input(anna).waitFor({ state: 'hidden' });
  // What was read in the window leaves no number on the bar, even after the chat is closed in the
  // room.
  expect(await button(anna).innerText()).not.toMatch(/\d/);
});
