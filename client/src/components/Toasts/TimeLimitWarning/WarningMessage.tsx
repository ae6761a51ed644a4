import { observer } from 'mobx-react-lite';
import { useTimeLeftUntil } from '#hooks/useTimeLeftUntil.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { openPlansWindow } from '#modules/Payment/openPlansWindow.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './WarningMessage.module.css';

interface WarningMessageProps {
  endTime: Date;
  kickOutTimeSec: number;
}

/** Whoever owns the space, which may load after the join, learns why, and may buy a plan without the limit. */
export const WarningMessage = observer(({ endTime, kickOutTimeSec }: WarningMessageProps) => {
  const { t } = useTranslation();
  const { isSpaceOwner } = useStores().spaceStore;
  const { minutes, seconds } = useTimeLeftUntil(endTime);
  const kickOutTimeMin = Math.trunc(kickOutTimeSec / 60);
  return (
    <div className={styles.warning}>
      <div>
        <div>
          <span role="alert">{t('common.warnings.callTimeRestrictionWarning.title')}</span>{' '}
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
