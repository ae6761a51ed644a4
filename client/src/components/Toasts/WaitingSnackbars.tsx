/*
 * Shows moderators a notice when people wait to enter a room, either for one person with a button
 * to let them in, or for several with a button to open the waiting room. Both share a layout with
 * a hide button and go to the waiting room's toast container. While a notice is mounted it records
 * its kind in the waiting room management, and it resets that record on leaving if no other kind
 * has taken over.
 */
import Clock from 'lucide-react/icons/clock';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ToastContainer } from '#shared/ui.ts';
import { WaitingSnackbarState } from '#modules/WaitingRoom/WaitingRoomManagement.ts';
import type { WaitingUser } from '#modules/WaitingRoom/WaitingUser.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { createToast, dismissToast } from '#ui-kit/toasts.tsx';
import styles from './WaitingSnackbars.module.css';

/** Tells a moderator that somebody waits to be let in: the one given, or several people. */
export function showWaitingSnackbar(isCompact: boolean, waitingUser?: WaitingUser) {
  // Whether a person is given decides both the id and the content, so the two cannot disagree.
  const toastId = waitingUser ? WaitingToast.User : WaitingToast.Crowd;
  const content = waitingUser ? (
    <WaitingUserSnackbar toastId={toastId} waitingUser={waitingUser} />
  ) : (
    <WaitingCrowdSnackbar toastId={toastId} />
  );
  showToast(content, { toastId, withWidth: { isCompact, width: 344 } });
}

/**
 * Takes the ids of the kinds to remove, so one notice can go while the other stays.
 */
export function dismissWaitingSnackbars(...toastIds: WaitingToast[]) {
  dismissToast(...toastIds);
}

/**
 * One fixed id for each kind, which lets a notice be dismissed from elsewhere without a handle to
 * it.
 */
export const WaitingToast = { User: 'waiting-user-snackbar', Crowd: 'waiting-crowd-snackbar' } as const;
/**
 * The type shares its name with the object and is the union of its values, so a new entry there
 * extends it by itself.
 */
export type WaitingToast = (typeof WaitingToast)[keyof typeof WaitingToast];

/**
 * Shared options of both notices. They close by themselves after ten seconds and have no cross,
 * since the layout brings its own hide button.
 */
const showToast = createToast('default', {
  containerId: ToastContainer.WaitingRoom,
  closeButton: false,
  autoClose: 10_000,
});

const WaitingUserSnackbar = observer(({ toastId, waitingUser }: { toastId: string; waitingUser: WaitingUser }) => {
  const { t } = useTranslation();
  const { waitingRoomManagement } = useStores().roomStore;
  // Marks that a single person is being announced for as long as this notice is mounted.
  useSnackbarState(WaitingSnackbarState.OneWaiting);
  return (
    <Snackbar toastId={toastId} text={t('waitingRoom.userWaitingSnackbar', { name: waitingUser.name })}>
      <IconButton
        id="waiting-user-allow"
        size="small"
        variant="primary-green"
        className={styles.main}
        text={t('waitingRoom.allow')}
        onClick={() => void waitingRoomManagement.allowParticipantEnterRoom(waitingUser.waitId)}
      />
    </Snackbar>
  );
});

const WaitingCrowdSnackbar = observer(({ toastId }: { toastId: string }) => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  // The counterpart for several people. The kind differs from the one above, which is how the
  // clean-up tells the two notices apart.
  useSnackbarState(WaitingSnackbarState.CrowdWaiting);
  return (
    <Snackbar
      toastId={toastId}
      text={t(
        roomStore.isWebinar ? 'waitingRoom.crowdWaitingSnackbarWebinar' : 'waitingRoom.crowdWaitingSnackbarConference',
      )}
    >
      <IconButton
        id="snackbar-open-waiting-room"
        size="small"
        variant="primary"
        className={styles.main}
        text={t('waitingRoom.openWaitingRoom')}
        onClick={() => uiStore.openWaitingRooms()}
      />
    </Snackbar>
  );
});

/**
 * Common frame of both notices: the text with a clock, the hide button and then the action passed
 * as children. Hiding only dismisses the toast and neither admits nor refuses anybody.
 */
const Snackbar = ({ toastId, text, children }: { toastId: string; text: string; children: ReactNode }) => {
  const { t } = useTranslation();
  return (
    <div className={styles.snackbar}>
      <div className={styles.text}>
        <Icon of={Clock} size={20} />
        <span>{text}</span>
      </div>
      <div className={styles.buttons}>
        <IconButton
          id="waiting-user-hide"
          size="small"
          text={t('waitingRoom.hide')}
          onClick={() => dismissToast(toastId)}
        />
        {children}
      </div>
    </div>
  );
};

/**
 * Ties the recorded state to the life of a notice: it is set after mounting and cleared after
 * unmounting, whether the toast timed out or was dismissed.
 */
function useSnackbarState(state: WaitingSnackbarState) {
  const { waitingRoomManagement } = useStores().roomStore;
  useEffect(() => {
    waitingRoomManagement.setWaitingSnackbarState(state);
    // Suppose the notice for one person is fading when the one for a crowd mounts. The record then
    // says crowd, the clean-up of the first sees a kind that is not its own and leaves it. Without
    // the check it would reset the record while the second notice is still on the screen.
    return () => {
      // The next notice may stand already when this one has faded away.
      if (waitingRoomManagement.waitingSnackbarState !== state) return;
      // Reached only when the record still holds this notice's own kind.
      waitingRoomManagement.setWaitingSnackbarState(WaitingSnackbarState.Initial);
    };
  }, [waitingRoomManagement, state]);
}
