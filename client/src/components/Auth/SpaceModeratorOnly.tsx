/*
 * Guards part of a page by space. An effect settles whether the person may moderate the space,
 * either from the participant store or by asking the API, and keeps the answer in state. Rendering
 * follows that answer alone: nothing, the children, or a redirect to the root.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { Navigate } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';

interface SpaceModeratorOnlyProps {
  /** Nothing is shown before it is known. */
  spaceId?: string;
  children: ReactNode;
}

/** Lets those through who administer the space, and leads everybody else home, with a word why. */
export const SpaceModeratorOnly = observer(({ spaceId, children }: SpaceModeratorOnlyProps) => {
  const { authStore, participantStore, uiStore } = useStores();
  const { isAuthenticated } = authStore;
  const { canModerateSpace } = participantStore;
  const { t } = useTranslation();
  // The answer carries the space it was given for. When spaceId changes from A to B, the answer
  // for A stops counting and nothing is shown until B has its own.
  const [answer, setAnswer] = useState<{ spaceId: string; isAllowed: boolean } | null>(null);
  const tellRefusal = useEffectEvent(() => void showErrorToast(t('errors.accessDenied')));

  useEffect(() => {
    if (!isAuthenticated || !spaceId) return;
    // The cleanup clears this, so a reply that comes after the inputs have changed brings neither
    // a toast nor an error page.
    let isWanted = true;
    const take = (isAllowed: boolean) => {
      if (!isWanted) return;
      setAnswer({ spaceId, isAllowed });
      if (!isAllowed) tellRefusal();
    };
    if (canModerateSpace) take(true);
    else pelQuintApiClient.user.checkIsSpaceModerator(spaceId).then(take, () => isWanted && uiStore.showErrorPage());
    return () => void (isWanted = false);
  }, [isAuthenticated, canModerateSpace, spaceId, uiStore]);

  if (!spaceId || answer?.spaceId !== spaceId) return null;
  return answer.isAllowed ? children : <Navigate replace to="/" />;
});
