/*
 * Checks what a signed-in person sees of their own settings: the profile and its language, the
 * display name and the theme. Changes are made through the menus of the page and confirmed from
 * outside it, by the requests that the service recorded, by its stored user, by the calls that a
 * fake host received or by the computed style.
 */
import { check, expect } from '../support/check.ts';
import { callsTo, fakeHost } from '../support/fakeHost.ts';
import { becomeOwner } from '../support/person.ts';

check(
  'a guest asks for no profile; a user has theirs, in the language that the host hears',
  async ({ open, service }) => {
    const page = await open('/room/demo');
    await page.locator('#username-input').waitFor();
    // The form for the name is on screen by now, so a request made while the page started would
    // already be recorded.
    expect(await service.requests('GET /v1/users/me')).toEqual([]);

    await becomeOwner(page, service);
    await fakeHost(page);
    const zoneRequests = () => service.requests('GET /v1/static/timezones');
    await expect.poll(zoneRequests).toHaveLength(1);
    await page.goto(`/space/${[...service.hosted.spaces.keys()][0]}`);
    await page.getByText('Olga Owner').waitFor();

    for (const [language, guest] of [
      ['ru', 'Гость'],
      ['en', 'Guest'],
      ['ru', 'Гость'],
    ]) {
      await page.locator('#header-settings-icon-button').click();
      await page.locator(`#lang-${language}`).click();
      // The menu is gone before the calls are read, so the last one belongs to this choice.
      await page.locator(`#lang-${language}`).waitFor({ state: 'detached' });
      // The host gets the texts along with the code of the language, and the word for a guest
      // shows that they are the right ones.
      expect((await callsTo(page, 'setUserLanguage')).at(-1)).toMatchObject([language, { common: { guest } }]);
    }
    // The paths end in the language. Three switches follow, yet past the first request each
    // language is asked for just once.
    expect((await zoneRequests()).slice(1).map(({ path }) => path.slice(-2))).toEqual(['en', 'ru']);
  },
);

check('a new name is saved by Enter, as in any form', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto('/');
  await page.locator('#basic-user-menu').click();
  await page.getByTestId('profile-edit-menu-item').click();
  await page.getByLabel('Display Name').fill('Olga Other');
  // `fill` leaves the focus in the field, so the key goes there.
  await page.keyboard.press('Enter');
  await page.getByText('Name changed').waitFor();
  expect(service.hosted.userByEmail(service.owner.email)!.username).toBe('Olga Other');
});

check('a saved theme beats the address, and the address the system', async ({ open, service }) => {
  const page = await open('/v1/health', { theme: 'dark' });
  await becomeOwner(page, service);
  const address = `/space/${[...service.hosted.spaces.keys()][0]}`;
  await page.goto(address);
  const isDark = async () => {
    await page.getByText('Olga Owner').waitFor();
    // A custom property is returned as it was written, perhaps with spaces around it and not as
    // `rgb()`, hence the `trim` and the comparison with the hex text.
    return page.evaluate(
      () => getComputedStyle(document.documentElement).getPropertyValue('--zk-bg').trim() === '#1D1D2C',
    );
  };
  await expect.poll(isDark).toBe(true);
  await page.goto(`${address}?theme=light`);
  await expect.poll(isDark).toBe(false);

  await page.locator('#header-settings-icon-button').click();
  await page.locator('#theme-dark').click();
  await page.locator('#theme-dark').waitFor({ state: 'detached' });
  // Now the system and the address both ask for light, so a dark page can only come from the saved
  // choice.
  await page.emulateMedia({ colorScheme: 'light' });
  await page.goto(`${address}?theme=light`);
  await expect.poll(isDark).toBe(true);
});
