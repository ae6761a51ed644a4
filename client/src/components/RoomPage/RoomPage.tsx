import { observer } from 'mobx-react-lite';
import { useParams } from 'react-router';
import { SpaceRole } from '../../modules/Roles/roles.ts';
import { AppRoute } from '../../modules/Shared/routes.ts';
import { Loader } from '../../ui-kit/components/Loader.tsx';
import { absoluteCenterStyle } from '../../ui-kit/textStyles.ts';
import { PageLayout } from '../PageLayout/PageLayout.tsx';
import { CallFinishedWaitDialog, useReEntryRestriction } from '../Room/places.tsx';
import { Room } from '../Room/Room.tsx';

/** The page of a room: the room itself, unless the person has to wait before they may enter it again. */
export default observer(function RoomPage() {
  const { roomAlias = '' } = useParams();
  const restriction = useReEntryRestriction(roomAlias);

  if (!restriction) {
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
