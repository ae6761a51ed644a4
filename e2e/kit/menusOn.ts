import type { Page } from 'playwright-core';

/** A button that leads to a menu: several may have the same id. */
export type Opener = readonly [id: string, number: number];

export const buttonOf = (page: Page, [id, number]: Opener) => page.locator(`[id="${id}"]:visible`).nth(number);

/** The buttons there that lead to menus and that nothing covers. Groups in lists fold by the same sign. */
export async function openersOn(page: Page, places = 'body'): Promise<Opener[]> {
  const ids = await page
    .locator(places)
    .locator('button[aria-expanded]:enabled:visible:not([role], #toggle-group-icon-button)')
    .evaluateAll((buttons) =>
      buttons.map((button) => {
        const { left, top, width, height } = button.getBoundingClientRect();
        const isFree = button.contains(document.elementFromPoint(left + width / 2, top + height / 2));
        return isFree ? button.id : '';
      }),
    );
  const numbered = ids.map((id, index) => [id, ids.slice(0, index).filter((other) => other === id).length] as const);
  return numbered.filter(([id]) => id);
}

export const isOpen = (page: Page, [id]: Opener) => page.locator(`[id="${id}"][aria-expanded=true]`).count();
