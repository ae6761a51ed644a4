import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useParams } from 'react-router';
import { SpaceRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { absoluteCenterStyle } from '#ui-kit/textStyles.ts';
import { CallFinishedWaitDialog } from '../Dialogs/CallFinishedWaitDialog/CallFinishedWaitDialog.tsx';
import { PageLayout } from '../PageLayout/PageLayout.tsx';
import { Room } from '../Room/Room.tsx';
import { useReEntryRestriction } from './useReEntryRestriction.ts';

/** The page of a room: the room itself, unless the person has to wait before they may enter it again. */
export default observer(function RoomPage() {
  const { roomAlias = '' } = useParams();
  const restriction = useReEntryRestriction(roomAlias);
  const isReloading = useReloadAfterCall();

  if (!restriction || isReloading) {
    return (
      <div style={{ ...absoluteCenterStyle, position: 'fixed', inset: 0 }}>
        <Loader size={48} />
      </div>
    );
  }
  const { timeToWaitMs, spaceId, isOwner, spaceRole } = restriction;
  if (timeToWaitMs <= 0 || !spaceId) return <Room />;

  return (
    <PageLayout spaceId={spaceId}>
      <CallFinishedWaitDialog
        plansUrl={isOwner ? AppRoute.Plans : ''}
        backUrl={spaceRole === SpaceRole.Guest ? AppRoute.Root : `${AppRoute.SpaceOnly}${spaceId}`}
        timeToWaitMs={timeToWaitMs}
        isOwner={isOwner}
      />
    </PageLayout>
  );
});

/** A page holds one call. Who comes back to the room after leaving it, by the browser's button, gets a new page. */
function useReloadAfterCall(): boolean {
  const { uiStore } = useStores();
  const [isCallOver] = useState(() => uiStore.roomLeavingState !== null);
  useEffect(() => {
    if (isCallOver) location.reload();
  }, [isCallOver]);
  // The room stands until the next page has loaded. Who turns back before that would find a call that is over.
  useEffect(() => {
    const reload = () => {
      if (uiStore.isRoomLeft) location.reload();
    };
    window.addEventListener('popstate', reload);
    return () => window.removeEventListener('popstate', reload);
  }, [uiStore]);
  return isCallOver;
}
