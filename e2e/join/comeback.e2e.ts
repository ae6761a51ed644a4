/*
 * Breaks the connection of people in a call, or ends the call behind their back, and checks who
 * returns and with which devices, file or screen. There are two ways to break it: cut takes the
 * line away and returns the function that restores it, while requireRejoin makes the service send
 * one participant through a new join. After a cut the tests wait for a sign that the person is
 * gone before they reconnect, so the return is to a place already given up. Pages prepared with
 * watched count their live captures, which shows whether devices were let go.
 */
import type { Page } from 'playwright-core';
import { drawScreen } from '../call/sharedScreen.ts';
import { sharedColor, sharedPicture } from '../sharing/check.ts';
import { sharePdf } from '../support/pdfOf.ts';
import { check, expect, framesOf, idOf, leave, namesOn, sleepFor, tileOf } from '../support/visitor.ts';

/** Large pictures and two long waits. */
const timeout = 240_000;

/** After ten seconds without somebody the service gives their place up. */
const untilAlone = (page: Page, name: string) => expect.poll(() => namesOn(page), { timeout: 30_000 }).toEqual([name]);

/** Whether pictures of somebody keep coming. */
async function sees(page: Page, name: string) {
  // Two counts 300 ms apart are compared, so a frozen picture does not pass: 12 and then 12 is
  // false, 12 and then 20 is true.
  const before = await framesOf(page, name);
  await page.waitForTimeout(300);
  return (await framesOf(page, name)) > before;
}

/** Runs in the page. */
function watchCaptures() {
  const { mediaDevices } = navigator;
  if (!mediaDevices) return;
  const captured: MediaStreamTrack[] = [];
  for (const name of ['getUserMedia', 'getDisplayMedia'] as const) {
    // Bound to the original before it is replaced below; otherwise the wrapper would call itself.
    const capture = mediaDevices[name].bind(mediaDevices);
    mediaDevices[name] = async (constraints) => {
      const stream = await capture(constraints);
      captured.push(...stream.getTracks());
      return stream;
    };
  }
  // Tracks stay in the list after they have stopped, and the filter leaves them out. A stream with
  // camera and microphone counts as 2, and as 1 once one of them has ended.
  globalThis.countCaptures = () => captured.filter(({ readyState }) => readyState === 'live').length;
}
declare global {
  var countCaptures: () => number;
}
const captures = (page: Page) => page.evaluate(() => countCaptures());
const watched = {
  async prepare(page: Page) {
    // Init scripts run before the scripts of the page itself, so the page finds the wrapped
    // methods from the start. They run again in each new document, where the list of captures
    // begins empty.
    await page.addInitScript(drawScreen);
    await page.addInitScript(watchCaptures);
  },
};

check('the speaker of a webinar who was lost is on the stage again', async ({ enter, cut }) => {
  const olga = await enter('Olga', { isOwner: true, room: 'stage' });
  const boris = await enter('Boris', { room: 'stage' });
  await olga.locator('#continue-as-speaker-icon-button').click();
  await olga.getByTestId('Camera').click();
  await expect.poll(() => sees(boris, 'Olga')).toBe(true);

  const reconnect = await cut(olga);
  await boris.getByText('Broadcast will start soon').waitFor({ timeout: 30_000 });
  await reconnect();
  await expect.poll(() => sees(boris, 'Olga'), { timeout: 30_000 }).toBe(true);
  await tileOf(olga, 'Olga').waitFor();
});

check('after ten minutes a speaker comes back by the form, and viewers by themselves', async ({ enter, service }) => {
  // Installed before the page loads, so that its timers run on the clock that fastForward moves
  // later.
  const prepare = (page: Page) => page.clock.install();
  const olga = await enter('Olga', { isOwner: true, room: 'stage', hasDevices: true, prepare });
  const boris = await enter('Boris', { room: 'stage' });
  const startButton = olga.getByRole('button', { name: 'Start the broadcast' });
  await startButton.click();
  await tileOf(boris, 'Olga').waitFor();
  // Used as a plain predicate through asymmetricMatch, it picks Olga's reports with a duration of
  // 20 out of all that were sent. That is what 20,000 ms of moved time yield.
  const ofOlga = expect.objectContaining({ userName: 'Olga', onlineDuration: 20 });
  const timesCounted = async () => {
    const reports = await service.requests('POST /v1/analytics/metrics');
    return reports.filter(({ body }) => ofOlga.asymmetricMatch(body)).length;
  };
  await olga.clock.fastForward(20_000);
  await expect.poll(timesCounted).toBeGreaterThan(0);

  for (const page of [olga, boris]) {
    // Eleven minutes are past the ten of the title. Both pages get the same order to rejoin, yet
    // Boris is brought back while Olga ends up at the form.
    await sleepFor(page, 11);
    await service.control('requireRejoin', { participantId: await idOf(page) });
  }
  await boris.getByText('Successfully reconnected').waitFor();
  await boris.getByText('Broadcast will start soon').waitFor();
  // Lower-case ids belong to the buttons of the form, capitalised ones to those in the call.
  // Finding these two, both off, shows that the form is open and no device was taken along.
  for (const device of ['camera', 'microphone'])
    await olga.locator(`[data-testid=${device}][aria-pressed=false]`).waitFor();
  // Counted once the form is up and compared after the next join. A report for the 20 seconds
  // spent at the form would show in the difference, even if it was sent only on joining.
  const before = await timesCounted();
  await olga.clock.fastForward(20_000);
  await olga.getByTestId('join').click();
  await startButton.waitFor();
  // Nobody is in the call while the form is shown.
  expect(await timesCounted()).toBe(before);
});

/** Over the middle of the own file. */
async function drag(page: Page, [startY, endY]: [number, number]) {
  // The numbers are fractions of the canvas, from 30% to 70% of its width. With [0.5, 0.5] the pen
  // draws a level line through the middle; with [0.4, 0.6] the text tool spans a box around it. A
  // canvas that is not visible has no box, and the call fails here.
  const { x, y, width, height } = (await page.locator('#main-canvas').boundingBox())!;
  await page.mouse.move(x + width * 0.3, y + height * startY);
  await page.mouse.down();
  await page.mouse.move(x + width * 0.7, y + height * endY, { steps: 8 });
  await page.mouse.up();
}

check(
  'who was lost comes back with the file, and what is drawn and written on it',
  { timeout },
  async ({ enter, cut }) => {
    const olga = await enter('Olga', { isOwner: true });
    const boris = await enter('Boris');
    // Olga's page is read, not Boris's, so each colour has travelled through the call before it
    // counts.
    const expectColor = (color: string) =>
      expect.poll(() => sharedColor(olga, 'Boris'), { timeout: 30_000 }).toBe(color);
    // Two pages, green and then blue. After one press of next, blue stands for page 2 without any
    // drawing in the middle, and red for the line over it.
    await sharePdf(boris, ['0 0.8 0', '0 0 0.8']);
    await boris.locator('#next-icon-button').click();
    await expectColor('blue');
    await boris.locator('#in-slot-take-demo-drawing-toggle-annotations-panel-icon-button').click();
    await boris.locator('#color-picker').fill('#ff0000', { force: true });
    await drag(boris, [0.5, 0.5]);
    await expectColor('red');
    await boris.locator('#text-tool-icon-button').click();
    await drag(boris, [0.4, 0.6]);
    // The text is left unfinished and the box open, so the line is cut in the middle of writing.
    await boris.keyboard.type('Half a no');

    const reconnect = await cut(boris);
    await untilAlone(olga, 'Olga');
    await reconnect();
    await expectColor('red');
    expect(await boris.locator('#input-element-page').inputValue()).toBe('2');
    await boris.locator('#main-canvas').waitFor();
    // The note that was being written, then the line.
    await boris.locator('#undo-icon-button').click();
    await boris.locator('#undo-icon-button').click();
    await expectColor('blue');
  },
);

async function toggleScreen(page: Page) {
  await page.locator('#demo-button-icon-button').click();
  await page.locator('#screen-screensharing').click();
}

check('a shared screen ends with the lost connection, and can be shared anew', { timeout }, async ({ enter, cut }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true, ...watched }), await enter('Boris')];
  await toggleScreen(olga);
  await expect.poll(() => sharedPicture(boris, 'Olga'), { timeout: 30_000 }).toBeGreaterThan(0.5);
  const reconnect = await cut(olga);
  await untilAlone(boris, 'Boris');
  await reconnect();
  await expect.poll(() => namesOn(boris), { timeout: 30_000 }).toEqual(['Boris', 'Olga']);
  await olga.getByText('Successfully reconnected').waitFor();
  await olga.getByText('Your screen is no longer shared').waitFor();
  // The screen must not come back by itself. Zeros read at once could be too early to show that.
  await olga.waitForTimeout(1000);
  // Both ends are checked: Boris gets no picture, and Olga's browser no longer captures the
  // screen.
  expect([await sharedPicture(boris, 'Olga'), await captures(olga)]).toEqual([0, 0]);
  // The same two clicks must now start a new share, so the buttons may not still take the old one
  // for running.
  await toggleScreen(olga);
  await expect.poll(() => sharedPicture(boris, 'Olga'), { timeout: 30_000 }).toBeGreaterThan(0.5);
});

check('who leaves while the service does not let them back in is out at once', async ({ enter, service }) => {
  const anna = await enter('Anna', watched);
  await toggleScreen(anna);
  await expect.poll(() => captures(anna)).toBe(1);
  // The handler neither answers nor passes the request on, so the new join hangs for the rest of
  // the test. It is set before the order to rejoin, since the request might otherwise slip
  // through.
  const isAsked = new Promise<void>((resolve) => void anna.route('**/v1/calls/join-credentials', () => resolve()));
  await service.control('requireRejoin', { participantId: await idOf(anna) });
  await isAsked;
  // Read once and not polled: by the time the page asks for new credentials the screen must
  // already be let go.
  expect(await captures(anna)).toBe(0);
  await leave(anna);
  // The short limit is the point. Leaving may not wait for the credentials, which never come.
  await anna.waitForURL('**/end-call/**', { timeout: 1500 });
});

check('nobody who is lost while the call is ended for all is brought back', async ({ enter, cut }) => {
  const olga = await enter('Olga', { isOwner: true });
  const boris = await enter('Boris', { hasDevices: true, ...watched });
  await expect.poll(() => captures(boris)).toBeGreaterThan(1);
  const reconnect = await cut(boris);
  await untilAlone(olga, 'Olga');
  await olga.getByTestId('leave-room').click();
  await olga.locator('#end-call').click();
  await olga.getByTestId('apply-dialog-button').click();
  await olga.waitForURL('**/end-call/**');

  await reconnect();
  await boris.waitForURL('**/end-call/**', { timeout: 30_000 });
  expect(await captures(boris)).toBe(0);
  await expect.poll(() => boris.getByText('Connection lost').count()).toBe(0);
});

check('nobody who is put out while they are lost is brought back', async ({ enter, cut }) => {
  const olga = await enter('Olga', { isOwner: true });
  const boris = await enter('Boris', { hasDevices: true, ...watched });
  await tileOf(olga, 'Boris').waitFor();
  const reconnect = await cut(boris);
  // No wait goes before this: the tile stays only until the service gives the place up, and the
  // moderator has to act while it is still there.
  await tileOf(olga, 'Boris').hover();
  await tileOf(olga, 'Boris').locator('button[id^=peer-settings-]').click();
  await olga.locator('#kick-participant').click();
  await untilAlone(olga, 'Olga');

  await reconnect();
  await boris.waitForURL('**/end-call/**', { timeout: 30_000 });
  expect(await captures(boris)).toBe(0);
});

check('who is alone is back within seconds, with camera and microphone on', async ({ enter, service }) => {
  const anna = await enter('Anna', { hasDevices: true });
  const areDevicesOn = async () => {
    for (const id of ['Camera', 'Microphone']) await anna.locator(`[data-testid=${id}][aria-pressed=true]`).waitFor();
  };
  await areDevicesOn();
  // Nobody else is there to keep the call: the next one begins only with her.
  service.hosted.calls.end(service.hosted.roomByAlias('demo')!.id);
  // The earlier call is over on the service by now, so this join has to begin a new one.
  await service.control('requireRejoin', { participantId: await idOf(anna) });
  await anna.getByText('Successfully reconnected').waitFor({ timeout: 5000 });
  await areDevicesOn();
});

check('who waits alone comes back by themselves, unseen by the next meeting', async ({ enter, cut, service }) => {
  const anna = await enter('Anna', { hasDevices: true, ...watched });
  await expect.poll(() => captures(anna)).toBeGreaterThan(1);
  const reconnect = await cut(anna);
  const { calls } = service.hosted;
  const { id } = service.hosted.roomByAlias('demo')!;
  // With nobody else in the room there is no page to look at, so the members are read from the
  // service.
  await expect.poll(() => calls.membersOf(id).length, { timeout: 30_000 }).toBe(0);
  // Two minutes pass.
  calls.of(id)!.lastSeenAt -= 120_000;
  // The same two minutes for the page as were taken off lastSeenAt on the service, so both sides
  // agree on how long she was away.
  await sleepFor(anna, 2);

  await reconnect();
  await anna.getByText('Successfully reconnected').waitFor({ timeout: 30_000 });
  await tileOf(anna, 'Anna').waitFor();
  await anna.waitForTimeout(1000);
  // She had at least two live tracks before the cut and returns with none. The press that follows
  // brings the camera alone, hence 1 and not 2.
  expect(await captures(anna)).toBe(0);
  await anna.getByTestId('Camera').click();
  await expect.poll(() => captures(anna)).toBe(1);
});

check('what somebody is writing stays when the call is joined again', async ({ enter, service }) => {
  const olga = await enter('Olga', { isOwner: true });
  const message = olga.locator('[data-qa=input-message]');
  const question = olga.getByTestId('poll-form-question');
  await message.fill('Just a mom');
  await olga.getByTestId('polls-button').click();
  await olga.getByTestId('create-poll-button').click();
  await question.fill('What');
  await service.control('requireRejoin', { participantId: await idOf(olga) });
  await olga.getByText('Successfully reconnected').waitFor();
  // Drafts could also be lost by a redraw shortly after the notice, so the fields are read a
  // second later.
  await olga.waitForTimeout(1000);
  expect(await question.inputValue()).toBe('What');
  await olga.getByTestId('chat-button').click();
  await message.waitFor();
  expect(await message.inputValue()).toBe('Just a mom');
});
