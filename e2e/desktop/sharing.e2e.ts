/*
 * Runs the real desktop application against a test service and checks what lies over a shared
 * screen: drawings, the frame of a region, questions and warnings. These are windows of the
 * application, so they turn up in `application.pages()`, and many checks wait for the number of
 * pages to change before they go on. Some checks go through a call by its buttons, others call the
 * application's interfaces straight from the page. Drawings are judged by the colour of single
 * canvas pixels, at places given as fractions of the screen.
 */
import type { Page } from 'playwright-core';
import { inject } from 'vitest';
import { PlanId } from '#shared/accounts.ts';
import { localOrigins } from '../../service/http/pages.ts';
import { fakeDevices } from '../support/launchBrowser.ts';
import { sharePdf } from '../support/pdfOf.ts';
import { cardOf } from '../support/visitor.ts';
import { type Application, press } from './application.ts';
import { check as base, expect } from './check.ts';

const screen = { width: 1440, height: 900 };
/**
 * Passed to setSelectedScreenSource in the check of the frame, where the kind "region" is what
 * brings up the frame's window.
 */
const source = { selectedSourceId: 'screen:1:0', selectedKind: 'region' } as const;

/** The application's own page over the shared screen. */
async function layerOf(application: Application, name: string): Promise<Page> {
  // The window opens some time after the call that asks for it, so the list of pages is read
  // afresh at each try. The name need only be a part of the address.
  const find = () => application.pages().find((page) => page.url().includes(name));
  await expect.poll(() => !!find()).toBe(true);
  return find()!;
}

/** What is drawn at a place, given in fractions of the screen. */
const colorAt = (drawing: Page, x: number, y: number) =>
  drawing.evaluate(
    ([left, top]) => {
      const canvas = document.querySelector<HTMLCanvasElement>('#main-canvas')!;
      // Fractions keep the places independent of the canvas size: on a canvas of 1000 by 500, 0.3
      // and 0.2 lead to the pixel at 300, 100.
      const [across, down] = [left! * canvas.width, top! * canvas.height];
      // Gives red, green, blue and alpha as one string, such as "255,0,0,255" for solid red. A
      // pixel that nothing was drawn on reads "0,0,0,0".
      return [...canvas.getContext('2d')!.getImageData(across, down, 1, 1).data].join();
    },
    [x, y],
  );

/**
 * Draws a level line with the mouse, from and to being fractions of the window's width and height
 * one of its height. A line from 0.2 to 0.4 passes through 0.3, which is where the checks look for
 * it.
 */
async function drawLine(drawing: Page, from: number, to: number, height: number) {
  const [width, tall] = await drawing.evaluate((): [number, number] => [innerWidth, innerHeight]);
  await drawing.mouse.move(width * from, tall * height);
  await drawing.mouse.down();
  // The five steps send moves in between, as a hand would, instead of one jump to the end.
  await drawing.mouse.move(width * to, tall * height, { steps: 5 });
  await drawing.mouse.up();
}

/** `join` brings Anna into a call, `share` also shares her whole screen there. */
const check = base
  .extend('join', async ({ start, data, service: { origin } }) => async (settings: object = {}) => {
    const own = { clientFolder: inject('clientDirectory'), webOrigin: origin, serviceOrigins: [origin] };
    // The settings of a check are spread last, so they win over the common ones. They have to be
    // written before the application starts.
    data.settings({ ...own, client: localOrigins(origin), ...settings });
    const application = await start(fakeDevices[0]!, 'vortaxel://room/demo?participantName=Anna');
    await application.page.locator('#join-icon-button').click();
    return application;
  })
  .extend('share', async ({ join }) => async (settings?: object) => {
    // Without settings this passes undefined, for which `join` falls back to its empty object.
    const application = await join(settings);
    const { page } = application;
    await page.locator('#demo-button-icon-button').click();
    await page.locator('#screen-screensharing').click();
    await page.getByRole('button', { name: 'Entire screen' }).click();
    await page.locator('#startScreensharing-icon-button').click();
    await page.locator('#panel').waitFor();
    return application;
  });

check(
  'the warning before the end of a free call goes with the sharing panel',
  { timeout: 240_000 },
  async ({ share, service }) => {
    const { hosted } = service;
    // The plan and the time limit are changed before anybody joins, so that the call begins under
    // them.
    hosted.userByEmail(service.owner.email)!.planId = PlanId.vortaxel_free;
    // Short enough to be warned of from its start.
    hosted.calls.freeCall.kickOutTimeSec = hosted.calls.freeCall.timeToRoomKickOutNotificationSec;
    const application = await share();
    // Whoever shares has no other sign of it.
    hosted.postToRoom(hosted.roomByAlias('demo')!.id, 'roomStreaming', { recordState: 'recording' });
    await application.page.locator('#panel').getByText('Broadcast').waitFor();
    // The second page is the warning, in a window of its own beside the application's page.
    await expect.poll(() => application.pages(), { timeout: 90_000 }).toHaveLength(2);
    expect(await application.pages()[1]!.locator('h1').textContent()).toContain('left until the end of the call');

    await service.control('reachTimeLimits');
    await application.page.waitForURL(/end-call/);
    // The warning must not outlive the call: once the page has moved to the end of the call, its
    // window has to go too.
    await expect.poll(() => application.pages()).toHaveLength(1);
  },
);

check('the tools of the panel draw over the screen, until the share ends', { timeout: 240_000 }, async ({ share }) => {
  const application = await share();
  const { page } = application;
  await page.locator('#annotations-icon-button').click();
  const drawing = await layerOf(application, 'sketch-layout');
  await drawing.locator('#main-canvas').waitFor();
  // Looks at the middle of the line that is drawn below, from 0.2 to 0.4 at the height 0.2. Any
  // colour counts, as no tool or colour has been chosen here.
  const isDrawn = async () => (await colorAt(drawing, 0.3, 0.2)) !== '0,0,0,0';
  // The tools reach the drawing a moment after it has opened.
  await expect.poll(() => drawLine(drawing, 0.2, 0.4, 0.2).then(isDrawn)).toBe(true);
  await page.locator('#trash-tool-icon-button').click();
  await page.getByText('Clear my drawings').click();
  await expect.poll(isDrawn).toBe(false);

  // While a share is running, the same two buttons end it. The drawing's window must then close
  // and leave the application's page alone.
  await page.locator('#toolbar #demo-button-icon-button').click();
  await page.locator('#screen-screensharing').click();
  await expect.poll(() => application.pages()).toHaveLength(1);
  await page.locator('#panel').waitFor({ state: 'detached' });
});

check(
  'where nothing can lie over the screen, a guest may still ask to draw on a file',
  { timeout: 240_000 },
  async ({ join, open }) => {
    const application = await join({ isOpaqueLayerAllowed: false });
    await sharePdf(application.page, ['0 1 0']);
    const boris = await open('/room/demo?participantName=Boris');
    await boris.locator('#join-icon-button').click();
    await boris.locator('#in-slot-take-demo-drawing-icon-button').click();
    // The second page is the question whether Boris may draw. It has to be open before its button
    // can be pressed.
    await expect.poll(() => application.pages()).toHaveLength(2);
    await press(application.pages()[1]!, 'Give access');
    await boris.getByTestId('slot-annotations-panel').waitFor();
  },
);

check(
  'where nothing can lie over the screen, nobody is told that they may draw on it',
  { timeout: 240_000 },
  async ({ share, open, service }) => {
    const { page } = await share({ isOpaqueLayerAllowed: false });
    const boris = await open('/room/demo?participantName=Boris');
    await boris.locator('#join-icon-button').click();
    await page.locator('#toggle-users-icon-button').click();
    await cardOf(page, 'Boris').hover();
    await cardOf(page, 'Boris').locator('#give-participant-drawing-icon-button').click();
    await page.getByText('Drawing on the screen and sharing a part of it are not available').waitFor();
    // Read after the notice has appeared, so that a request sent on the way to it would be in the
    // list.
    const requests = await service.requests('POST');
    expect(requests.filter(({ path }) => path.includes('remote-drawing'))).toEqual([]);
  },
);

check('people draw over the shared screen, the person with the tools that the page sets', async ({ start, data }) => {
  const application = await start();
  const { page } = application;
  // Sets up both sides of the drawing: a red pencil for the person at the screen, and two shapes
  // that come from Anna. The layout is opened first, since the tools and shapes are meant for it.
  await page.evaluate(async () => {
    desktopApi!.setMyPeerInfo({ peerId: 'me', peerName: 'Me' });
    await sketchApi!.openSketchLayout();
    await sketchApi!.setActiveTool('pencil');
    await sketchApi!.setColor('#ff0000ff');
    await sketchApi!.setWidth(20);
    const from = { drawerId: 'anna', name: 'Anna', demoId: 'screen' };
    // The blue box covers 0.5 to 0.75 both ways, so 0.6, 0.6 lies inside it. The note takes the
    // same shape but starts at the top, y 0 to 0.25; the place 0.74, 0.24 is in its lower right
    // corner, away from the one line of text, and shows the yellow background.
    const shape = { x: 0.5, y: 0.5, width: 0.25, height: 0.25, strokeWidth: 0.01 };
    const data = { ...shape, figureType: 'rectangle', strokeColor: '#0000ffff', fillColor: '#0000ffff' };
    await desktopRemoteDrawingApi!.drawPrimitive({ ...from, primitive: { type: 'figureBox', data } });
    const font = { fontSize: 0.02, lineHeight: 0.03, color: '#000000ff', bgColor: '#ffff00ff', rotation: 0 };
    const note = { ...shape, ...font, y: 0, lines: ['my secret words'] };
    await desktopRemoteDrawingApi!.drawPrimitive({ ...from, primitive: { type: 'textBox', data: note } });
  });

  const drawing = await layerOf(application, 'sketch-layout');
  await drawing.locator('#main-canvas').waitFor();
  await expect.poll(() => colorAt(drawing, 0.6, 0.6)).toBe('0,0,255,255');
  await expect.poll(() => colorAt(drawing, 0.74, 0.24)).toBe('255,255,0,255');
  // The log may tell that a text was drawn, but not its words.
  expect(data.log()).toContain('"type":"textBox"');
  expect(data.log()).not.toContain('secret');
  await drawLine(drawing, 0.2, 0.4, 0.2);
  expect(await colorAt(drawing, 0.3, 0.2)).toBe('255,0,0,255');

  await page.evaluate(() => sketchApi!.undoDrawing());
  await expect.poll(() => colorAt(drawing, 0.3, 0.2)).toBe('0,0,0,0');
  // Undoing takes back the person's own line and leaves Anna's box where it was.
  expect(await colorAt(drawing, 0.6, 0.6)).toBe('0,0,255,255');
  await page.evaluate(() => sketchApi!.closeSketchLayout());
  await expect.poll(() => application.pages().length).toBe(1);
});

check('remote clicks land on the shared screen, where the controller sees them', async ({ start }) => {
  const { page } = await start();
  // The title carries the place of the last press out of the page, in pixels of the screen and not
  // of the window.
  await page.evaluate(() =>
    document.addEventListener('mousedown', ({ screenX, screenY }) => (document.title = `${screenX} ${screenY}`)),
  );
  // Clicks again at each poll, so a click that came before the window could take it does no harm.
  // Half of 1440 by 900 makes the expected title "720 450".
  const click = async () => {
    const location = { x: 0.5, y: 0.5 };
    await page.evaluate(
      (at) => desktopRemoteControlApi!.mouseClick({ button: 'left', location: at, isDblClick: false }),
      location,
    );
    return page.title();
  };
  await expect.poll(click).toBe(`${screen.width / 2} ${screen.height / 2}`);
});

check('the frame of a region tells what is shared until the share ends', async ({ start }) => {
  const application = await start();
  const { page } = application;
  await page.evaluate((chosen) => desktopApi!.setSelectedScreenSource(chosen), source);
  const frame = await layerOf(application, 'screenSharingBorderWindow');
  // The width is a fraction of the screen. The first poll expects (720 - 12) / 1440, about 0.492,
  // and toBeCloseTo with two digits lets it be off by less than 0.005.
  const widthOf = () => page.evaluate(async () => (await desktopApi!.getRegion())!.width);
  // Half the screen without the frame's own line.
  await expect.poll(widthOf).toBeCloseTo((screen.width / 2 - 12) / screen.width, 2);
  await frame.locator('#toggle-max').click();
  await expect.poll(widthOf).toBeGreaterThan(0.95);

  await page.evaluate(() => desktopApi!.closeScreenSharingPanel());
  await expect.poll(() => application.pages().length).toBe(1);
  // With the panel closed there is no region left, and the answer is null instead of the last one.
  expect(await page.evaluate(() => desktopApi!.getRegion())).toBeNull();
});
