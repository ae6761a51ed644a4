// @vitest-environment happy-dom
import { setTimeout } from 'node:timers/promises';
import { observable, runInAction } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { ScreenWakeLock } from './ScreenWakeLock.ts';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

// The last number counts all requests, including the one made on joining, which comes without a
// press and is refused in each case.
test.each([
  ['in Safari, which wants a press before it, at the next one', true, false, 2],
  ['where it is always refused, only once more', false, false, 2],
  ['but not after the call', true, true, 1],
])('a refused lock is asked for again: %s', async (_, isGiven, isCallOver, expected) => {
  vi.spyOn(logger, 'warn').mockReturnValue(undefined);
  // Read at the moment of each request, so the test decides by this flag whether a press counts.
  const userActivation = { isActive: false };
  const request = vi.fn(async () => {
    if (!isGiven || !userActivation.isActive) throw new DOMException('Permission was denied', 'NotAllowedError');
    return Object.assign(new EventTarget(), { release: async () => {} });
  });
  // The tab's lock is refused as well; that must neither escape as an unhandled rejection nor
  // disturb the screen lock.
  const locks = { request: () => Promise.reject(new DOMException('Storage is blocked', 'SecurityError')) };
  vi.stubGlobal('navigator', { wakeLock: { request }, userActivation, locks });
  const room = observable({ isRoomJoined: false, waitingRoom: { isUndecided: false } });
  const screenLock = new ScreenWakeLock(room);
  runInAction(() => (room.isRoomJoined = true));
  // Lets the refusal arrive first, since only then does the lock start to listen for presses.
  await setTimeout();
  if (isCallOver) runInAction(() => (room.isRoomJoined = false));

  const press = (type: string) => {
    document.body.dispatchEvent(new Event(type, { bubbles: true }));
    // The answer comes later.
    return setTimeout();
  };
  // The end of a swipe.
  await press('touchend');
  // The touchend before this did not count and asked for nothing. Now the first press makes
  // request two; the clicks after it must add none, whether that request was given or refused.
  userActivation.isActive = true;
  for (const type of ['touchend', 'click', 'click']) await press(type);
  expect(request).toHaveBeenCalledTimes(expected);
  screenLock.dispose();
});

test('the screen and the tab stay on while somebody waits to be let in, and in the call', async () => {
  let held = 0;
  const request = async () => {
    held += 1;
    return Object.assign(new EventTarget(), { release: async () => void (held -= 1) });
  };
  let lockedTabs = 0;
  // Like the browser's own, this lock lasts until the promise of the callback settles, so
  // lockedTabs falls only when the need ends.
  const lockTab = async (_name: string, _options: object, hold: () => Promise<void>) => {
    lockedTabs += 1;
    await hold();
    lockedTabs -= 1;
  };
  vi.stubGlobal('navigator', { wakeLock: { request }, locks: { request: lockTab } });
  const room = observable({ isRoomJoined: false, waitingRoom: { isUndecided: false } });
  const screenLock = new ScreenWakeLock(room);
  const heldWhen = async (isUndecided: boolean, isRoomJoined: boolean) => {
    // Both flags change in one action. Going from waiting to the call, the need stays true
    // throughout, and neither lock is let go in between.
    runInAction(() => Object.assign(room, { isRoomJoined, waitingRoom: { isUndecided } }));
    await setTimeout();
    return [held, lockedTabs];
  };
  // The steps run in order, each from the state the last one left. The third shows that both locks
  // can be taken again after a release.
  expect([
    await heldWhen(true, false),
    await heldWhen(false, false),
    await heldWhen(true, false),
    await heldWhen(false, true),
    await heldWhen(false, false),
  ]).toEqual([
    [1, 1],
    [0, 0],
    [1, 1],
    [1, 1],
    [0, 0],
  ]);
  screenLock.dispose();
});
