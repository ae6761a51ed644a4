/*
 * Runs the host's real container on a fake runtime and checks what a screen share does to the
 * mouse, the keyboard, the clipboard, the message boxes and the windows. Each test calls share for
 * a host of its own, sends requests as a page would, and then reads what the fakes have recorded:
 * input acts, boxes, open windows and messages sent to a page. Time is faked, so delays pass only
 * when a test moves the clock or vi.waitFor does so while it polls.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  borderChannels,
  IpcRemoteControlNames as control,
  IpcRemoteDrawingNames as drawing,
  IpcScreenNames,
  IpcSketchNames as sketch,
  IpcWaitingRoomNames as waitingRoom,
} from '../bridge/channels.ts';
import { LogFile } from '../app/LoggerComponent.ts';
import { Container } from '../container.ts';
import { FakeRuntime, FakeWindow } from '../runtime/fakeRuntime.ts';
import type { MessageBox } from '../runtime/runtime.ts';
import { readHostSettings } from '../settings.ts';

// Only these timers and Date are faked. Promises settle as usual, so a request can be awaited
// without moving the clock.
beforeEach(
  () => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] }),
);
afterEach(() => void vi.useRealTimers());

/** The host with its main window, and everything that the page can ask of it during a share. */
async function share(traits: Partial<FakeRuntime> = {}) {
  // The traits are set before the container is built, so a service that reads the platform or the
  // input in its constructor already finds the test's value.
  const runtime = Object.assign(new FakeRuntime(), traits);
  const container = new Container(runtime, readHostSettings({ resourcesFolder: '/nowhere', isPackaged: true }));
  const { mainWindow, sketchWindow, screenSharingBorderWindow: border } = container.WindowComponent;
  await mainWindow.createMainWindow();
  container.IpcMainService.initIpcHandlers();
  container.IpcMainServiceSketch.initIpcHandlers();
  container.IpcMainServiceRemoteControl.initIpcHandlers();
  container.IpcMainServiceRemoteDrawing.initIpcHandlers();
  container.IpcMainServiceWaitingRoom.initIpcHandlers();
  // The window is read only after createMainWindow has been awaited, since this object stands for
  // the main window in every later request.
  const main = mainWindow.window as FakeWindow;
  // A page is a window together with an origin, and both go along with each request. heard drops
  // the channel name and keeps one list of values per message, so two messages with one value each
  // read as [[true], [false]].
  const pageOf = (window: FakeWindow, origin: string) => ({
    ask: (channel: string, ...values: unknown[]) =>
      runtime.request({ window, origin, isTopFrame: true }, channel, ...values),
    heard: (channel: string) => window.sent.filter(([name]) => name === channel).map(([, ...values]) => values),
  });
  return {
    runtime,
    main,
    mainWindow,
    sketchWindow,
    border,
    displays: container.DisplayService,
    page: pageOf(main, 'app://app.vortaxel.example'),
    // Pages laid over the screen have another origin than the main page. The drawing's page gets
    // an answer to "get-init-data", while the main page is refused.
    layerPage: (window: unknown) => pageOf(window as FakeWindow, 'app://layers.localhost'),
    // On the fake display of 1920 by 1080 the new frame lies at 480, 270 and measures 960 by 540.
    // Less 6 pixels on each side, the shared region begins at 486, 276 and measures 948 by 528.
    // Later tests count on these numbers.
    shareRegion: () =>
      runtime.request(
        { window: main, origin: 'app://app.vortaxel.example', isTopFrame: true },
        IpcScreenNames.setSelectedScreenSource,
        { selectedSourceId: 'screen:1:0', selectedKind: 'region' },
      ),
  };
}

type Share = Awaited<ReturnType<typeof share>>;

const aClick = { button: 'left', location: { x: 0.5, y: 0.5 }, isDblClick: false };

test('remote mouse: the whole screen, a drag while a button is held, nothing outside the picture', async () => {
  const { runtime, page } = await share();
  await page.ask(control.mouseMove, { x: 0.5, y: 0.5 });
  await page.ask(control.mouseDown, { button: 'left' });
  // The point lies outside the picture and is held at its edge: 1.5 becomes 1920 and -2 becomes 0.
  // As the left button is down, the act is a drag and not a move.
  await page.ask(control.mouseMove, { x: 1.5, y: -2 });
  await page.ask(control.mouseUp, { button: 'left' });
  await page.ask(control.mouseMove, { x: 0, y: 1 });
  await page.ask(control.mouseClick, { ...aClick, isDblClick: true });
  // Without a location the click leaves no act at all, not even at the pointer's present place.
  await page.ask(control.mouseClick, { button: 'left', isDblClick: false });
  await page.ask(control.mouseWheel, { deltaX: 0, deltaY: -3 });
  expect(runtime.input.acts).toEqual([
    'move 960 540',
    'left down',
    'drag 1920 0',
    'left up',
    'move 0 1080',
    'move 960 540',
    'double click left',
    'scroll 0 -3',
  ]);
  await expect(page.ask(control.mouseDown, { button: 'side' })).rejects.toThrow('one of left');
});

// With a neighbour on the right, x = 1920 is already its first pixel, so the last one to reach is
// 1919. Downwards nothing adjoins, and 1080 stays allowed. With a display below it is the other
// way round.
test.each([
  ['on the right', { x: 1920, y: 0 }, ['move 1919 540', 'move 960 1080', 'move 1919 1079']],
  ['below', { x: 0, y: 1080 }, ['move 1920 540', 'move 960 1079', 'move 1919 1079']],
])('remote mouse: another display %s is out of reach', async (_, corner, acts) => {
  const { runtime, page, displays } = await share();
  runtime.otherDisplays = [{ ...runtime.display, id: 2, bounds: { ...runtime.display.bounds, ...corner } }];
  displays.start();
  // This is the refresh delay of DisplayService. The second display is set before start, so the
  // refresh reads both before the first point is sent.
  await vi.advanceTimersByTimeAsync(500);
  await page.ask(control.mouseMove, { x: 1, y: 0.5 });
  await page.ask(control.mouseMove, { x: 0.5, y: 1 });
  await page.ask(control.mouseMove, { x: 1, y: 1 });
  expect(runtime.input.acts).toEqual(acts);
});

test('remote mouse in a region stays inside its frame', async () => {
  const { runtime, page, shareRegion } = await share();
  await shareRegion();
  for (const [x, y] of [
    [0, 0],
    [1, 1],
  ])
    await page.ask(control.mouseMove, { x, y });
  // The corners of the picture are those of the region inside the frame's line: 486 + 948 = 1434
  // and 276 + 528 = 804.
  expect(runtime.input.acts).toEqual(['move 486 276', 'move 1434 804']);
});

test.each(['linux', 'darwin'] as const)(
  '%s: the panel lets remote clicks through, also refused ones',
  async (platform) => {
    const { runtime, main, page } = await share({ platform });
    runtime.input.pointer = () => ({ x: 100, y: 100 });
    // The click fails in the system, yet the window must take clicks again 50 ms later. Otherwise
    // the person could no longer use the panel after a refused click.
    runtime.input.isRefused = true;
    await page.ask(control.mouseClick, aClick);
    expect(main.isClickThrough).toBe(true);
    vi.advanceTimersByTime(50);
    expect(main.isClickThrough).toBe(false);

    runtime.input.isRefused = false;
    await page.ask(control.mouseClick, aClick);
    // On macOS the panel needs a moment, and what comes meanwhile is dropped.
    await page.ask(control.mouseWheel, { deltaX: 0, deltaY: 1 });
    vi.advanceTimersByTime(50);
    const acts = ['move 960 540', 'click left', 'scroll 0 1'];
    expect(runtime.input.acts).toEqual(platform === 'darwin' ? acts.slice(0, 2) : acts);
  },
);

test('remote keys reach every program but this one', async () => {
  const { runtime, main, page } = await share();
  await page.ask(control.keyDown, { key: 'a', char: 97, modifiers: [] });
  await page.ask(control.keyTap, { key: 'c', modifiers: ['shift', 'control'] });
  await page.ask(control.keyUp, { key: 'shift', modifiers: [] });
  await page.ask(control.typeText, { text: 'plain' });
  // splice(0) returns the acts and empties the list in place, so the next expectation counts from
  // here.
  expect(runtime.input.acts.splice(0)).toEqual(['type a', 'shift control c', 'shift up', 'type plain']);

  await page.ask(control.keyDown, { key: 'enter', modifiers: [] });
  // Focus on the application's own window is what holds the next tap and text back. Enter went
  // down before that, so its release must pass or the key would stay pressed.
  main.isFocused = true;
  await page.ask(control.keyTap, { key: 'enter', modifiers: [] });
  await page.ask(control.typeText, { text: 'a' });
  // What is down comes up all the same.
  await page.ask(control.keyUp, { key: 'enter', modifiers: [] });
  expect(runtime.input.acts).toEqual(['enter down', 'enter up']);
});

test('characters without a key are pasted in their order, and the clipboard has its own text back', async () => {
  const { runtime, page } = await share({ clipboardText: 'kept' });
  const pasted: string[] = [];
  // The first tapKey is kept and called by the new one, so the acts are still recorded. The
  // clipboard is read at the very moment of the paste, because it holds another text soon after.
  const { tapKey } = runtime.input;
  runtime.input.tapKey = (...key) => {
    if (key[0] === 'v') pasted.push(runtime.clipboardText);
    tapKey(...key);
  };
  await page.ask(control.keyDown, { key: 'shift', modifiers: [] });
  // Each of these letters is a single UTF-16 unit, so charCodeAt(0) gives the whole character. The
  // emoji below takes two and comes through typeText.
  for (const letter of 'Да') await page.ask(control.keyDown, { char: letter.charCodeAt(0), modifiers: ['shift'] });
  await page.ask(control.keyUp, { key: 'shift', modifiers: [] });
  await page.ask(control.typeText, { text: ' é👍' });
  await page.ask(control.keyTap, { key: 'c', modifiers: ['control'] });
  // A busy program takes long to fetch its first text.
  await vi.advanceTimersByTimeAsync(1000);
  // After one second the clipboard still holds the first letter, although three more requests wait
  // behind it. To replace it sooner could make a slow program paste the wrong text.
  expect(runtime.clipboardText).toBe('Д');
  await vi.advanceTimersByTimeAsync(1500);
  expect(pasted).toEqual(['Д', 'а', ' é👍']);
  expect(runtime.clipboardText).toBe('kept');
  // Shift is lifted for each paste and pressed again after it, as the remote person still holds
  // it. The last paste comes after the real release and needs neither. The copy shortcut was asked
  // for at once but keeps its place behind all pastes, so it cannot overwrite the clipboard in
  // between.
  expect(runtime.input.acts).toEqual([
    'shift down',
    // With Shift it would be another shortcut.
    'shift up',
    'control v',
    'shift down',
    'shift up',
    'control v',
    'shift down',
    'shift up',
    'control v',
    'control c',
  ]);
});

// The same word may be typed on one system and pasted on another: "zażółć" is typed on macOS and
// pasted on Linux. Without Latin keys even "hello" is pasted there, and by Shift+Insert, as Ctrl+V
// would need a V.
test.each([
  ['macOS', 'darwin', 'zażółć', ['type zażółć']],
  ['macOS', 'darwin', '🎉', ['command v']],
  ['Windows', 'win32', 'привет', ['type привет']],
  ['Linux', 'linux', 'zażółć', ['control v']],
  ['Linux with a Russian keyboard alone', 'linux', 'hello', ['shift insert']],
] as const)('on %s (%s) "%s" is typed its own way', async (system, platform, text, acts) => {
  const { runtime, page } = await share({ platform });
  runtime.input.hasLatinKeys = !system.endsWith('alone');
  await page.ask(control.typeText, { text });
  // A step of 0 ms runs the timers that are already due and lets waiting promises settle, without
  // any delay passing.
  await vi.advanceTimersByTimeAsync(0);
  expect(runtime.input.acts).toEqual(acts);
});

test('a very long text comes in one piece: its keys would keep a program busy long after their end', async () => {
  const { runtime, page } = await share({ platform: 'win32' });
  // 28 characters repeated 1000 times make 28,000. On Windows the short text of the test before is
  // typed, so here the length decides for the paste.
  await page.ask(control.typeText, { text: 'All that a phone has heard. '.repeat(1000) });
  await vi.advanceTimersByTimeAsync(0);
  expect(runtime.input.acts).toEqual(['control v']);
});

test.each([
  // "/" may need no Shift here, or another key than there.
  ['linux', ['shift down', 'shift up', 'type /', 'shift down', 'shift up']],
  ['win32', ['shift down', 'type /', 'shift up']],
] as const)('a sign that is made with Shift there arrives as that sign on %s', async (platform, acts) => {
  const { runtime, page } = await share({ platform });
  await page.ask(control.keyDown, { key: 'shift', modifiers: [] });
  // 47 is the code of "/". On Linux, Shift is lifted around the sign and pressed again. On Windows
  // the sign is typed while Shift stays down.
  await page.ask(control.keyDown, { char: 47, modifiers: ['shift'] });
  await page.ask(control.keyUp, { key: 'shift', modifiers: [] });
  expect(runtime.input.acts).toEqual(acts);
});

test.each([
  ['control ends', ({ page }: Share) => page.ask(control.closeRequest)],
  ['the person comes back to the application', ({ main }: Share) => (main.isFocused = true)],
])('a long text stops in the middle when %s, and nothing of it comes later', async (_, end) => {
  const sharing = await share();
  const { runtime, main, page } = sharing;
  // Glues the typed pieces together again, wherever the text was cut. This works only because the
  // text itself does not contain "type ".
  const typed = () => runtime.input.acts.join('').replaceAll('type ', '');
  const text = 'So long a text that it comes in pieces. '.repeat(50);
  await page.ask(control.typeText, { text });
  await vi.advanceTimersByTimeAsync(500);
  await end(sharing);
  // Read after the end and not before it, so that a piece typed up to that moment counts. More
  // than 100 of the 2000 characters must have come within the 500 ms, which shows that typing was
  // under way.
  const beforeEnd = typed();
  expect(text.startsWith(beforeEnd)).toBe(true);
  expect(beforeEnd.length).toBeGreaterThan(100);
  await vi.advanceTimersByTimeAsync(1000);
  // The rest must be dropped, not merely held back. If it only waited for the focus to leave the
  // application, it would come within the next ten seconds.
  main.isFocused = false;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(typed()).toBe(beforeEnd);

  // A new text after the stop begins with its own first character, and nothing left from the old
  // one is put before it.
  await page.ask(control.typeText, { text });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(typed()).toBe(beforeEnd + text);
});

test.each([
  ['control ends', ({ page }: Share) => page.ask(control.closeRequest)],
  ['the page is loaded anew', ({ main }: Share) => main.emit('pageGone')],
  ['the window closes', ({ main }: Share) => main.destroy()],
])('nothing stays pressed when %s', async (_, end) => {
  const sharing = await share();
  const { runtime, page } = sharing;
  await page.ask(control.keyDown, { key: 'shift', modifiers: [] });
  // The modifiers come with the letter here, whereas Shift was also pressed by a request of its
  // own. The two are released in different ways, which the expected acts below tell apart.
  await page.ask(control.keyDown, { key: 'c', modifiers: ['shift', 'control'] });
  await page.ask(control.mouseDown, { button: 'left' });
  // Caps Lock switches with each tap and is not held. It is undone by a second tap, the last act
  // expected below.
  await page.ask(control.keyTap, { key: 'capslock', modifiers: [] });
  // Empties the list that the fake goes on filling, so only the acts of the end are compared.
  runtime.input.acts.length = 0;
  await end(sharing);
  // Shift came down by itself, Control with the letter.
  expect(runtime.input.acts).toEqual(['left up', 'shift up', 'control c up', 'capslock']);
});

test('on macOS a button that has waited for the panel comes up again', async () => {
  const { runtime, page } = await share({ platform: 'darwin' });
  runtime.input.pointer = () => ({ x: 100, y: 100 });
  await page.ask(control.mouseDown, { button: 'left' });
  // The release is asked for before the press has been carried out. It must wait behind the press,
  // or the button would come up first and then stay down.
  await page.ask(control.mouseUp, { button: 'left' });
  vi.advanceTimersByTime(200);
  // Control ends before this press has waited long enough. It must be dropped altogether, since no
  // release would follow it; the acts show the left button alone.
  await page.ask(control.mouseDown, { button: 'right' });
  await page.ask(control.closeRequest);
  vi.advanceTimersByTime(200);
  expect(runtime.input.acts).toEqual(['left down', 'left up']);
});

test('a control request: the answer goes to the page, an ended or replaced one gives none', async () => {
  const { runtime, page } = await share({ pressedButton: 1 });
  await page.ask(control.request, 'Anna');
  runtime.pressedButton = 0;
  await page.ask(control.request, 'Anna');
  // Without a preset button the fake box stays open until something ends it, as the next two
  // requests need.
  runtime.pressedButton = undefined;
  const replaced = page.ask(control.request, 'Boris');
  const ended = page.ask(control.request, 'Vera');
  // Nobody closes the first box here. The await returns because the second request has ended it,
  // and neither of the two sends an answer, so the page has heard just the two from before.
  await replaced;
  await page.ask(control.closeRequest);
  await ended;
  expect(page.heard(control.requestCallback)).toEqual([[true], [false]]);
});

test('on a Mac the system asks once, after the own notice and before its list opens', async () => {
  const steps: string[] = [];
  const { page } = await share({
    platform: 'darwin',
    hasAccessibilityAccess: () => false,
    // push returns the new length of the list, so the boxes are answered with 1, 2, 5 and 6. None
    // of these is 0, the button that refuses a control request.
    showMessageBox: async ({ kind }) => steps.push(kind),
    askForAccessibilityAccess: () => void steps.push('the system asks'),
    openExternal: async (address) => void steps.push(address.split('?')[1]!),
  });
  const list = 'Privacy_Accessibility';
  // The second round shows that the system's own question comes once only, while the notice and
  // the list come each time as long as the access is missing.
  for (const _ of [1, 2]) {
    await page.ask(control.request, 'Anna');
    await vi.waitFor(() => expect(steps.at(-1)).toBe(list));
  }
  expect(steps).toEqual(['question', 'info', 'the system asks', list, 'question', 'info', list]);
});

test('where nothing can move the mouse, a control request is refused and nobody is asked', async () => {
  const { runtime, page } = await share({ input: undefined });
  await page.ask(control.request, 'Anna');
  expect([page.heard(control.requestCallback), runtime.boxes]).toEqual([[[false]], []]);
});

test('whoever types while the boxes open lets nobody in by the default button', async () => {
  // Answers each box as the Enter key would, by its default button. That button therefore has to
  // be the refusing one in every box that lets somebody in.
  const showMessageBox = async (box: MessageBox) => box.defaultButton;
  const { page } = await share({ showMessageBox });
  await page.ask(control.request, 'Anna');
  await page.ask(drawing.request, { name: 'Anna', drawerId: 'anna', hostId: 'me', demoId: 'screen' });
  await page.ask(waitingRoom.showJoinRequest, 'anna', 'Anna');
  await page.ask(waitingRoom.showCrowdJoinRequest, false);
  expect(page.heard(control.requestCallback)).toEqual([[false]]);
  // A refused drawing request sends nothing, while the control request and the waiting room report
  // the refusal.
  expect(page.heard(drawing.requestCallback)).toEqual([]);
  expect(page.heard(waitingRoom.joinRequestCallback)).toEqual([
    ['anna', false],
    ['crowd', false, true],
  ]);
});

// Buttons 1 and 0 are tried in turn. One grants and the other refuses, and the page hears a single
// message, for the grant.
test('a drawing request: only a grant is told, and repeats while the notice is open are held back', async () => {
  const { runtime, page } = await share({ pressedButton: 1 });
  const request = { name: 'Anna', drawerId: 'anna', hostId: 'me', demoId: 'screen' };
  await page.ask(drawing.request, request);
  runtime.pressedButton = 0;
  await page.ask(drawing.request, request);
  const granted = { isAccepted: true, drawerId: 'anna', hostId: 'me', demoId: 'screen' };
  expect(page.heard(drawing.requestCallback)).toEqual([[granted]]);

  runtime.pressedButton = undefined;
  const first = page.ask(drawing.request, request);
  // Ten seconds after the first request its repeat opens no box: the count stays at three. At 31
  // seconds a repeat does open the fourth and ends the first, whose await would otherwise never
  // return.
  vi.advanceTimersByTime(10_000);
  await page.ask(drawing.request, request);
  expect(runtime.boxes).toHaveLength(3);
  vi.advanceTimersByTime(21_000);
  const second = page.ask(drawing.request, request);
  await first;
  await page.ask(drawing.closeRequest);
  await second;
  expect(runtime.boxes).toHaveLength(4);
});

test('the drawing opens over the display, lets the mouse through until the person draws, and closes', async () => {
  const { runtime, main, page, layerPage, sketchWindow } = await share();
  const me = { peerId: 'me', peerName: 'Me' };
  await page.ask('app:setMyPeerInfo', me);
  await page.ask(sketch.openSketchLayout);
  const window = sketchWindow.window as FakeWindow;
  // The drawing leaves one pixel free on each side: 1920 - 2 = 1918 and 1080 - 2 = 1078.
  expect(window.bounds).toEqual({ x: 1, y: 1, width: 1918, height: 1078 });
  expect(page.heard(sketch.sketchIsOpened)).toHaveLength(1);
  expect(await layerPage(window).ask('get-init-data')).toEqual(me);
  await expect(page.ask('get-init-data')).rejects.toThrow();

  expect(window.isClickThrough).toBe(true);
  await page.ask(sketch.startDrawing);
  expect(window.isClickThrough).toBe(false);
  // Somebody else is let draw meanwhile.
  for (const tool of ['eraser', 'text', 'pointer']) {
    await page.ask(sketch.setActiveTool, tool);
    await page.ask(drawing.activateCanvas);
    // The eraser and the text tool go on catching the mouse when the canvas is activated for
    // somebody else. With the pointer it goes through to the programs below. The second argument
    // of expect names the tool if the check fails.
    expect(window.isClickThrough, tool).toBe(tool === 'pointer');
  }
  await page.ask(sketch.stopDrawing);
  expect(window.isClickThrough).toBe(true);
  await page.ask(sketch.setWidth, 12);
  expect(layerPage(window).heard(sketch.setWidth)).toEqual([[12]]);

  main.isFocused = false;
  // To open the drawing a second time makes no new window: the main window and the drawing are
  // still the only two. It does give the focus back to the main window within 100 ms.
  await page.ask(sketch.openSketchLayout);
  vi.advanceTimersByTime(100);
  expect(main.isFocused).toBe(true);
  expect(runtime.openWindows).toHaveLength(2);

  main.isFocused = false;
  // Once its page has asked to be focusable, the drawing may keep the focus, for instance while a
  // text is written. The main window must not take it back, although the same time passes.
  await layerPage(window).ask(sketch.setFocusable, true);
  vi.advanceTimersByTime(100);
  expect(main.isFocused).toBe(false);

  await page.ask(sketch.closeSketchLayout);
  expect([window.isClosed, sketchWindow.isOpen]).toEqual([true, false]);
});

test('the drawing over a single shared window follows it', async () => {
  const { runtime, page, sketchWindow } = await share();
  const place = (x: number) =>
    runtime.programWindows.set(7, { title: 'Notes', bounds: { x, y: 0, width: 300, height: 200 } });
  place(10);
  // The number in the middle of the source id is the key of the program window in the fake, 7.
  await page.ask(IpcScreenNames.setSelectedScreenSource, { selectedSourceId: 'window:7:0', selectedKind: 'window' });
  await page.ask(sketch.openSketchLayout);
  for (const x of [10, 40]) {
    place(x);
    vi.advanceTimersByTime(500);
    expect(sketchWindow.window?.bounds).toEqual({ x, y: 0, width: 300, height: 200 });
  }
  // When the shared window is no longer found, the drawing stays where it was last, at 40, and
  // does not jump or fail.
  runtime.programWindows.clear();
  vi.advanceTimersByTime(500);
  expect(sketchWindow.window?.bounds.x).toBe(40);
});

test('a remote drawing is put into the shared region and handed on with all that it holds', async () => {
  const { page, layerPage, shareRegion, sketchWindow } = await share();
  await shareRegion();
  await page.ask(drawing.activateCanvas);
  // activateCanvas returns before the drawing has opened, so its window has to be waited for.
  await vi.waitFor(() => expect(sketchWindow.isOpen).toBe(true));
  const from = { drawerId: 'anna', name: 'Anna', demoId: 'screen' };
  const stroke = { paths: [{ x: 0, y: 0 }], strokeWidth: 0.01, strokeColor: '#fff', drawMode: true };
  await page.ask(drawing.drawPaths, { ...from, paths: [stroke] });
  await page.ask(drawing.mouseMove, { ...from, x: 1, y: 1 });
  const { heard } = layerPage(sketchWindow.window);
  await vi.waitFor(() => expect(heard(sketch.onPaths)).toHaveLength(1));
  // The point 0, 0 becomes the region's corner. The stroke is 0.01 * 948 = 9.48 wide, rounded to
  // 9, and groupId is the drawer's id. The colour, the mode and the fields beside the paths arrive
  // unchanged.
  expect(heard(sketch.onPaths)).toEqual([
    [{ ...from, paths: [{ ...stroke, paths: [{ x: 486, y: 276 }], strokeWidth: 9, groupId: 'anna' }] }],
  ]);
  expect(heard(sketch.onMouseMove)).toEqual([[{ ...from, x: 1434, y: 804 }]]);
});

test('what somebody else writes on the shared picture, and where they draw, stays out of the log', async () => {
  // The spy records each line and still calls the real method.
  const lines = vi.spyOn(LogFile.prototype, 'append');
  const { page } = await share();
  // The word S3CRET and the coordinate 0.123 are marks that occur nowhere else, so the search at
  // the end finds any line that gives away a name, a text or a place.
  const from = { drawerId: 'anna', name: 'S3CRET', demoId: 'screen' };
  const data = { x: 0.123, y: 0.1, width: 0.1, height: 0.1, lines: ['S3CRET words'] };
  const paths = [{ paths: [{ x: 0.123, y: 0 }], strokeWidth: 0.01 }];
  await page.ask(drawing.drawPrimitive, { ...from, primitive: { type: 'textBox', data } });
  await page.ask(drawing.drawPaths, { ...from, paths });
  for (let count = 0; count < 5; count++) {
    await page.ask(drawing.drawTempPaths, { ...from, paths });
    await page.ask(drawing.mouseMove, { ...from, x: 0.123, y: 0.1 });
  }
  const drawn = lines.mock.calls.map(([line]) => line).filter((line) => line.includes('Remote drawing'));
  // Five temporary strokes and five mouse moves leave one line each, so constant movement does not
  // fill the log. The drawer's id may be logged.
  expect(drawn.map((line) => line.match(/"case":"(\w+)","drawerId":"anna"/)?.[1])).toEqual([
    'drawPrimitive',
    'drawPaths',
    'drawTempPaths',
    'mouseMove',
  ]);
  expect(drawn.join()).not.toMatch(/S3CRET|0\.123/);
});

test('a stroke that comes while the drawing still opens waits for it', async () => {
  const { page, layerPage, shareRegion, sketchWindow } = await share();
  await shareRegion();
  let finishLoading!: () => void;
  const loading = new Promise<void>((resolve) => (finishLoading = resolve));
  // Holds back the next load only. The region's frame must be open before this line, or it would
  // use up the pending promise in place of the drawing.
  vi.spyOn(FakeWindow.prototype, 'load').mockReturnValueOnce(loading);
  await page.ask(drawing.activateCanvas);
  await page.ask(drawing.drawPaths, { drawerId: 'anna', paths: [{ paths: [{ x: 0, y: 0 }], strokeWidth: 0.01 }] });
  await vi.waitFor(() => expect(sketchWindow.window).toBeDefined());
  const { heard } = layerPage(sketchWindow.window);
  // The window exists by now but its page has not loaded. A stroke sent at this point would find
  // nobody listening, so it has to wait until finishLoading is called.
  expect(heard(sketch.onPaths)).toEqual([]);
  finishLoading();
  await vi.waitFor(() => expect(heard(sketch.onPaths)).toHaveLength(1));
});

test('the frame of a region: kept on the display, maximised and back, closed by the application only', async () => {
  const { main, page, border, layerPage, shareRegion } = await share();
  await shareRegion();
  const window = border.window as FakeWindow;
  const frame = layerPage(window);
  // The right edge would lie at 1800 + 400 = 2200, so the frame is moved back to 1920 - 400 =
  // 1520. The page hears the region of the corrected place.
  window.setBounds({ x: 1800, y: 100, width: 400, height: 300 });
  expect(window.bounds.x).toBe(1520);
  expect(page.heard('app:onRegionChange').at(-1)).toEqual([border.rect]);

  await frame.ask(borderChannels.toggleMaximize);
  // A maximised frame shares all of its area, without the 6 pixels for its line, and keeps one
  // pixel from each edge of the display.
  expect(border.rect).toEqual({ left: 1 / 1920, top: 1 / 1080, width: 1918 / 1920, height: 1078 / 1080 });
  await frame.ask(borderChannels.toggleMaximize);
  expect(window.bounds).toEqual({ x: 1520, y: 100, width: 400, height: 300 });
  expect(page.heard('app:onRegionChange').at(-1)).toEqual([border.rect]);
  expect(frame.heard(borderChannels.windowMaximized)).toEqual([[true], [false]]);

  await frame.ask(borderChannels.setIgnoreMouseEvents, true);
  expect(window.isClickThrough).toBe(true);
  // A close from outside the application is refused, as the share would go on without its frame.
  window.close();
  expect(window.isClosed).toBe(false);

  await shareRegion();
  // To share a region again replaces the frame: the old window is closed, another is open, and the
  // setting that let the mouse through is back at false.
  expect([window.isClosed, border.isOpened, border.ignoreMouseEvents]).toEqual([true, true, false]);
  main.destroy();
  expect([border.isOpened, border.rect]).toEqual([false, null]);
});

type RunningShare = Awaited<ReturnType<typeof share>>;

test.each<[string, (share: RunningShare) => unknown]>([
  ['the page says so', ({ page }) => page.ask('app:closeScreenSharingPanel')],
  ['the page loads anew', ({ main }) => main.load('app://app.vortaxel.example/room/a')],
  ['the page’s process ends', ({ main }) => main.emit('pageGone')],
  ['a link is followed', ({ mainWindow }) => mainWindow.navigateByUrl('vortaxel://room/b')],
])('panel, frame and drawing end together when %s', async (_, end) => {
  const running = await share();
  const { runtime, main, mainWindow, page, shareRegion } = running;
  // The chat is opened before the share, so that the panel finds a further window to hide and the
  // end has one to show again.
  const chat = runtime.openWindow('app://app.vortaxel.example/chat/1');
  await shareRegion();
  await page.ask('app:openScreenSharingPanel');
  await page.ask(sketch.openSketchLayout);
  // The four are the main window, the chat, the frame and the drawing.
  expect([runtime.openWindows.length, main.floats, main.isResizable]).toEqual([4, true, false]);
  expect([chat.floats, chat.isHidden]).toEqual([true, true]);

  await end(running);
  // Only the two windows from before the share remain, and each has to be back in its former
  // state. A chat that stayed hidden could no longer be reached.
  expect(runtime.openWindows).toEqual([main, chat]);
  expect([chat.floats, chat.isHidden]).toEqual([false, false]);
  expect([main.floats, main.isResizable, mainWindow.isScreenSharingPanelOpened]).toEqual([false, true, false]);
});

test('where a window would hide the screen, nothing is laid over it, and both sides hear so', async () => {
  const { runtime, page, shareRegion } = await share({ hasTransparentWindows: false });
  const reason = 'errors.screenSharing.nothingOverScreen';
  await expect(shareRegion()).rejects.toThrow(reason);
  await expect(page.ask(sketch.openSketchLayout)).rejects.toThrow(reason);
  await expect(page.ask(drawing.activateCanvas)).rejects.toThrow(reason);
  const request = { name: 'Anna', drawerId: 'anna', hostId: 'me', demoId: 'screen' };
  await page.ask(drawing.request, request);
  // Here a refusal is told, unlike one by the person, so the drawer need not wait for an answer
  // that cannot come.
  expect(page.heard(drawing.requestCallback)).toEqual([
    [{ isAccepted: false, drawerId: 'anna', hostId: 'me', demoId: 'screen' }],
  ]);
  // The three calls above carry the reason in their own errors. Only the drawing request, which
  // was answered without a box, notifies the page, hence the single entry.
  expect(page.heard('app:sharingErrorNotification')).toEqual([[reason]]);
  expect([runtime.boxes.length, runtime.openWindows.length]).toEqual([0, 1]);

  // On a file the page draws by itself.
  await page.ask(drawing.request, { ...request, demoId: 'pdf', isForFile: true });
  expect(runtime.boxes).toHaveLength(1);
});
