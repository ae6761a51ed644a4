/*
 * Starts the cloud recording and shows whether that is possible now. RecordStartButton gathers
 * plan, recorder and broadcast state into one flag, the layout draws the result, and a click ends
 * in startRecord. A separate hook watches the recorder's status and keeps a loading notice up
 * during the start. Without the plan's feature the layout swaps the button for an explanation.
 */
import CircleDot from 'lucide-react/icons/circle-dot';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { RecordCommonState, RecordState } from '#modules/Record/RecordState.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { dismissToast, showLoadingNotice } from '#ui-kit/toasts.tsx';
import { PlanHint } from './PlanHint.tsx';
import styles from './RecordPanel.module.css';

interface RecordStartButtonProps extends IconButtonProps {
  /** Leaves out the notice that the recorder takes its time. */
  disablePendingToast?: boolean;
}

export const RecordStartButton = observer(({ disablePendingToast = false, ...props }: RecordStartButtonProps) => {
  const { paymentStore, recordStore, roomStore } = useStores();
  const { cloudRoomRecorder: recorder, state } = recordStore;
  // The wish goes in as an argument because a hook must not be called conditionally.
  usePendingToast(!disablePendingToast);

  const isInPlan = Boolean(paymentStore.currentPlan?.features.cloudRecording);
  // A single failing condition blocks the start. A broadcast that is still pending counts as well,
  // and so does a recorder that has not been initialized.
  const isEnabled =
    isInPlan &&
    state !== RecordCommonState.InProgress &&
    state !== RecordCommonState.Maintenance &&
    !recorder.isBusy &&
    !recorder.isAwaitingNewStatus &&
    roomStore.recordBroadcast.status !== 'pending' &&
    recorder.initialized;

  const start = () => {
    const { id: roomId, spaceId } = roomStore;
    // The disabled state of the button says nothing about the ids, so they are checked here. A
    // missing one is logged, and no request goes out.
    if (!roomId || !spaceId || !isEnabled) {
      const context = { case: 'RecordStartButton', roomId, spaceId, isEnabled };
      logger.error("Record: Couldn't start cloud recording", context);
      return;
    }
    logger.info('Starting cloud room recording');
    void recorder.startRecord({ roomId, spaceId });
  };
  return <RecordStartButtonLayout {...props} isInPlan={isInPlan} isEnabled={isEnabled} onClick={start} />;
});

interface RecordStartButtonLayoutProps extends IconButtonProps {
  isInPlan: boolean;
  isEnabled: boolean;
}

/**
 * Here onClick and tooltipProps are taken out of the props on purpose: the variant without a plan
 * gets no click handler, and the spread of the rest can't overwrite the merged tooltip settings.
 */
export const RecordStartButtonLayout = ({
  isInPlan,
  isEnabled,
  onClick,
  tooltipProps,
  ...props
}: RecordStartButtonLayoutProps) => {
  const { t } = useTranslation();
  const common = {
    id: 'record',
    icon: <Icon of={CircleDot} className={styles.recordIcon} />,
    hideTextBreakPoint: MediaQuery.WIDTH_568,
    disabled: !isEnabled,
    tooltipProps: { isInteractive: true, delayHide: 300, ...tooltipProps },
    'data-stats': 'ui_call_record',
    'data-goal': 'call_record',
  } as const;
  // Whatever blocks the start shows as loading here, maintenance included.
  if (isInPlan) {
    return (
      <ToolbarIconButton
        {...common}
        text={t('records.start')}
        loading={!isEnabled}
        tooltip={t('records.startTooltip')}
        onClick={onClick}
        {...props}
      />
    );
  }
  // Text and tooltip come after the caller's props and can't be replaced. If the caller passes
  // isInteractive: false, the merged settings hold false and hideLink becomes true, so the hint
  // shows no link that the pointer couldn't reach.
  return (
    <IconButton
      // No button: browsers tell nobody of a pointer over a disabled one, and the tooltip matters here.
      as="div"
      {...common}
      autoSmallBreakPoint={MediaQuery.COMMON_PANELS_VIEW_IN_ROOM_BP_SMALL_BUTTONS}
      {...props}
      text={t('records.disabledRecordingButton')}
      tooltip={
        <PlanHint
          text="records.disabledRecordingHint"
          stats="record_disabled_tooltip"
          hideLink={!common.tooltipProps.isInteractive}
        />
      }
    />
  );
};

const PENDING_TOAST = 'record_pending';

/** Stands from when the recorder is called until it records or gives up, unless somebody closes it. */
function usePendingToast(isWanted: boolean) {
  const { t } = useTranslation();
  const { cloudRoomRecorder } = useStores().recordStore;
  // Both states count as pending, so the step from New to Pending leaves the observed value true.
  useObserved(
    () => cloudRoomRecorder.status === RecordState.New || cloudRoomRecorder.status === RecordState.Pending,
    (isPending) => {
      if (!isWanted) return;
      if (isPending) showLoadingNotice(t('records.admin.delay100s'), { toastId: PENDING_TOAST });
      else dismissToast(PENDING_TOAST);
    },
    { atOnce: true },
  );
  // RecordToolbar replaces the start button with RecordingPanel once the recording runs. The
  // observer goes away with the button, so the notice has to be taken down on unmount.
  useEffect(() => () => dismissToast(PENDING_TOAST), []);
}
