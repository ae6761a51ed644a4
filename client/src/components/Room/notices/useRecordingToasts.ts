import { toast } from 'react-toastify';
import { useTranslation } from '#locales/useTranslation.ts';
import { RecordCommonState } from '#modules/Record/RecordState.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { dismissNamedToast, showNamedToast } from './namedToasts.ts';
import { useObserved } from '#hooks/useObserved.ts';

/** Says when the call is recorded, or streamed to another service, and when that ends. */
export function useRecordingToasts() {
  const { t } = useTranslation();
  const { participantStore, recordStore, roomStore } = useStores();
  const { cloudRoomRecorder } = recordStore;
  const { recordBroadcast } = roomStore;

  const textOfStart = (previous: RecordCommonState | undefined) => {
    if (roomStore.isRoomJoined && previous === RecordCommonState.Paused) return t('records.user.resumed');
    if (participantStore.canModerateRoom) return t('records.admin.started');
    return roomStore.isRoomJoined ? t('records.user.started') : t('records.user.alreadyStarted');
  };

  useObserved(
    () => recordStore.state,
    (state, previous) => {
      if (state === RecordCommonState.Error) toast.error(t('errors.roomRecordError'));
      if (state === RecordCommonState.InProgress) {
        dismissNamedToast('record_paused');
        showNamedToast('record_started', () => toast.success(textOfStart(previous)));
      }
      if (state === RecordCommonState.Paused) {
        dismissNamedToast('record_started');
        showNamedToast('record_paused', () => toast.success(t('records.user.paused')));
      }
      if (state === RecordCommonState.Stopped) {
        showNamedToast('record_stopped', () => toast.success(t('records.admin.stopped')));
      }
    },
  );

  useObserved(
    () => recordBroadcast.status,
    (status) => {
      if (!participantStore.canUseRecordBroadcasting) return;
      if (status === 'recording' && recordBroadcast.isStartedByMe) {
        dismissNamedToast('record_started', 'record_broadcast_stopped');
        showNamedToast('record_broadcast_started', () => toast.success(t('records.broadcast.started')));
      }
      if (status === 'stopped') {
        dismissNamedToast('record_broadcast_started');
        showNamedToast('record_broadcast_stopped', () => toast.success(t('records.broadcast.stopped')));
      }
    },
  );

  useObserved(
    () => cloudRoomRecorder.errorText,
    (error) => error && toast.error(t(error), { onClose: () => cloudRoomRecorder.resetError() }),
  );
}
