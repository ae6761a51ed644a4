/*
 * Translates changes of the recorder, the call and the broadcast into toasts. Ordinary news is
 * brief and replaces what it outdates, while a recording or broadcast that broke off leaves an
 * error that stays until the next one starts, the call ends or the screen goes. Most reactions
 * keep quiet while the participant is being moved between rooms.
 */
import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { brokenOff, RecordCommonState, RecordState } from '#modules/Record/RecordState.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { dismissToast, showErrorNotice, showSuccessNotice } from '#ui-kit/toasts.tsx';
import { useObserved } from '#hooks/useObserved.ts';

/** Only the last news of a recording holds. */
function tell(text: string, toastId: 'record_started' | 'record_paused' | 'record_stopped') {
  // The three ids exclude each other, so a quick pause and resume never leaves contradictory
  // toasts.
  dismissToast('record_started', 'record_paused', 'record_stopped');
  showSuccessNotice(text, { toastId });
}

/** Their host speaks to others, and may not look for minutes. */
const broken = 'record_broken_off';
const brokenBroadcast = 'record_broadcast_broken_off';

/** Says when the call is recorded, or streamed to another service, and when that ends. */
export function useRecordingToasts() {
  const { t } = useTranslation();
  const { participantStore, recordStore, roomStore } = useStores();
  const { cloudRoomRecorder } = recordStore;
  const { recordBroadcast } = roomStore;

  // The order matters: resuming reads the same for everybody in the room, then moderators get
  // their own text. Guests not yet joined learn that recording had already started.
  const textOfStart = (previous: RecordCommonState | undefined) => {
    if (roomStore.isRoomJoined && previous === RecordCommonState.Paused) return t('records.user.resumed');
    if (participantStore.canModerateRoom) return t('records.admin.started');
    return roomStore.isRoomJoined ? t('records.user.started') : t('records.user.alreadyStarted');
  };

  useObserved(
    () => recordStore.state,
    (state, previous) => {
      // What a move finds in the other room is no news, but guests are to know that they are recorded.
      const isKnown = participantStore.canModerateRoom || state !== RecordCommonState.InProgress;
      if (roomStore.isMovingParticipant && isKnown) return;
      if (state === RecordCommonState.InProgress) tell(textOfStart(previous), 'record_started');
      if (state === RecordCommonState.Paused) tell(t('records.user.paused'), 'record_paused');
      if (state === RecordCommonState.Stopped) tell(t('records.admin.stopped'), 'record_stopped');
    },
  );

  useObserved(
    () => cloudRoomRecorder.status,
    (status, previous) => {
      // Stands before the guard below, so an outdated error goes even during a move.
      if (cloudRoomRecorder.isActive) dismissToast(broken);
      if (!participantStore.canModerateRoom || roomStore.isMovingParticipant) return;
      // Recording to Aborted is told, but a broken status that directly follows Idle is not, as no
      // recording was seen to run.
      if (brokenOff.has(status) && previous !== RecordState.Idle) {
        showErrorNotice(t('errors.roomRecordError'), { toastId: broken, autoClose: false });
      }
    },
  );
  useObserved(
    () => roomStore.isInCall,
    (isInCall) => !isInCall && dismissToast(broken, brokenBroadcast),
  );
  useEffect(() => () => dismissToast(broken, brokenBroadcast), []);

  const isBroadcastNews = () => participantStore.canUseRecordBroadcasting && !roomStore.isMovingParticipant;
  useObserved(
    () => recordBroadcast.status,
    (status) => {
      if (!isBroadcastNews()) return;
      // Only the person who started the broadcast is told that it began.
      if (status === 'recording' && recordBroadcast.isStartedByMe) {
        dismissToast('record_started', 'record_broadcast_stopped');
        showSuccessNotice(t('records.broadcast.started'), { toastId: 'record_broadcast_started' });
      }
      if (status === 'stopped') {
        dismissToast('record_broadcast_started');
        // A failure is also a stop, and the two observers may run in either order. If the failure
        // is known, the short notice is skipped here; if it comes later, the observer of hasFailed
        // removes the short one.
        if (recordBroadcast.hasFailed) return;
        showSuccessNotice(t('records.broadcast.stopped'), { toastId: 'record_broadcast_stopped' });
      }
    },
  );
  useObserved(
    () => recordBroadcast.hasFailed,
    (hasFailed) => {
      // Clearing needs no permission check, so the error can't get stuck when rights change or a
      // move is under way.
      if (!hasFailed) dismissToast(brokenBroadcast);
      else if (isBroadcastNews()) {
        dismissToast('record_broadcast_stopped');
        showErrorNotice(t('records.broadcast.stopped'), { toastId: brokenBroadcast, autoClose: false });
      }
    },
  );

  // Closing the notice resets the error, so that the same one can count as a change again.
  useObserved(
    () => cloudRoomRecorder.errorText,
    (error) => error && showErrorNotice(t(error), { onClose: () => cloudRoomRecorder.resetError() }),
  );
}
