// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import type { CaptureSource } from '#bridge/types.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { ScreensharingDialog } from './ScreensharingDialog.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React warns about updates wrapped in act unless this flag is set.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

/**
 * Does nothing until open() has made a root, so the cleanup also works for a test that fails
 * before that.
 */
let close = () => {};
afterEach(() => close());

/** The dialog with a list of screens, while that of the windows never comes. */
async function open() {
  const screen: CaptureSource = { id: 'screen:1:0', name: 'Screen 1', thumbnailUrl: '' };
  // A request for windows gets a promise that never settles, which holds the dialog in the moment
  // between two lists.
  const getScreenSources = ({ types }: { types: string[] }) =>
    types.includes('screen') ? Promise.resolve([screen]) : new Promise(() => {});
  vi.stubGlobal('desktopApi', { getScreenSources });
  const screenTrackSharing = { isBusy: false, cancel: vi.fn() };
  // Observable, unlike the other stores here, because the dialog must notice when the id changes.
  const roomStore = observable({ id: 'room' });
  const uiStore = { setIsDesktopAppScreensharingDialogOpen: vi.fn() };
  document.body.innerHTML = '<div id="root"></div>';
  const root = createRoot(document.createElement('div'));
  close = () => act(() => root.unmount());
  // The awaited act lets the list of screens arrive and render before the test goes on.
  await act(async () =>
    root.render(
      <StoresContext value={{ participantStore: { screenTrackSharing }, roomStore, uiStore } as never}>
        <ScreensharingDialog onScreensharingStart={() => {}} />
      </StoresContext>,
    ),
  );
  return { cancel: screenTrackSharing.cancel, roomStore, closeDialog: uiStore.setIsDesktopAppScreensharingDialogOpen };
}

/**
 * Compares the whole text of a button and gives undefined when none has it, which the tests use to
 * show that a source is gone.
 */
const button = (text: string) => [...document.querySelectorAll('button')].find((each) => each.textContent === text);

test('while the list of windows is coming no screen can be chosen in its place', async () => {
  await open();
  expect(button('Screen 1')).toBeDefined();
  act(() => button('Windows')!.click());
  expect(button('Screen 1')).toBeUndefined();
});

// The change of room closes the dialog once and cancels nothing: 1 and 0. The store's setter is a
// mock, so the dialog stays on the page, and Cancel then closes and cancels: 2 and 1.
test('a start is taken back by the person, not by a change of room', async () => {
  const { cancel, roomStore, closeDialog } = await open();
  runInAction(() => (roomStore.id = 'next'));
  expect([closeDialog.mock.calls.length, cancel.mock.calls.length]).toEqual([1, 0]);
  act(() => button('Cancel')!.click());
  expect([closeDialog.mock.calls.length, cancel.mock.calls.length]).toEqual([2, 1]);
});
