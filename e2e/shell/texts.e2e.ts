/*
 * Checks which language a page is shown in and how names and marked pieces are placed into its
 * sentences. Text is awaited before the `lang` attribute or the page's wording is read, because
 * those reads do not wait for a translation. For the switch of language, a second page loaded in
 * Russian is the measure, so no list of expected translations is needed.
 */
import type { Page } from 'playwright-core';
import { vi } from 'vitest';
import { becomeOwner } from '../support/person.ts';
import { check, expect, join } from '../support/visitor.ts';

const languageOf = (page: Page) => page.locator('html').getAttribute('lang');

/** What can be read on the page, the names for screen readers included. */
const readPage = (page: Page) =>
  page.evaluate(() => [
    document.title,
    document.body.innerText,
    ...[...document.querySelectorAll('[aria-label]')].map((element) => element.ariaLabel),
  ]);

check('a German browser reads English, and a link beats the cookie for itself alone', async ({ open, service }) => {
  const page = await open('/auth/signup', { language: 'de-DE' });
  await page.getByText('Terms of Use').waitFor();
  expect(await languageOf(page)).toBe('en');

  // The cookie says English and the link Russian, so Russian text can only come from the link.
  await page.context().addCookies([{ name: 'lang', value: 'en', url: service.origin }]);
  await page.goto('/auth/signup?lang=ru');
  await page.getByText('Условиями использования').waitFor();
  expect(await languageOf(page)).toBe('ru');

  // Without the parameter the page must be English again, which shows that the link did not
  // overwrite the cookie.
  await page.goto('/auth/signup');
  await page.getByText('Terms of Use').waitFor();
});

check('after a switch of the language the page reads as if it had been loaded in it', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  const [space] = service.hosted.spaces.values();
  await page.goto(`/space/${space!.id}`);
  await page.getByText('Conferences').first().waitFor();
  const loaded = await open(`/space/${space!.id}?lang=ru`, { sameAs: page });
  await loaded.getByText('Конференции').first().waitFor();

  // timeOrigin is set anew with each load of a document, so the same value at the end proves that
  // the switch happened without a reload.
  const loadedAt = await page.evaluate(() => performance.timeOrigin);
  await page.getByRole('button', { name: 'Color theme and language' }).click();
  await page.getByText('Русский').click();
  // Closes the menu and takes the pointer off the button, as the other page has neither an open
  // menu nor a hovered element.
  await page.keyboard.press('Escape');
  await page.mouse.move(0, 0);

  // Both pages are read afresh at each try, since either may still be filling in.
  await vi.waitFor(async () => expect(await readPage(page)).toEqual(await readPage(loaded)), 5000);
  expect(await page.evaluate(() => performance.timeOrigin)).toBe(loadedAt);
});

check('the marked piece of a sentence is a real link or bold', async ({ open, service }) => {
  const page = await open('/auth/signup');
  // The sentence is looked up as a whole and the link inside it, so a link that stands apart from
  // its sentence would not be found.
  const link = page.getByText('I have read and agree to Terms of Use.').getByRole('link');
  expect(await link.textContent()).toBe('Terms of Use');
  expect(await link.getAttribute('href')).toMatch(/^https?:\/\//);

  await page.goto('/auth/recover');
  await page.getByTestId('recovery-email').fill(service.owner.email);
  await page.getByTestId('recover-password').click();
  // The exact match picks the element that holds nothing but the address, not the sentence around
  // it.
  const address = page.getByText('Check your email').getByText(service.owner.email, { exact: true });
  // Bold is a font family of its own here, so the weight would not tell.
  expect(await address.evaluate((element) => getComputedStyle(element).fontFamily)).toContain('Bold');
});

check('a name that looks like markup is shown as it was typed', async ({ enter, visit }) => {
  // Joins three notations that could be acted on instead of shown: an HTML tag, a placeholder in
  // double braces and a `$t()` reference as i18next writes it.
  const name = '<b>x</b> {{name}} $t(common.ok)';
  // Olga has to be in the room first, as she is the one told who is waiting.
  const olga = await enter('Olga', { isOwner: true, room: 'lobby' });
  await join(await visit({ room: 'lobby' }), name);
  await olga.getByText(`${name} is waiting to enter the room`).waitFor();
});
