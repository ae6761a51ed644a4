import type { Locator, Page } from 'playwright-core';
import { check as base, expect } from '../support/visitor.ts';
import { drawScreen } from './sharedScreen.ts';

export { expect };

/**
 * `enter` brings somebody into a call in which `share` shows a picture of 1600 by 900 pixels as their screen, unless they
 * bring another one.
 */
export const check = base.extend('enter', async ({ enter }) => {
  return (name: string, visit: Parameters<typeof enter>[1] = {}) =>
    enter(name, { prepare: (page) => !visit.isPhone && page.addInitScript(drawScreen), ...visit });
});

/** The tile of somebody's camera. */
export const tileOf = (page: Page, name: string) =>
  page.locator(`[data-slot-id]:not([data-is-demo-slot]):has(> [data-qa-username="${name}"])`);

/** Gives a tile another place, by its own menu. */
export async function place(tile: Locator, preview: string) {
  await tile.hover();
  await tile.locator('#slot-view-settings-icon-button').click();
  // The middle of a large place may hold a small one.
  await tile
    .page()
    .locator(preview)
    .click({ position: { x: 12, y: 12 } });
}

/** Makes the grid everybody's, or lets it go. */
export async function toggleSync(page: Page) {
  await page.locator('#grid-view-button-icon-button').click();
  await page.locator('#sync-grid-view-toggle').click();
  await page.mouse.click(4, 400);
  await expect.poll(() => page.locator('#grid-view-menu').count()).toBe(0);
}
