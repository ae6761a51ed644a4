import { useEffect, useEffectEvent } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { JOURNEY_DELAY_KEY } from '#shared/constants.ts';
import { getSessionStorageItem } from '#shared/storage.ts';
import { getJourneyExperiment } from '#modules/Telemetry/journeyExperiment.ts';
import { useFeatureFlag } from './useFeatureFlag.ts';

/** Tells which arm of the experiment a person without any call is in, again whenever that changes. For observers. */
export function useJourneyVariantAssignment() {
  const { rootStore, authStore, userStore } = useStores();
  const hasJourney = useFeatureFlag('vqFirstVisitNewPath');
  const { isUser } = authStore;
  const hasAnyCall = userStore.meta?.hasAnyCall;
  const isPutOff = getSessionStorageItem(JOURNEY_DELAY_KEY) !== null;

  const report = useEffectEvent(() => {
    if (!isUser || hasAnyCall !== false || isPutOff) return;
    const variant = hasJourney ? 'test' : 'control';
    rootStore.metrics.marketing.trackAbEvent('ui_journey_variant_assignment', { ...getJourneyExperiment(), variant });
  });
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- a change of any of them is an assignment
  useEffect(() => report(), [hasJourney, isUser, hasAnyCall]);
}
