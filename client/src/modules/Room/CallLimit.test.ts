/*
 * Checks when `CallLimit` warns, and where: on the page or through the desktop host. The clock is
 * faked together with the date, because the delay is computed from the current time and then
 * waited for with timers. `watch` builds the stores that the class reads, and its `restrict`
 * stands for a report of the service that sets off the countdown.
 */
import { makeAutoObservable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CallLimit } from './CallLimit.ts';

const NOW = Date.parse('2026-03-01T12:00:00Z');
const minute = 60_000;

beforeEach(() => vi.useFakeTimers({ now: NOW }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * `callData` starts as null and is observable, so the first `restrict` is a change that the
 * reaction sees. The space's store is a plain object, as it is read anew at each warning.
 */
function watch({ isSharing = false } = {}) {
  const uiStore = makeAutoObservable({ isDesktopAppSharingActive: isSharing });
  const spaceStore = { isSpaceOwner: false };
  const room = { spaceId: 'space', rootStore: { uiStore, spaceStore } };
  const calls = makeAutoObservable({ callData: null as object | null });
  const limit = new CallLimit(calls as never, room as never);
  /** The service says how long the call, which began at noon, may last and when to warn, in minutes. */
  const restrict = (kickOut: number, notice: number) => {
    const restrictions = { kickOutTimeSec: kickOut * 60, timeToRoomKickOutNotificationSec: notice * 60 };
    runInAction(() => (calls.callData = { callStartedAt: new Date(NOW).toISOString(), restrictions }));
  };
  return { limit, restrict, uiStore, spaceStore };
}

test('people are warned in time, at once when they come late, and no longer when the limit goes', () => {
  const { limit, restrict } = watch();
  // 45 minutes less 5 make a timer of 40 minutes, checked a millisecond before and on the dot.
  restrict(45, 5);
  vi.advanceTimersByTime(40 * minute - 1);
  expect(limit.warning).toBeNull();
  vi.advanceTimersByTime(1);
  expect(limit.warning).toEqual({ callEndTime: new Date(NOW + 45 * minute), kickOutTimeSec: 2700 });

  // At 12:40 only 20 minutes remain while the notice is 30. The difference is raised to 0, so the
  // timer is due at once.
  restrict(60, 30);
  vi.advanceTimersByTime(0);
  expect(limit.warning?.callEndTime).toEqual(new Date(NOW + 60 * minute));

  // A limit of 0 counts as none. Two more minutes show that the repeating timer is gone too.
  restrict(0, 5);
  vi.advanceTimersByTime(2 * minute);
  expect(limit.warning).toBeNull();
});

test('a limit of many weeks warns no earlier than any other', () => {
  const { limit, restrict } = watch();
  const days = 24 * 60;
  // The wait is 5,183,700,000 ms, more than one timer can hold, so it is split into two of the
  // longest kind and a rest of 888,732,706 ms.
  restrict(60 * days, 5);
  vi.advanceTimersByTime((60 * days - 6) * minute);
  expect(limit.warning).toBeNull();
  vi.advanceTimersByTime(minute);
  expect(limit.warning).not.toBeNull();
});

test('while a screen is shared from the desktop its host warns every minute and opens the plans once, and then the page warns', () => {
  const timeLimitWarning = vi.fn();
  const listeners: (() => void)[] = [];
  const timeLimitWarningPaymentRequest = (listener: () => void) => listeners.push(listener);
  vi.stubGlobal('desktopApi', { timeLimitWarning, timeLimitWarningPaymentRequest });
  vi.stubGlobal('screen', { availWidth: 1920, availHeight: 1040 });
  vi.stubGlobal('window', { open: vi.fn() });

  const { limit, restrict, uiStore, spaceStore } = watch({ isSharing: true });
  restrict(45, 5);
  // The space may load after the call has begun.
  spaceStore.isSpaceOwner = true;
  // Warnings fall at 40, 41 and 42 minutes, which makes three.
  vi.advanceTimersByTime(42 * minute);
  expect(timeLimitWarning).toHaveBeenCalledTimes(3);
  expect(timeLimitWarning).toHaveBeenLastCalledWith(
    expect.objectContaining({ spaceId: 'space', isModerator: true, freePlanName: 'Free' }),
  );
  // Only one listener may have been registered over the three warnings, or the window would open
  // more than once.
  for (const press of listeners) press();
  // The position centres the window on the stubbed screen: (1920 - 1080) / 2 = 420 and (1040 -
  // 720) / 2 = 160.
  expect(window.open).toHaveBeenCalledExactlyOnceWith('/plans?noheader', '', 'width=1080,height=720,left=420,top=160');

  expect(limit.warning).toBeNull();
  runInAction(() => (uiStore.isDesktopAppSharingActive = false));
  expect(limit.warning).not.toBeNull();
  limit.dispose();
  // The warning timer sets itself again each time, so disposal has to clear the one that is
  // pending.
  expect(vi.getTimerCount()).toBe(0);
});
