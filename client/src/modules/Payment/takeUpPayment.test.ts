import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { takeUpPayment } from './takeUpPayment.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['a paid form is followed until the service knows of it', true, 3, 3],
  ['a paid form of which the service never hears is given up', true, Infinity, 6],
  ['a closed form needs one look', false, Infinity, 1],
])('%s', async (_, isPaid, knownAtLook, looks) => {
  const userStore = { planId: 'free', fetchUserInfo: vi.fn(async () => {}) };
  userStore.fetchUserInfo.mockImplementation(async () => {
    if (userStore.fetchUserInfo.mock.calls.length >= knownAtLook) userStore.planId = 'personal';
  });
  const reloadCurrentPlan = vi.fn(async () => {});
  const loadSpaceInfo = vi.fn(async () => {});
  const spaceStore = { space: { id: 'S' }, loadSpaceInfo };
  const done = takeUpPayment({ userStore, spaceStore, paymentStore: { reloadCurrentPlan } } as never, isPaid);
  await vi.runAllTimersAsync();
  await done;
  expect(userStore.fetchUserInfo).toHaveBeenCalledTimes(looks);
  expect(reloadCurrentPlan).toHaveBeenCalledOnce();
  expect(loadSpaceInfo).toHaveBeenCalledExactlyOnceWith('S');
});
