import { observer } from 'mobx-react-lite';
import { Suspense, useEffect, useEffectEvent } from 'react';
import { ErrorCode } from '#modules/Api/errorCodes.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { SpaceRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isWhiteLabelIframe } from '../../Common/Visibility/Visibility.tsx';
import { BasicHeaderDesktop } from './BasicHeaderDesktop.tsx';
import { BasicHeaderMobile } from './BasicHeaderMobile.tsx';

const UserProfileDialog = lazyWithRetry(() => import('../../UserProfile/UserProfileDialog.tsx'));

interface BasicHeaderProps {
  /** The space that the page belongs to. */
  outerSpaceId?: string;
  /** Loads the page's space and shows nothing. */
  noHeader?: boolean;
}

/** The header of every page outside a call. It loads the page's space and that space's plan. */
export const BasicHeader = observer(({ outerSpaceId, noHeader = false }: BasicHeaderProps) => {
  const { authStore, userStore, paymentStore, uiStore } = useStores();
  useSpaceOfPage(outerSpaceId);

  const loadPlan = useEffectEvent(() => {
    const isPlanComing = paymentStore.currentPlan || paymentStore.isCurrentPlanFetching;
    if (isPlanComing || isWhiteLabelIframe() || !authStore.isUser || noHeader) return;
    void paymentStore.setCurrentPlanBySpace(outerSpaceId);
  });
  useEffect(() => loadPlan(), []);

  if (noHeader) return null;
  const Header = uiStore.isMobileDeviceOrCompactView ? BasicHeaderMobile : BasicHeaderDesktop;
  return (
    <>
      <Header isLoading={userStore.isUserInfoLoading && !userStore.isUserInfoFetched} />
      <Suspense>
        {uiStore.isUserProfileOpen && <UserProfileDialog onClose={() => uiStore.closeUserProfile()} />}
      </Suspense>
    </>
  );
});

function useSpaceOfPage(spaceId: string | undefined) {
  const { participantStore, spaceStore, uiStore } = useStores();

  useEffect(() => {
    if (!spaceId) return;
    let isWanted = true;
    void pelQuintApiClient.space.getSpaceById(spaceId).then(({ data, errorDetails }) => {
      // The person has gone on to another space.
      if (!isWanted) return;
      const refusal = refusals[errorDetails?.status ?? 0];
      // While the service is out of order the page goes on with what is known of the space.
      const known = !refusal && spaceStore.space?.id === spaceId ? spaceStore.space : undefined;
      const space = data ?? known;
      participantStore.setCanModerateSpace(space?.roleInSpace ?? SpaceRole.User);
      if (space) spaceStore.setSpaceInfo({ space });
      else uiStore.showErrorPage(refusal);
    });
    return () => void (isWanted = false);
  }, [spaceId, participantStore, spaceStore, uiStore]);
}

const refusals: Partial<Record<number, ErrorCode>> = {
  403: ErrorCode.NO_PERMISSION_FOR_SPACE,
  404: ErrorCode.SPACE_NOT_FOUND,
};
