import { settings } from '../../settings.ts';
import { sleep } from '#shared/timing.ts';
import type { RootStore } from '../Root/RootStore.ts';

/** The service may learn of a payment a little later than the person. */
const LOOKS_AFTER_PAYMENT = 6;

type Stores = Pick<RootStore, 'paymentStore' | 'userStore' | 'spaceStore'>;

/** Brings the plan, the person and the space up to date once a payment form is paid or closed. */
export async function takeUpPayment({ paymentStore, userStore, spaceStore }: Stores, isPaid: boolean) {
  const subscription = () => [userStore.planId, userStore.subscriptionEndsAt].join(' ');
  const before = subscription();
  const looks = isPaid ? LOOKS_AFTER_PAYMENT : 1;
  for (let look = 0; look < looks && subscription() === before; look += 1) {
    await sleep(look * settings.retryDelayMs);
    await userStore.fetchUserInfo();
  }

  const { space } = spaceStore;
  await Promise.all([paymentStore.reloadCurrentPlan(), space && spaceStore.loadSpaceInfo(space.id)]);
}
