import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';

/** Loads the plan of the space on the page, which also decides whether those who run a room are in its recording. */
export function usePlanOfSpace() {
  const { paymentStore, spaceStore } = useStores();
  const { id, isSubscriptionActive, planId } = spaceStore.space ?? {};
  useEffect(() => {
    if (id) void paymentStore.setCurrentPlanBySpace(id);
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- either of them means another plan
  }, [paymentStore, id, isSubscriptionActive, planId]);
}
