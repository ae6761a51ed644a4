// @vitest-environment happy-dom
import { setTimeout } from 'node:timers/promises';
import { afterEach, expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { ScreenWakeLock } from './ScreenWakeLock.ts';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test.each([
  ['in Safari, which wants a press before it, at the next one', true, false, 2],
  ['where it is always refused, only once more', false, false, 2],
  ['but not after the call', true, true, 1],
])('a refused lock is asked for again: %s', async (_, isGiven, isCallOver, expected) => {
  vi.spyOn(logger, 'warn').mockReturnValue(undefined);
  const userActivation = { isActive: false };
  const request = vi.fn(async () => {
    if (!isGiven || !userActivation.isActive) throw new DOMException('Permission was denied', 'NotAllowedError');
    return Object.assign(new EventTarget(), { release: async () => {} });
  });
  vi.stubGlobal('navigator', { wakeLock: { request }, userActivation });
  const room = { isRoomJoined: true };
  const screenLock = new ScreenWakeLock(room);
  await screenLock.acquire();
  if (isCallOver) {
    room.isRoomJoined = false;
    await screenLock.release();
  }

  const press = (type: string) => {
    document.body.dispatchEvent(new Event(type, { bubbles: true }));
    // The answer comes later.
    return setTimeout();
  };
  // The end of a swipe.
  await press('touchend');
  userActivation.isActive = true;
  for (const type of ['touchend', 'click', 'click']) await press(type);
  expect(request).toHaveBeenCalledTimes(expected);
  screenLock.dispose();
});
