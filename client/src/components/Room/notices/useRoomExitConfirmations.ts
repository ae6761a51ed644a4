/*
 * Turns two wishes kept in the UI store into confirmation dialogs. A flag that becomes true opens
 * its dialog, and accepting calls the store to leave or to end the call. Declining or closing
 * lowers the flag again, so that the next wish is a change that can be observed.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { RoomLeavingState } from '#shared/rooms.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { useObserved } from '#hooks/useObserved.ts';

/** Asks before the person leaves, or ends the call for everybody. Only an accepted question takes them out. */
export function useRoomExitConfirmations() {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  const { getConfirmation } = useConfirmation();

  // The group is the prefix of four translation keys: 'room.confirmExit' gives
  // 'room.confirmExit.title' and so on. Another group needs all four.
  const ask = (group: 'room.confirmExit' | 'room.confirmKickAllAndExit', accept: () => unknown, stay: () => void) =>
    getConfirmation({
      type: 'warn',
      title: t(`${group}.title`),
      body: t(`${group}.text`),
      acceptText: t(`${group}.confirmButton`),
      declineText: t(`${group}.dismissButton`),
      onAccept: accept,
      onDecline: stay,
      onClose: stay,
    });

  useObserved(
    () => uiStore.hasIntentToLeaveRoom,
    (isWanted) =>
      isWanted &&
      ask(
        'room.confirmExit',
        () => uiStore.leaveRoom(RoomLeavingState.Left),
        () => uiStore.setIntentToLeaveRoom(false),
      ),
  );
  useObserved(
    () => uiStore.hasIntentToKickAllAndLeaveRoom,
    (isWanted) =>
      isWanted &&
      ask(
        'room.confirmKickAllAndExit',
        () => uiStore.kickAllAndLeaveRoom(),
        () => uiStore.setIntentToKickAllAndLeaveRoom(false),
      ),
  );
}
