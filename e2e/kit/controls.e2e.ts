import type { Locator } from 'playwright-core';
import { check, expect } from '../check.ts';

/** Nothing lies over it and nothing cuts it. */
const isInSight = (element: Locator) =>
  element.evaluate((node) => {
    const { left, top, width, height } = node.getBoundingClientRect();
    return node.contains(document.elementFromPoint(left + width / 2, top + height / 2));
  });

check('options come page by page, and in a dialog they open over it', async ({ open }) => {
  const page = await open('/kit');
  await page.locator('#kit-rooms-select').click();
  const list = page.getByTestId('kit-rooms-select-menu-list');
  const count = () => list.getByRole('option').count();
  await expect.poll(count).toBe(20);
  await list.evaluate((element) => element.scrollTo(0, element.scrollHeight));
  await expect.poll(count).toBe(40);
  await page.keyboard.press('Escape');

  await page.locator('#kit-select-dialog-icon-button').click();
  await page.locator('#kit-dialog-microphone-select').click();
  const option = page.getByTestId('kit-dialog-microphone-select-option-value-studio');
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
  await page.getByTestId('kit-phone-input-container').getByRole('combobox').selectOption('DE');
  await page.keyboard.type('15112345678');
  await expect.poll(() => field.inputValue()).toBe('+49 1511 2345678');
  await expect.poll(() => page.locator('#kit-phone-input-message').textContent()).toBe('');
});

check('every button has a name for screen readers', async ({ open }) => {
  const page = await open('/kit');
  const nameless = page.getByRole('button', { name: /^\s*$/ });
  const describe = () => nameless.evaluateAll((buttons) => buttons.map((button) => button.outerHTML));
  await page.locator('#kit-sheet-icon-button').waitFor();
  expect(await describe()).toEqual([]);

  for (const piece of ['kit-dialog', 'kit-page', 'kit-page-header', 'kit-sheet']) {
    await page.locator(`#${piece}-icon-button`).click();
    const close = page.getByRole('button', { name: /^(Close|Back)$/ });
    await close.waitFor();
    expect(await describe(), piece).toEqual([]);
    await close.click();
    await close.waitFor({ state: 'detached' });
  }
});
