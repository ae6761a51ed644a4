import type { Page } from 'playwright-core';
import { check as base, expect } from './check.ts';
import { becomeOwner } from './person.ts';

export { expect } from './check.ts';

interface Visit {
  room?: string;
  /** The person comes signed in as the owner of the space. */
  isOwner?: boolean;
  hasDevices?: boolean;
  /** The page of the bench. */
  piece?: string;
  /** Runs before the page of the room opens. */
  prepare?: (page: Page) => unknown;
}

/** `visit` brings somebody to the door of a room, `enter` into its call. */
export const check = base
  .extend('visit', async ({ open, service }) => {
    return async (name: string, { room = 'demo', isOwner, hasDevices, piece = 'Join', prepare }: Visit = {}) => {
      // Any address of the service will do to have a page of the right origin.
      const page = await open('/v1/health');
      if (isOwner) await becomeOwner(page, service);
      await prepare?.(page);
      await page.goto(`/bench/${piece}?room=${room}&participantName=${name}${hasDevices ? '&devices' : ''}`);
      return page;
    };
  })
  .extend('enter', async ({ visit }) => {
    return async (name: string, options?: Visit) => {
      const page = await visit(name, options);
      await join(page);
      await expect.poll(() => stateOf(page), { timeout: 10_000 }).toBe('joined');
      await expect.poll(() => namesOn(page), { timeout: 10_000 }).toContain(name);
      return page;
    };
  });

export const join = (page: Page) => page.getByText('Join', { exact: true }).click();
export const stateOf = (page: Page) => page.getByTestId('state').textContent({ timeout: 2000 });
export const namesOn = async (page: Page) => [...(await page.getByTestId('peer').allTextContents())].toSorted();
export const idOf = (page: Page) => page.evaluate(() => room!.rootStore.participantStore.id!);
/** How often the page logged a text. */
export const said = (page: { log: string[] }, text: string) => page.log.filter((line) => line.includes(text)).length;
