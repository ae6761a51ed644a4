/*
 * Runs end-to-end checks of what people in a room show besides their screens: a shared board, a
 * broadcast, an embedded link and the notices of an empty stage. A typical check lets visitors
 * enter, has one of them act through the demo menu and looks for the effect in the other's page.
 * Effects that must travel between pages are awaited or polled, while plain reads follow a wait
 * that has already settled the state. Where two visitors compete, the check fixes who comes first
 * before it reads the outcome.
 */
import type { Page } from 'playwright-core';
import { check, expect } from '../support/visitor.ts';

const timeout = 120_000;

async function choose(page: Page, item: string) {
  await page.locator('#demo-button-icon-button').click();
  await page.locator(`#${item}`).click();
}

/**
 * The locator is resolved anew at each use, so it can be made before the frame exists and waited
 * on afterwards.
 */
const board = (page: Page) => page.frameLocator('iframe[title=miro]').locator('canvas');

/** How many points of the board are drawn on, as somebody sees it. */
const countInk = (page: Page) =>
  board(page).evaluate((canvas: HTMLCanvasElement) => {
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
    // The data holds four bytes a pixel and the fourth is alpha, so indexes 3, 7, 11 and so on are
    // tested. A pixel counts once if it is not fully transparent, whatever its colour.
    return data.filter((value, index) => index % 4 === 3 && value > 0).length;
  });

check('all draw on one board, and its starter hears who ended it', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  await choose(boris, 'board-screensharing-start');
  await boris.locator('#boards-picker button').click();
  await board(olga).waitFor();
  // This zero is the baseline: without it, ink already on the board could satisfy the check after
  // the stroke.
  expect(await countInk(olga)).toBe(0);

  // The box is measured in the coordinates of the whole page, not of the frame, which is what the
  // mouse calls below expect.
  const { x, y } = (await board(boris).boundingBox())!;
  await boris.mouse.move(x + 100, y + 100);
  await boris.mouse.down();
  await boris.mouse.move(x + 300, y + 200, { steps: 5 });
  await boris.mouse.up();
  await expect.poll(() => countInk(olga)).toBeGreaterThan(100);

  // Olga, the owner, ends what Boris began, so the notice has to appear on his page and not on
  // hers.
  await choose(olga, 'board-screensharing-stop');
  await boris.getByText('Administrator has turned off your Miro board demonstration').waitFor();
  await expect.poll(() => boris.locator('iframe[title=miro]').count()).toBe(0);
});

check('a broadcast is seen by all until its tile ends it', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris', { isPhone: true })];
  await choose(olga, 'broadcast');
  await expect.poll(() => olga.locator('#broadcast-link-input').inputValue()).toMatch(/^rtmp:/);
  expect(await olga.locator('#broadcast-key-input').getAttribute('type')).toBe('password');
  await olga.locator('#dialog-close-icon-button').click();

  await boris.frameLocator('#kinescope-player').locator('canvas').waitFor();
  await boris.waitForFunction(() => 'Kinescope' in globalThis);
  // Who comes back sees it too.
  await boris.reload();
  // A reload throws away the joined state of the page, so he has to join again before the player
  // can come back.
  await boris.locator('#join-icon-button').click();
  await boris.frameLocator('#kinescope-player').locator('canvas').waitFor();

  await olga.locator('#peer-settings-broadcast_slot-icon-button').click();
  await olga.locator('#broadcast-stop').click();
  await expect.poll(() => boris.locator('#kinescope-player').count()).toBe(0);
});

check('only an address of the web is shown, until a moderator ends it', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga'), await enter('Boris', { isOwner: true })];
  await choose(olga, 'embedded-content-start');
  const field = olga.locator('#embedded-content-url-input');
  await field.fill('javascript:alert(1)');
  expect(await olga.locator('#embedded-content-submit-icon-button').isDisabled()).toBe(true);
  // An emptied field is sent with Enter, a way round the disabled button, and must end in the
  // failure notice.
  await field.fill('');
  await field.press('Enter');
  await olga.getByText('Failed to open the file or link').waitFor();
  await olga.evaluate(() => navigator.clipboard.writeText(' example.com/page '));
  await olga.locator('#embedded-content-paste-icon-button').click();
  await olga.locator('#embedded-content-submit-icon-button').click();
  await field.waitFor({ state: 'detached' });
  await expect.poll(() => boris.locator('webview').getAttribute('src')).toBe('https://example.com/page');
  await choose(boris, 'embedded-content-stop');
  await olga.getByText('Administrator has turned off your link demonstration').waitFor();
  await expect.poll(() => olga.locator('webview').count()).toBe(0);
});

const linkField = (page: Page) => page.locator('#embedded-content-url-input');
const openLink = (page: Page) => page.locator('#embedded-content-submit-icon-button').click();
const linkOn = (page: Page) => page.locator('webview').getAttribute('src');

check('a link that opens on the second try is no failure', { timeout }, async ({ enter, service }) => {
  const olga = await enter('Olga', { isOwner: true });
  // The failure is prepared before the dialog opens and is not prepared again, so the first press
  // meets it and the second goes through.
  await service.answer({ path: '/v1/spaces/:spaceId/rooms/:roomId/demonstrations/embedded/start', status: 500 });
  await choose(olga, 'embedded-content-start');
  await linkField(olga).fill('example.com');
  await openLink(olga);
  const failure = olga.getByText('Failed to open the file or link');
  await failure.waitFor();
  await openLink(olga);
  await expect.poll(() => linkOn(olga)).toBe('https://example.com/');
  expect(await failure.count()).toBe(0);
});

check('who begins a link or a board after somebody else reads why it is not shown', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  // Both dialogs are opened and filled before either link is sent, so Olga's is already waiting
  // when Boris's link takes the room.
  for (const page of [olga, boris]) {
    await choose(page, 'embedded-content-start');
    await linkField(page).fill(page === boris ? 'first.example' : 'second.example');
  }
  await openLink(boris);
  // Olga sends hers only after his link has reached her page, which makes the order certain.
  await expect.poll(() => linkOn(olga)).toBe('https://first.example/');
  await openLink(olga);
  await olga.getByText('Another demonstration is already running').waitFor();
  await olga.locator('#dialog-close-icon-button').click();
  const clara = await enter('Clara');
  for (const page of [olga, boris, clara]) expect(await linkOn(page)).toBe('https://first.example/');
  await choose(boris, 'embedded-content-stop');
  for (const page of [olga, boris, clara]) await expect.poll(() => page.locator('webview').count()).toBe(0);

  for (const page of [olga, boris]) await choose(page, 'board-screensharing-start');
  // Boris picks first, and the wait for the board on Olga's page keeps her from picking before his
  // is there. In her own round that wait ends at once.
  for (const page of [boris, olga]) {
    await page.locator('#boards-picker button').click();
    await board(olga).waitFor();
  }
  await olga.getByText('Miro Board is already in use').waitFor();
  await choose(boris, 'board-screensharing-stop');
  for (const page of [olga, boris, clara]) await expect.poll(() => page.locator('iframe[title=miro]').count()).toBe(0);
});

check('of two links that open at once all see the first, and its rival reads why', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  let send = () => {};
  // The promise runs its callback at once, so "send" is already the real resolver when the route
  // below is set up.
  const isFirstOpen = new Promise<void>((resolve) => (send = resolve));
  // Only Olga's page holds its request back. She presses first in the loop below, yet the request
  // of Boris gets to the service before hers.
  await olga.route('**/demonstrations/embedded/start', async (route) => {
    await isFirstOpen;
    await route.continue();
  });
  for (const page of [olga, boris]) {
    await choose(page, 'embedded-content-start');
    await linkField(page).fill(page === boris ? 'first.example' : 'second.example');
    await openLink(page);
  }
  await expect.poll(() => linkOn(boris)).toBe('https://first.example/');
  // Her request is let go only when his link is shown, so it is bound to come second.
  send();
  await olga.getByText('Another demonstration is already running').waitFor();
  for (const page of [olga, boris]) expect(await linkOn(page)).toBe('https://first.example/');
});

check('an empty stage tells what it waits for until a host goes on air', { timeout }, async ({ enter, service }) => {
  const olga = await enter('Olga', { isOwner: true, room: 'stage' });
  const boris = await enter('Boris', { room: 'stage' });
  await boris.getByText('Broadcast will start soon').waitFor();

  await olga.locator('#continue-as-moderator-icon-button').click();
  await olga.getByText('The broadcast will start when a speaker appears on screen').waitFor();
  await olga.reload();
  await olga.locator('#join-icon-button').click();
  // Prepared after she has joined again and just before the press, so that the choice to speak is
  // what fails. The same button must then work on a second press.
  await service.answer({ path: '/v1/spaces/:spaceId/participants/:participantId/app-data', status: 500 });
  await olga.locator('#continue-as-speaker-icon-button').click();
  await olga.getByText('Something went wrong').waitFor();
  await olga.locator('#continue-as-speaker-icon-button').click();
  await boris.locator('[data-testid="peer-slot"][data-qa-username="Olga"]').waitFor();
  await expect.poll(() => boris.getByText('Broadcast will start soon').count()).toBe(0);
});
