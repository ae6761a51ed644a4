/*
 * Runs axe-core within a signup page, a page before a call, a call with its menus open and a
 * space, and expects no serious or critical finding. The library's source is read once from the
 * installed package, and `barriersOn` puts it into the page on every call, because a navigation
 * drops it.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { AxeResults, RunOptions } from 'axe-core';
import type { Page } from 'playwright-core';
import { check, expect } from '../support/visitor.ts';

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

/** What keeps people out, but for the colours of the palette and the names that buttons of the call have everywhere. */
async function barriersOn(page: Page) {
  await page.evaluate(axe);
  const { violations } = await page.evaluate(
    (options) => (globalThis as unknown as { axe: { run(options: RunOptions): Promise<AxeResults> } }).axe.run(options),
    { rules: { 'color-contrast': { enabled: false } } },
  );
  // Gives one line for each element: a rule broken by two nodes yields two lines of "id: html", so
  // a failed comparison shows what to look for.
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`))
    .filter((barrier) => !/^label-content-name-mismatch: .*aria-label="(demo-button|users)"/.test(barrier));
}

check('no page keeps people out: signing up, before a call, in it, and in a space', async ({ open, visit, enter }) => {
  const anna = await open('/auth/signup');
  await anna.locator('input[type=email]').waitFor();
  expect(await barriersOn(anna)).toEqual([]);

  const boris = await visit();
  await boris.getByTestId('join').waitFor();
  expect(await barriersOn(boris)).toEqual([]);

  const olga = await enter('Olga', { isOwner: true });
  for (const menu of ['leave-room', 'grid-view-button', 'user-drop-down']) {
    await olga.getByTestId(menu).click();
    await olga.locator('.popup ul').first().waitFor();
    expect(await barriersOn(olga), menu).toEqual([]);
    await olga.keyboard.press('Escape');
    await olga.mouse.click(640, 5);
    // A popup left over would be found in place of the next menu's, and the findings would be
    // reported under the wrong name.
    await olga.locator('.popup').waitFor({ state: 'detached' });
  }

  const spaceId = await olga.evaluate(() => room!.spaceId);
  await olga.goto(`/space/${spaceId}`);
  await olga.getByText('Demo').first().waitFor();
  expect(await barriersOn(olga)).toEqual([]);
});
