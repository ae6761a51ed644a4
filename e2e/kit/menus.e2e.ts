/*
 * Finds the menus of a page by their opening buttons, opens each one, closes it in each of the
 * `ways`, and goes on with the menus inside it. `closeEveryMenu` calls itself with the path of
 * parents so far, and clicks through that path again before each attempt, because closing may have
 * taken the parents away too. It answers with names such as "user-drop-down > theme-language", in
 * which the tests look for those they expect. The remaining tests cover the choice of a theme and
 * a menu that throws.
 */
import type { Page } from 'playwright-core';
import { check, expect } from '../support/visitor.ts';
import { buttonOf, isOpen, type Opener, openersOn } from './menusOn.ts';

/** Where the page beside the uppermost menu can be pressed. */
const placeBeside = (page: Page) =>
  page.evaluate(() => {
    // Twelve places, tried row by row from the top. In a window of 600 by 800 the first is at (6,
    // 8).
    const places = [0.01, 0.3, 0.6, 0.99].flatMap((y) =>
      [0.01, 0.5, 0.99].map((x) => [innerWidth * x, innerHeight * y]),
    );
    return places.find(([x, y]) => {
      const found = document.elementFromPoint(x!, y!);
      // Only a bare backdrop counts. An element with children may be the one that holds the menu,
      // and if no place fits, the answer is undefined.
      return found?.matches('[role=presentation]') && !found.childElementCount;
    }) as [number, number] | undefined;
  });

/**
 * The keys also appear in the messages of failed checks.
 */
const ways: Record<string, (page: Page) => Promise<unknown>> = {
  Escape: (page) => page.keyboard.press('Escape'),
  // The next control may be one of the page behind.
  'Tab and Escape': async (page) => {
    await page.keyboard.press('Tab');
    await page.keyboard.press('Escape');
  },
  'a press beside it': async (page) => {
    // A backdrop may come a moment after its menu, so a place is awaited first and then looked up
    // afresh for the press.
    await expect.poll(() => placeBeside(page)).toBeDefined();
    await page.mouse.click(...(await placeBeside(page))!);
  },
  'Enter on its closing button': async (page) => {
    const button = page.locator('#close-dialog-icon-button');
    // Not every menu has a closing button, and those without one are closed by Escape here.
    if (await button.isVisible()) await button.press('Enter');
    else await page.keyboard.press('Escape');
  },
};

async function closeAll(page: Page) {
  const open = page.locator('button[aria-expanded=true]:not([role], #toggle-group-icon-button)');
  // One Escape may close only the uppermost menu, so the open ones are counted again after each
  // press.
  while ((await open.count()) > 0) {
    await page.keyboard.press('Escape');
    await page.waitForTimeout(50);
  }
}

/** Opens every menu on the page, and those inside them, and closes each in every way. Answers their names. */
async function closeEveryMenu(page: Page, parents: Opener[] = []): Promise<string[]> {
  const openParents = async () => {
    for (const parent of parents) await buttonOf(page, parent).click();
  };
  await openParents();
  // A sheet takes its time.
  if (parents.length > 0) await page.waitForTimeout(600);
  // The buttons of the parents are still on the page. Without this filter a menu would be listed
  // inside itself and the recursion would not end.
  const openers = (await openersOn(page)).filter(([id]) => !parents.some(([parent]) => parent === id));
  await closeAll(page);

  const names: string[] = [];
  for (const opener of openers) {
    const name = [...parents, opener].map(([id]) => id.replace('-icon-button', '')).join(' > ');
    names.push(name);
    for (const [way, close] of Object.entries(ways)) {
      // Each way starts from a closed page, so the path down to this menu has to be opened again
      // every time.
      await openParents();
      await buttonOf(page, opener).click();
      await expect.poll(() => isOpen(page, opener), { message: `${name} opens` }).toBe(1);
      await close(page);
      await expect.poll(() => isOpen(page, opener), { message: `${name} closes by ${way}` }).toBe(0);
      // The way just tried may have closed this menu and left its parents open. A click on an open
      // parent would then close it.
      await closeAll(page);
    }
    // By now the menu has closed in every way, so it can serve as a parent for those inside it.
    names.push(...(await closeEveryMenu(page, [...parents, opener])));
  }
  return names;
}

check.for([
  ['in a narrow window', false, ['user-drop-down > theme-language', 'more-controls-button > grid-view-button']],
  ['on a phone', true, ['user-drop-down > change-device > camera-menu', 'more-controls-button']],
] as const)(
  'every menu of a call closes by key and by press %s, and the call goes on',
  { timeout: 600_000 },
  async ([, isPhone, some], { enter }) => {
    const olga = await enter('Olga', { isOwner: true, isPhone });
    if (!isPhone) {
      await olga.getByTestId('chat-button').click();
      await olga.setViewportSize({ width: 600, height: 800 });
    }
    await olga.getByTestId('more-controls-button').waitFor();
    expect(await closeEveryMenu(olga)).toEqual(expect.arrayContaining([...some]));
    // A menu can close properly and still leave an error behind, so the page's log is searched as
    // well.
    expect(olga.log.filter((line) => /uncaught|UnhandledError/.test(line))).toEqual([]);
  },
);

check('the theme can be chosen during a call in a narrow window too', async ({ enter }) => {
  const olga = await enter('Olga', { theme: 'light' });
  await olga.setViewportSize({ width: 390, height: 800 });
  await olga.getByTestId('user-drop-down').click();
  await olga.getByText('Color theme and language').click();
  await olga.getByText('Dark theme').click();
  // Runs in the page, so it may use nothing from the test around it.
  const colour = () => getComputedStyle(document.documentElement).getPropertyValue('--zk-bg').trim();
  await expect.poll(() => olga.evaluate(colour)).toBe('#1D1D2C');
});

check('the menus of a space close by key and by press in a narrow window', async ({ service, visit }) => {
  const olga = await visit({ isOwner: true });
  const [spaceId] = service.hosted.spaces.keys();
  await olga.setViewportSize({ width: 600, height: 800 });
  await olga.goto(`/space/${spaceId}`);
  await olga.getByText('Demo').first().waitFor();
  expect(await closeEveryMenu(olga)).toContain('header-settings');
  expect(olga.log.filter((line) => /uncaught|UnhandledError/.test(line))).toEqual([]);
});

check('a menu that fails closes with a notice, and the call goes on', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  await olga.evaluate(() => {
    const { viewSettings } = room!.grid;
    // Replaces the property on this one object in Olga's page, so that whoever reads it while the
    // menu is drawn gets an error.
    Object.defineProperty(viewSettings, 'isSyncInProgress', {
      get: () => {
        throw new Error('No settings');
      },
    });
  });
  await olga.getByTestId('grid-view-button').click();
  await olga.getByText('Something went wrong').waitFor();
  // The button must not claim that its menu is open after the failure, and another menu has to
  // open as usual.
  expect(await olga.getByTestId('grid-view-button').getAttribute('aria-expanded')).toBe('false');
  await olga.getByTestId('leave-room').click();
  await olga.locator('#leave-call').waitFor();
});
