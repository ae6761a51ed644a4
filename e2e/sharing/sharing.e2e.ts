import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { check, expect, sharedColor, sharedPicture, sharedShape } from './check.ts';
import { pdfOf } from '../support/pdfOf.ts';

/** Real pictures of a whole screen keep a small machine busy. */
const timeout = 120_000;

const demoButton = (page: Page) => page.locator('#demo-button-icon-button');

async function choose(page: Page, item: string) {
  await demoButton(page).click();
  await page.locator(`#${item}`).click();
}

/** Who leads the call ends what somebody else shows. */
async function endForOther(page: Page) {
  await page.locator('[data-is-demo-slot] [id^=peer-settings]').first().click();
  await page.locator('#disable-screen-demonstration').click();
}

check(
  'a shared screen grows into a big tile for the others, and goes with the button of either side',
  { timeout },
  async ({ enter }) => {
    const [olga, boris] = [await enter('Olga'), await enter('Boris', { isOwner: true })];
    await choose(olga, 'screen-screensharing');
    await expect.poll(() => sharedPicture(boris, 'Olga'), { timeout: 15_000 }).toBeGreaterThan(0.5);
    // All of its 1440 points, though the page stands on a display of 1280, as on a laptop beside a monitor.
    const widthOfShared = () =>
      room!.rootStore.participantStore.screenTrackSharing.videoTrack!.mediaStreamTrack.getSettings().width;
    expect(await olga.evaluate(widthOfShared)).toBe(1440);

    await choose(olga, 'change-screen');
    await expect
      .poll(() => olga.evaluate(() => room!.rootStore.participantStore.screenTrackSharing.isBusy))
      .toBe(false);
    expect(await sharedPicture(boris, 'Olga')).toBeGreaterThan(0.5);

    await choose(olga, 'screen-screensharing');
    await expect.poll(() => boris.evaluate(() => room!.roomScreenVideoTracks.length)).toBe(0);
    expect(await olga.evaluate(() => room!.rootStore.participantStore.screenTrackSharing.isDisabled)).toBe(true);

    await choose(olga, 'screen-screensharing');
    await expect.poll(() => sharedPicture(boris, 'Olga'), { timeout: 15_000 }).toBeGreaterThan(0.5);
    await endForOther(boris);
    await olga.getByText('Administrator has turned off your screen sharing').waitFor();
    await expect.poll(() => boris.evaluate(() => room!.roomScreenVideoTracks.length)).toBe(0);
  },
);

check('of a region only that part is seen, also when it moves', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  const mark = (width: number, height: number) =>
    olga.evaluate(
      ([width, height]) => {
        const { screenTrackSharing } = room!.rootStore.participantStore;
        screenTrackSharing.setScreenRegionToShare({ left: 0.1, top: 0.1, width: width!, height: height! });
      },
      [width, height],
    );
  // The screen is 1440 by 900.
  await mark(0.5, 0.4);
  await olga.evaluate(() => room!.rootStore.participantStore.screenTrackSharing.enable('region'));
  await expect.poll(() => sharedShape(boris), { timeout: 20_000 }).toBe(2);
  await mark(0.25, 0.8);
  await expect.poll(() => sharedShape(boris), { timeout: 20_000 }).toBe(0.5);
});

/** By its content, or by its place on the disk. */
async function chooseFile(page: Page, item: string, file: Buffer | string) {
  const chooser = page.waitForEvent('filechooser');
  await choose(page, item);
  const isPath = typeof file === 'string';
  await (await chooser).setFiles(isPath ? file : { name: 'Plan.pdf', mimeType: 'application/pdf', buffer: file });
}

check('the others see every page also from a browser that sends frames by itself', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga'), await enter('Boris', { isOwner: true })];
  // Firefox has no such request on its tracks.
  await olga.evaluate(() => Reflect.deleteProperty(CanvasCaptureMediaStreamTrack.prototype, 'requestFrame'));
  await chooseFile(olga, 'File-sharing', pdfOf(['0.8 0 0', '0 0.8 0']));
  await expect.poll(() => sharedColor(boris, 'Olga'), { timeout: 20_000 }).toBe('red');
  await olga.locator('#next-icon-button').click();
  await expect.poll(() => sharedColor(boris, 'Olga'), { timeout: 20_000 }).toBe('green');
  await endForOther(boris);
  await olga.getByText('Administrator has turned off your PDF demonstration').waitFor();
  await expect.poll(() => sharedColor(boris, 'Olga')).toBe(null);
});

check(
  'the others see the page that is open, and nothing of a file that can not be read',
  { timeout },
  async ({ enter }) => {
    const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
    const expectColor = (color: string) =>
      expect.poll(() => sharedColor(boris, 'Olga'), { timeout: 20_000 }).toBe(color);
    const pageField = olga.locator('#input-element-page');

    await chooseFile(olga, 'File-sharing', pdfOf(['0.8 0 0', '0 0.8 0', '0 0 0.8']));
    await expectColor('red');
    await olga.locator('#next-icon-button').click();
    await expectColor('green');
    await pageField.fill('99');
    await expect.poll(() => pageField.inputValue()).toBe('3');
    await expectColor('blue');
    await olga.getByAltText('Page 2').click();
    await expectColor('green');

    await chooseFile(olga, 'change-File-file', pdfOf(['0 0.8 0']));
    await expectColor('green');
    expect(await pageField.inputValue()).toBe('1');

    await chooseFile(olga, 'change-File-file', Buffer.from('no PDF at all'));
    await olga.getByText('Failed to enable pdf file demonstration').waitFor();
    await expect.poll(() => sharedColor(boris, 'Olga')).toBe(null);
  },
);

check('a finger that swipes sideways over the slides leads nobody out of the call', { timeout }, async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  await chooseFile(olga, 'File-sharing', pdfOf(['0.8 0 0']));
  await olga.locator('[data-testid=pdf-page] canvas').first().waitFor();
  const { x, y, width, height } = (await olga.getByTestId('pdf-page').boundingBox())!;

  const screen = await olga.context().newCDPSession(olga);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) =>
    screen.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: places.map((place) => ({ x: x + width * place, y: y + height / 2 })),
    });
  await touch('touchStart', 0.1);
  for (let place = 0.15; place < 1; place += 0.05) await touch('touchMove', place);
  await touch('touchEnd');
  // The browser would be on its way back by then.
  await olga.waitForTimeout(1000);
  expect(new URL(olga.url()).pathname).toBe('/room/demo');
});

check(
  'a file that is written anew while it is shown goes on as it was',
  { timeout },
  async ({ enter, onTestFinished }) => {
    const directory = mkdtempSync(join(tmpdir(), 'vortaxel-'));
    onTestFinished(() => rmSync(directory, { recursive: true }));
    const file = join(directory, 'Plan.pdf');
    const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
    const expectColor = (color: string) =>
      expect.poll(() => sharedColor(boris, 'Olga'), { timeout: 20_000 }).toBe(color);

    writeFileSync(file, pdfOf(['0.8 0 0']));
    await chooseFile(olga, 'File-sharing', file);
    await expectColor('red');
    writeFileSync(file, pdfOf(['0 0 0.8', '0 0 0.8']));
    const shown = olga.locator('[data-testid=pdf-page] canvas').first();
    const before = await shown.elementHandle();
    await olga.getByTestId('pdf-page').hover();
    await olga.locator('[data-slot-id]:has([data-testid=pdf-page]) #slot-view-settings-icon-button').click();
    await olga.locator('#make-small-icon-button').click();
    await before!.waitForElementState('hidden');
    await shown.waitFor();
    // At less than half the size of a picture browsers leave out its thin lines.
    const onTop = olga.locator('[data-testid=pdf-page] canvas:not(#main-canvas)').last();
    const scaleOf = ({ clientWidth, clientHeight, width, height }: HTMLCanvasElement) =>
      Math.min(clientWidth / width, clientHeight / height);
    await expect.poll(() => onTop.evaluate(scaleOf)).toBeGreaterThan(0.5);
    await expectColor('red');

    await chooseFile(olga, 'change-File-file', file);
    await expectColor('blue');
  },
);
