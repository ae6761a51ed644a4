/*
 * Leads ChatEmbed through a cycle of attempts. A failure turns 'attempt' into 'pause', whose timer
 * turns it back, until the automatic reloads are used up and 'given up' offers a button. The count
 * of reloads ties this together: as the key of ChatEmbed it mounts a fresh one for each attempt,
 * it sets the length of the pause, and it tells which attempt has failed. Reloads and giving up
 * are both logged and sent to telemetry.
 */
import RefreshCw from 'lucide-react/icons/refresh-cw';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { TelemetryCollector, TelemetryEvent } from '#modules/Telemetry/TelemetryCollector.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { settings } from '../../settings.ts';
import { ChatEmbed, type ChatEmbedProps } from './ChatEmbed.tsx';
import styles from './ChatWithReload.module.css';

const ERROR_TIMEOUT_MS = 20_000;
const MAX_AUTOMATIC_RELOADS = 3;

/**
 * The chat. When it does not open, it is tried again a few times, later each time: a service that starts anew needs a
 * while. Then it is tried when the person asks.
 */
export const ChatWithReload = (props: Omit<ChatEmbedProps, 'errorTimeout' | 'onErrorHandle'>) => {
  const { joinAttemptTracker } = useStores().roomStore.chat;
  const [stage, setStage] = useState<'attempt' | 'pause' | 'given up'>('attempt');
  const [reloadCount, setReloadCount] = useState(0);
  // Holds the reloadCount of the attempt that failed last. It is a ref because it must change at
  // once: a second failure reported before the next render would still see the old state.
  const failedAttempt = useRef<number>(undefined);

  useEffect(() => {
    if (stage !== 'pause') return;
    // The wait grows with the count: one, two and then three times retryDelayMs before the
    // automatic reloads 1, 2 and 3.
    const timer = setTimeout(() => setStage('attempt'), reloadCount * settings.retryDelayMs);
    return () => clearTimeout(timer);
  }, [stage, reloadCount]);

  // A reload by hand skips the pause but raises the count as well, since ChatEmbed needs a new key
  // to start over.
  const reload = (isAuto: boolean) => {
    const attempts = reloadCount + 1;
    setStage(isAuto ? 'pause' : 'attempt');
    setReloadCount(attempts);
    const context = { case: 'chat_join', step: 'chat_reload', result: 'scheduled', isAuto };
    logger.warn('Chat join: scheduling reload', {
      ...context,
      reloadAttemptsCount: attempts,
      ...joinAttemptTracker.getDiagnostics(),
    });
    const attributes = { stage: 'chat_reload', isAuto: String(isAuto), attempt: String(attempts) };
    TelemetryCollector.pushEvent(TelemetryEvent.ChatJoinRetry, attributes);
  };

  const giveUp = () => {
    const reason = 'max_retries_reached';
    TelemetryCollector.pushEvent(TelemetryEvent.ChatLoaded, { success: 'false' });
    TelemetryCollector.pushEvent(TelemetryEvent.ChatJoinFail, { stage: 'chat_reload', reason });
    logger.warn('Chat: reload limit reached', {
      case: 'chat_join',
      step: 'chat_reload',
      result: 'failed',
      reloadAttemptsCount: reloadCount,
      ...joinAttemptTracker.getDiagnostics(),
      reason,
    });
    setStage('given up');
  };

  const handleFailure = () => {
    // One attempt may report several failures.
    if (failedAttempt.current === reloadCount) return;
    failedAttempt.current = reloadCount;
    // Failures at the counts 0, 1 and 2 schedule a reload, and the one at 3 gives up. A reload by
    // hand then makes the count 4, so if that attempt fails too, the retry screen returns without
    // further automatic tries.
    if (reloadCount < MAX_AUTOMATIC_RELOADS) reload(true);
    else giveUp();
  };

  if (stage === 'attempt') {
    return <ChatEmbed {...props} key={reloadCount} errorTimeout={ERROR_TIMEOUT_MS} onErrorHandle={handleFailure} />;
  }
  // Only the drawing stops out of view. The effect above goes on, so the timer of a pause still
  // starts the next attempt.
  if (!props.isVisible) return null;
  return (
    <div className={styles.layer} data-panel-name="chat">
      {stage === 'pause' ? <Loader size={48} /> : <RetryScreen onReload={() => reload(false)} />}
    </div>
  );
};

const RetryScreen = ({ onReload }: { onReload(): void }) => {
  const { t } = useTranslation();
  const reload = t('common.reload');
  return (
    <div className={styles.box}>
      <FigmaTypography size="main-text-bold">{t('errors.chatReload.line1')}</FigmaTypography>
      <FigmaTypography>{t('errors.chatReload.line2', { reload })}</FigmaTypography>
      <IconButton
        id="reload"
        variant="primary"
        icon={<Icon of={RefreshCw} />}
        text={reload}
        className={styles.button}
        onClick={onReload}
      />
    </div>
  );
};
