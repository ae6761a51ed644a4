/*
 * Tests the grid of tiles with real pages and with simulated people: who is shown, on which page
 * of the grid, and whose video is received. The extended `enter` opens the room without its chat
 * and can set the window size before loading, since the size decides how many tiles fit. `crowd`
 * asks the service for people without opening pages for them. The tests compare the DOM with the
 * page's own `room`, `slots` and `grid` globals, mostly by polling, because tiles and videos
 * arrive at their own pace. Two functions at the end break playback or the camera inside a page.
 */
import type { Page } from 'playwright-core';
import { check as base, expect, framesOf, leave, tileOf } from '../support/visitor.ts';
import { drawScreen } from './sharedScreen.ts';

/** `enter` brings somebody into a call whose tiles have the whole width, `crowd` people without devices. */
const check = base
  .extend('enter', async ({ enter }) => {
    type Visit = Parameters<typeof enter>[1] & { size?: { width: number; height: number } };
    return (name: string, { size, prepare, ...visit }: Visit = {}) =>
      enter(name, {
        ...visit,
        room: 'demo?noChat',
        // The size comes first, so a `prepare` given by the test already finds the window as it
        // will be.
        prepare: async (page) => {
          if (size) await page.setViewportSize(size);
          await prepare?.(page);
        },
      });
  })
  .extend('crowd', async ({ service }) => {
    return async (page: Page, count: number, appData = {}) => {
      // The id is read from a page that is already in the call, so somebody has to enter before a
      // crowd can come. The result is the list of ids the service gives back.
      const channelId = await page.evaluate(() => room!.id);
      return (await service.control('addSimulatedPeople', { channelId, count, appData })) as string[];
    };
  });

const countTiles = (page: Page) => page.locator('[data-slot-id]').count();
const template = (page: Page) => page.locator('#grid-desktop').getAttribute('data-template-id');

check('everybody sees everybody, by name, until they leave', async ({ enter }) => {
  const names = ['anna', 'boris', 'clara'];
  const pages: Page[] = [];
  for (const name of names) pages.push(await enter(name, { hasDevices: true }));
  const [anna, boris, clara] = pages as [Page, Page, Page];
  for (const page of pages) {
    for (const name of names) {
      await expect.poll(() => framesOf(page, name), { timeout: 20_000 }).toBeGreaterThan(3);
      expect(await tileOf(page, name).locator('#peer-name').textContent()).toBe(name);
      // As in a mirror people see only themselves.
      const mirrored = tileOf(page, name).locator('[style*="scaleX(-1)"] video');
      // The page at the same index as the name is that person's own. Anna's page mirrors `anna`
      // once, and the pages of `boris` and `clara` do not mirror her.
      expect(await mirrored.count()).toBe(page === pages[names.indexOf(name)] ? 1 : 0);
    }
  }

  await anna.getByTestId('Camera').click();
  for (const page of pages) {
    await expect.poll(() => tileOf(page, 'anna').locator('video').count(), { timeout: 5000 }).toBe(0);
    // The names are in lower case, so a capital `A` cannot come from the name: it is what stands
    // in place of the picture.
    expect(await tileOf(page, 'anna').textContent()).toContain('A');
  }

  await leave(clara);
  for (const page of [anna, boris]) await expect.poll(() => countTiles(page), { timeout: 5000 }).toBe(2);
});

check(
  '25 people stand on three pages, and the last one goes with its only person',
  async ({ enter, crowd, service }) => {
    const page = await enter('anna');
    // Together with anna that makes 25, which fill the pages as 12 + 12 + 1.
    await crowd(page, 24);
    const dots = page.locator('[id^=pagination-indicator]');
    await expect.poll(() => dots.count(), { timeout: 10_000 }).toBe(3);
    for (const [index, expected] of [12, 12, 1].entries()) {
      await dots.nth(index).click();
      await expect.poll(() => countTiles(page)).toBe(expected);
    }

    // The loop above ended on the third page, so its first slot belongs to the only person there.
    // The peer id is the part of the slot id before the underscore.
    const lastPeerId = await page.evaluate(() => slots!.pagination.page.allSlots[0]!.slotId.split('_')[0]);
    await service.control('disconnectParticipant', { participantId: lastPeerId });
    // The page being shown has vanished, and the grid has to fall back on a full one instead of
    // staying empty.
    await expect.poll(() => countTiles(page), { timeout: 5000 }).toBe(12);
    expect(await dots.count()).toBe(2);
  },
);

check('videos are received only for the page that is shown', async ({ enter }) => {
  const names = ['anna', 'boris', 'clara'];
  for (const name of names) await enter(name, { hasDevices: true, size: { width: 400, height: 300 } });
  // So low a window holds two tiles.
  const guest = await enter('guest', { size: { width: 570, height: 300 } });
  const received = () => guest.evaluate(() => room!.roomVideoTracks.map(({ peerStore }) => peerStore.name).toSorted());
  // Leaves out the guest's own tile, whose video is not received from anybody.
  const shown = () =>
    guest.evaluate(() =>
      slots!.pagination.page.allSlots
        .flatMap((slot) => (slot.isPeerSlot() && !slot.peer.isMe ? (slot.peer.name ?? '') : []))
        .toSorted(),
    );

  // A tile moves when its camera comes on.
  const isSettled = ([tiles, videos]: string[][]) => tiles!.length === 2 && tiles!.join() === videos!.join();
  await expect.poll(async () => [await shown(), await received()], { timeout: 20_000 }).toSatisfy(isSettled);
  const first = await received();
  await guest.locator('#pagination-next-button-icon-button').click();
  // If the first page showed anna and boris, only clara's video may be received now. The others
  // have to stop, not just go out of sight.
  await expect.poll(received, { timeout: 10_000 }).toEqual(names.filter((name) => !first.includes(name)));
  await guest.locator('#pagination-prev-button-icon-button').click();
  await expect.poll(received, { timeout: 10_000 }).toEqual(first);
});

check('a double click fills the screen with a tile until its video pauses or its owner leaves', async ({ enter }) => {
  const anna = await enter('anna', { hasDevices: true });
  const boris = await enter('boris');
  await expect.poll(() => framesOf(boris, 'anna'), { timeout: 20_000 }).toBeGreaterThan(3);
  const before = await template(boris);

  const fit = () =>
    tileOf(boris, 'anna')
      .locator('video')
      .evaluate((video) => video.style.objectFit);
  await expect.poll(fit).toBe('contain');
  await boris.locator('#grid-view-button-icon-button').click();
  for (const [option, expected] of [
    ['Fill window', 'cover'],
    ['Auto', 'contain'],
  ] as const) {
    await boris.getByRole('button', { name: option }).click();
    await expect.poll(fit).toBe(expected);
  }
  // A click at the left edge, outside the menu, closes it so that it does not cover the tile.
  await boris.mouse.click(4, 400);

  await tileOf(boris, 'anna').locator('#slot-controls').dblclick();
  await expect.poll(() => tileOf(boris, 'anna').getAttribute('data-qa')).toBe('usual-fullscreen-enabled');
  expect(await tileOf(boris, 'anna').boundingBox()).toEqual({ x: 0, y: 0, width: 1280, height: 800 });
  await boris.setViewportSize({ width: 500, height: 700 });
  await boris.waitForTimeout(200);
  // The grid behind the tile must not be laid out anew for the 500 px window while it is covered.
  // It catches up once the tile has closed, as the `460x` template shows below.
  expect(await template(boris)).toBe(before);

  await anna.getByTestId('Camera').click();
  await expect.poll(() => tileOf(boris, 'anna').getAttribute('data-qa'), { timeout: 5000 }).toBeNull();
  await expect.poll(() => template(boris)).toMatch(/^460x/);

  // Without a picture it fills the screen too, until its owner leaves.
  await tileOf(boris, 'anna').locator('#slot-controls').dblclick();
  await expect.poll(() => tileOf(boris, 'anna').getAttribute('data-qa')).toBe('usual-fullscreen-enabled');
  // Resized while the tile fills the screen, so the template for the new width can appear only
  // after anna has left.
  await boris.setViewportSize({ width: 1280, height: 800 });
  await leave(anna);
  await expect.poll(() => template(boris)).toMatch(/^1024x/);
});

check('who is alone in a public room is offered its link', async ({ enter, service }) => {
  const page = await enter('owner', { isOwner: true, prepare: (page) => page.addInitScript(drawScreen) });
  const invite = page.locator('#slot-invite_slot');
  // The same two clicks first start the sharing of a screen, which takes the invitation away, and
  // then end it, which brings it back.
  for (const state of ['detached', 'visible'] as const) {
    await page.locator('#demo-button-icon-button').click();
    await page.locator('#screen-screensharing').click();
    await invite.waitFor({ state });
  }
  await invite.locator('button').click();
  await expect.poll(() => invite.textContent()).toContain('Link copied');
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain(`${service.origin}/room/demo`);
  await enter('guest');
  await expect.poll(() => invite.count(), { timeout: 5000 }).toBe(0);
});

check('a video that does not start keeps only its own tile waiting', async ({ enter }) => {
  for (const name of ['anna', 'boris']) await enter(name, { hasDevices: true });
  const guest = await enter('guest', { prepare: (page) => page.addInitScript(refuseFirstVideo) });
  const loaders = guest.locator('[data-qa=video-loader]');
  // A video that is refused counts its frames too, and the other one may still be on its way.
  const states = () =>
    guest
      .locator('[data-slot-id] video')
      .evaluateAll((videos) =>
        (videos as HTMLVideoElement[]).map(({ paused, currentTime }) => !paused && currentTime > 0).toSorted(),
      );
  // Sorted, so it does not matter which of the two videos was refused.
  await expect.poll(states, { timeout: 20_000 }).toEqual([false, true]);
  await expect.poll(() => loaders.count()).toBe(1);
  // The loader of the refused video must stay, and none may come up for the other one.
  await guest.waitForTimeout(1000);
  expect(await loaders.count()).toBe(1);
  expect(guest.log.some((line) => line.includes('Track play error'))).toBe(true);
});

check('a camera that gives no picture keeps only its own tile waiting', async ({ enter }) => {
  await enter('anna', { hasDevices: true });
  await enter('boris', { hasDevices: true, prepare: (page) => page.addInitScript(freezeCamera) });
  const guest = await enter('guest');
  // More than 30 frames give anna's tile time to drop its loader, so the 0 below is not just a
  // matter of luck.
  await expect.poll(() => framesOf(guest, 'anna'), { timeout: 20_000 }).toBeGreaterThan(30);
  const loadersOf = (name: string) => tileOf(guest, name).locator('[data-qa=video-loader]').count();
  await expect.poll(async () => [await loadersOf('anna'), await loadersOf('boris')]).toEqual([0, 1]);
});

check('what is unknown or missing never empties the grid', async ({ enter, crowd }) => {
  const page = await enter('anna');
  // Null or wrong types in every field. The person still has to get a tile, with a text in place
  // of the name.
  await crowd(page, 1, { name: null, roleInRoom: null, transformParams: null, nq: 'x', image: 5 });
  await expect.poll(() => page.getByText('Participant name is not specified').count(), { timeout: 5000 }).toBe(1);
  // Asks for a tile that does not exist. Then follow a window of one pixel and bounds of zero,
  // where dividing up the space could yield no tiles.
  await page.evaluate(() => slots!.fullScreen.open('nobody_camera'));
  await page.setViewportSize({ width: 1, height: 1 });
  await page.evaluate(() => grid!.gridComposer.setBounds(0, 0));
  await page.waitForTimeout(200);
  expect(await countTiles(page)).toBeGreaterThan(0);
  await page.setViewportSize({ width: 1000, height: 700 });
  await expect.poll(() => countTiles(page)).toBe(2);
  expect(page.log.filter((line) => line.startsWith('uncaught'))).toEqual([]);
});

/** Runs in the page. */
function refuseFirstVideo() {
  const play = HTMLVideoElement.prototype.play;
  const refused: HTMLVideoElement[] = [];
  HTMLVideoElement.prototype.play = function (this: HTMLVideoElement) {
    // Remembers the first video that asks to play. It is refused each time it tries again, while
    // the others reach the browser's own `play`.
    if (refused.length === 0) refused.push(this);
    if (!refused.includes(this)) return play.call(this);
    // Without this the element could start by itself in spite of the rejected promise.
    this.autoplay = false;
    this.pause();
    return Promise.reject(new DOMException('refused', 'NotAllowedError'));
  };
}

/** Runs in the page. The camera is live and never delivers a frame. */
function freezeCamera() {
  if (!navigator.mediaDevices) return;
  const getUserMedia = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
  // A frame rate of 0 means that a frame is captured only on request, and nobody requests one. A
  // request for sound alone still goes to the browser.
  navigator.mediaDevices.getUserMedia = (wanted) =>
    wanted?.video ? Promise.resolve(document.createElement('canvas').captureStream(0)) : getUserMedia(wanted);
}
