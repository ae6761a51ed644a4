/*
 * Tries out the controls on the `/kit` page: selects, text fields, a calendar, page dots and the
 * names that screen readers get. Each test opens the page for itself, so none depends on what
 * another has typed or chosen. What changes with a delay is polled, while a single read is used
 * where the step before has already settled the matter. The expected counts, texts and offsets
 * belong to the samples on that page.
 */
import type { Locator } from 'playwright-core';
import { check, expect } from '../support/check.ts';

/** Nothing lies over it and nothing cuts it. */
const isInSight = (element: Locator) =>
  element.evaluate((node) => {
    // Only the centre is probed. `contains` is also true for the node itself and for its children,
    // and false for the null that comes back for a point outside the window.
    const { left, top, width, height } = node.getBoundingClientRect();
    return node.contains(document.elementFromPoint(left + width / 2, top + height / 2));
  });

check('options come page by page, and in a dialog they open over it', async ({ open }) => {
  const page = await open('/kit');
  await page.locator('#kit-rooms-select').click();
  const list = page.getByTestId('kit-rooms-select-menu-list');
  const count = () => list.getByRole('option').count();
  await expect.poll(count).toBe(20);
  // Reaching the end brings the next options: 20, then 40, and at last 50, as the third page has
  // only ten.
  await list.evaluate((element) => element.scrollTo(0, element.scrollHeight));
  await expect.poll(count).toBe(40);
  for (let step = 0; step < 5; step++) await page.keyboard.press('PageDown');
  await expect.poll(count).toBe(50);
  // The list keeps its place when the last options arrive: one step on leads to option 40 and not
  // back to the top.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await page.getByTestId('kit-rooms-select-single-value-40').waitFor();

  await page.locator('#kit-select-dialog-icon-button').click();
  await page.locator('#kit-dialog-microphone-select').click();
  const option = page.getByTestId('kit-dialog-microphone-select-option-value-studio');
  // An option cut off by the edge of the dialog would still be in the document, so its presence
  // alone would prove nothing.
  await expect.poll(() => isInSight(option)).toBe(true);
  await option.click();
  expect(await page.locator('#kit-dialog-microphone-select').textContent()).toBe('Studio');
});

check(
  'a clear button shows only where there is a text to clear, and leaves the focus in the field',
  async ({ open }) => {
    const page = await open('/kit');
    const field = page.locator('#kit-own-input');
    const button = page.locator('#kit-own-input-clear-icon-button');
    expect(await button.isVisible()).toBe(false);
    await field.click();
    await button.click();
    expect(await button.isVisible()).toBe(false);
    // Typed without another click on the field, so the text arrives there only if the clear button
    // has not kept the focus.
    await page.keyboard.type('new');
    expect(await field.inputValue()).toBe('new');
  },
);

check('a phone number gets its country, its spaces and its error', async ({ open }) => {
  const page = await open('/kit');
  const field = page.locator('#kit-phone-input');
  await field.click();
  await page.keyboard.type('+7');
  await expect
    .poll(() => page.locator('#kit-phone-input-message').textContent())
    .toBe('The phone number must be a valid');
  await field.clear();
  await expect.poll(() => page.locator('#kit-phone-input-message').textContent()).toBe('The phone number is required');
  await page.getByTestId('kit-phone-input-container').getByRole('combobox').selectOption('DE');
  // Nothing clicks the field after the choice of a country, so the digits land in it only if it
  // has the focus. The prefix +49 comes from the choice, the spaces from the formatting.
  await page.keyboard.type('15112345678');
  await expect.poll(() => field.inputValue()).toBe('+49 1511 2345678');
  await expect.poll(() => page.locator('#kit-phone-input-message').textContent()).toBe('');
  expect(await page.getByTestId('kit-phone-ru-input-container').locator('[value=BY]').textContent()).toBe('Беларусь');
});

check('a calendar with no room below leaves its field in sight', async ({ open }) => {
  const page = await open('/kit');
  const field = page.locator('#kit-date-date-picker');
  // Brings the field to the lower edge of the window, so that a calendar opening downwards would
  // have no room.
  await field.evaluate((node) => node.scrollIntoView({ block: 'end', behavior: 'instant' }));
  await field.click();
  const day = page.locator('.popup').getByText('15', { exact: true });
  await expect.poll(() => isInSight(day)).toBe(true);
  // Both have to be in sight at once: a calendar that moved up over its own field would fail here.
  expect(await isInSight(field)).toBe(true);
  await day.click();
  // The slashes on both sides make sure that 15 is the day and not a part of the month or the
  // year.
  expect(await field.inputValue()).toContain('/15/');
});

check('a text over its limit is marked and can only shrink', async ({ open }) => {
  const page = await open('/kit');
  const counter = page.locator('#kit-limited-textarea-count');
  const colour = () => counter.evaluate((node) => getComputedStyle(node).color);
  // The sample text is over its limit from the start, so this is the colour of the mark.
  const tooLong = await colour();
  await page.getByTestId('kit-limited').press('x');
  // The typed character was refused: the counter stays at 64, while the Backspace below brings it
  // to 63.
  expect(await counter.textContent()).toBe('64/40');
  await page.keyboard.press('Control+End');
  await page.keyboard.press('Backspace');
  expect(await counter.textContent()).toBe('63/40');
  // Exactly 40 characters are within the limit, so the mark has to go.
  await page.getByTestId('kit-limited').fill('x'.repeat(40));
  expect(await colour()).not.toBe(tooLong);
});

check('a copied password is on the clipboard and in no picture of the page', async ({ open }) => {
  const page = await open('/kit');
  // The handle points to the live array in the page, so every `jsonValue` also reads what the
  // observer has added since.
  const seen = await page.locator('#kit-key-input').evaluateHandle((field: HTMLInputElement) => {
    const states: string[] = [];
    const look = () => {
      const state = `${field.type} ${field.value}`;
      // One step may change several attributes and call this more than once, so a state equal to
      // the last one is not noted again.
      if (state !== states.at(-1)) states.push(state);
    };
    look();
    new MutationObserver(look).observe(field, { attributes: true });
    return states;
  });
  await page.locator('#kit-key-copy-icon-button').click();
  // The field becomes readable only while it says "Copied". A state of "text s3cret" in between
  // would show up in this list.
  await expect.poll(() => seen.jsonValue()).toEqual(['password s3cret', 'text Copied', 'password s3cret']);
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('s3cret');
});

check('the dots slide with the page, and the keyboard passes the hidden ones', async ({ open }) => {
  const page = await open('/kit');
  const panel = page.locator('#kit-pages');
  const offset = () =>
    panel.locator('#pagination-indicator-0').evaluate((dot) => {
      // Hides the global `window`: here it is the frame in which the dots slide. The offset says
      // how far the first dot has moved out of it to the left.
      const window = dot.parentElement!.parentElement!;
      return window.getBoundingClientRect().left - dot.getBoundingClientRect().left;
    });
  await panel.getByRole('button').first().focus();
  for (const _ of [1, 2]) await page.keyboard.press('Tab');
  // The steps add up: the offset is read after 0, 10 and 19 presses in all.
  for (const [steps, expected] of [
    [0, 0],
    [10, 114],
    [9, 224],
  ] as const) {
    for (let step = 0; step < steps; step++) await page.keyboard.press('Enter');
    await expect.poll(offset).toBe(expected);
  }
});

check('every control has a name for screen readers, and a wrong one tells why', async ({ open }) => {
  const page = await open('/kit');
  await page.locator('#kit-phone-input').waitFor();
  for (const role of ['textbox', 'combobox', 'checkbox', 'radio', 'switch', 'slider', 'tab', 'progressbar'] as const) {
    // Finds names that are empty or made of spaces only.
    const nameless = page.getByRole(role, { name: /^\s*$/ });
    expect(await nameless.evaluateAll((all) => all.map((control) => control.outerHTML)), role).toEqual([]);
  }
  // Follows each wrong field to the element that describes it. A field without one gives
  // undefined, and the comparison below fails.
  const reasons = await page
    .locator('[aria-invalid=true]')
    .evaluateAll((all) => all.map((field) => field.ariaDescribedByElements?.[0]?.textContent.trim()));
  expect(reasons).toEqual(['The email must be a valid', 'No such code', 'Choose one', '64/40']);
});

check('every button has a name for screen readers', async ({ open }) => {
  const page = await open('/kit');
  const nameless = page.getByRole('button', { name: /^\s*$/ });
  const describe = () => nameless.evaluateAll((buttons) => buttons.map((button) => button.outerHTML));
  await page.locator('#kit-sheet-icon-button').waitFor();
  expect(await describe()).toEqual([]);

  for (const piece of ['kit-dialog', 'kit-page', 'kit-page-header', 'kit-sheet']) {
    await page.locator(`#${piece}-icon-button`).click();
    // Each piece is closed before the next one opens, since Playwright refuses to act on a locator
    // that finds two buttons.
    const close = page.getByRole('button', { name: /^(Close|Back)$/ });
    await close.waitFor();
    expect(await describe(), piece).toEqual([]);
    await close.click();
    await close.waitFor({ state: 'detached' });
  }
});
