import type { Page } from 'playwright-core';
import { check, expect } from '../support/visitor.ts';

const chat = (page: Page) => page.locator('[data-panel-name=chat]');
const input = (page: Page) => chat(page).locator('[data-qa=input-message]');
const message = (page: Page, text: string) => chat(page).locator('article').filter({ hasText: text });
const button = (page: Page) => page.locator('[data-stats=ui_room_chat_panel_state]');

async function write(page: Page, text: string) {
  await input(page).fill(text);
  await page.keyboard.press('Enter');
  await message(page, text).waitFor();
}

check('two write to each other beside the call; what is unread is counted on the bar', async ({ enter }) => {
  const anna = await enter('Anna');
  const boris = await enter('Boris');
  await write(anna, 'Hello Boris');
  await message(boris, 'Hello Boris').getByText('Anna').waitFor();

  await button(boris).click();
  await input(boris).waitFor({ state: 'hidden' });
  await write(anna, 'Are you there?');
  await write(anna, 'Boris?');
  await expect.poll(() => button(boris).innerText()).toContain('2');
  await button(boris).click();
  await message(boris, 'Boris?').waitFor();
  await expect.poll(() => button(boris).innerText()).not.toContain('2');
});

check('the chat moves into a window of its own and comes back when that closes', async ({ enter }) => {
  const anna = await enter('Anna?/');
  await write(anna, 'Before');
  const openWindow = async () => {
    const opened = anna.context().waitForEvent('page');
    await chat(anna).locator('[data-stats=ui_chat_popup_window]').click();
    return opened;
  };
  const popup = await openWindow();
  await message(popup, 'Before').waitFor();
  await input(anna).waitFor({ state: 'hidden' });
  expect(await popup.locator('[data-stats=ui_chat_popup_window]').count()).toBe(0);
  await write(popup, 'From the window');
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
  await anna.reload();
  await anna.locator('#join-icon-button').waitFor();
  expect(second.isClosed()).toBe(false);
  const closed = second.waitForEvent('close');
  await anna.goto('/v1/health');
  await closed;
});

check('on a phone the chat is a sheet that grows, and files come from a menu of the page', async ({ enter }) => {
  const anna = await enter('Anna', { isPhone: true });
  await anna.getByTestId('more-controls-button').click();
  await button(anna).filter({ visible: true }).click();
  await write(anna, 'On my way');
  const heightOf = async () => (await chat(anna).boundingBox())!.height;
  const small = await heightOf();
  await chat(anna).getByRole('button', { name: 'Expand the chat' }).click();
  await expect.poll(heightOf).toBeGreaterThan(small * 1.5);
  await chat(anna).getByRole('button', { name: 'Make the chat smaller' }).click();
  await expect.poll(heightOf).toBe(small);

  await chat(anna).locator('[data-qa=upload-button]').click();
  await anna.locator('#select-file-media').setInputFiles({
    name: 'map.txt',
    mimeType: 'text/plain',
    buffer: Buffer.from('Left, then right'),
  });
  await anna.locator('#select-file-media').waitFor({ state: 'detached' });
  await chat(anna).locator('[data-qa=send-button]').click();
  await message(anna, 'map.txt').waitFor();
});

check('a chat that does not open is tried four times, then with a click', async ({ enter, service }) => {
  const path = '/v1/users/me/chat-token';
  await service.answer({ path, status: 403, times: 4 });
  const anna = await enter('Anna');
  await chat(anna).getByText("Oops, chat didn't load.").waitFor();
  expect(await service.requests(`POST ${path}`)).toHaveLength(4);
  await anna.locator('[data-panel-name=chat] button').click();
  await write(anna, 'Here I am');
});
