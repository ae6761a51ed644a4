import type { PaymentStore } from '../Payment/PaymentStore.ts';
import type { UserStore } from '../User/UserStore.ts';

/** The support-chat widget. */
export class CarrotQuest {
  constructor(
    readonly userStore: UserStore,
    readonly paymentStore: PaymentStore,
  ) {}
}
