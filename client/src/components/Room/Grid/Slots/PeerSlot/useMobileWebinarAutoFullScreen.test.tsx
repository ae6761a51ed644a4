// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import { TestGrid } from '#modules/Grid/testGrid.fixture.ts';
import { SlotViewType } from '#modules/Grid/slotViews.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { TrackLabel } from '#shared/media.ts';
import { RoomType } from '#shared/rooms.ts';
import { useHybridPagination } from '../../pagination/useHybridPagination.ts';
import { useMobileWebinarAutoFullScreen } from './useMobileWebinarAutoFullScreen.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React expects this flag wherever act() is used and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
// On anything but a mobile device the hook returns before it does anything.
vi.spyOn(deviceDetector, 'isMobileDevice', 'get').mockReturnValue(true);
const lock = vi.fn(async () => {});
// The type stays portrait even after a lock, so the hook finds a screen to turn in each test.
vi.stubGlobal('screen', { orientation: { type: 'portrait-primary', lock } });
// Made a plain property so that the stub below can set it. It is not reset between tests, and the
// final lock to 'any' needs it set.
Object.assign(document, { fullscreenElement: null });
document.documentElement.requestFullscreen = async () => {
  Object.assign(document, { fullscreenElement: document.documentElement });
};

let root: Root;
let call: TestGrid;
// The component goes before the grid it reads. mockClear forgets the calls of lock but keeps what
// it does.
afterEach(() => {
  act(() => root.unmount());
  call.dispose();
  lock.mockClear();
});

/** A webinar with one speaker on a phone whose demonstrations have a page of their own. */
async function join({ isWebinarGuest = true, arrange = () => {} } = {}) {
  // The grid is arranged before the first render, so the hook's effect finds these tiles already
  // there.
  call = new TestGrid(RoomType.Webinar);
  call.join('host');
  arrange();
  const stores = {
    participantStore: { isWebinarGuest },
    roomStore: { isPeersAndParticipantsLoaded: true, isWebinar: true, grid: call.grid },
    uiStore: { isAutoFullScreenOnJoinHappened: false, setIsAutoFullScreenOnJoinHappened() {} },
  };
  const Tile = () => {
    useMobileWebinarAutoFullScreen();
    useHybridPagination(true);
    return null;
  };
  // The asynchronous act also lets the promises of the hook run on, up to the point where it waits
  // for a demonstration.
  root = createRoot(document.createElement('div'));
  await act(async () =>
    root.render(
      <StoresContext value={stores as never}>
        <Tile />
      </StoresContext>,
    ),
  );
  return call.slots;
}

// The new screen tile ends the wait in the hook, which closes the full screen, turns to the big
// tiles and then locks to 'any'.
test('the speaker fills the screen of a viewer until slides come, and then the page may turn', async () => {
  const { fullScreen, pagination } = await join();
  expect([fullScreen.slot, lock.mock.calls]).toEqual([call.slotOf('host'), [['landscape-primary']]]);

  await act(async () => call.publish('host', TrackLabel.ScreenVideo));
  expect(fullScreen.slot).toBe(null);
  expect(pagination.page.allSlots).toEqual([call.slotOf('host', TrackLabel.ScreenVideo)]);
  expect(lock).toHaveBeenLastCalledWith('any');
});

// Another speaker is no demonstration, so the wait goes on and the lock to landscape remains the
// last one.
test('the first speaker stays when a second one comes', async () => {
  const { fullScreen } = await join();
  await act(async () => call.join('expert'));
  expect([fullScreen.slot, lock.mock.lastCall]).toEqual([call.slotOf('host'), ['landscape-primary']]);
});

// For a speaker's tile no demonstration counts as known, so one that runs already ends the wait at
// once: the tile is opened and closed again.
test('a speaker in the first main window gives way to slides that run already', async () => {
  const { fullScreen, pagination } = await join({
    arrange: () => {
      call.move('host', SlotViewType.Big);
      call.join('expert');
      call.publish('expert', TrackLabel.ScreenVideo);
    },
  });
  expect(pagination.page.bigSlots[0]).toBe(call.slotOf('host'));
  expect(fullScreen.slot).toBe(null);
});

// Closing by hand ends the wait for good. The tile opened afterwards is not watched, so slides
// leave it alone.
test('a tile that the viewer has opened again stays when slides come', async () => {
  const { fullScreen } = await join();
  await act(async () => fullScreen.close());
  expect(lock).toHaveBeenLastCalledWith('any');
  fullScreen.open(call.slotOf('host').slotId);
  await act(async () => call.publish('host', TrackLabel.ScreenVideo));
  expect(fullScreen.slot).toBe(call.slotOf('host'));
});

test('who leads a webinar from a phone sees everybody', async () => {
  const { fullScreen } = await join({ isWebinarGuest: false });
  expect([fullScreen.isOpen, lock.mock.calls]).toEqual([false, []]);
});
