/*
 * Shows the state of the recording as an icon with the running time. RecordIndicator reads the
 * stores and picks icon and tooltip, and RecordIndicatorLayout draws them from plain props without
 * touching a store. The compact view has no tooltip.
 */
import CircleDot from 'lucide-react/icons/circle-dot';
import CirclePause from 'lucide-react/icons/circle-pause';
import Radio from 'lucide-react/icons/radio';
import type { LucideIcon } from 'lucide-react';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import styles from './RecordPanel.module.css';
import { useRecordTimer } from './useRecordTimer.ts';

interface RecordIndicatorProps {
  /** Asks the service how long the recording is by now. */
  shouldInitialLoadRecord?: boolean;
}

/** Tells everybody that the call is recorded, and for how long. */
export const RecordIndicator = observer(({ shouldInitialLoadRecord = false }: RecordIndicatorProps) => {
  const { t } = useTranslation();
  const { recordStore, roomStore, uiStore } = useStores();
  // The hook has to stay above the early returns, because React needs the same hooks in the same
  // order on each render.
  const time = useRecordTimer(shouldInitialLoadRecord);
  const common = { time, hasTooltip: !uiStore.isCompact };

  // The pause is checked first, so a paused recording shows the pause sign even while a broadcast
  // runs.
  if (recordStore.isPaused) {
    return <RecordIndicatorLayout {...common} isPaused icon={CirclePause} tooltip={t('records.user.pauseTooltip')} />;
  }
  // One sign stands for recording and broadcast together here, as BroadcastIndicator renders
  // nothing while isRecording is set.
  if (roomStore.recordBroadcast.isStarted) {
    return <RecordIndicatorLayout {...common} icon={Radio} tooltip={t('records.user.recordWithBroadcastTooltip')} />;
  }
  return <RecordIndicatorLayout {...common} icon={CircleDot} tooltip={t('records.user.recordTooltip')} />;
});

interface RecordIndicatorLayoutProps {
  icon: LucideIcon;
  tooltip: string;
  time: string;
  hasTooltip: boolean;
  isPaused?: boolean;
}

/**
 * The icon carries the tooltip's text as its label too, which keeps the meaning available when the
 * tooltip is disabled. The special icon style is chosen by comparing the component itself, so
 * another icon for plain recording would lose it unless the comparison changes along with it.
 */
export const RecordIndicatorLayout = ({ icon, tooltip, time, hasTooltip, isPaused }: RecordIndicatorLayoutProps) => (
  <Tooltip title={tooltip} disabled={!hasTooltip}>
    <div className={`${styles.indicator} ${isPaused ? styles.paused : ''}`} data-testid="record-indicator">
      <Icon of={icon} size={20} aria-label={tooltip} className={icon === CircleDot ? styles.recordIcon : undefined} />
      <FigmaTypography size="main-text-medium">{time}</FigmaTypography>
    </div>
  </Tooltip>
);
