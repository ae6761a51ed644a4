/*
 * Counts down to the moment when the room may be entered and then reloads the page. The end is
 * fixed when the dialog mounts, the countdown hook derives the shown time from it, and a short
 * timer stands between the end and the reload. Until then one can close the dialog, follow the
 * link back or, if there is an address for it, go to the plans.
 */
import { useEffect, useState } from 'react';
import { useTimeLeftUntil } from '#hooks/useTimeLeftUntil.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { reloadPage } from '#shared/address.ts';
import { JOURNEY_DELAY_KEY } from '#shared/constants.ts';
import { setSessionStorageItem } from '#shared/storage.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';
import { PlansButton } from './PlansButton.tsx';
import styles from './TimeLimitDialogs.module.css';

interface CallFinishedWaitDialogProps {
  /** Empty for those who can't buy a plan here. */
  plansUrl: string;
  backUrl: string;
  /**
   * A span counted from the mount, not a point in time. A later change of it has no effect.
   */
  timeToWaitMs: number;
  /**
   * Chooses the wording only. Whether the plans are offered depends on their address.
   */
  isOwner: boolean;
}

/** Stands before a room whose free call has lasted its time, until people may enter again. */
export const CallFinishedWaitDialog = ({ plansUrl, backUrl, timeToWaitMs, isOwner }: CallFinishedWaitDialogProps) => {
  const { t } = useTranslation();
  const { marketing } = useStores().rootStore.metrics;
  useEffect(() => marketing.reachGoal('call_time_limit_dialog_reentry_atempt'), [marketing]);

  // The initializer runs once. Worked out on each render, the end would move along with the clock
  // and the countdown would never get there.
  const [endTime] = useState(() => Date.now() + timeToWaitMs);
  // The page decides again whether the room is open.
  const [reloadSoon] = useTimeout(reloadPage, 1500);
  // The reload follows 1.5 s after the end, so a wait of 60000 ms reloads about 61.5 s after the
  // mount. The first character of the minutes is cut off below: "04" and "05" are shown as 4:05.
  const { minutes, seconds } = useTimeLeftUntil(endTime, reloadSoon);

  // The link at the bottom leads to the same address but doesn't write this entry.
  const close = () => {
    // The way to the first call is put off: the person did not come for it.
    setSessionStorageItem(JOURNEY_DELAY_KEY, true);
    location.assign(backUrl);
  };
  return (
    <Dialog isUseClickOutsideDisabled contentClassName={styles.panel} onClose={close}>
      <FigmaTypography size="h2" center>
        {t('callFinishedWaitDialog.title')}
      </FigmaTypography>
      <FigmaTypography as="p" size="main-text-bold" center>
        {t('callFinishedWaitDialog.subTitle')}
        <span className={styles.time} role="timer">
          {minutes.slice(1)}:{seconds}
        </span>
      </FigmaTypography>
      <FigmaTypography as="p" center className={styles.explanation}>
        {t(isOwner ? 'callFinishedWaitDialog.text' : 'callFinishedWaitDialog.textGuest')}
      </FigmaTypography>
      {plansUrl && (
        <PlansButton
          plansUrl={plansUrl}
          text={t('callFinishedWaitDialog.revomoveRestrictions')}
          goal="call_time_limit_dialog_remove_restrictions_on_start"
        />
      )}
      <IconButton
        as="a"
        id="back-to-room"
        subVariant="link"
        href={backUrl}
        text={t('callFinishedWaitDialog.backToGroup')}
      />
    </Dialog>
  );
};
