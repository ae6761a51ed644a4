/*
 * Offers three ways on from a finished call, each to an address given by the caller. The main
 * button goes to the plans and reports its goal first, the link goes to the room, and closing the
 * dialog goes back. Nothing is kept here between renders.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { PlansButton } from '../CallFinishedWaitDialog/PlansButton.tsx';
import styles from '../CallFinishedWaitDialog/TimeLimitDialogs.module.css';

interface CallFinishedDueTimeLimitDialogProps {
  /**
   * Has to be a real address: the button is shown without a check, unlike in the dialog for
   * waiting, which leaves it out when the address is empty.
   */
  plansUrl: string;
  roomUrl: string;
  /**
   * Used for closing only; the link below takes the room's address instead.
   */
  backUrl: string;
}

/** Tells the owner why the call is over, and how the next one may last longer. */
export const CallFinishedDueTimeLimitDialog = ({ plansUrl, roomUrl, backUrl }: CallFinishedDueTimeLimitDialogProps) => {
  const { t } = useTranslation();
  return (
    <Dialog isUseClickOutsideDisabled contentClassName={styles.panel} onClose={() => location.assign(backUrl)}>
      <FigmaTypography size="h2" center>
        {t('callFinishedDueTimeLimit.title')}
      </FigmaTypography>
      <FigmaTypography as="p" size="main-text-bold" center>
        {t('callFinishedDueTimeLimit.subTitle')}
      </FigmaTypography>
      <FigmaTypography as="p" center className={styles.explanation}>
        {t('callFinishedDueTimeLimit.text')}
      </FigmaTypography>
      <PlansButton
        plansUrl={plansUrl}
        text={t('callFinishedDueTimeLimit.revomoveRestrictions')}
        goal="call_time_limit_dialog_remove_restrictions"
      />
      <IconButton
        as="a"
        id="back-to-room"
        subVariant="link"
        href={roomUrl}
        text={t('callFinishedDueTimeLimit.backToRoom')}
      />
    </Dialog>
  );
};
