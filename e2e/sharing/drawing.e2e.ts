/*
 * Checks drawing on a shared PDF from both ends: the page of the one who shares, with its drawing
 * canvas, and that of a guest, who gets the picture as video. Strokes are made with real mouse,
 * touch or pen input at fractions of the page, so the same numbers hold at different window sizes.
 * Results are read from pixels, either the single one in the middle or the edges of a colour.
 * Guests first go through letDraw, which needs a file to be shared already. Polls await what is
 * still travelling, and fixed pauses come before reads that must not be fooled by a passing state.
 */
import type { Page } from 'playwright-core';
import { shuffle, spoil } from '../support/oddValues.ts';
import { sharePdf } from '../support/pdfOf.ts';
import { askAsOwner } from '../support/person.ts';
import { check, expect } from '../support/visitor.ts';
import { takeHand } from './hand.ts';

const timeout = 120_000;

/** Somebody who asked is let draw on the shared file, and hears of it. */
async function letDraw(olga: Page, boris: Page) {
  await boris.locator('#in-slot-take-demo-drawing-icon-button').click();
  await olga.locator('#users-button-icon-button').click();
  await olga.locator('#user-requests-icon-button').click();
  // Playwright refuses to click when several elements match, so the first request in the list is
  // taken.
  await olga.locator('#remote-drawing-approve-icon-button').first().click();
  await boris.getByText('You have been given the ability to draw').waitFor();
  await boris.locator('#toast-remote-control-ok-icon-button').click();
  await boris.getByTestId('slot-annotations-panel').waitFor();
}

/**
 * One entry makes one page, and this one is green, the colour that seenInMiddle reports as "page".
 */
const sharePage = (page: Page) => sharePdf(page, ['0 1 0']);

/** The browser's own palette, which the button opens, is out of reach. */
const drawInRed = (page: Page) => page.locator('#color-picker').fill('#ff0000', { force: true });

/**
 * Matches whichever of the two a page has: the surface over the video for a guest, or the canvas
 * for the one who shares.
 */
const surface = '[data-testid=remote-surface], #main-canvas';

/** By fractions of what is drawn on. */
async function drag(page: Page, from: [number, number], to: [number, number], act?: () => Promise<void>) {
  // Measured at each call, so a drag after a resize still lands at the same fractions. With equal
  // start and end the drag is a press and release in one spot, which the checks use to place a
  // shape.
  const { x, y, width, height } = (await page.locator(surface).boundingBox())!;
  await page.mouse.move(x + from[0] * width, y + from[1] * height);
  await page.mouse.down();
  await page.mouse.move(x + to[0] * width, y + to[1] * height, { steps: 8 });
  // Runs while the button is still down, so a check can look or turn the page in the middle of a
  // stroke.
  await act?.();
  await page.mouse.up();
}

/** The middle of the shared page as somebody sees it: "page", or the colour of what is drawn there. */
const seenInMiddle = (page: Page) =>
  page.evaluate(() => {
    const canvas = document.querySelector<HTMLCanvasElement>('#main-canvas');
    // The width tells the shared picture from smaller videos on the page, such as cameras.
    const video = [...document.querySelectorAll('video')].find(({ videoWidth }) => videoWidth > 1000);
    const picture = canvas ?? video;
    if (!picture) return 'nothing';
    const [width, height] = canvas ? [canvas.width, canvas.height] : [video!.videoWidth, video!.videoHeight];
    const context = Object.assign(document.createElement('canvas'), { width: 1, height: 1 }).getContext('2d')!;
    // One source pixel is copied from the centre to a canvas of one pixel, so nothing around it is
    // blended in by scaling.
    context.drawImage(picture, width / 2, height / 2, 1, 1, 0, 0, 1, 1);
    const [red, green, blue, alpha] = context.getImageData(0, 0, 1, 1).data;
    // The sharer's canvas holds the drawing alone, so a transparent pixel there means the bare
    // page. In the video the page itself is present, and a pixel like 0 255 0 means the same.
    if (!alpha || (green! > 180 && red! < 90 && blue! < 90)) return 'page';
    // A pixel of 255 0 0 gives "red" and one of 255 230 100 gives "yellow". Anything else is
    // returned as its numbers, so a failed check shows what was there.
    return red! > 180 && green! < 90 ? 'red' : red! > 200 && green! > 200 ? 'yellow' : `${red} ${green} ${blue}`;
  });

check(
  'who asked and was let draws on the file of another, and both see arrow, square, note and eraser',
  { timeout },
  async ({ enter }) => {
    const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
    // Olga's canvas and Boris's video must both agree, so this covers the stroke going to her and
    // the picture coming back.
    const expectSeen = async (what: string) => {
      for (const page of [olga, boris]) await expect.poll(() => seenInMiddle(page)).toBe(what);
    };
    await sharePage(olga);
    await letDraw(olga, boris);
    // Where the browser lays a button of its own, no stroke begins.
    const plainVideo = boris.locator('video[disablepictureinpicture]');
    await plainVideo.waitFor();
    await drawInRed(boris);
    await expectSeen('page');

    await boris.getByLabel('Shapes').click();
    await boris.locator('#shape-arrowSingle').click();
    // The arrow runs from 0.3, 0.4 to 0.7, 0.6, so its midpoint is exactly the pixel that is read.
    await drag(boris, [0.3, 0.4], [0.7, 0.6]);
    // The next press places it.
    await drag(boris, [0.1, 0.8], [0.1, 0.8]);
    await expectSeen('red');

    await boris.locator('#eraser-tool-icon-button').click();
    // An upright pass at 0.5 across crosses the arrow in the middle.
    await drag(boris, [0.5, 0.7], [0.5, 0.3]);
    await expectSeen('page');

    await boris.getByLabel('Shapes').click();
    await boris.locator('#shape-square').click();
    // The square starts at 0.2. The next drag moves it by 0.295, which brings that corner to
    // 0.495, close enough for its outline to cover the middle.
    await drag(boris, [0.2, 0.2], [0.5, 0.5]);
    // Until it is placed it can be moved: then one of its corners is in the middle.
    await drag(boris, [0.3, 0.3], [0.595, 0.595]);
    await drag(boris, [0.1, 0.8], [0.1, 0.8]);
    await expectSeen('red');
    await boris.locator('#trash-tool-icon-button').click();
    await expectSeen('page');

    // The dot of an "i".
    await boris.locator('#pencil-tool-icon-button').click();
    // A click without a position goes to the centre of the element, so the dot lies where it is
    // read.
    await boris.locator(surface).click();
    // His mouse lies over it.
    await boris.locator(surface).hover({ position: { x: 20, y: 300 } });
    await expectSeen('red');

    await boris.locator('#text-tool-icon-button').click();
    // The box spans 0.3 to 0.7 across and 0.4 to 0.8 down. The middle of the page is inside it,
    // and the background of the note is what is read.
    await drag(boris, [0.3, 0.4], [0.7, 0.8]);
    await boris.keyboard.type('i');
    await drag(boris, [0.1, 0.8], [0.1, 0.8]);
    await expectSeen('yellow');

    await olga.evaluate(() => room!.remoteDrawing.finishDrawing(room!.remoteDrawing.sessions[0]!.drawerId));
    await expect.poll(() => boris.getByTestId('slot-annotations-panel').count()).toBe(0);
    // The video carries this attribute while he may draw, so it must be gone once the session has
    // ended.
    expect(await plainVideo.count()).toBe(0);
  },
);

check('whoever asks to draw may take it back, and may be refused', { timeout }, async ({ enter, service }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  await sharePage(olga);
  const ask = boris.locator('#in-slot-take-demo-drawing-icon-button');
  const refuse = olga.locator('#remote-drawing-reject-icon-button');

  await ask.click();
  await olga.locator('#users-button-icon-button').click();
  await olga.locator('#user-requests-icon-button').click();
  await refuse.first().waitFor();
  await boris.locator('#in-slot-cancel-waiting-for-demo-drawing-icon-button').click();
  // Her list stays open from the lines above, so the count falls to zero because the request was
  // withdrawn and not because the list was closed.
  await expect.poll(() => refuse.count()).toBe(0);

  const refusal = boris.getByText('Remote drawing request was rejected');
  for (const _ of ['first', 'second']) {
    await ask.click();
    await refuse.first().click();
    await refusal.click();
    // Without this wait the second round could click the notice left from the first and pass with
    // no new refusal.
    await refusal.waitFor({ state: 'detached' });
  }

  // Then only who shares can draw.
  await askAsOwner(service, 'PUT', `rooms/${service.hosted.roomByAlias('demo')!.id}`, {
    isRemoteDrawingAllowed: false,
  });
  await ask.waitFor({ state: 'detached' });
  await olga.locator('#in-slot-take-demo-drawing-toggle-annotations-panel-icon-button').click();
  await drag(olga, [0.3, 0.5], [0.7, 0.5]);
  // No colour was picked here, so the check asks only that the middle has changed.
  await expect.poll(() => seenInMiddle(boris)).not.toBe('page');
});

check('a pencil stroke comes from the tile of a guest, also the thinnest one', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  // Here the page is so small that the thinnest stroke takes less than half a pixel of it.
  await olga.setViewportSize({ width: 720, height: 800 });
  await sharePage(olga);
  await letDraw(olga, boris);
  await olga.locator('#users-button-icon-button').click();
  const countInk = () =>
    olga.evaluate(() => {
      const canvas = document.querySelector<HTMLCanvasElement>('#main-canvas')!;
      // Takes a strip one pixel wide down the middle. The strokes below are level and cross it, so
      // the count follows their thickness.
      const { data } = canvas.getContext('2d')!.getImageData(canvas.width / 2, 0, 1, canvas.height);
      // Only alpha bytes are looked at, and those of 60 or less are left out, so the faint rim of
      // a smoothed stroke adds nothing.
      return data.filter((level, index) => index % 4 === 3 && level > 60).length;
    });
  const thickness = boris.getByLabel('Pencil thickness');

  await drag(boris, [0.3, 0.4], [0.7, 0.4]);
  await expect.poll(countInk).toBeGreaterThan(2);
  // Until then the name beside the guest's mouse may lie over the middle.
  await boris.waitForTimeout(500);
  const inkOfFirst = await countInk();
  await boris.locator('#pencil-tool-icon-button').click();
  // The Home key puts a slider at its lowest value, here the thinnest pencil.
  await thickness.press('Home');
  // Drawn at 0.6 down, clear of the first stroke at 0.4, so its ink adds to the count and is not
  // hidden under the other.
  await drag(boris, [0.3, 0.6], [0.7, 0.6]);
  // The stroke in progress goes when the finished one comes.
  await boris.waitForTimeout(1500);
  // Read once, after the pause. A poll could be satisfied by the temporary stroke and miss that
  // the finished one left no ink.
  expect(await countInk()).toBeGreaterThan(inkOfFirst);

  await olga.locator('#in-slot-take-demo-drawing-toggle-annotations-panel-icon-button').click();
  // Olga's button clears the strokes of Boris too, so the strip must be empty again.
  await olga.locator('#trash-tool-all-icon-button').click();
  await expect.poll(countInk).toBe(0);

  await olga.locator('#demo-button-icon-button').click();
  await olga.locator('#File-sharing').click();
  await boris.getByTestId('slot-annotations-panel').waitFor({ state: 'detached' });
  await expect.poll(() => seenInMiddle(boris)).toBe('nothing');
});

/** Where somebody sees the shared page, in CSS pixels. */
const findPicture = (page: Page) =>
  page.evaluate(() => {
    const own = document.querySelector<HTMLCanvasElement>('[data-testid=pdf-page] canvas');
    const video = [...document.querySelectorAll('video')].find(({ videoWidth }) => videoWidth > 800);
    const box = (own ?? video)!.getBoundingClientRect();
    const [ownWidth, ownHeight] = own ? [own.width, own.height] : [video!.videoWidth, video!.videoHeight];
    // The picture is fitted whole into its box and centred. A 1600 by 900 video in a box of 1000
    // by 800 gets the scale 0.625, so it is 1000 by 562.5 and begins 118.75 below the top of the
    // box.
    const scale = Math.min(box.width / ownWidth, box.height / ownHeight);
    const [width, height] = [ownWidth * scale, ownHeight * scale];
    return { x: box.x + (box.width - width) / 2, y: box.y + (box.height - height) / 2, width, height };
  });

const red = [255, 0, 0] as const;
/** Of the names beside what was drawn. */
const badge = [55, 27, 54] as const;

/** The left, upper, right and lower edge of a colour on the page as somebody sees it, in fractions of the page. */
const findEdges = async (page: Page, color: readonly [number, number, number]) => {
  // This function is sent to the browser as text and can't see variables of this module, so the
  // place of the picture and the colour come in as its argument.
  const look = ({ picture, color }: { picture: Awaited<ReturnType<typeof findPicture>>; color: readonly number[] }) => {
    const drawing = document.querySelector<HTMLCanvasElement>('#main-canvas');
    const video = [...document.querySelectorAll('video')].find(({ videoWidth }) => videoWidth > 800);
    const size = 500;
    const canvas = Object.assign(document.createElement('canvas'), { width: size, height: size });
    const context = canvas.getContext('2d', { willReadFrequently: true })!;
    if (drawing) {
      const { x, y } = drawing.getBoundingClientRect();
      const { width, height } = picture;
      // Canvas pixels for each CSS pixel; the places from getBoundingClientRect must be multiplied
      // by it before they are used for drawing.
      const ratio = drawing.width / drawing.clientWidth;
      context.scale(size / (width * ratio), size / (height * ratio));
      // The canvas may be larger than the page and start elsewhere. With the page at 100, the
      // canvas at 60, a ratio of 2 and a page width of 800, it is shifted by -80 and scaled by
      // 0.3125. The left edge of the page then falls on 0, and ink outside the page is cut off.
      context.drawImage(drawing, (x - picture.x) * ratio, (y - picture.y) * ratio);
    } else context.drawImage(video!, 0, 0, size, size);

    const { data } = context.getImageData(0, 0, size, size);
    // The edges start the wrong way round, so the first match sets all four. With no match the
    // right and lower ones stay 0, which callers read as "colour not there".
    const edges: [number, number, number, number] = [1, 1, 0, 0];
    for (let index = 0; index < data.length; index += 4) {
      const distance = color.reduce((sum, level, part) => sum + Math.abs(level - data[index + part]!), 0);
      // The distance is the sum over the three channels. Against red, a pixel of 230 20 10 is 55
      // away and counts, while the green page is 510 away and does not. The margin allows for
      // colours altered by video.
      if (distance > 100 || data[index + 3]! < 150) continue;
      // Index 501000 is pixel 125250, which is column 250 of row 250, so both fractions are 0.5.
      const [x, y] = [((index / 4) % size) / size, Math.floor(index / 4 / size) / size];
      edges[0] = Math.min(edges[0], x);
      edges[1] = Math.min(edges[1], y);
      edges[2] = Math.max(edges[2], x);
      edges[3] = Math.max(edges[3], y);
    }
    return edges;
  };
  return page.evaluate(look, { picture: await findPicture(page), color });
};

check('a stroke lands where the hand was, whatever changes its size meanwhile', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  await sharePage(olga);
  await letDraw(olga, boris);
  await olga.locator('#in-slot-take-demo-drawing-toggle-annotations-panel-icon-button').click();
  await olga.getByLabel('Pencil thickness').press('Home');
  await olga.evaluate(() => room!.remoteDrawing.localSketchState.setStrokeColor('#ff0000ff'));
  await boris.evaluate(() => room!.remoteDrawing.setStrokeColor('#ff0000ff'));

  const moveTo = async (page: Page, part: number) => {
    // The picture is measured again for each move, so 0.5 means the same point of the page before
    // and after a change of size.
    const { x, y, width, height } = await findPicture(page);
    await page.mouse.move(x + part * width, y + part * height, { steps: 5 });
  };
  // Pressed by key and not by mouse, because the mouse may be in the middle of a stroke and a
  // click would move it and let go of the button.
  const press = (button: string) => (page: Page) => page.locator(`#${button}-icon-button`).press('Enter');
  const resize = (width: number, height: number) => (page: Page) => page.setViewportSize({ width, height });
  // Each drawer gets one change of window size and one opened side panel, in opposite order, so
  // both kinds happen during a stroke and after one.
  const strokes = [
    { drawer: boris, changeMeanwhile: resize(1000, 640), changeAfterwards: press('chat-button') },
    { drawer: olga, changeMeanwhile: press('users-button'), changeAfterwards: resize(1000, 640) },
  ];
  for (const { drawer, changeMeanwhile, changeAfterwards } of strokes) {
    await moveTo(drawer, 0.1);
    await drawer.mouse.down();
    await moveTo(drawer, 0.5);
    await changeMeanwhile(drawer);
    // Gives the layout time to settle, since the next move measures the picture.
    await drawer.waitForTimeout(500);
    await moveTo(drawer, 0.9);
    await drawer.mouse.up();
    await changeAfterwards(drawer);
    // The brush is red too.
    await drawer.mouse.move(1, 1);
    // The pencil is about a hundredth of the page wide, and its middle was where the hand was.
    for (const page of [olga, boris]) {
      await expect
        .poll(async () => (await findEdges(page, red)).map((edge) => Math.round(edge * 50) / 50))
        .toEqual([0.1, 0.1, 0.9, 0.9]);
    }
    await press('trash-tool')(drawer);
    await expect.poll(async () => (await findEdges(boris, red))[2]).toBe(0);
  }

  // Its last piece is still on the way then.
  await drag(boris, [0.3, 0.5], [0.7, 0.5]);
  await press('trash-tool')(boris);
  await boris.waitForTimeout(1500);
  // One read after the pause. A poll would pass as soon as the page was empty and miss a late
  // piece that brings the stroke back.
  expect((await findEdges(boris, red))[2]).toBe(0);
});

check('a hand that rests beside the pen neither draws nor points', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  await sharePage(olga);
  await letDraw(olga, boris);
  await drawInRed(boris);
  const { touch, pen } = await takeHand(boris, () => findPicture(boris));
  /** How far down the page the other one sees something of this colour. */
  const lowest = async (color: Parameters<typeof findEdges>[1], other = olga) => (await findEdges(other, color))[3];

  // With no pen about, the finger does draw. This line must be seen first, or its removal below
  // would prove nothing.
  await touch('touchStart', [0.6, 0.8]);
  await touch('touchMove', [0.7, 0.8]);
  await expect.poll(() => lowest(red)).toBeGreaterThan(0.7);
  await pen('mousePressed', [0.3, 0.3]);
  await pen('mouseMoved', [0.5, 0.3]);
  // When the pen comes down, the line of the hand at 0.8 has to vanish and only the stroke at 0.3
  // remain. With one digit, toBeCloseTo accepts less than 0.05 either way.
  await expect.poll(() => lowest(red)).toBeCloseTo(0.3, 1);

  const expectNameAtPen = async () => {
    // The place of a pointer goes out three times a second.
    await boris.waitForTimeout(700);
    const lowestName = await lowest(badge);
    // The pen is at 0.3 and the hand at 0.8, so a name whose lower edge is between these bounds
    // stands beside the pen.
    expect(lowestName).toBeGreaterThan(0.25);
    expect(lowestName).toBeLessThan(0.5);
  };
  await touch('touchMove', [0.8, 0.8]);
  await expectNameAtPen();
  await pen('mouseReleased', [0.5, 0.3]);
  // The pen is lifted now, yet the hand that still rests must not take the name with it.
  await touch('touchMove', [0.7, 0.8]);
  await expectNameAtPen();
  await touch('touchEnd');

  await olga.locator('#in-slot-take-demo-drawing-toggle-annotations-panel-icon-button').click();
  await drawInRed(olga);
  const handOfOlga = await takeHand(olga, () => findPicture(olga));
  // Her page has to have met a pen before the loop below tries her hand.
  await handOfOlga.pen('mouseMoved', [0.3, 0.3]);
  // Each hand is judged on the other person's page, so a piece that was already sent has to be
  // taken back there as well.
  for (const [hand, other] of [[{ touch }, olga] as const, [handOfOlga, boris] as const]) {
    // The system takes it for what it is while a part of its line has yet to go out.
    await hand.touch('touchStart', [0.6, 0.8]);
    await expect.poll(() => lowest(red, other)).toBeGreaterThan(0.7);
    await hand.touch('touchMove', [0.7, 0.8]);
    await hand.touch('touchCancel');
    await expect.poll(() => lowest(red, other)).toBeCloseTo(0.3, 1);
    await boris.waitForTimeout(700);
    // Looks again after a pause, in case a late piece of the cancelled line turned up after the
    // poll had passed.
    expect(await lowest(red, other)).toBeCloseTo(0.3, 1);
  }
});

check('names beside the drawing are seen by all, or by nobody', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  await sharePage(olga);
  await olga.locator('#in-slot-take-demo-drawing-toggle-annotations-panel-icon-button').click();
  await drag(olga, [0.3, 0.5], [0.5, 0.5]);
  const isNameSeen = async (page: Page) => (await findEdges(page, badge))[2] > 0;
  // Names are shown at first and each round ends by switching the setting, so the three values
  // cover the start, switching off and switching on again.
  for (const isShown of [true, false, true]) {
    for (const page of [olga, boris]) await expect.poll(() => isNameSeen(page)).toBe(isShown);
    await olga.locator('[data-is-demo-slot] [id^=peer-settings]').first().click();
    await olga.getByText('Show names on drawings').click();
    // Closes the menu, so that the click in the next round opens it.
    await olga.keyboard.press('Escape');
  }
});

const place = async (page: Page, element: string) => (await page.locator(element).first().boundingBox())!;

check('the toolbar is whole and clear of the page', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  await sharePage(olga);
  await letDraw(olga, boris);
  // The open chat takes width from Olga's tile, which makes the toolbar harder to fit.
  await olga.locator('#chat-button-icon-button').click();
  await olga.locator('#in-slot-take-demo-drawing-toggle-annotations-panel-icon-button').click();

  for (const width of [1280, 760]) {
    for (const page of [olga, boris]) {
      await page.setViewportSize({ width, height: 800 });
      await page.waitForTimeout(500);
      const [tile, toolbar, content] = [
        await place(page, '[data-is-demo-slot]'),
        await place(page, '#slot-annotations-panel'),
        await place(page, surface),
      ];
      // Passed as the message of each expectation, so a failure tells whose page and which width
      // it was.
      const where = `${page === olga ? 'the one who shares' : 'the one who draws'} at ${width}`;
      expect(toolbar.x, where).toBeGreaterThan(tile.x);
      expect(toolbar.x + toolbar.width, where).toBeLessThan(tile.x + tile.width);
      // The toolbar has to end at or above the top of the drawing surface, so it covers nothing of
      // the page.
      expect(toolbar.y + toolbar.height, where).toBeLessThanOrEqual(content.y);
    }
  }
});

check('what is drawn on the own file can be taken back, and stays on its page', { timeout }, async ({ enter }) => {
  // As in Safari 15.
  const withoutRoundCorners = () => void Reflect.deleteProperty(CanvasRenderingContext2D.prototype, 'roundRect');
  // An init script runs before the page's own scripts, also after a reload, so the app never sees
  // roundRect. Only Olga gets it, as she is the one who draws.
  const prepare = (page: Page) => page.addInitScript(withoutRoundCorners);
  const [olga, boris] = [await enter('Olga', { isOwner: true, prepare }), await enter('Boris')];
  const expectSeen = (what: string) => expect.poll(() => seenInMiddle(boris)).toBe(what);
  await sharePdf(olga, ['0 1 0', '0 1 0']);
  await olga.locator('#in-slot-take-demo-drawing-toggle-annotations-panel-icon-button').click();
  await drawInRed(olga);
  // A dot.
  await olga.locator(surface).click();
  await expectSeen('red');
  await olga.locator('#undo-icon-button').click();
  await expectSeen('page');
  await olga.locator('#redo-icon-button').click();
  await expectSeen('red');
  // The dot belongs to the first page, so the second must show none.
  await olga.locator('#next-icon-button').click();
  await expectSeen('page');
  // The window changes while the dot's page is out of sight. On return the dot must still be in
  // the middle, so its place has to follow the page and not the old pixels.
  await olga.setViewportSize({ width: 1000, height: 640 });
  await olga.locator('#pencil-tool-icon-button').click();
  await olga.locator('#width-slider').waitFor();
  await olga.locator('#prev-icon-button').click();
  await expectSeen('red');
  await olga.setViewportSize({ width: 1280, height: 800 });

  await olga.locator('#trash-tool-icon-button').click();
  await expectSeen('page');
  // The page is turned with the button still down and the button is let go on the second page. The
  // stroke must stay on the page where it began.
  await drag(olga, [0.3, 0.5], [0.7, 0.5], async () => {
    expect((await findEdges(olga, red))[3]).toBeCloseTo(0.5, 1);
    await olga.keyboard.press('ArrowRight');
  });
  await expectSeen('page');
  await olga.keyboard.press('ArrowLeft');
  await expectSeen('red');

  await olga.locator('#trash-tool-icon-button').click();
  await expectSeen('page');
  await olga.locator('#shape-button-icon-button').click();
  await drag(olga, [0.3, 0.5], [0.7, 0.5]);
  await drag(olga, [0.1, 0.7], [0.1, 0.7]);
  await expectSeen('red');
  const lineBox = () =>
    olga.evaluate(() => {
      const [line] = room!.remoteDrawing.localSketchState.drawingPrimitives;
      // Gives undefined while there is no shape, which matches neither expected word.
      return line && (line.data.width > line.data.height ? 'level' : 'upright');
    });
  expect(await lineBox()).toBe('level');
  await olga.locator('#rotate-icon-button').click();
  await expect.poll(lineBox).toBe('upright');
  // The line was centred on the middle of the page, and a turn about its own centre keeps it
  // there.
  await expectSeen('red');
});

const box = { x: 0.1, y: 0.1, width: 0.5, height: 0.5 };
const line = { ...box, color: '#ff0000ff', strokeWidth: 0.01, direction: 'topLeftToBottomRight', arrowheads: 'end' };
/**
 * The ellipse is centred on 0.35, 0.35 with radii of 0.25. The middle of the page is 0.15 off each
 * way, which gives 0.36 + 0.36 = 0.72, less than 1, so it lies in the red fill.
 */
const figure = { ...box, figureType: 'ellipse', strokeColor: '#ff0000ff', strokeWidth: 0.01, fillColor: '#ff0000ff' };
const font = { fontSize: 0.05, lineHeight: 0.06, color: '#000000ff', bgColor: '#ffffffff', rotation: 0 };
const stroke = {
  paths: [box, { x: 0.4, y: 0.4 }],
  strokeWidth: 0.01,
  strokeColor: '#ff0000ff',
  drawMode: true,
  startTimestamp: 1,
  endTimestamp: 2,
};
const name = 'Boris';
/** What a drawer's client sends when all is well. */
const messages = [
  { type: 'drawPaths', payload: { name, paths: [stroke] } },
  { type: 'drawTempPaths', payload: { name, paths: [stroke] } },
  { type: 'mouseMove', payload: { name, x: 0.9, y: 0.9 } },
  { type: 'primitive', payload: { name, primitive: { type: 'line', data: line } } },
  { type: 'primitive', payload: { name, primitive: { type: 'figureBox', data: figure } } },
  { type: 'primitive', payload: { name, primitive: { type: 'textBox', data: { ...box, ...font, lines: ['a'] } } } },
  { type: 'deletePaths', payload: {} },
];

check('nothing odd that a drawer sends takes the page from who shares it', { timeout }, async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  await sharePage(olga);
  await letDraw(olga, boris);
  const send = (sent: unknown[]) =>
    boris.evaluate(async (sent) => {
      // Sent straight through the drawer's own channel, past the tools, which would not produce
      // such messages.
      const { drawerId, demoId, remoteDrawingSession } = room!.remoteDrawing.sessions[0]!;
      for (const message of sent as ({ payload?: unknown } | null | undefined)[]) {
        const { payload } = message ?? {};
        const isRecord = typeof payload === 'object' && payload && !Array.isArray(payload);
        // The ids come before the payload's own fields, so a spoiled id wins over the right one.
        // Payloads that are not records go out as they are, and a missing message goes as null.
        const whole = isRecord ? { ...message, payload: { drawerId, demoId, ...payload } } : (message ?? null);
        // Awaited one by one, so the messages are published in the given order.
        await remoteDrawingSession!.channelSubscription.publish(whole);
      }
    }, sent);

  await send(shuffle(messages.flatMap((message) => [...spoil(message)])));
  await send([{ type: 'deletePaths', payload: {} }]);
  // After the odd messages and a clearing, one sound figure is sent. Red in the middle shows that
  // Olga's page still handles what comes in.
  await send([{ type: 'primitive', payload: { name, primitive: { type: 'figureBox', data: { ...figure, ...box } } } }]);
  await expect.poll(() => seenInMiddle(olga)).toBe('red');
  expect(olga.log.filter((line) => /^uncaught|Failed to (render|handle an event)/.test(line))).toEqual([]);
});
