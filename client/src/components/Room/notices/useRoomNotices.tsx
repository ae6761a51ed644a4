import { useEffect } from 'react';
import { toast } from 'react-toastify';
import { useCommonToast } from '#hooks/useCommonToast.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { createHostHook } from './hostMessages.ts';
import { dismissNamedToast, showNamedToast } from './namedToasts.ts';
import { useAntivirusFirewallWarning } from './useAntivirusFirewallWarning.tsx';
import { useConnectingNotice } from './useConnectingNotice.tsx';
import { useObserved } from '#hooks/useObserved.ts';
import { useRecordingToasts } from './useRecordingToasts.ts';
import { useTimeLimitWarning } from './useTimeLimitWarning.ts';

/** Says what happens to the call: its connection, its devices, its recording and what is shown in it. */
export function useRoomNotices() {
  useCommonToast();
  useRecordingToasts();
  useAntivirusFirewallWarning();
  useConnectingNotice();
  useTimeLimitWarning();
  useConnectionNotices();
  useFailureNotices();
}

const lost = 'toast_connection_lost';
const rejoining = 'toast_room_rejoining';
const untilDismissed = { autoClose: false, closeOnClick: false, closeButton: false } as const;

/** A person who is being moved to another room loses the connection by intention. */
function useConnectionNotices() {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();

  useObserved(
    () => roomStore.isConnectionLost,
    (isLost) => {
      if (!isLost) dismissNamedToast(lost);
      if (roomStore.isMovingParticipant) return;
      if (isLost) {
        dismissNamedToast(rejoining);
        showNamedToast(lost, () => toast.warning(t('admin.notifications.connectionLost'), untilDismissed));
      } else if (roomStore.isRoomJoined) {
        showNamedToast(rejoining, () =>
          toast.success(t('admin.notifications.connectionEstablished'), { autoClose: 2000 }),
        );
      }
    },
  );
  useObserved(
    () => roomStore.isRoomReJoining,
    (isReJoining) => {
      if (!isReJoining || roomStore.isMovingParticipant) return;
      dismissNamedToast(lost);
      showNamedToast(rejoining, () =>
        toast.success(t('admin.notifications.connectionEstablishedRejoining'), untilDismissed),
      );
    },
  );
  // Also when the last attempt has failed: nobody can close this notice.
  useObserved(
    () => participantStore.isBetweenCalls,
    (isBetweenCalls) => !isBetweenCalls && dismissNamedToast(rejoining),
  );
  useObserved(
    () => roomStore.isRoomReJoined,
    (isReJoined) => {
      if (!isReJoined || roomStore.isMovingParticipant) return;
      dismissNamedToast(lost, rejoining);
      toast.success(t('admin.notifications.roomRejoined'));
    },
  );
  useEffect(() => () => dismissNamedToast(lost, rejoining), []);
}

const useSharingErrors = createHostHook<string>((listener) =>
  globalThis.desktopApi?.setSharingErrorNotification(listener),
);

function useFailureNotices() {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const { broadcast, devicesController, recordBroadcast } = roomStore;

  useObserved(
    () => devicesController.error,
    (error) => error && toast.error(t(error), { onClose: () => devicesController.resetError() }),
  );
  useObserved(
    () => broadcast.error,
    (error) => error && toast.error(t(error), { onClose: () => broadcast.resetError() }),
  );
  useObserved(
    () => broadcast.hasNoOwnerInRoomNotice,
    (hasNoOwner) => {
      if (!hasNoOwner) {
        dismissNamedToast('broadcast-owner');
        return;
      }
      showNamedToast('broadcast-owner', () =>
        toast(t('room.demo.broadcastNoOwner'), {
          ...untilDismissed,
          closeOnClick: true,
          icon: false,
          onClose: () => broadcast.resetError(),
        }),
      );
    },
    { atOnce: true },
  );
  useObserved(
    () => recordBroadcast.errorText,
    (error) => error && toast.error(t(error)),
  );
  useSharingErrors((message) => participantStore.screenTrackSharing.setToggleError(new Error(message)));
}
