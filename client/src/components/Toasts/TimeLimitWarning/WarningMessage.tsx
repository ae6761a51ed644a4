/*
 * Shows the warning that a call is about to end, with a running countdown for the eye and a fixed
 * sentence for screen readers. The sentence is worked out once on the first render, while the
 * countdown follows the end time. The explanation and the button to buy a plan depend on the space
 * store, and appear as soon as it names the person as the owner.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTimeLeftUntil } from '#hooks/useTimeLeftUntil.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { openPlansWindow } from '#modules/Payment/openPlansWindow.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getWordEnding } from '#shared/language.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './WarningMessage.module.css';

interface WarningMessageProps {
  endTime: Date;
  kickOutTimeSec: number;
}

/** Whoever owns the space, which may load after the join, learns why, and may buy a plan without the limit. */
export const WarningMessage = observer(({ endTime, kickOutTimeSec }: WarningMessageProps) => {
  const { t } = useTranslation();
  // Read in an observer, so a change of ownership renders the warning again without new props.
  const { isSpaceOwner } = useStores().spaceStore;
  const { minutes, seconds } = useTimeLeftUntil(endTime);
  // It never changes, or screen readers would speak again.
  const [timeAtFirst] = useState(() => describeTimeUntil(endTime));
  // Whole minutes, rounded down: 2700 seconds give 45, and 2759 would give 45 as well.
  const kickOutTimeMin = Math.trunc(kickOutTimeSec / 60);
  return (
    <div className={styles.warning}>
      <div>
        <div>
          <span role="alert">
            {t('common.warnings.callTimeRestrictionWarning.title')} <span className={styles.spoken}>{timeAtFirst}</span>
          </span>{' '}
          <span role="timer" className={styles.time}>
            {minutes}:{seconds}
          </span>
        </div>
        {isSpaceOwner && (
          <div className={styles.description}>
            <div>{t('common.warnings.callTimeRestrictionWarning.descriptionLine1', { kickOutTimeMin })}</div>
            <div>{t('common.warnings.callTimeRestrictionWarning.descriptionLine2')}</div>
          </div>
        )}
      </div>
      {isSpaceOwner && (
        <IconButton
          id="warn-snackbar-buy-plan"
          size="small"
          text={t('common.warnings.callTimeRestrictionPlansButton')}
          data-stats="ui_room_banners_time_limit_warning_buy_plan"
          onClick={openPlansWindow}
        />
      )}
    </div>
  );
});

/** "5 minutes", or "40 seconds" in the last one. */
function describeTimeUntil(endTime: Date): string {
  // Rounding makes up for the few milliseconds between setting the end time and rendering: 299.99
  // seconds count as 300, thus 5 minutes. An end time in the past gives 0 and no negative count.
  const seconds = Math.max(0, Math.round((endTime.getTime() - Date.now()) / 1000));
  // 59 seconds stay seconds and 60 become 1 minute. Above that the nearest minute is taken, so 89
  // seconds give 1 and 90 give 2.
  const [count, word] = seconds < 60 ? [seconds, 'secondAccusative'] : [Math.round(seconds / 60), 'minuteAccusative'];
  // The count is passed along because the form of the word depends on it in some languages.
  return `${count} ${getWordEnding(word, count)}`;
}
