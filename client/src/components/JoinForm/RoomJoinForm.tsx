import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { urlQueryService } from '#shared/urlQueryService.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { JoinContext } from './JoinContext.tsx';
import { JoinSteps } from './JoinSteps/JoinSteps.tsx';
import { checkUserName } from './JoinSteps/UserNameForm/checkUserName.ts';
import { useHardwareInfo } from './useHardwareInfo.ts';

interface RoomJoinFormProps {
  /** With every press, key and input, also in the form's menus and dialogs. */
  onUse(): void;
}

/** What a person sees before a call: their devices and their name, and the notice while they wait to be let in. */
export const RoomJoinForm = observer(({ onUse }: RoomJoinFormProps) => {
  const { authStore, participantStore, roomStore, userStore } = useStores();
  const { settledLink } = roomStore.accessLinks;
  useHardwareInfo();

  if (roomStore.isRoomJoined || roomStore.isRoomReJoining || !participantStore.getRoomRole()) return null;
  // The form takes over the name of the account when it opens.
  const isNameAwaited = authStore.isUser && !userStore.isUserInfoFetched;
  // The step is chosen once, by the role that a link may be about to change.
  const isLinkAwaited = settledLink === undefined;
  if (isLinkAwaited || isNameAwaited) return <FullPageLoader />;

  const name = urlQueryService.userParams.participantName || userStore.username;
  // One that will not do has to be corrected.
  const isNameKnown = Boolean(name && !checkUserName(name, true));
  const isAudience = roomStore.isWebinar && !participantStore.canModerateRoom;
  return (
    <JoinContext>
      {/* An input is told of on its way up: drawing anew before its field has heard of it takes back what was typed. */}
      <div style={{ display: 'contents' }} onClickCapture={onUse} onKeyDownCapture={onUse} onInput={onUse}>
        <JoinSteps isParticipantInfoReadOnly={Boolean(settledLink?.name) || (isNameKnown && isAudience)} />
      </div>
    </JoinContext>
  );
});
