import { reaction } from 'mobx';
import { settings } from '../../settings.ts';
import { getLocalStorageItem, removeLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { sleep } from '#shared/timing.ts';
import type { RootStore } from '../Root/RootStore.ts';
import type { UserStore } from '../User/UserStore.ts';

/** The service may learn of a payment later than the person, but not later than this. */
const PATIENCE_MS = 60 * 60_000;

/** Local storage: the last payment, until the service knows of it. */
export const PAYMENT_KEY = 'planPayment';

interface Payment {
  /** The subscription that the person had when they paid. */
  paidFrom: string;
  paidAt: number;
}

export type Stores = Pick<RootStore, 'paymentStore' | 'userStore' | 'spaceStore'>;

/** Brings the plan, the person and the space up to date once a payment form is paid or closed. */
export async function takeUpPayment(stores: Stores, isPaid: boolean) {
  if (isPaid) {
    const payment = { paidFrom: subscriptionOf(stores.userStore), paidAt: Date.now() };
    setLocalStorageItem(PAYMENT_KEY, payment);
    await followPayment(stores, payment);
  } else {
    await stores.userStore.fetchUserInfo();
    await reloadPlan(stores);
  }
}

/**
 * Whoever closes the form before the bank has answered, or loads the page anew, may have paid without the page's knowledge.
 * Answers whether they have, and shows what they bought.
 */
export async function takeUpEarlierPayment(stores: Stores): Promise<boolean> {
  const { paymentStore, userStore } = stores;
  // Nothing is new to a page that knows nothing yet.
  if (!userStore.id) return false;
  const known = subscriptionOf(userStore);
  await Promise.race([userStore.fetchUserInfo(), sleep(LONGEST_LOOK_MS)]);
  // One that has merely ended is another one, too.
  if (!userStore.isSubscriptionActive || subscriptionOf(userStore) === known) return false;
  await reloadPlan(stores);
  paymentStore.setPlanPaymentComplete();
  return true;
}

/** Browsers open a payment page only shortly after the click. */
const LONGEST_LOOK_MS = 2000;

/** Until the new plan is there, nobody is to buy it again: every page that sells plans follows the payment. */
export async function followPayment(stores: Stores, payment = getLocalStorageItem<Payment>(PAYMENT_KEY)) {
  const { paymentStore, userStore } = stores;
  if (!payment || isGivenUp(payment) || paymentStore.isPaymentInProgress) return;

  paymentStore.setPlanPaymentInProgress(true);
  const isTakenUp = () => userStore.id !== undefined && subscriptionOf(userStore) !== payment.paidFrom;
  // Each look waits longer than the last.
  for (let pause = 0; !isTakenUp() && !isGivenUp(payment); pause += settings.retryDelayMs) {
    await sleep(pause);
    await userStore.fetchUserInfo();
  }
  removeLocalStorageItem(PAYMENT_KEY);
  await reloadPlan(stores);
  if (isTakenUp()) paymentStore.setPlanPaymentComplete();
  else paymentStore.setPlanPaymentInProgress(false);
}

/**
 * Follows a payment that is under way, all that are made in other windows, and what the profile hears of another one.
 * Answers how to stop that.
 */
export function followPayments(stores: Stores): () => void {
  void followPayment(stores);
  const notice = ({ key, newValue }: StorageEvent) => {
    // By now the other window may have taken it out again.
    if (key === PAYMENT_KEY && newValue) void followPayment(stores, JSON.parse(newValue) as Payment);
  };
  window.addEventListener('storage', notice);
  const stopComparing = reaction(
    () => stores.userStore.id && subscriptionOf(stores.userStore),
    (subscription, known) => {
      // The first one that a page hears of is no news.
      if (subscription && known) void reloadPlan(stores);
    },
  );
  return () => {
    window.removeEventListener('storage', notice);
    stopComparing();
  };
}

const isGivenUp = ({ paidAt }: Payment) => Date.now() > paidAt + PATIENCE_MS;

const subscriptionOf = ({ planId, subscriptionEndsAt }: UserStore) => [planId, subscriptionEndsAt].join(' ');

async function reloadPlan({ paymentStore, spaceStore }: Stores) {
  const { space } = spaceStore;
  await Promise.all([
    paymentStore.reloadCurrentPlan(),
    // An open profile shows it.
    paymentStore.userPlan && paymentStore.loadUserPlan(),
    space && spaceStore.loadSpaceInfo(space.id),
  ]);
}
