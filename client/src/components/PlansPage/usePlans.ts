import { useEffect, useLayoutEffect, useState } from 'react';
import { PlansViewModel } from '#modules/Payment/PlansViewModel.ts';
import { followPayments } from '#modules/Payment/takeUpPayment.ts';
import { useStores } from '#modules/Root/StoresContext.ts';

/** The plans of a page, which loads them when it is first shown. */
export function usePlans(withPromoPlans = false): PlansViewModel {
  const { rootStore, userStore, paymentStore } = useStores();
  const [plans] = useState(() => new PlansViewModel({ userStore, payments: paymentStore, withPromoPlans }));
  // What was bought while no plans were shown is no news here, not even for a moment.
  useLayoutEffect(() => paymentStore.closePaymentCongratsDialog(), [paymentStore]);
  useEffect(() => {
    void plans.load();
    // The person's own may have ended since they came.
    void userStore.fetchUserInfo();
    return followPayments(rootStore);
  }, [plans, rootStore, userStore]);
  return plans;
}
