/*
 * Watches the stores of the room and turns their changes into toasts, with one exported hook that
 * mounts the narrower ones. The connection notices work under two shared ids, so each new state
 * can take down what an earlier one left. Failures are read as translation keys, and some are
 * cleared when their notice closes, while those of polls are cleared at once. Sharing errors run
 * the other way, from the desktop application into a store.
 */
import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import {
  dismissToast,
  showErrorNotice,
  showErrorToast,
  showNotice,
  showSuccessNotice,
  showWarningNotice,
} from '#ui-kit/toasts.tsx';
import { createHostHook } from './hostMessages.ts';
import { useAntivirusFirewallWarning } from './useAntivirusFirewallWarning.tsx';
import { useConnectingNotice } from './useConnectingNotice.tsx';
import { useObserved } from '#hooks/useObserved.ts';
import { useRecordingToasts } from './useRecordingToasts.ts';

/** Says what happens to the call: its connection, its devices, its recording and what is shown in it. */
export function useRoomNotices() {
  useRecordingToasts();
  useAntivirusFirewallWarning();
  useConnectingNotice();
  useConnectionNotices();
  useFailureNotices();
}

const lost = 'toast_connection_lost';
const rejoining = 'toast_room_rejoining';
/**
 * No timer, click or close button ends a notice with these options. Whoever shows one needs a path
 * that dismisses it in code.
 */
const untilDismissed = { autoClose: false, closeOnClick: false, closeButton: false } as const;

/** A person who is being moved to another room loses the connection by intention. */
function useConnectionNotices() {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();

  useObserved(
    () => roomStore.isConnectionLost,
    (isLost) => {
      // Stands before the check for a move, so a connection that returns during a move still takes
      // down the warning.
      if (!isLost) dismissToast(lost);
      if (roomStore.isMovingParticipant) return;
      if (isLost) {
        dismissToast(rejoining);
        // A connection that comes up before the room was joined passes in silence, because the
        // success branch also asks for isRoomJoined.
        showWarningNotice(t('admin.notifications.connectionLost'), { toastId: lost, ...untilDismissed });
      } else if (roomStore.isRoomJoined) {
        dismissToast(rejoining);
        // Takes over the id of the rejoining notice but closes after two seconds, so the cleanups
        // for that id cover this notice too.
        showSuccessNotice(t('admin.notifications.connectionEstablished'), { toastId: rejoining, autoClose: 2000 });
      }
    },
  );
  useObserved(
    () => roomStore.isRoomReJoining,
    (isReJoining) => {
      // The end of rejoining dismisses nothing here. The observers of isBetweenCalls and
      // isRoomReJoined below take the notice down.
      if (!isReJoining || roomStore.isMovingParticipant) return;
      dismissToast(lost, rejoining);
      const text = t('admin.notifications.connectionEstablishedRejoining');
      showSuccessNotice(text, { toastId: rejoining, ...untilDismissed });
    },
  );
  // Also when the last attempt has failed: nobody can close this notice.
  useObserved(
    () => participantStore.isBetweenCalls,
    (isBetweenCalls) => !isBetweenCalls && dismissToast(rejoining),
  );
  useObserved(
    () => roomStore.isRoomReJoined,
    (isReJoined) => {
      if (!isReJoined || roomStore.isMovingParticipant) return;
      dismissToast(lost, rejoining);
      // Both lasting notices are gone by now. This one has no id and keeps the default options, so
      // it is left to end by itself.
      showSuccessNotice(t('admin.notifications.roomRejoined'));
    },
  );
  // The lasting notices would otherwise outlive the room, as nothing else would be there to
  // dismiss them.
  useEffect(() => () => dismissToast(lost, rejoining), []);
}

const useSharingErrors = createHostHook<string>((listener) =>
  globalThis.desktopApi?.setSharingErrorNotification(listener),
);

function useFailureNotices() {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const { broadcast, devicesController, embeddedContent, polls, recordBroadcast } = roomStore;

  // The error stays in the store for as long as its notice is open and is reset on closing.
  useObserved(
    () => devicesController.error,
    (error) => error && showErrorNotice(t(error), { onClose: () => devicesController.resetError() }),
  );
  useObserved(
    () => broadcast.error,
    (error) => error && showErrorNotice(t(error), { onClose: () => broadcast.resetError() }),
  );
  // While the dialog is open the observed value is false. If it closes with an error still set,
  // the value changes from false to that error and the notice appears then.
  useObserved(
    // The dialog itself tells of a failed start.
    () => !embeddedContent.isDialogVisible && embeddedContent.error,
    (error) => error && showErrorNotice(t(error), { onClose: () => embeddedContent.resetError() }),
  );
  // Looks at the current value on mounting as well, so a broadcast that already has no owner is
  // announced to someone who has just come in.
  useObserved(
    () => broadcast.hasNoOwnerInRoomNotice,
    (hasNoOwner) => {
      if (!hasNoOwner) {
        dismissToast('broadcast-owner');
        return;
      }
      showNotice(t('room.demo.broadcastNoOwner'), {
        toastId: 'broadcast-owner',
        autoClose: false,
        closeButton: false,
        icon: false,
        onClose: () => broadcast.resetError(),
      });
    },
    { atOnce: true },
  );
  useObserved(
    () => recordBroadcast.errorText,
    (error) => error && showErrorNotice(t(error)),
  );
  useObserved(
    // Their panel closes with a poll, before the last answer to it may be refused.
    () => polls.lastErrorText,
    (error) => {
      // The error is reset right after it is shown, without waiting for the toast to close. The
      // empty value that follows a reset stops here.
      if (!error) return;
      showErrorToast(t(error));
      polls.resetErrors();
    },
    { atOnce: true },
  );
  // Makes no toast itself: the message is wrapped in an Error and left to the screen sharing
  // store.
  useSharingErrors((message) => participantStore.screenTrackSharing.setToggleError(new Error(message)));
}
