import { observer } from 'mobx-react-lite';
import { useStores } from '../../modules/Root/StoresContext.ts';
import { urlQueryService } from '../../modules/Shared/urlQueryService.ts';
import { FullPageLoader } from '../../ui-kit/components/FullPageLoader.tsx';
import { JoinContext } from './JoinContext.tsx';
import { JoinSteps } from './JoinSteps/JoinSteps.tsx';
import { useHardwareInfo } from './useHardwareInfo.ts';

/** What a person sees before a call: their devices and their name, and the notice while they wait to be let in. */
export const RoomJoinForm = observer(() => {
  const { participantStore, paymentStore, roomStore, userStore } = useStores();
  const { roomAccessLink } = roomStore.accessLinks;
  useHardwareInfo();

  if (roomStore.isRoomJoined || roomStore.isRoomReJoining || !participantStore.getRoomRole()) return null;
  if (!paymentStore.currentPlan || roomAccessLink === undefined) return <FullPageLoader />;

  const isNameKnown = Boolean(urlQueryService.userParams.participantName || userStore.username);
  const isAudience = roomStore.isWebinar && !participantStore.canModerateRoom;
  return (
    <JoinContext>
      <JoinSteps isParticipantInfoReadOnly={Boolean(roomAccessLink?.name) || (isNameKnown && isAudience)} />
    </JoinContext>
  );
});
