// @vitest-environment happy-dom
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { WindowState } from './WindowState.ts';

// Vitest hoists this above the imports, so WindowState already loads with it. Without Windows or
// macOS, doesWindowFillScreen returns false whatever the sizes are.
vi.mock('#shared/clientInfo.ts', async (original) => ({ ...(await original<object>()), isWindows: true }));

let state: WindowState;

beforeEach(() => {
  // The debounced handlers wait 650 and 250 ms; fake timers let the tests step to the exact
  // moment.
  vi.useFakeTimers();
  vi.spyOn(logger, 'error').mockImplementation(() => {});
  state = new WindowState();
});

afterEach(() => {
  // The document and window are shared by all tests, so a state left listening would react to
  // later events. This also cancels a pending resize, and does nothing where no listener was
  // added.
  state.removePageFullScreenChangeEventListener();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** A browser whose document goes full screen, or refuses to. */
function openInBrowser() {
  let element: Element | null = null;
  const change = (next: Element | null) => {
    // The element changes before the event goes out, because the handler reads
    // document.fullscreenElement when it is called.
    element = next;
    document.dispatchEvent(new Event('fullscreenchange'));
  };
  const request = vi.fn(async () => change(document.documentElement));
  // Configurable, so that the next test can define the property again with its own element.
  Object.defineProperty(document, 'fullscreenElement', { get: () => element, configurable: true });
  document.documentElement.requestFullscreen = request;
  document.exitFullscreen = async () => change(null);
  state.addPageFullScreenChangeEventListener();
  return { request, pressEscape: () => change(null) };
}

test('in a browser the page knows when it fills the screen, whoever changed it', async () => {
  const { request, pressEscape } = openInBrowser();
  await state.togglePageFullScreen();
  expect(state.isPageFullScreen).toBe(true);
  await state.togglePageFullScreen();
  expect(state.isPageFullScreen).toBe(false);

  await state.togglePageFullScreen();
  pressEscape();
  expect(state.isPageFullScreen).toBe(false);

  // The refusal means that no event is sent, so the flag stays false. The lock must be released
  // all the same, or every later request would be dropped.
  request.mockRejectedValueOnce(new TypeError('Permissions check failed'));
  await state.togglePageFullScreen();
  expect([state.isPageFullScreen, state.isEnableFullScreenLock]).toEqual([false, false]);
  expect(logger.error).toHaveBeenCalledTimes(1);
});

test('full screen that ended while no room was open is noticed with the next one', async () => {
  const { pressEscape } = openInBrowser();
  await state.togglePageFullScreen();
  state.removePageFullScreenChangeEventListener();
  // Nobody listens now, so the flag is still true after this. Adding the listener again reads the
  // document at once and corrects it.
  pressEscape();
  state.addPageFullScreenChangeEventListener();
  expect(state.isPageFullScreen).toBe(false);
});

test('in the desktop window the flag follows the host, and a refusal changes nothing', async () => {
  const host = { enterFullScreenMode: vi.fn(async () => {}), exitFullScreenMode: vi.fn(async () => {}) };
  vi.stubGlobal('desktopApi', host);

  // The first call takes the lock before it awaits anything, so the second returns without
  // reaching the host.
  await Promise.all([state.togglePageFullScreen(), state.togglePageFullScreen()]);
  expect(host.enterFullScreenMode).toHaveBeenCalledTimes(1);
  expect(state.isPageFullScreen).toBe(true);

  // The flag is written only after the host has agreed, so a refused exit leaves it true.
  host.exitFullScreenMode.mockRejectedValueOnce(new Error('refused'));
  await state.exitPageFullscreen();
  expect(state.isPageFullScreen).toBe(true);

  // The window's own control: the application's root writes what the host reports.
  runInAction(() => (state.isPageFullScreen = false));
  host.enterFullScreenMode.mockRejectedValueOnce(new Error('refused'));
  await state.togglePageFullScreen();
  expect(state.isPageFullScreen).toBe(false);
  await state.togglePageFullScreen();
  // Three requests in all: the first entry, the refused one and this one.
  expect([host.enterFullScreenMode.mock.calls.length, state.isPageFullScreen]).toEqual([3, true]);
});

function resize(width: number, height: number) {
  Object.assign(window, { innerWidth: width, innerHeight: height });
  dispatchEvent(new Event('resize'));
  // Exactly the debounce delay of handleResize, so its result is there when this returns.
  vi.advanceTimersByTime(650);
}

test("full screen by the browser's own control is told apart from the page's", async () => {
  openInBrowser();
  Object.assign(window, { outerWidth: 1920, outerHeight: 1080 });
  vi.stubGlobal('screen', { width: 1920, height: 1080 });

  resize(1920, 1080);
  expect(state.isSystemFullscreen).toBe(true);
  // The inner height of 980 is below the outer 1080, so the window has a frame again.
  resize(1920, 980);
  expect(state.isSystemFullscreen).toBe(false);
  await state.togglePageFullScreen();
  // The sizes are those of the first case, but now the document has a full-screen element, which
  // rules out the browser's own control.
  resize(1920, 1080);
  expect(state.isSystemFullscreen).toBe(false);
});

test('the controls over a full-screen tile follow the last of several calls', () => {
  // Each call restarts the 250 ms, so the values in between are not written and only the final
  // false arrives.
  for (const isVisible of [true, false, true, false]) state.setIsRoomFullScreenControlsVisible(isVisible);
  vi.advanceTimersByTime(249);
  expect(state.isRoomFullScreenControlsVisible).toBe(true);
  vi.advanceTimersByTime(1);
  expect(state.isRoomFullScreenControlsVisible).toBe(false);
});
