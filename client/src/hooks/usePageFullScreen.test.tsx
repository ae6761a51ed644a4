// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { usePageFullScreen } from './usePageFullScreen.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
/**
 * Hoisted along with the mock below, whose factory runs before the ordinary constants of this
 * module exist.
 */
const system = vi.hoisted(() => ({ isMacOS: false }));
vi.mock('#shared/clientInfo.ts', async (load) => ({
  ...(await load<object>()),
  // A getter, so that each row can change the answer. A plain value would be fixed when the module
  // is first loaded.
  get isMacOS() {
    return system.isMacOS;
  },
}));
// Tells React that `act` is in use here; without it React warns about updates outside of a test
// environment.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

// The last member of a row is how many times the hook must leave the full screen.
test.each([
  ['a phone', { isPhone: true, isApp: false, isMacOS: false }, 1],
  ['the application, whose window has no frame meanwhile', { isPhone: false, isApp: true, isMacOS: false }, 1],
  ['the application on a Mac', { isPhone: false, isApp: true, isMacOS: true }, 0],
  ['a browser', { isPhone: false, isApp: false, isMacOS: false }, 0],
])('whoever leaves a call that fills the screen of %s', (_, { isPhone, isApp, isMacOS }, exits) => {
  vi.spyOn(deviceDetector, 'isMobileDevice', 'get').mockReturnValue(isPhone);
  // The hook only asks whether the object is there, so an empty one is enough for the application.
  vi.stubGlobal('desktopApi', isApp ? {} : undefined);
  system.isMacOS = isMacOS;
  const exitPageFullscreen = vi.fn();
  const uiStore = {
    isPageFullScreen: true,
    exitPageFullscreen,
    // The hook calls these two on mounting and unmounting, so they must exist, though nothing here
    // depends on them.
    addPageFullScreenChangeEventListener() {},
    removePageFullScreenChangeEventListener() {},
  };
  const Call = () => {
    usePageFullScreen();
    return null;
  };
  const page = createRoot(document.createElement('div'));
  act(() =>
    page.render(
      <StoresContext value={{ uiStore } as never}>
        <Call />
      </StoresContext>,
    ),
  );
  // The exit happens in the cleanup of the hook's effect. `act` makes sure that it has run before
  // the count is checked.
  act(() => page.unmount());
  expect(exitPageFullscreen).toHaveBeenCalledTimes(exits);
});
