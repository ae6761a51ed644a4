/*
 * Opens dialogs from the header of a page and goes back in the browser's history to see what
 * becomes of them. The integration dialog and the profile dialog have to go with their page, but
 * one that shows a new token has to outlive both the step back and a click beside it. The three
 * parts share one page and its history, so each starts where the last one ended.
 */
import { check, expect } from '../support/check.ts';
import { becomeOwner } from '../support/person.ts';

check("the dialogs of a page's header close with the page", async ({ open, service }) => {
  const olga = await open('/v1/health');
  await becomeOwner(olga, service);
  await olga.goto(`/space/${[...service.hosted.spaces.keys()][0]}`);
  const toWebinars = () => olga.getByTestId('auto-webinars-link').click();
  const dialog = olga.locator('dialog');

  await toWebinars();
  await olga.getByTestId('integration').click();
  await dialog.waitFor();
  await olga.goBack();
  await dialog.waitFor({ state: 'detached' });
  // The dialog must not come back with its page either.
  await toWebinars();
  expect(await dialog.count()).toBe(0);

  await olga.locator('#basic-user-menu').click();
  await olga.getByTestId('profile-edit-menu-item').click();
  await dialog.waitFor();
  await olga.goBack();
  await dialog.waitFor({ state: 'detached' });

  // A new token is told once, and stays until it is saved.
  await toWebinars();
  await olga.getByTestId('integration').click();
  await olga.getByTestId('get-personal-token').click();
  await olga.getByLabel('Token name').fill('CRM');
  await olga.getByTestId('confirm-personal-token-creation').click();
  const token = olga.locator('#new-personal-token-input');
  await token.waitFor();
  await olga.goBack();
  await olga.getByTestId('integration').waitFor();
  // A click in the corner of the page must not dismiss the token; only its own button does.
  await olga.mouse.click(5, 5);
  await token.waitFor();
  await olga.getByTestId('apply-dialog-button').click();
  await dialog.waitFor({ state: 'detached' });
});
