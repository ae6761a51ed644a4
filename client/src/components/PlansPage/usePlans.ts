import { useEffect, useState } from 'react';
import { PlansViewModel } from '#modules/Payment/PlansViewModel.ts';
import { useStores } from '#modules/Root/StoresContext.ts';

/** The plans of a page, which loads them when it is first shown. */
export function usePlans(withPromoPlans = false): PlansViewModel {
  const { userStore, paymentStore } = useStores();
  const [plans] = useState(() => new PlansViewModel({ userStore, payments: paymentStore, withPromoPlans }));
  useEffect(() => {
    // Of what was bought when the plans were last open.
    paymentStore.closePaymentCongratsDialog();
    void plans.load();
  }, [plans, paymentStore]);
  return plans;
}
