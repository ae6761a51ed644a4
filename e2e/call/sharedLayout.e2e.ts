/*
 * Opens a call with several people and checks that their pages agree on which tiles are shown and
 * where. Two readers turn a page into plain data: one gives the rectangle of each tile, the other
 * the order of the big tiles. The tests let somebody share, place a tile, come late or leave, and
 * then poll these readings until the pages agree. Expected tiles are named by slot id, which is
 * the same on each page, so a tile found on one page can be looked for on the others.
 */
import type { Locator, Page } from 'playwright-core';
import { idOf, join, leave, waitForCall } from '../support/visitor.ts';
import { check, expect, place, tileOf, toggleSync } from './gridViewCheck.ts';

/** Where every tile stands, as somebody sees it. */
const layoutOf = (page: Page) =>
  page.locator('#grid-desktop [data-slot-id]').evaluateAll((tiles: HTMLElement[]) =>
    tiles
      .map((tile) => {
        // Rounded to whole pixels, so that fractions of a pixel make no difference between pages.
        // A tile at 10.4, 20, sized 320 by 180.2, gives "id: 10 20 320 180". The list is sorted
        // afterwards, so the order in the document does not count, only the places.
        const { x, y, width, height } = tile.getBoundingClientRect();
        return `${tile.dataset.slotId}: ${[x, y, width, height].map(Math.round).join(' ')}`;
      })
      .toSorted(),
  );

/**
 * Opens the menu of things to show and picks one entry by its id. It serves for stopping too: the
 * link has a stop entry of its own, while the screen entry is pressed a second time.
 */
async function start(page: Page, item: string) {
  await page.locator('#demo-button-icon-button').click();
  await page.locator(`#${item}`).click();
}

/** The big tiles in their order. */
const mainWindowsOf = (page: Page) =>
  page
    .locator('#big-slots [data-slot-id]')
    .evaluateAll((tiles: HTMLElement[]) => tiles.map(({ dataset }) => dataset.slotId));

/**
 * Needs no owner: below, Boris opens a link this way as an ordinary visitor.
 */
async function openLink(page: Page) {
  await start(page, 'embedded-content-start');
  await page.locator('#embedded-content-url-input').fill('example.com');
  await page.locator('#embedded-content-submit-icon-button').click();
}

check(
  'whatever the owner does, all see the same tiles in the same places',
  { timeout: 240_000 },
  async ({ enter, service }) => {
    const olga = await enter('Olga', { isOwner: true, hasDevices: true });
    const [boris, clara] = [await enter('Boris'), await enter('Clara')];
    await tileOf(olga, 'Clara').waitFor();

    const everybody = [olga, boris, clara];
    // Gives back the layouts that differ from the first page's, so an empty list means agreement.
    // Pages that have not changed yet agree as well, which is why each step first waits for its
    // new tile on each page and only then compares.
    const expectSame = () =>
      expect
        .poll(async () => {
          const [first, ...others] = await Promise.all(everybody.map(layoutOf));
          return others.filter((layout) => String(layout) !== String(first));
        })
        .toEqual([]);
    const bigTiles = (page: Page) => page.locator('#big-slots');
    const demonstration = (page: Page, slotId: string) => bigTiles(page).locator(`[data-slot-id="${slotId}"]`);

    await toggleSync(olga);
    await place(tileOf(olga, 'Boris'), '#slot-preview-big');
    // The inner locator has to come from the same page as the outer one, so the tile is looked up
    // anew for each page.
    for (const page of everybody) await bigTiles(page).locator(tileOf(page, 'Boris')).waitFor();
    await expectSame();

    await openLink(olga);
    for (const page of everybody) await demonstration(page, 'embedded_content_slot').waitFor();
    await place(tileOf(olga, 'Clara'), '#slot-preview-big');
    for (const page of everybody) await bigTiles(page).locator(tileOf(page, 'Clara')).waitFor();
    await expectSame();
    await start(olga, 'embedded-content-stop');
    for (const page of everybody) await demonstration(page, 'embedded_content_slot').waitFor({ state: 'detached' });
    await expectSame();

    await start(olga, 'board-screensharing-start');
    await olga.locator('#boards-picker button').click();
    for (const page of everybody) await demonstration(page, 'board_slot').waitFor();
    await place(tileOf(olga, 'Boris'), '#slot-preview-mini');
    // In the mini place Boris's tile lies inside Clara's big one, so it is searched for within her
    // tile.
    for (const page of everybody) await tileOf(page, 'Clara').locator(tileOf(page, 'Boris')).waitFor();
    await expectSame();

    // Boris comes back to his place, for himself and for the others.
    await boris.reload();
    // A reload takes him out of the call, so he has to join again before his tile can return to
    // the big slots.
    await join(boris);
    await waitForCall(boris);
    for (const page of everybody) await bigTiles(page).locator(tileOf(page, 'Boris')).waitFor();
    await expectSame();

    // What the service refuses changes for nobody, and the grid stays everybody's.
    await service.answer({ path: '/v1/spaces/:spaceId/rooms/:roomId/calls/view-settings', status: 403 });
    await olga.locator('#grid-view-button-icon-button').click();
    await olga.locator('#raised-hand-toggle').click();
    await olga.getByText('Failed to change view settings').waitFor();
    // Read only after the error is shown. Earlier the switch would be on simply because the answer
    // had not come.
    expect(await olga.locator('#sync-grid-view-toggle').isChecked()).toBe(true);
    await expectSame();

    // The same switch is pressed twice. The first press also needs a choice of when to show the
    // window and leads to one dynamic slot on each page; the second leads to none.
    for (const isOn of [true, false]) {
      await olga.locator('#dynamic-slot-toggle').click();
      if (isOn) await olga.getByText('Show dynamic window only when').click();
      for (const page of everybody) {
        await expect.poll(() => page.locator('#slot-dynamic_slot').count()).toBe(isOn ? 1 : 0);
      }
      await expectSame();
    }
  },
);

check('all see the same main windows, also who comes late', { timeout: 240_000 }, async ({ enter }) => {
  const prepare = (page: Page) => page.addInitScript(drawSmallScreen);
  const [anna, boris] = [await enter('Anna', { prepare }), await enter('Boris', { prepare })];
  const olga = await enter('Olga', { prepare, isOwner: true });
  const everybody = [olga, anna, boris];
  // Looked up on Olga's page only. The id of the tile begins with the id of the person who shares,
  // followed by "_screen".
  const screenOf = async (page: Page) => olga.locator(`[data-slot-id^="${await idOf(page)}_screen"]`);
  const link = olga.locator('#slot-embedded_content_slot');
  // Compares the main windows in order, so the same two tiles the other way round would not pass.
  // The list of pages is read at each call, and whoever was pushed into it before is checked too:
  // with four pages, four equal lists are expected.
  const expectMainWindows = async (...expected: Locator[]) => {
    const slotIds = await Promise.all(expected.map((tile) => tile.getAttribute('data-slot-id')));
    const seen = () => Promise.all(everybody.map(mainWindowsOf));
    await expect.poll(seen, { timeout: 10_000 }).toEqual(everybody.map(() => slotIds));
  };

  await toggleSync(olga);
  await openLink(boris);
  await link.waitFor();
  await link.hover();
  await link.locator('#slot-view-settings-icon-button').click();
  // Nothing but the link is shown yet, and the only main window cannot be made small.
  expect(await olga.locator('#make-small-icon-button').isDisabled()).toBe(true);
  await olga.keyboard.press('Escape');

  // The order of people is not the order in which they share.
  for (const page of [boris, anna, olga]) {
    // The next person starts only when the tile of the one before has reached Olga, which fixes
    // the order as Boris, Anna, Olga.
    await start(page, 'screen-screensharing');
    await (await screenOf(page)).waitFor();
  }
  // Boris shared first and takes the first place beside the link. The screens of Anna and Olga
  // come later and push neither out.
  await expectMainWindows(await screenOf(boris), link);
  everybody.push(await enter('Clara'));
  await expectMainWindows(await screenOf(boris), link);
  // The secondary place held the link, so Olga's screen replaces it and Boris keeps the first
  // place. The next step replaces Boris in the same way.
  await place(await screenOf(olga), '#slot-preview-big-secondary');
  await expectMainWindows(await screenOf(boris), await screenOf(olga));
  await place(await screenOf(anna), '#slot-preview-big');
  await expectMainWindows(await screenOf(anna), await screenOf(olga));

  // A place that becomes free is taken alike, also for who comes then.
  await start(olga, 'screen-screensharing');
  // Denis comes before the check, so his page has to work out the free place by itself. It goes to
  // the link, although Boris still shares his screen.
  everybody.push(await enter('Denis'));
  await expectMainWindows(await screenOf(anna), link);
});

check('who comes late sees the same while nobody leads the call', { timeout: 240_000 }, async ({ enter }) => {
  const prepare = (page: Page) => page.addInitScript(drawSmallScreen);
  const [anna, boris] = [await enter('Anna', { prepare }), await enter('Boris', { prepare })];
  const everybody = [anna, boris];
  // The order of people is not the order in which they share.
  const isAnnaFirst = (await idOf(anna)).localeCompare(await idOf(boris)) > 0;
  const [first, second] = isAnnaFirst ? [anna, boris] : [boris, anna];
  const expectScreensOf = async (...sharing: Page[]) => {
    const ids = await Promise.all(sharing.map(idOf));
    const seen = async () => {
      const mainWindows = await Promise.all(everybody.map(mainWindowsOf));
      // Keeps what stands before the first underscore: "ab12_screen" becomes "ab12". This relies
      // on ids of people having no underscore themselves.
      return mainWindows.map((slotIds) => slotIds.map((slotId) => slotId?.split('_')[0]));
    };
    await expect.poll(seen, { timeout: 10_000 }).toEqual(everybody.map(() => ids));
  };

  await start(first, 'screen-screensharing');
  await expectScreensOf(first);
  await start(second, 'screen-screensharing');
  await expectScreensOf(first, second);
  everybody.push(await enter('Clara'));
  await expectScreensOf(first, second);

  // What a moderator settled holds for the screens of that time, not for the next ones.
  const olga = await enter('Olga', { isOwner: true });
  await toggleSync(olga);
  await place(olga.locator(`[data-slot-id^="${await idOf(second)}_screen"]`), '#slot-preview-big');
  await expectScreensOf(second, first);
  await leave(olga);
  // The first press ends the second person's screen, the next one shares a new one. That one comes
  // after the first person's again, though Olga had put its predecessor in front.
  await start(second, 'screen-screensharing');
  await expectScreensOf(first);
  await start(second, 'screen-screensharing');
  await expectScreensOf(first, second);
  everybody.push(await enter('Denis'));
  await expectScreensOf(first, second);
});

/** Runs in the page. Three large screens at once would keep the machine busy. */
function drawSmallScreen() {
  if (!navigator.mediaDevices) return;
  navigator.mediaDevices.getDisplayMedia = async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 160, height: 90 });
    const context = canvas.getContext('2d')!;
    // A captured canvas gives a new frame only after something was drawn, so the same rectangle is
    // painted twice a second.
    setInterval(() => context.fillRect(0, 0, 160, 90), 500);
    return canvas.captureStream(2);
  };
}
