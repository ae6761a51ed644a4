/*
 * Runs the host against a FakeRuntime that stands in for the system, and checks sharing, displays,
 * updates, time limits, process figures, downloads and the log. Most tests begin with startHost(),
 * which prepares the host and lets the test speak as the main window's page. Results are read from
 * what the fake has recorded: boxes, sent messages, counts of the updater and the log file. Each
 * test starts with fake timers, so waiting times pass only when a test advances them.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { IpcAppNames, IpcScreenNames } from '../bridge/channels.ts';
import { Container } from '../container.ts';
import { displayScaleFactor } from '../screen/DisplayService.ts';
import { downloadFile, fileNameOf } from '../web/downloadFile.ts';
import { LogFile } from './LoggerComponent.ts';
import { appMetrics } from './machine.ts';
import { remainingTime } from '../requests/remainingTime.ts';
import { FakeRuntime } from '../runtime/fakeRuntime.ts';
import type { ProcessReport, Sender } from '../runtime/runtime.ts';
import { readHostSettings } from '../settings.ts';
import { initializeI18n } from '../texts.ts';

const pageOrigin = 'app://app.vortaxel.example';
/**
 * The display id is empty unless given, which is how a source that does not name its display
 * looks.
 */
const screen = (id: string, displayId = '') => ({ id, displayId, name: 'Screen' });

// The void drops the return value, because Vitest treats a function returned from beforeEach as a
// cleanup. The fake timers replace Date as well, so Date.now() moves along with them.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** The ready host with its main window. `ask` asks as that window's page does. */
async function startHost(traits: Partial<FakeRuntime> = {}) {
  // The traits are set before the container is built, so that its parts see the wanted platform
  // and launch arguments from the start.
  const runtime = Object.assign(new FakeRuntime(), traits);
  const container = new Container(runtime, readHostSettings({ resourcesFolder: '/nowhere', isPackaged: true }));
  const { AutoUpdaterComponent, DisplayService, IpcMainService, WindowComponent } = container;
  const { mainWindow } = WindowComponent;
  await initializeI18n('en-GB');
  // Has to come before openWindows[0] is read below, which is then the main window.
  await mainWindow.createMainWindow();
  IpcMainService.initIpcHandlers();
  IpcMainService.initDisplayMediaRequestHandler();
  AutoUpdaterComponent.initAutoUpdates();
  DisplayService.start();
  const window = runtime.openWindows[0]!;
  // A sender as the main window's own page has it: top frame, right origin, right window. Tests
  // change one of these to play a stranger.
  const page: Sender = { window, isTopFrame: true, origin: pageOrigin };
  const ask = (channel: string, ...values: unknown[]) => runtime.request(page, channel, ...values);
  const log = () => readFileSync(join(runtime.userDataFolder, 'logs/main.log'), 'utf8');
  // Gives only the first value of each message on the channel, in the order of sending; an empty
  // list means that nothing was sent.
  const heard = (channel: string) => window.sent.filter(([name]) => name === channel).map(([, value]) => value);
  return { runtime, mainWindow, window, page, ask, heard, log, displays: DisplayService, host: IpcMainService };
}

test('the picked screen goes to the page on which it was picked, to no other window or frame', async () => {
  const { runtime, page, ask, heard } = await startHost();
  runtime.sources = [screen('screen:1:0'), screen('window:5:0')];
  await ask(IpcScreenNames.setSelectedScreenSource, { selectedSourceId: 'screen:1:0', selectedKind: 'screen' });

  const video = { id: 'screen:1:0', name: 'Screen' };
  // The same pick can be captured more than once: the call below finds it again, with other audio.
  expect(await runtime.capture(page)).toEqual({ video, audio: 'loopbackWithMute', enableLocalEcho: true });
  expect(await runtime.capture(page, true)).toMatchObject({ audio: 'loopback' });

  // Each sender differs from the right page in one point only: the frame, the origin, another
  // window, or no window at all.
  for (const other of [
    { ...page, isTopFrame: false },
    { ...page, origin: 'https://elsewhere.example' },
    { ...page, window: runtime.openWindow(`${pageOrigin}/chat/1`) },
    { ...page, window: undefined },
  ]) {
    expect(await runtime.capture(other)).toBeUndefined();
  }
  // Refusing the strangers must not show an error on the page that made the pick.
  expect(heard(IpcAppNames.sharingErrorNotification)).toEqual([]);
});

// The last value of each row tells whether page and chat are hidden. Of these cases only a whole
// screen on macOS without --no-hide does so, because a shared window does not contain them.
test.each([
  ['darwin', 'screen:1:0', [], true],
  ['darwin', 'window:5:0', [], false],
  ['darwin', 'screen:1:0', ['--no-hide'], false],
  // There the panel hides itself, and not every shell can.
  ['linux', 'screen:1:0', [], false],
] as const)('%s: a picture of %s %j leaves out page and chat: %s', async (platform, id, launchArguments, isHidden) => {
  // The table is declared as const, so its argument lists are read-only and have to be copied into
  // an ordinary array.
  const { runtime, window, page, ask } = await startHost({ platform, launchArguments: [...launchArguments] });
  const shown = [window, runtime.openWindow(`${pageOrigin}/chat/1`)];
  runtime.sources = [screen(id)];
  await ask(IpcScreenNames.setSelectedScreenSource, { selectedSourceId: id, selectedKind: 'screen' });
  await runtime.capture(page);
  expect(shown.map((each) => each.isHidden)).toEqual([isHidden, isHidden]);
  // Closing the panel has to bring both windows back into the picture, whichever row ran.
  await ask(IpcAppNames.closeScreenSharingPanel);
  expect(shown.map((each) => each.isHidden)).toEqual([false, false]);
});

test('a region whose frame can’t open is not shared as the whole screen', async () => {
  const { runtime, page, ask } = await startHost();
  runtime.sources = [screen('screen:1:0')];
  const region = { selectedSourceId: 'screen:1:0', selectedKind: 'region' };
  // Replaced only after startHost(), which needs the real method for the main window. From here on
  // the frame can't be made.
  runtime.createWindow = () => Promise.reject(new Error('No window'));
  await expect(ask(IpcScreenNames.setSelectedScreenSource, region)).rejects.toThrow('No window');
  // The failed pick must leave nothing behind; otherwise this capture would hand out the whole
  // screen.
  expect(await runtime.capture(page)).toBeUndefined();
});

test('screens carry the label of their display', async () => {
  const { runtime, ask } = await startHost();
  runtime.otherDisplays = [{ ...runtime.display, id: 2, label: 'Left' }];
  // The label is found by the display id and not by the source's own id: the window has a 2 in its
  // id but names no display, so it keeps its plain name.
  runtime.sources = [screen('screen:1:0', '1'), screen('screen:2:0', '2'), screen('window:2:0')];
  const wanted = { types: ['screen', 'window'], thumbnailSize: { width: 1, height: 1 } };
  expect(await ask(IpcScreenNames.getScreenSources, wanted)).toMatchObject([
    { name: 'Screen' },
    { name: 'Screen (Left)' },
    { name: 'Screen' },
  ]);
});

test('the display of a source: found once, looked up again when displays change, else the primary one', async () => {
  const { runtime, displays, log } = await startHost();
  const left = { ...runtime.display, id: 2 };
  runtime.otherDisplays = [left, { ...left, id: 3 }];
  runtime.sources = [screen('screen:20:0', '2'), screen('screen:3:0'), screen('screen:4:0')];
  // The first lookup has not run yet, so even a known screen gets the primary display, whose id is
  // 1.
  expect(displays.getSourceDisplay('screen:20:0').id).toBe(1);
  await vi.advanceTimersByTimeAsync(500);

  const sources = [undefined, 'window:2:0', 'screen:4:0', 'screen:99:0', 'screen:3:0', 'screen:20:0'];
  // screen:20:0 names display 2 and gets it. screen:3:0 names none but carries the id of display
  // 3. screen:4:0 fits no display, screen:99:0 is not listed, and the window and undefined are no
  // screens, so all four get the primary one.
  expect(sources.map((id) => displays.getSourceDisplay(id).id)).toEqual([1, 1, 1, 1, 3, 2]);

  const wider = { ...left, bounds: { ...left.bounds, width: 2560 } };
  runtime.otherDisplays = [wider];
  // Makes the lookup take 100 ms, so that the test can look at the time between its start and its
  // end.
  runtime.captureSources = async () => {
    await new Promise((resolve) => setTimeout(resolve, 100));
    return runtime.sources;
  };
  runtime.emit('displaysChanged', 'display-added');
  await vi.advanceTimersByTimeAsync(499);
  // Comes 1 ms before the wait for the first change is over and starts the wait of 500 ms anew.
  runtime.emit('displaysChanged', 'display-removed');
  await vi.advanceTimersByTimeAsync(500);
  // The lookup has only just begun; until it ends the earlier answer stays in use.
  expect(displays.getSourceDisplay('screen:20:0')).toBe(left);
  await vi.advanceTimersByTimeAsync(100);
  expect(displays.getSourceDisplay('screen:20:0')).toBe(wider);
  // Two changes led to one lookup, logged with the reason of the last; display-added does not
  // appear.
  expect(log().match(/"reason":"[^"]+"/g)).toEqual(['"reason":"app-ready"', '"reason":"display-removed"']);
  const dense = { ...left, scaleFactor: 2 };
  // A display with scale factor 2 counts as 1 on macOS and keeps its 2 on Windows.
  expect([displayScaleFactor(dense, 'darwin'), displayScaleFactor(dense, 'win32')]).toEqual([1, 2]);
});

test.each([
  // The system installs it by itself there, without starting the application again.
  ['darwin', 0],
  ['linux', 1],
  ['win32', 0],
] as const)('%s: closing the window installs an update that was put off %d times', async (platform, installs) => {
  const { runtime, window, mainWindow } = await startHost({ platform });
  // Whoever types when a question comes may answer it so, and stays in the call.
  Object.defineProperty(runtime, 'pressedButton', { get: () => runtime.boxes.at(-1)!.defaultButton });
  await window.load(`${pageOrigin}/room/abc`);
  runtime.updater.emit('downloaded');
  // Advancing by 0 ms lets the pending promises run, so the first question is answered and put off
  // before the second download is reported.
  await vi.advanceTimersByTimeAsync(0);
  runtime.updater.emit('downloaded');
  expect(runtime.boxes).toHaveLength(1);
  // Links work again once the question is answered.
  expect(await mainWindow.navigateByUrl('vortaxel://room/def')).toBe(true);

  // An hour would hold two checks of the half-hourly timer; putting the update off has stopped it,
  // so the count stays 0.
  await vi.advanceTimersByTimeAsync(60 * 60_000);
  expect(runtime.updater.checks).toBe(0);
  window.close();
  expect(runtime.updater.installs).toBe(installs);
  // The second box on Windows is the question about leaving, which stays on there. On the other
  // systems putting the update off has switched it off.
  expect(runtime.boxes).toHaveLength(platform === 'win32' ? 2 : 1);
});

test('an update that the service demands is installed unasked, and no link interrupts it', async () => {
  const { runtime, ask, mainWindow, heard } = await startHost();
  // Exactly one interval passes, so the timer has made one check of its own before the page asks
  // for another.
  await vi.advanceTimersByTimeAsync(30 * 60_000);
  expect(runtime.updater.checks).toBe(1);

  await ask(IpcAppNames.checkForUpdates, { shouldAskToUpdate: false });
  runtime.updater.emit('available', {});
  runtime.updater.emit('progress', { percent: 12.5 });
  // Refused from the moment the update is available, before the download is complete.
  expect(await mainWindow.navigateByUrl('vortaxel://room/def')).toBe(false);
  runtime.updater.emit('downloaded');
  expect([runtime.updater.installs, runtime.boxes.length]).toEqual([1, 0]);
  expect(heard(IpcAppNames.updateDownloadProgress)).toEqual([12.5]);
});

test('the time-limit box: its answer counts for a moderator only, and not after a newer box or a link', async () => {
  const { runtime, window, ask, heard } = await startHost();
  const warning = timeLimit(60);
  await ask(IpcAppNames.timeLimitWarning, warning);
  await ask(IpcAppNames.timeLimitWarning, { ...warning, isModerator: false });
  // Both boxes are answered with a button, but only the moderator's answer sends the space's id to
  // the page.
  expect(heard(IpcAppNames.timeLimitWarningPaymentRequest)).toEqual(['7']);
  // The boxes show the keys of the texts here. Someone who is no moderator gets only a button to
  // confirm.
  expect(runtime.boxes.map(({ buttons }) => buttons)).toEqual([
    ['common.warnings.callTimeRestrictionPlansButton'],
    ['common.ok'],
  ]);

  // With no button pressed a box stays open until its signal ends it, so two warnings can meet.
  runtime.pressedButton = undefined;
  const older = ask(IpcAppNames.timeLimitWarning, warning);
  const newer = ask(IpcAppNames.timeLimitWarning, warning);
  await older;
  // The first two boxes were answered, the third gave way to the fourth, and the fourth is still
  // open, so its signal has no reason yet.
  expect(runtime.boxes.map(({ signal }) => signal?.reason)).toEqual(['closed', 'closed', 'new warning', undefined]);
  window.emit('linkPointed');
  await newer;
  expect(runtime.boxes[3]!.signal!.reason).toBe('parent closed');
  // Still the one request from the start: boxes that were ended from outside count as no answer.
  expect(heard(IpcAppNames.timeLimitWarningPaymentRequest)).toEqual(['7']);
  // The box must take its listener off the window again, or one more would stay behind with each
  // warning.
  expect(window.listenerCount('linkPointed')).toBe(0);
});

test('a time-limit box goes with the sharing panel or with the last second, and none opens after it', async () => {
  const { runtime, ask, heard } = await startHost({ pressedButton: undefined });
  const first = ask(IpcAppNames.timeLimitWarning, timeLimit(60));
  // Ends the open box, and only then can the first request, which waits for it, be completed.
  await ask(IpcAppNames.closeScreenSharingPanel);
  await first;
  const second = ask(IpcAppNames.timeLimitWarning, timeLimit(60));
  // Moves the fake clock to the end of the call, 60 seconds after the warning.
  vi.advanceTimersByTime(60_000);
  await second;
  // No time is left, so no box opens and the list below has only two entries.
  await ask(IpcAppNames.timeLimitWarning, timeLimit(0));
  expect(runtime.boxes.map(({ signal }) => signal?.reason)).toEqual(['panel closed', 'time is over']);
  expect(heard(IpcAppNames.timeLimitWarningPaymentRequest)).toEqual([]);
});

/**
 * The end of the call is counted from the fake clock at the moment of the call, so advancing the
 * timers by the same number of seconds reaches it exactly.
 */
const timeLimit = (secondsLeft: number) => ({
  kickOutTimeSec: 3000,
  callEndTime: new Date(Date.now() + secondsLeft * 1000),
  spaceId: '7',
  isModerator: true,
  freePlanName: '',
});

// 90 seconds are 1.5 minutes and shown as 2. 89.98 seconds would be 1.4997 minutes and round to 1,
// so they have to count as 90. Below 60 the seconds are shown; 26 hours round to 1 day and 45 days
// to 2 months.
test.each([
  [90, 'en-GB', '2 minutes'],
  [89.98, 'en-GB', '2 minutes'],
  [59, 'en-GB', '59 seconds'],
  [60, 'en-GB', '1 minute'],
  [90, 'ru', '2 минуты'],
  [300, 'ru', '5 минут'],
  [26 * 3600, 'de', '1 day'],
  [45 * 24 * 3600, 'en', '2 months'],
])('%d seconds in %s: %s', (seconds, language, shown) => {
  expect(remainingTime(new Date(Date.now() + seconds * 1000), language)).toBe(shown);
});

test('the processes of the application, with a running time that starts anew each day', async () => {
  const runtime = new FakeRuntime();
  // Created 25 hours ago, which leaves 01:00:00 once the full day is dropped. The fake clock
  // stands still, so the result is exact.
  const report: ProcessReport = {
    type: 'Tab',
    cpu: { percentCPUUsage: 1.23456, idleWakeupsPerSecond: 3 },
    memory: { workingSetSize: 10_240, peakWorkingSetSize: 20_000, privateBytes: 0 },
    creationTime: Date.now() - 25 * 3600 * 1000,
  };
  runtime.machine.processes = async () => [report, { ...report, name: 'Audio', serviceName: 'audio' }];
  const { processes, ...sums } = await appMetrics(runtime);
  // The sum is taken from the unrounded values: 2 * 1.23456 = 2.46912, shown as 2.47. The memory
  // is 2 * 10,240 / 1024 = 20.
  expect(sums).toMatchObject({ totalCPU: 2.47, totalMemoryMb: 20, processesCount: 2 });
  // A missing name becomes empty text. The peak of 20,000 / 1024 = 19.53 is rounded to 20, and the
  // processor share to three places.
  expect(processes[0]).toEqual({
    type: 'Tab',
    name: '',
    serviceName: '',
    cpuUsage: 1.235,
    workingSetSetSize: 10,
    peakWorkingSetSize: 20,
    idleWakeupsPerSecond: 3,
    runTime: '01:00:00',
  });
});

test('a download that breaks off leaves the older file as it was', async () => {
  // Turned back before the download starts, so that the stream and the file are not held up by a
  // clock that stands still.
  vi.useRealTimers();
  const runtime = new FakeRuntime();
  const path = join(runtime.userDataFolder, 'saved', 'a.mp4');
  mkdirSync(join(path, '..'));
  writeFileSync(path, 'older');
  // The person picks the file that exists already, so a finished download would replace it.
  runtime.showSaveBox = async () => path;
  const body = new ReadableStream({
    start(controller) {
      controller.enqueue(new TextEncoder().encode('half'));
      controller.error(new Error('The connection was lost'));
    },
  });
  runtime.session.fetch = async () => new Response(body);
  const download = downloadFile(runtime, runtime.openWindow(''), 'https://files.example/a.mp4', () => {});
  // The stream's own error has to reach the caller, not a general one.
  await expect(download).rejects.toThrow('The connection was lost');
  expect(readFileSync(path, 'utf8')).toBe('older');
});

// The header's name wins over the path, and its filename* over filename. Without a header the last
// part of the path is decoded and used without the query. Slashes become underscores and leading
// dots go, so ../../.bashrc can't leave the folder. An empty path gives "download", and a name
// without an ending gets one from the content type.
test.each([
  ['/records/7/talk%20one.mp4?token=a', null, 'talk one.mp4'],
  ['/x', 'attachment; filename="a; b.csv"', 'a; b.csv'],
  ['/x', `attachment; filename="old.csv"; filename*=UTF-8''%D0%B0.csv`, 'а.csv'],
  ['/x', `attachment; filename="../../.bashrc"`, '_.._.bashrc'],
  ['/', null, 'download'],
  ['/records/4f2a', null, '4f2a.mp4', 'video/mp4; codecs=avc1'],
])('%s with %s is saved as %s', (path, disposition, name, contentType = 'application/octet-stream') => {
  // With null as disposition the header is left out entirely, not sent empty.
  const headers = new Headers({
    'content-type': contentType,
    ...(disposition && { 'content-disposition': disposition }),
  });
  expect(fileNameOf(`https://files.example${path}`, headers)).toBe(name);
});

test('the log keeps to its size while it is written, with one older file beside it', () => {
  const path = join(new FakeRuntime().userDataFolder, 'main.log');
  const log = new LogFile(path);
  // Each line has 3 MiB and the limit is 5. After a and b the file holds 6, so c starts a new one;
  // after c and d it is over again, and the next line starts the third.
  for (const name of ['a', 'b', 'c', 'd']) log.append(name.repeat(3 * 1024 * 1024));
  log.append('last');
  // The older file now begins with c, which shows that the one with a and b was replaced and not
  // kept as a third.
  expect([readFileSync(`${path}.old`, 'utf8')[0], readFileSync(path, 'utf8')]).toEqual(['c', 'last']);
});
