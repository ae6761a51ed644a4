import type { Page } from 'playwright-core';
import type { Visit } from '../support/check.ts';
import { check as base } from '../support/visitor.ts';

export { expect } from '../support/visitor.ts';

/**
 * `come` brings a guest into the chat of the room "demo", on the chat's own page. `channel` is that chat in the service,
 * where `say` writes as a person without a page.
 */
export const check = base
  .extend('come', async ({ open, service }) => {
    return async (name: string, visit?: Visit) => {
      const { appId: app, id: channel } = service.hosted.roomByAlias('demo')!;
      const page = await open(`/chat.html?${new URLSearchParams({ app, channel })}`, visit);
      await page.getByRole('button', { name: 'Login as guest' }).click();
      await page.getByPlaceholder('Enter your name').fill(name);
      await page.getByRole('button', { name: 'Enter the chat' }).click();
      await input(page).waitFor();
      return page;
    };
  })
  .extend('channel', async ({ service: { hosted } }) => {
    const room = hosted.roomByAlias('demo')!;
    return hosted.chats.channelOf(room.id, room.name);
  })
  .extend('say', async ({ service, channel }) => {
    const { chats } = service.hosted;
    return (name: string, text: string) => {
      const person = chats.person(`${name}-without-a-page`);
      person.displayName = name;
      chats.join(person, channel);
      return chats.write(person, channel, { text });
    };
  });

export const input = (page: Page) => page.locator('[data-qa=input-message]');
export const message = (page: Page, text: string) => page.locator('article').filter({ hasText: text });

export async function write(page: Page, text: string) {
  await input(page).fill(text);
  await page.keyboard.press('Enter');
}
