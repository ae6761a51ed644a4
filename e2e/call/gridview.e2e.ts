/*
 * Runs calls of one to three pages in a browser and compares the state behind the grid with what
 * the pages show. People come in through `enter`, something is changed on one page by its buttons,
 * by touches or through its stores, and the result is read from `slots`, `grid` or the elements,
 * often on another page. What has to travel or settle is awaited with `expect.poll`; a plain
 * `expect` is for what must hold at that moment. The steps of a check build on each other, because
 * each starts from the layout, the sharing state or the zoom that the former one left.
 */
import type { Page } from 'playwright-core';
import { check, expect, place, tileOf, toggleSync } from './gridViewCheck.ts';
import { share, sharedPicture } from './sharedScreen.ts';

/** The big tiles by name, each with the one inside it. */
const bigTiles = (page: Page) =>
  page.evaluate(() =>
    slots!.bigWithDynamic.map(({ slotId, miniSlot }) =>
      [slotId, miniSlot?.slotId].map((id) => id && room!.peers.get(id.split('_')[0]!)?.name).join(),
    ),
  );

// `bigTiles` gives one text for each big tile, as `big,small`. `Olga,` is thus a big tile with
// nothing inside it, `Boris,Olga` has Olga's tile within that of Boris, and an empty list means
// that no tile is big.
check('a place is chosen for oneself, and by who leads the call for everybody', async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  await tileOf(boris, 'Olga').waitFor();
  await place(tileOf(boris, 'Olga'), '#slot-preview-big');
  expect(await bigTiles(boris)).toEqual(['Olga,']);
  expect(await bigTiles(olga)).toEqual([]);

  // Without the sync a choice stays on the page where it was made, so this one must not disturb
  // the big tile Boris chose.
  await place(tileOf(olga, 'Boris'), '#slot-preview-big');
  expect(await bigTiles(boris)).toEqual(['Olga,']);
  // From here on the layout of Olga replaces his: `Olga,` gives way to `Boris,`, and his own
  // buttons for places are locked.
  await toggleSync(olga);
  await expect.poll(() => bigTiles(boris)).toEqual(['Boris,']);
  await boris.getByText('The administrators have disabled grid control').waitFor();
  expect(await boris.locator('#slot-view-settings-icon-button').first().isDisabled()).toBe(true);
  await place(tileOf(olga, 'Olga'), '#slot-preview-mini');
  await expect.poll(() => bigTiles(boris)).toEqual(['Boris,Olga']);

  // Clara comes after the layout was made and nobody changes it again, so she has to get it on
  // joining.
  const clara = await enter('Clara');
  await expect.poll(() => bigTiles(clara), { timeout: 5000 }).toEqual(['Boris,Olga']);

  // Letting go empties the grid of those who followed. The big tile Boris had chosen before the
  // sync does not return, while Olga keeps her layout.
  await toggleSync(olga);
  for (const page of [boris, clara]) await expect.poll(() => bigTiles(page)).toEqual([]);
  expect(await bigTiles(olga)).toEqual(['Boris,Olga']);
  await expect.poll(() => boris.locator('#slot-view-settings-icon-button').first().isDisabled()).toBe(false);
});

check('settings of who leads the call hold for all, and the own ones come back', async ({ enter, service }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  const names = tileOf(boris, 'Olga').locator('#peer-name');
  await names.waitFor();
  // The first toggle is refused, so the setting has to fall back. The same toggle further down has
  // to go through.
  await service.answer({ path: '/v1/spaces/:spaceId/rooms/:roomId/calls/view-settings', status: 403 });
  await toggleSync(olga);
  await olga.getByText('Failed to change view settings').waitFor();
  // Read after the message has come, because before the refusal arrives a false could simply mean
  // that the click had no effect yet.
  expect(await olga.evaluate(() => grid!.viewSettings.isAutoSyncGridViewEnabled)).toBe(false);

  await toggleSync(olga);
  // `toggleSync` leaves the menu closed. Opened here, it stays open for the click that ends the
  // sync further down.
  await olga.locator('#grid-view-button-icon-button').click();
  await olga.locator('#peer-names-toggle').click();
  await boris.mouse.move(640, 2);
  await expect.poll(() => names.isVisible()).toBe(false);
  await boris.locator('#grid-view-button-icon-button').click();
  // His menu stays open too, so the section has to appear in it by itself when the sync ends.
  expect(await boris.getByText('Participants view').count()).toBe(0);

  await olga.locator('#sync-grid-view-toggle').click();
  await boris.getByText('Participants view').waitFor();
  await expect.poll(() => names.isVisible()).toBe(true);
  for (const id of ['dynamic-slot', 'raised-hand', 'speakers', 'max-peers']) {
    const isOn = () => boris.locator(`#${id}-toggle`).isChecked();
    // Some toggles may start on and others off, so each is compared with its own former state.
    const wasOn = await isOn();
    await boris.locator(`#${id}-toggle`).click();
    await expect.poll(isOn).toBe(!wasOn);
  }
});

/**
 * Rounds the scale to two places and the shifts to whole pixels, so that 1.2500001 still equals
 * 1.25. It reads the first demonstration without asking whether there is one, so call it while a
 * screen is shared.
 */
const zoomOf = (page: Page) =>
  page.evaluate(() => {
    const { scale, panX, panY } = slots!.demoSlotZoom.getState(slots!.demo[0]!);
    return { scale: Math.round(scale * 100) / 100, panX: Math.round(panX), panY: Math.round(panY) };
  });
const whole = { scale: 1, panX: 0, panY: 0 };

check('a shared screen is looked at closely with wheel, mouse, buttons and keys', async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  await share(olga);
  // Over one's own screen no button leads to tools for drawing, which are not there.
  await sharedPicture(olga);
  expect(await olga.locator('#in-slot-take-demo-drawing-toggle-annotations-panel-icon-button').count()).toBe(0);
  // The box and the centre are measured once and serve for the moves below, so the tile has to
  // keep its place until it is made small at the end.
  const { tile, body, centre } = await sharedPicture(boris);
  await boris.mouse.move(...centre);
  // This click unfolds the buttons and leaves the scale at 100%.
  await boris.locator('#demo-slot-zoom-in-collapsed-icon-button').click();
  await tile.getByText('100%').waitFor();

  // On the header and on the bar above the picture the wheel does nothing.
  for (const y of [body.y - 20, body.y + 4]) {
    await boris.mouse.move(centre[0], y);
    await boris.mouse.wheel(0, -100);
  }
  // One turn of the wheel leads from 1 to 1.25. Had one of the turns above the picture counted,
  // the scale would be higher by now.
  await boris.mouse.move(...centre);
  await boris.mouse.wheel(0, -100);
  await expect.poll(() => zoomOf(boris)).toEqual({ scale: 1.25, panX: 0, panY: 0 });

  await boris.mouse.down();
  await boris.mouse.move(centre[0] + 50, centre[1], { steps: 5 });
  expect(await boris.evaluate(() => getComputedStyle(document.body).cursor)).toBe('grabbing');
  await boris.mouse.move(centre[0] + 3000, centre[1], { steps: 2 });
  await boris.mouse.up();
  // At 1.25 the picture is a quarter wider than its place, half of that on each side, so it can
  // move by 0.125 of the width. With a width of 800 the pull by 3000 pixels ends at 100.
  const rightmost = Math.round(body.width * 0.125);
  expect(await zoomOf(boris)).toEqual({ scale: 1.25, panX: rightmost, panY: 0 });
  expect(await boris.evaluate(() => getComputedStyle(document.body).cursor)).not.toBe('grabbing');
  // The next move goes on from there.
  await boris.mouse.move(...centre);
  await boris.mouse.down();
  // If the pull beyond the edge had been remembered, moving back by 20 would change nothing. With
  // the width of 800 the shift must go from 100 to 80.
  await boris.mouse.move(centre[0] - 20, centre[1]);
  await boris.mouse.up();
  expect((await zoomOf(boris)).panX).toBe(rightmost - 20);

  await boris.locator('#demo-slot-zoom-reset-collapsed-icon-button').hover();
  await boris.locator('#demo-slot-zoom-in-icon-button').focus();
  await boris.keyboard.press('Enter');
  await tile.getByText('150%').waitFor();
  // Two steps lead from 1.5 over 1.25 to 1, where no room to move is left, so the shift must be
  // gone as well.
  await boris.locator('#demo-slot-zoom-out-icon-button').click();
  await boris.locator('#demo-slot-zoom-out-icon-button').click();
  expect(await zoomOf(boris)).toEqual(whole);

  // A small tile shows the whole picture.
  await boris.mouse.move(...centre);
  // Magnified first, so that the return to the whole picture can be told from a scale that was 1
  // anyway.
  await boris.mouse.wheel(0, -100);
  await tile.locator('#slot-view-settings-icon-button').click();
  await boris.locator('#make-small-icon-button').click();
  await expect.poll(() => zoomOf(boris)).toEqual(whole);
  expect(await tile.locator('[id^=demo-slot-zoom]').count()).toBe(0);
});

check('on a phone two fingers magnify, one moves, and one button takes it back', async ({ enter }) => {
  const [olga, phone] = [await enter('Olga', { isOwner: true }), await enter('Phone', { isPhone: true })];
  // Playwright's own touchscreen can tap but not pinch or pull, so the touches go through the
  // DevTools protocol, which needs Chromium.
  const touch = await phone.context().newCDPSession(phone);
  // Elsewhere a pull down loads the page anew. Here it would end the call.
  for (const [type, ...heights] of [
    ['touchStart', 200],
    ['touchMove', 400],
    ['touchMove', 800],
    ['touchEnd'],
  ] as const) {
    // `touchEnd` comes without heights and so sends an empty list of points, which is how the
    // protocol lifts the fingers.
    await touch.send('Input.dispatchTouchEvent', { type, touchPoints: heights.map((y) => ({ x: 195, y })) });
  }
  await share(olga);
  const { tile } = await sharedPicture(phone);
  await tile.getByTestId('slot-fullscreen').tap();
  await tile.locator('[data-testid=slot-fullscreen][data-qa-enable=true]').waitFor();
  // The bar counts as shown while its upper edge is above the lower edge of the window: at a
  // height of 800, a top of 740 is shown and one of 800 is not.
  const isBarShown = () =>
    phone.locator('#control-panel').evaluate((bar) => bar.getBoundingClientRect().top < innerHeight);
  await tile.tap();
  await expect.poll(isBarShown).toBe(false);
  // Measured again, because full screen gives the picture another place and size.
  const [x, y] = (await sharedPicture(phone)).centre;
  // Offsets count from the centre of the picture. The index becomes the id of the finger, so keep
  // the order between start and move.
  const fingers = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...offsets: number[]) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints: offsets.map((dx, id) => ({ x: x + dx, y, id })) });

  await fingers('touchStart', -40, 40);
  // The fingers go from 80 to 160 pixels apart, which doubles the scale.
  await fingers('touchMove', -80, 80);
  const pinched = await zoomOf(phone);
  expect(pinched.scale).toBe(2);
  await fingers('touchEnd');
  await fingers('touchStart', -80);
  // One finger goes from -80 to -50, so the picture follows by 30.
  await fingers('touchMove', -50);
  await fingers('touchEnd');
  expect(await zoomOf(phone)).toEqual({ ...pinched, panX: pinched.panX + 30 });
  // The button goes after a while, and comes back with any touch of the picture.
  const reset = phone.locator('#demo-slot-zoom-reset-icon-button');
  await expect.poll(() => reset.isVisible()).toBe(false);
  await fingers('touchStart', -80);
  await fingers('touchEnd');
  await reset.tap();
  await expect.poll(() => zoomOf(phone)).toEqual(whole);
  await tile.tap();
  await expect.poll(isBarShown).toBe(true);
});

check('the tile of the speaker plays in the sharing panel and in the room', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  // Without a video in the tile the list is empty and the answer is false, so polling also waits
  // for the tile itself.
  const isPlayingIn = (gridId: string) =>
    olga
      .locator(`#${gridId} #slot-dynamic_slot video`)
      .evaluateAll((videos) => videos.some((video) => !(video as HTMLVideoElement).paused));
  await olga.locator('[data-slot-id]').first().waitFor();
  await olga.evaluate(() => room!.rootStore.participantStore.toggleCameraWithoutThrottle());
  await olga.evaluate(() => slots!.addDynamicSlot());
  await expect.poll(() => isPlayingIn('grid-desktop')).toBe(true);

  await olga.evaluate(() => room!.rootStore.uiStore.setIsDesktopAppSharingActive(true));
  await olga.evaluate(() => room!.rootStore.uiStore.setDesktopAppOpenedPanel(() => ['grid']));
  await expect.poll(() => isPlayingIn('screensharing-grid')).toBe(true);
  await olga.evaluate(() => room!.rootStore.uiStore.setIsDesktopAppSharingActive(false));
  // The room is looked at again once the panel is gone, so that a video left paused by its removal
  // would be noticed.
  await olga.locator('#screensharing-grid').waitFor({ state: 'detached' });
  await expect.poll(() => isPlayingIn('grid-desktop')).toBe(true);
});

const participantMenu = 'button[id^=peer-settings-]';

check('who leads the call sends people out of it', async ({ enter }) => {
  const [boris, olga] = [await enter('Boris'), await enter('Olga', { isOwner: true })];
  await tileOf(olga, 'Boris').waitFor();
  // Boris finds no such button on his page, not even for his own tile.
  expect(await boris.locator(participantMenu).count()).toBe(0);
  await tileOf(olga, 'Boris').hover();
  await tileOf(olga, 'Boris').locator(participantMenu).click();
  await olga.locator('#kick-participant').click();
  await expect.poll(() => tileOf(olga, 'Boris').count()).toBe(0);
});
