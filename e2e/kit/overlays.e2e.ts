/*
 * Tries the menus, dialogs, confirmations, toasts and sheets of the page /kit, without a call
 * around them. Places are measured with `edges`, in window coordinates, and compared with the
 * button or with an earlier measurement. What a dialog tells its owner is read from the text of
 * #kit-reports, which adds up during a check, so later expectations contain the earlier answers.
 * Each check opens the page anew and starts with no reports.
 */
import type { Locator, Page } from 'playwright-core';
import { check, expect } from '../support/check.ts';

const edges = (element: Locator) =>
  element.evaluate((node) => {
    const { left, top, right, bottom } = node.getBoundingClientRect();
    return { left, top, right, bottom };
  });

/** What the dialogs of the page told their owner so far. */
const reports = (page: Page) => () => page.locator('#kit-reports').textContent();

check('a menu stays inside the window and with its button', async ({ open }) => {
  const page = await open('/kit');
  const menu = page.locator('.popup');
  await page.getByTestId('kit-corner').click();
  // toMatchObject looks only at the edges named here. The 792 depends on the height of the window
  // that `open` gives, as does the one for the growing dialog.
  expect(await edges(menu)).toMatchObject({ right: (await edges(page.getByTestId('kit-corner'))).right, bottom: 792 });
  await page.mouse.click(5, 400);
  // `edges` needs exactly one match, so the old menu must be gone before the next is measured.
  await menu.waitFor({ state: 'detached' });

  const unknown = page.getByRole('button', { name: 'unknown alignment' });
  // In the middle of the window there is room for the menu below its button, so its place follows
  // from the button and not from the window's edge.
  await unknown.evaluate((node) => node.scrollIntoView({ block: 'center' }));
  await unknown.click();
  const anchor = await edges(unknown);
  // closeTo with 0 digits forgives less than half a pixel. The top is exact: a button that ends at
  // 400 has its menu at 408.
  expect(await edges(menu)).toMatchObject({ left: expect.closeTo(anchor.left, 0), top: anchor.bottom + 8 });
  await page.mouse.click(5, 400);
  await menu.waitFor({ state: 'detached' });

  // Installed before the menu opens, so that timers the menu sets then already run on the
  // controlled clock.
  await page.clock.install();
  await page.getByTestId('kit-scrolled').click();
  const { top } = await edges(menu);
  // The clock jumps ahead and stands still, so from here page time passes only through runFor.
  await page.clock.pauseAt(Date.now() + 60_000);
  await page.locator('#kit-scroll').evaluate((box) => box.scrollBy(0, 30));
  await page.clock.runFor(100);
  // The menu must follow the scroll within the 100 ms granted above: from 300 to 270, for example.
  // Polling adds real time but no page time.
  await expect.poll(async () => (await edges(menu)).top).toBe(top - 30);
});

check('tick boxes and a nested menu leave a menu open, a plain row closes it', async ({ open }) => {
  const page = await open('/kit');
  const button = page.getByTestId('kit-menu');
  await button.click();
  await page.getByText('People without video').click();
  expect(await page.locator('#kit-tick input').isChecked()).toBe(true);

  const iconColor = (row: string) =>
    page
      .locator(`${row} svg`)
      .first()
      .evaluate((icon) => getComputedStyle(icon).color);
  expect(await iconColor('#kit-nested-icon-button')).toBe(await iconColor('#kit-plain'));

  await page.getByTestId('kit-nested').click();
  await page.locator('.child-menu').getByText('Deutsch').click();
  await page.locator('.child-menu').waitFor({ state: 'detached' });
  // The button's own text counts how often the menu was closed. Choosing in the nested menu must
  // close that one alone, so the count is still 0.
  expect(await button.textContent()).toBe('Closed 0 times');

  await page.locator('#kit-plain').click();
  await page.locator('.popup').waitFor({ state: 'detached' });
  expect(await button.textContent()).toBe('Closed 1 times');
});

check('a dialog outlives a double click and a press in its menu, not one beside it', async ({ open }) => {
  const page = await open('/kit');
  // The second click can fall beside the dialog that the first one opened, and must not count as a
  // press outside.
  await page.getByTestId('kit-dialog').dblclick();
  await page.getByTestId('kit-dialog-menu').click();
  await page.locator('#kit-dialog-row').click();
  await page.locator('.popup').waitFor({ state: 'detached' });
  // reports(page) gives a function, so that poll can read the text again and again. A single
  // reading needs the second pair of parentheses.
  expect(await reports(page)()).toBe('');
  await page.mouse.click(5, 400);
  await expect.poll(reports(page)).toBe('click outside');
});

check('a dialog that keeps its place grows no further than the window', async ({ open }) => {
  const page = await open('/kit');
  await page.getByTestId('kit-growing').click();
  const dialog = page.getByRole('dialog');
  const { top } = await edges(dialog);
  await dialog.getByText('More').click();
  // The upper edge has to stay where it was before the text grew, so all growth goes downwards
  // until the limit.
  expect(await edges(dialog)).toMatchObject({ top, bottom: 792 });
});

check('of two confirmations the second is asked, and its answer is not waited for', async ({ open }) => {
  const page = await open('/kit');
  await page.getByTestId('kit-two-confirmations').dblclick();
  // This collects the headings of all open dialogs, so equality also shows that the first question
  // does not stand beside the second.
  await expect
    .poll(() => page.getByRole('dialog').getByRole('heading').allTextContents())
    .toEqual(['Delete the second record?']);
  await page.mouse.click(5, 400);
  await expect.poll(reports(page)).toBe('second record dismissed');

  await page.getByTestId('kit-two-confirmations').click();
  await page.getByTestId('apply-dialog-button').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  // The whole text is compared: the first record must not have been reported at all, neither
  // dismissed nor accepted.
  expect(await reports(page)()).toBe('second record dismissed, second record accepted');
});

check('toasts wait for their turn, and those at the top are unseen while the application shares', async ({ open }) => {
  const page = await open('/kit');
  await page.getByTestId('kit-two-toasts').click();
  const shown = () => page.locator('#common').getByRole('alert').allTextContents();
  // The list has to hold this text alone. Two toasts shown together would never match either poll.
  await expect.poll(shown).toEqual(['The first']);
  await expect.poll(shown).toEqual(['The second']);

  await page.getByTestId('kit-top-warning').click();
  const warning = page.getByText('The connection is slow');
  await warning.waitFor();
  await page.getByTestId('kit-sharing').click();
  // Hidden, not removed: the toast is still in the document while it cannot be seen.
  expect([await warning.count(), await warning.isVisible()]).toEqual([1, false]);
});

check('on a phone a sheet holds another one, and a swipe closes it', async ({ open }) => {
  const page = await open('/kit', { isPhone: true });
  await page.getByTestId('kit-sheet').dblclick();
  await page.getByTestId('kit-nested-sheet').tap();
  await page.getByRole('heading', { name: 'Language' }).waitFor();
  await page.getByTestId('back-dialog').tap();
  const title = page.getByRole('heading', { name: 'Settings' });
  await title.waitFor();
  // The back button goes with the inner sheet, while the title shows that the outer one is still
  // open.
  await page.getByTestId('back-dialog').waitFor({ state: 'detached' });

  // The strip lies just above the title.
  const { top } = await edges(title);
  // Playwright's own touchscreen only taps, so the swipe is sent through the DevTools protocol,
  // which ties this check to Chromium.
  const screen = await page.context().newCDPSession(page);
  await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 195, y: top - 20 }] });
  // With the title at 300 the finger goes from 280 to 360, 80 pixels down.
  await screen.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x: 195, y: top + 60 }] });
  const letGoAt = Date.now();
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await expect.poll(reports(page)).toBe('nested: close button, click outside');
  // The owner must not hear of the closing earlier than half a second after the finger is lifted.
  // The swipe is reported as a click outside, the inner sheet's back button as its close button.
  expect(Date.now() - letGoAt).toBeGreaterThanOrEqual(500);
});
