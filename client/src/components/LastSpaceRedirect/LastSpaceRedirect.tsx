/*
 * Decides on mount whether to show the list of spaces or to send the person on to one of them.
 * While that is open a loader is drawn and the spaces are fetched; then comes a navigation that
 * replaces the history entry or, with no spaces, the list.
 */
import { useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { SIGN_IN_FROM_LANDING_KEY } from '#modules/Auth/AuthStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isDesktopApp } from '#shared/clientInfo.ts';
import { LAST_SPACE_REDIRECT_KEY } from '#shared/constants.ts';
import { isVortaxelDomain } from '#shared/deployment.ts';
import { getSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { spacesListStore } from '#modules/Space/SpacesListStore.ts';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { Spaces } from '../Spaces/Spaces.tsx';

/** The home of signed-in people: their spaces. Who came from the product's site goes on to the last one, once a tab. */
export default function LastSpaceRedirect() {
  const { userStore } = useStores();
  const navigate = useNavigate();
  // Passed as an initialiser, so the conditions are read on the first render and the flag written
  // by the effect does not change the answer.
  const [isDeciding, setDeciding] = useState(mayRedirect);

  useEffect(() => {
    if (!isDeciding) return;
    // Turns false on unmount or a rerun, so a late answer neither navigates nor sets state.
    let isHere = true;
    void spacesListStore.fetchSpaces().then((spaces) => {
      if (!isHere) return;
      // The last call may have been in a space of others.
      const space = spaces.find(({ id }) => id === userStore.meta?.lastCallSpaceId) ?? spaces[0];
      if (!space) {
        setDeciding(false);
        return;
      }
      // Written before the navigation, so that coming back in this tab shows the list. Without
      // spaces the flag stays unset.
      setSessionStorageItem(LAST_SPACE_REDIRECT_KEY, true);
      void navigate(`/space/${space.id}`, { replace: true });
    });
    return () => void (isHere = false);
  }, [isDeciding, navigate, userStore]);

  return isDeciding ? <FullPageLoader /> : <Spaces />;
}

function mayRedirect(): boolean {
  return (
    !getSessionStorageItem(LAST_SPACE_REDIRECT_KEY) &&
    featureFlags.isOn('vqReEntryFromLandingNoGroups') &&
    isVortaxelDomain() &&
    !isDesktopApp() &&
    getSessionStorageItem(SIGN_IN_FROM_LANDING_KEY) === true
  );
}
