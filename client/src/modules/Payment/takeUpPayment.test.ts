/*
 * Plays a payment from the moment the form closes until the service reports a new subscription or
 * an hour has passed. Each test opens one or more pages with a real PaymentStore and imitated user
 * and space stores, starts the code without awaiting it, and moves a fake clock. What the person
 * sees is read from two flags of the payment store.
 */
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PaymentStore } from './PaymentStore.ts';
import { followPayment, followPayments, takeUpEarlierPayment, takeUpPayment } from './takeUpPayment.ts';

const HOUR_MS = 60 * 60_000;

// The fake timers replace Date as well, so the pauses between looks and the age of a payment
// follow the same clock.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** The service knows of the payment after a while. */
function openPage(knownAfterMs: number) {
  // With Infinity this moment never comes, and the service stays ignorant for good.
  const knownAt = Date.now() + knownAfterMs;
  const paymentStore = new PaymentStore();
  const userStore = { id: 'anna', planId: 'free', fetchUserInfo: vi.fn(async () => {}) };
  // The plan changes only when somebody asks, so news reaches the page through a look and not by
  // itself.
  userStore.fetchUserInfo.mockImplementation(async () => {
    if (Date.now() >= knownAt) userStore.planId = 'personal';
  });
  const spaceStore = { space: { id: 'S' }, loadSpaceInfo: vi.fn(async () => {}) };
  const stores = { paymentStore, userStore, spaceStore } as never;
  const shown = () => [paymentStore.isPaymentInProgress, paymentStore.isPaymentCongratsDialogOpen];
  return { stores, userStore, spaceStore, paymentStore, shown };
}

test.each([
  ['is congratulated once the service knows of it', true, 10 * 60_000, true],
  ['of which the service never hears is given up, without congratulations', true, Infinity, false],
  ['that was closed instead needs one look', false, Infinity, false],
])('a payment %s', async (_, isPaid, knownAfterMs, isCongratulated) => {
  const { stores, userStore, spaceStore, shown } = openPage(knownAfterMs);
  const done = takeUpPayment(stores, isPaid);
  await vi.advanceTimersByTimeAsync(9 * 60_000);
  expect(shown()).toEqual([isPaid, false]);
  // Long enough for both outcomes: the payment known after 10 minutes is found, and the unknown
  // one passes the limit of 60.
  await vi.advanceTimersByTimeAsync(2 * HOUR_MS);
  await done;
  expect(shown()).toEqual([false, isCongratulated]);
  if (!isPaid) expect(userStore.fetchUserInfo).toHaveBeenCalledOnce();
  // The space is reloaded once in all cases, even when the payment is given up.
  expect(spaceStore.loadSpaceInfo).toHaveBeenCalledExactlyOnceWith('S');
});

const known = { id: 'anna', planId: 'trial', subscriptionEndsAt: 'May', isSubscriptionActive: true };
// The columns are what the page knows, what the service then answers, and whether that counts as a
// purchase. A changed plan alone is not enough: the subscription must also be active.
test.each([
  ['was paid for before', known, { planId: 'personal' }, true],
  ['was prolonged before', known, { subscriptionEndsAt: 'June' }, true],
  ['was not paid for', known, {}, false],
  ['follows another one that has ended', known, { planId: 'free', isSubscriptionActive: false }, false],
  ['is ordered before the profile is there', { id: undefined }, known, false],
  ['is ordered from a service that says nothing', known, null, false],
])('a plan that %s', async (_, user, news, isTaken) => {
  const { stores, userStore, shown } = openPage(Infinity);
  Object.assign(userStore, user);
  // An empty object still resolves, as an answer without news; null leaves the promise pending, so
  // only the limit of 2 seconds ends the wait.
  userStore.fetchUserInfo.mockImplementation(
    () => new Promise((resolve) => news && resolve(void Object.assign(userStore, news))),
  );
  const answer = takeUpEarlierPayment(stores);
  // By then browsers open no payment page any more.
  await vi.advanceTimersByTimeAsync(4000);
  expect([await answer, ...shown()]).toEqual([isTaken, false, isTaken]);
});

test('a page that sells plans asks for its own anew when the profile hears of another one, and only then', () => {
  vi.stubGlobal('window', new EventTarget());
  const { stores, spaceStore } = openPage(Infinity);
  // The reaction in followPayments tracks observable fields only, so the plain userStore of
  // openPage would never trigger it.
  const userStore = observable({ id: undefined as string | undefined, planId: undefined as string | undefined });
  const stop = followPayments({ ...(stores as object), userStore } as never);
  const hear = (planId: string) => {
    // One action sets both fields. Set one by one, the id would come first with an empty
    // subscription, and the first plan would then look like a change.
    runInAction(() => Object.assign(userStore, { id: 'anna', planId }));
    return spaceStore.loadSpaceInfo.mock.calls.length;
  };
  expect(['free', 'free', 'personal', 'personal'].map(hear)).toEqual([0, 0, 1, 1]);
  stop();
  expect(hear('free')).toBe(1);
});

test('a payment is still under way after a visit to the spaces, and where the browser keeps nothing', async () => {
  vi.stubGlobal('localStorage', undefined);
  const { stores, paymentStore, shown } = openPage(60_000);
  void takeUpPayment(stores, true);
  await vi.advanceTimersByTimeAsync(1000);
  paymentStore.reset();
  // Returns at once, because the first call is still following; reset must therefore leave the
  // progress flag alone.
  await followPayment(stores);
  expect(shown()).toEqual([true, false]);
  await vi.advanceTimersByTimeAsync(HOUR_MS);
  expect(shown()).toEqual([false, true]);
});

test('a payment is followed in every tab, but for no more than an hour in all', async () => {
  const kept = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
  });
  void takeUpPayment(openPage(Infinity).stores, true);
  await vi.advanceTimersByTimeAsync(50 * 60_000);
  // A second page with stores of its own, as in another tab: the two share only the kept entry.
  const { stores, shown } = openPage(Infinity);
  void followPayment(stores);
  expect(shown()).toEqual([true, false]);
  // That makes 65 minutes since the payment but 15 in this tab. The limit counts from paidAt, so a
  // new tab does not extend it.
  await vi.advanceTimersByTimeAsync(15 * 60_000);
  void followPayment(stores);
  expect(shown()).toEqual([false, false]);
});
