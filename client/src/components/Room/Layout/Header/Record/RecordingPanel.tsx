import Pause from 'lucide-react/icons/pause';
import Play from 'lucide-react/icons/play';
import Square from 'lucide-react/icons/square';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { isFirstClick } from '#shared/isFirstClick.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import type { IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { RecordIndicator } from './RecordIndicator.tsx';
import styles from './RecordPanel.module.css';

interface RecordingPanelProps {
  /** Stops at the first click. */
  skipConfirmation?: boolean;
  isCentered?: boolean;
}

/** What a moderator needs while the room is recorded. */
export const RecordingPanel = observer(({ skipConfirmation = false, isCentered = false }: RecordingPanelProps) => {
  const { participantStore, recordStore } = useStores();
  const [wasRecording] = useState(recordStore.isRecording);
  return (
    <RecordingPanelLayout isCentered={isCentered}>
      {participantStore.roomPermissions?.canUseRoomRecording && (
        <>
          <RecordStopButton skipConfirmation={skipConfirmation} />
          {recordStore.isPaused ? <RecordResumeButton /> : <RecordPauseButton />}
        </>
      )}
      <RecordIndicator shouldInitialLoadRecord={wasRecording} />
    </RecordingPanelLayout>
  );
});

export const RecordingPanelLayout = ({ isCentered, children }: { isCentered: boolean; children: ReactNode }) => (
  <div className={`${styles.panel} ${isCentered ? styles.centered : ''}`}>{children}</div>
);

export const RecordStopButton = observer(({ skipConfirmation }: { skipConfirmation: boolean }) => {
  const { t } = useTranslation();
  const { recordStore, roomStore } = useStores();
  const { getConfirmation } = useConfirmation();
  const { isDisabled, run } = useCommand();

  const { cloudRoomRecorder } = recordStore;
  const stop = () => run('Stopping room recording', (room) => cloudRoomRecorder.stopRecord(room));
  const ask = () => {
    const { currentRecordId } = cloudRoomRecorder;
    getConfirmation({
      type: 'warn',
      title: t('records.stopConfirmationTitle'),
      body: t('records.stopConfirmation'),
      acceptText: t('common.yes'),
      declineText: t('common.no'),
      onAccept: () => {
        // Somebody else may have ended it meanwhile, and begun the next one.
        const isRunning = recordStore.isRecording || recordStore.isPaused;
        if (isRunning && cloudRoomRecorder.currentRecordId === currentRecordId) void stop();
      },
    });
  };
  return (
    <RecordStopButtonLayout
      tooltip={t(roomStore.recordBroadcast.isStarted ? 'records.stopWithBroadcast' : 'records.stopTooltip')}
      disabled={isDisabled}
      onClick={skipConfirmation ? stop : ask}
    />
  );
});

export const RecordStopButtonLayout = (props: IconButtonProps) => (
  <ToolbarIconButton
    id="stop"
    variant="red"
    icon={<Icon of={Square} fill="currentColor" />}
    data-stats="ui_room_record_stop"
    data-goal="stop_record"
    {...props}
  />
);

export const RecordPauseButton = observer(() => {
  const { t } = useTranslation();
  const { cloudRoomRecorder } = useStores().recordStore;
  const { isDisabled, run } = useCommand();
  return (
    <RecordPauseButtonLayout
      tooltip={t('records.pauseTooltip')}
      disabled={isDisabled}
      onClick={(event) =>
        isFirstClick(event) && run('Pausing room recording', (room) => cloudRoomRecorder.pauseRecord(room))
      }
    />
  );
});

export const RecordPauseButtonLayout = (props: IconButtonProps) => (
  <ToolbarIconButton id="pause" icon={<Icon of={Pause} />} data-stats="ui_room_record_pause" {...props} />
);

export const RecordResumeButton = observer(() => {
  const { t } = useTranslation();
  const { cloudRoomRecorder } = useStores().recordStore;
  const { isDisabled, run } = useCommand();
  return (
    <RecordResumeButtonLayout
      tooltip={t('records.resumeTooltip')}
      disabled={isDisabled}
      onClick={(event) =>
        isFirstClick(event) && run('Resuming room recording', (room) => cloudRoomRecorder.resumeRecord(room))
      }
    />
  );
});

export const RecordResumeButtonLayout = (props: IconButtonProps) => (
  <ToolbarIconButton id="resume" icon={<Icon of={Play} />} data-stats="ui_room_record_resume" {...props} />
);

/** How a button has the recorder do something with this room. */
function useCommand() {
  const { recordStore, roomStore } = useStores();
  const { isBusy, isAwaitingNewStatus } = recordStore.cloudRoomRecorder;
  const run = (message: string, send: (room: { roomId: string; spaceId: string }) => Promise<void>) => {
    logger.info(message);
    const { id: roomId, spaceId } = roomStore;
    if (roomId && spaceId) void send({ roomId, spaceId });
  };
  return { isDisabled: isBusy || isAwaitingNewStatus, run };
}
