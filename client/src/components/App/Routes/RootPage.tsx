import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { JOURNEY_DELAY_KEY } from '#shared/constants.ts';
import { getSessionStorageItem } from '#shared/storage.ts';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';

const LastSpaceRedirect = lazyWithRetry(() => import('../../LastSpaceRedirect/LastSpaceRedirect.tsx'));
const UserJourneyPage = lazyWithRetry(() => import('../../UserJourney/UserJourneyPage.tsx'));

/** "/": the person's spaces, or the way to their first call. */
export const RootPage = observer(() => {
  const { userStore } = useStores();
  const areFlagsReady = useFlagsReady();
  const hasJourney = useFeatureFlag('vqFirstVisitNewPath');
  const { meta, isUserInfoFetched } = userStore;
  // Whoever puts the first call off comes back to this very address.
  useLocation();

  // After a failed request for the profile there is no `meta`, and none will come.
  if (!areFlagsReady || !(meta || isUserInfoFetched)) return <FullPageLoader />;
  const isFirstCallAhead = meta?.hasAnyCall === false && !getSessionStorageItem(JOURNEY_DELAY_KEY);
  return hasJourney && isFirstCallAhead ? <UserJourneyPage /> : <LastSpaceRedirect />;
});

/** Whether the flag service has answered or failed. */
function useFlagsReady(): boolean {
  const [areReady, setReady] = useState(false);
  useEffect(() => {
    const finish = () => setReady(true);
    featureFlags.waitForInit().then(finish, finish);
  }, []);
  return areReady;
}
