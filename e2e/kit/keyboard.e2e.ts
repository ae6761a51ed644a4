/*
 * Checks that language, sign-out, devices and the way out of a call can be reached by keyboard,
 * and where the focus goes after each step. `tabTo` presses Tab for real and `press` adds Enter,
 * so an element outside the tab order fails the test. The focus carries over from one step to the
 * next, so the order of the steps is part of what is checked.
 */
import type { Page } from 'playwright-core';
import { check, expect } from '../support/visitor.ts';

/** Goes on with Tab until the focus is inside the element. */
async function tabTo(page: Page, id: string) {
  await page.locator(`#${id}`).waitFor({ state: 'attached' });
  // The search starts from wherever the focus is. If it is on the element already, the first Tab
  // leaves it and the focus has to come round again within 60 presses.
  for (let presses = 0; presses < 60; presses += 1) {
    await page.keyboard.press('Tab');
    if (await page.evaluate((wanted) => Boolean(document.activeElement?.closest(`#${wanted}`)), id)) return;
  }
  throw new Error(`Tab does not reach #${id}`);
}

async function press(page: Page, id: string) {
  await tabTo(page, id);
  await page.keyboard.press('Enter');
}

check('with Tab and Enter a person changes the language and signs out', async ({ visit, service }) => {
  const olga = await visit({ isOwner: true });
  await olga.goto('/');
  await olga.getByText('My Spaces').waitFor();
  await press(olga, 'header-settings-icon-button');
  await press(olga, 'lang-ru');
  await olga.getByText('Мои группы').waitFor();
  await olga.keyboard.press('Escape');

  // The first attempt to sign out meets this failure, and the second one, further down, succeeds.
  await service.answer({ method: 'DELETE', path: '/v1/auth/token', status: 500 });
  await press(olga, 'basic-user-menu');
  await press(olga, 'profile-logout');
  // Who stays signed in learns of it, and the menu has given the focus back.
  await olga.getByText('Что-то пошло не так').waitFor();
  // No Tab before it: Enter opens the menu again only because the focus is back on its button.
  await olga.keyboard.press('Enter');
  await press(olga, 'profile-logout');
  await olga.waitForURL(/signin/);
});

check('Escape closes a menu that a click opened, also after one of its switches was pressed', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const menu = olga.locator('#grid-view-menu');
  for (const isSwitchPressed of [false, true]) {
    await olga.locator('#grid-view-button-icon-button').click();
    await menu.waitFor();
    if (isSwitchPressed) await olga.locator('#sync-grid-view-toggle').click();
    await olga.keyboard.press('Escape');
    await menu.waitFor({ state: 'detached' });
  }
});

check('devices go on and off by keyboard, wherever their buttons stand', async ({ visit }) => {
  const olga = await visit({ isOwner: true });
  const toggle = async (id: string, state: string, isOn: boolean) => {
    // A press while the device is still going on or off would be lost.
    await olga.locator(`#${id}[${state}=${isOn}]:enabled`).waitFor();
    await tabTo(olga, id);
    // From off this goes on, off, on, so a device ends in the opposite of its first state. That is
    // why the round within the call starts from `true` and the own tile from `false`.
    for (const next of [!isOn, isOn, !isOn]) {
      await olga.keyboard.press('Enter');
      // Asks for the focus too: a button that is replaced while it changes would lose it, and the
      // next Enter would go nowhere.
      await olga.locator(`#${id}[${state}=${next}]:focus`).waitFor();
    }
  };
  for (const device of ['microphone', 'camera']) await toggle(`${device}-icon-button`, 'aria-pressed', false);
  await press(olga, 'join-icon-button');
  for (const device of ['Microphone', 'Camera']) await toggle(`${device}-icon-button`, 'aria-pressed', true);
  // On the own tile.
  await toggle('toggle-microphone-icon-button', 'data-qa-enable', false);
});

check('with Tab and Enter a moderator leaves the call, where the space bar still talks', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  await press(olga, 'slot-view-settings-icon-button');
  // Opening moves the focus into the popup, and Escape must hand it back to the button.
  await olga.locator('.popup :focus').waitFor();
  await olga.keyboard.press('Escape');
  await olga.locator('#slot-view-settings-icon-button:focus').waitFor();

  await press(olga, 'leave-room-icon-button');
  await tabTo(olga, 'leave-call');
  await olga.keyboard.press('Space');
  // The space bar belongs to talking here, so it must not press the focused item. Enter does.
  expect(await olga.getByTestId('apply-dialog-button').count()).toBe(0);
  await olga.keyboard.press('Enter');
  await press(olga, 'apply-dialog-button-icon-button');
  await olga.waitForURL(/end-call/);
});
