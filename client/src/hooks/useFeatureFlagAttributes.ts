import { autorun } from 'mobx';
import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { useStores } from '#modules/Root/StoresContext.ts';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';

/** Tells the flag service on which page and in whose space the person is: it may switch flags by that. */
export function useFeatureFlagAttributes() {
  const { userStore, spaceStore } = useStores();
  const { pathname } = useLocation();

  useEffect(() => void featureFlags.growthbook.setURL(pathname), [pathname]);

  useEffect(
    () =>
      autorun(() => {
        const { space } = spaceStore;
        featureFlags.updateAttributes({ userId: userStore.id, spaceId: space?.id, accountId: space?.accountId });
      }),
    [userStore, spaceStore],
  );
}
