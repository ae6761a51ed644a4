// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';
import { getCallLimitStamp, setCallLimitStamp } from '../Room/leaving/callLimitStamp.ts';
import { type ReEntryRestriction, useReEntryRestriction } from './useReEntryRestriction.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// Tells React that updates here are wrapped in `act`; it would warn about them otherwise.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
const isOn = vi.spyOn(featureFlags, 'isOn');
vi.spyOn(featureFlags, 'waitForInit').mockResolvedValue(undefined);

// Only the clock is replaced, and it stands still: the stamp and the hook read the same moment, so
// the remaining time can be compared exactly. Real timers and promises go on working for `act`.
beforeEach(() => vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

const free = getBrandConfig().freePlanAlias;
const [minute, second] = [60_000, 1000];

// The first two rows fix the limit at five minutes: an age of 299,000 ms leaves 1000 ms to wait,
// and 300,000 ms leaves none. The others are well within that time and each lift the wait for one
// reason.
test.each([
  ['a second before the end', { age: 5 * minute - second }, second],
  ['five minutes later', { age: 5 * minute }, 0],
  ['in a space that pays', { age: minute, spacePlan: 'paid' }, 0],
  ['in a space that does not load', { age: minute, spacePlan: null }, 0],
  ['with a better plan of their own', { age: minute, ownPlan: 'paid' }, 0],
  ['without the restriction', { age: minute, isRestricted: false }, 0],
])('who comes back %s', async (_, { age, spacePlan = free, ownPlan, isRestricted = true }: Visit, expected) => {
  isOn.mockReturnValue(isRestricted);
  setCallLimitStamp({ spaceId: 'S', roomAlias: 'room', userId: '', endedAt: Date.now() - age });
  const spaceStore = { space: undefined as object | undefined, isSpaceOwner: false, loadSpaceInfo };
  async function loadSpaceInfo(id: string) {
    // With null the call still resolves but leaves the space undefined, as when loading has
    // failed.
    if (spacePlan !== null) spaceStore.space = { id, planAlias: spacePlan };
  }
  // Guests have no profile; that of others comes after the flags.
  const authStore = { isTokenFetched: true, isUser: Boolean(ownPlan) };
  // Observable, because the profile changes after the first render and the hook has to notice it.
  const userStore = observable({ planAlias: undefined as string | undefined, isUserInfoFetched: false });
  const stores = { authStore, spaceStore, paymentStore: { setCurrentPlanBySpace: vi.fn() }, userStore };

  let answer: ReEntryRestriction | null = null;
  const Page = () => {
    answer = useReEntryRestriction('room');
    return null;
  };
  const root = createRoot(document.createElement('div'));
  await act(async () =>
    root.render(
      <StoresContext value={stores as never}>
        <Page />
      </StoresContext>,
    ),
  );
  // The profile arrives in a step of its own, after the page has rendered without it, so the
  // answer checked below is the one given once everything is known.
  await act(async () => runInAction(() => Object.assign(userStore, { planAlias: ownPlan, isUserInfoFetched: true })));
  // The space is named even when there is nothing to wait for.
  expect(answer).toMatchObject({ timeToWaitMs: expected, spaceId: 'S' });
  // The room forgets the call as soon as somebody may enter.
  expect(getCallLimitStamp('room') !== null).toBe(expected > 0);
  act(() => root.unmount());
});

interface Visit {
  age: number;
  /**
   * Left out it means the free plan, while null means that no space loads; a default value does
   * not replace null.
   */
  spacePlan?: string | null;
  ownPlan?: string;
  isRestricted?: boolean;
}
