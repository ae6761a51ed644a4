import { settings } from '../../settings.ts';
import { getSessionStorageItem, removeSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { sleep } from '#shared/timing.ts';
import type { RootStore } from '../Root/RootStore.ts';
import type { UserStore } from '../User/UserStore.ts';

/** The service may learn of a payment later than the person: each look waits longer than the last, for about an hour. */
const LOOKS_AFTER_PAYMENT = 60;

/** Session storage: the subscription that the person had when they paid, until the service knows of the payment. */
export const PAID_FROM_KEY = 'paidFromSubscription';

type Stores = Pick<RootStore, 'paymentStore' | 'userStore' | 'spaceStore'>;

/** Brings the plan, the person and the space up to date once a payment form is paid or closed. */
export async function takeUpPayment(stores: Stores, isPaid: boolean) {
  if (isPaid) {
    const paidFrom = subscriptionOf(stores.userStore);
    setSessionStorageItem(PAID_FROM_KEY, paidFrom);
    await followPayment(stores, paidFrom);
  } else {
    await stores.userStore.fetchUserInfo();
    await reloadPlan(stores);
  }
}

/** Until the new plan is there, nobody is to buy it again: pages that sell plans go on with this after a reload. */
export async function followPayment(stores: Stores, paidFrom = getSessionStorageItem<string>(PAID_FROM_KEY)) {
  const { paymentStore, userStore } = stores;
  if (paidFrom === null || paymentStore.isPaymentInProgress) return;

  paymentStore.setPlanPaymentInProgress(true);
  const isTakenUp = () => userStore.id !== undefined && subscriptionOf(userStore) !== paidFrom;
  for (let look = 0; look < LOOKS_AFTER_PAYMENT && !isTakenUp(); look += 1) {
    await sleep(look * settings.retryDelayMs);
    await userStore.fetchUserInfo();
  }
  removeSessionStorageItem(PAID_FROM_KEY);
  await reloadPlan(stores);
  if (isTakenUp()) paymentStore.setPlanPaymentComplete();
  else paymentStore.setPlanPaymentInProgress(false);
}

const subscriptionOf = ({ planId, subscriptionEndsAt }: UserStore) => [planId, subscriptionEndsAt].join(' ');

async function reloadPlan({ paymentStore, spaceStore }: Stores) {
  const { space } = spaceStore;
  await Promise.all([paymentStore.reloadCurrentPlan(), space && spaceStore.loadSpaceInfo(space.id)]);
}
