import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isAnonymousEmail } from '#shared/email.ts';
import { JoinApprovalStatus } from '#shared/rooms.ts';
import { GridSnackbar } from '#ui-kit/components/Snackbar/GridSnackbar.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { PageLayout } from '../../PageLayout/PageLayout.tsx';
import { WaitingRoomWebinar } from '../WaitingRoom/Webinar/WaitingRoomWebinar.tsx';
import { DeviceSelect } from './DeviceSelect/DeviceSelect.tsx';
import styles from './JoinSteps.module.css';
import { Footer } from './Step/Footer.tsx';
import { Step } from './Step/Step.tsx';
import { useDevicesAccess } from './useDevicesAccess.ts';
import { UserNameFormWrapper } from './UserNameForm/UserNameFormWrapper.tsx';

export const JoinStepType = {
  /** The name alone: for the audience of a webinar. */
  UserName: 'user_name',
  /** The devices, and the name beside them where it is needed. */
  DeviceSelect: 'device_select',
} as const;
export type JoinStepType = (typeof JoinStepType)[keyof typeof JoinStepType];

interface JoinStepsProps {
  isParticipantInfoReadOnly: boolean;
}

/** Chooses what the person is asked for, and shows the notice in its place while they wait to be let in. */
export const JoinSteps = observer(({ isParticipantInfoReadOnly }: JoinStepsProps) => {
  const { authStore, participantStore, roomStore, uiStore } = useStores();
  const { waitingRoom, roomCall, accessLinks, isWebinar } = roomStore;
  // The person must not lose what they are doing to another screen.
  const [step] = useState(() =>
    isWebinar && !participantStore.isWebinarHost ? JoinStepType.UserName : JoinStepType.DeviceSelect,
  );
  const { deviceStore } = participantStore;
  useEffect(() => {
    if (step === JoinStepType.UserName) deviceStore.joinWithDevicesOff();
  }, [step, deviceStore]);
  const isWaitingRoomVisible = useIsWaiting();
  const isFooterVisible = useIsFooterVisible() && !isWaitingRoomVisible;
  const isFooterUnderJoinButton = useMediaQuery(MediaQuery.HEIGHT_800);
  useDevicesAccess(isWaitingRoomVisible);

  const { isCompact } = uiStore;
  const nameForm = <UserNameFormWrapper isCompact={isCompact} isParticipantInfoReadOnly={isParticipantInfoReadOnly} />;
  const frame = { isFooterVisible, isFooterUnderJoinButton };

  if (isWaitingRoomVisible && isWebinar) {
    return (
      <JoinPage isCentred>
        <Step {...frame} width={600} isWaitingRoomVisible>
          <WaitingRoomWebinar
            isCompact={isCompact}
            isError={waitingRoom.isConnectionError}
            isReconnecting={waitingRoom.isConnecting || roomStore.isRoomJoining}
            onTryJoin={() => void roomStore.joinCall(participantStore.participantInfo)}
          />
        </Step>
      </JoinPage>
    );
  }

  if (step === JoinStepType.UserName) {
    return (
      <JoinPage isCentred>
        <Step {...frame} width={600}>
          {nameForm}
          {isFooterVisible && <Footer />}
        </Step>
      </JoinPage>
    );
  }

  // After a failure the person may check their devices and try again.
  const hasJoinFailed = Boolean(roomCall?.isJoinCallFailed) && !waitingRoom.isJoinApprovalNeeded;
  const hasFailed = waitingRoom.isConnectionError || hasJoinFailed;
  const hasNameForm = !accessLinks.roomAccessLink?.name && (roomStore.isIframe || !authStore.isUser);
  return (
    <JoinPage isCentred={isWaitingRoomVisible}>
      <DeviceSelect {...frame} isWaitingRoomVisible={isWaitingRoomVisible && !hasFailed}>
        {hasNameForm && nameForm}
      </DeviceSelect>
    </JoinPage>
  );
});

const JoinPage = observer(({ isCentred, children }: { isCentred: boolean; children: ReactNode }) => {
  const { spaceId } = useStores().roomStore;
  return (
    <PageLayout withBackground spaceId={spaceId ?? undefined} className={isCentred ? styles.centred : styles.page}>
      {children}
      <MobileToastContainer />
    </PageLayout>
  );
});

const MobileToastContainer = () => <GridSnackbar position="top-center" style={underHeader} />;

const underHeader = {
  top: 66,
  left: '50%',
  alignItems: 'center',
  width: 400,
  maxWidth: '100%',
  transform: 'translateX(-50%)',
};

/** The notice stays when the waiting room lets the person in, until the call is there. */
function useIsWaiting(): boolean {
  const { waitingRoom } = useStores().roomStore;
  const { joinApproval, hasUsernameToJoinRoom } = waitingRoom;
  const [wasApprovalNeeded, setApprovalNeeded] = useState(false);
  if (!wasApprovalNeeded && joinApproval === JoinApprovalStatus.NeedApprove) setApprovalNeeded(true);
  return hasUsernameToJoinRoom && (wasApprovalNeeded || joinApproval !== JoinApprovalStatus.NotNeedApprove);
}

/** Whoever has an account of their own agreed to the terms when they made it. */
function useIsFooterVisible(): boolean {
  const { authStore, userStore } = useStores();
  return !authStore.isUser || isAnonymousEmail(userStore.email ?? '');
}
