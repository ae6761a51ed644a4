/*
 * Covers the panel with one of two boxes, or renders nothing. A running change, of rooms or of the
 * session, shows a loader with a text; otherwise a shortage of rooms shows a question with two
 * answers. The component holds no state: the parent's flags choose the box, and the answers go
 * back through `onDistribute` and `onClose`. Closing therefore takes effect when the parent lowers
 * `isInsufficientRooms`.
 */
import X from 'lucide-react/icons/x';
import { useTranslation } from '#locales/useTranslation.ts';
import { isFirstClick } from '#shared/isFirstClick.ts';
import { BreakoutSessionState } from '#shared/rooms.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import styles from './DistributionDialog.module.css';

interface DistributionDialogProps {
  isInsufficientRooms: boolean;
  isLoading?: boolean;
  /**
   * Takes the two passing states alone; a settled session is passed as null.
   */
  togglingSession: typeof BreakoutSessionState.Starting | typeof BreakoutSessionState.Stopping | null;
  /** Of the distribution that needs more rooms. */
  countPerRoom?: number;
  onClose(): void;
  /**
   * True spreads people over the rooms there are, false creates more rooms first.
   */
  onDistribute(isEven: boolean): void;
}

/** Asks what to do when a distribution needs more rooms, and shows that rooms or a session are being changed. */
export const DistributionDialog = ({
  isInsufficientRooms,
  isLoading = false,
  togglingSession,
  countPerRoom = 0,
  onClose,
  onDistribute,
}: DistributionDialogProps) => {
  const { t } = useTranslation();
  // Any one of the three flags is enough to put up the backdrop.
  if (!isInsufficientRooms && !isLoading && !togglingSession) return null;

  // Called just for the progress box. A session change goes before the rooms in the choice of
  // text. With loading alone the text speaks of creating rooms; with the shortage flag still up it
  // speaks of creating and distributing.
  const progress = () => {
    if (togglingSession) return togglingTexts[togglingSession];
    return isInsufficientRooms ? 'breakoutRooms.creatingRoomsAndDistributing' : 'breakoutRooms.creatingRooms';
  };
  // Clicks inside the box bubble up to the backdrop, so the handler compares target and
  // currentTarget and closes for the backdrop itself alone. While loading it does not close, as
  // the work goes on regardless.
  return (
    <div
      role="presentation"
      className={`${styles.backdrop} ${togglingSession ? '' : styles.dimmed}`}
      onClick={(event) => isFirstClick(event) && event.target === event.currentTarget && !isLoading && onClose()}
    >
      {isLoading || togglingSession ? (
        <div role="alert" className={`${styles.box} ${styles.progress}`}>
          <Loader enabled size={24} />
          <FigmaTypography size="main-text-medium">{t(progress())}</FigmaTypography>
        </div>
      ) : (
        <dialog open aria-label={t('breakoutRooms.insufficientRooms')} className={styles.box}>
          <div className={styles.title}>
            <FigmaTypography size="main-text-bold">{t('breakoutRooms.insufficientRooms')}</FigmaTypography>
            <IconButton
              id="dialog-close"
              size="tiny"
              subVariant="clear"
              icon={<Icon of={X} size={20} />}
              aria-label={t('common.close')}
              onClick={onClose}
            />
          </div>
          <FigmaTypography size="main-text-medium">{t('breakoutRooms.insufficientRoomsMessage')}</FigmaTypography>
          <div className={styles.buttons}>
            <IconButton
              id="create-rooms"
              data-stats="ui_room_sessions_add_room"
              size="small"
              variant="primary"
              fullWidth
              text={t('breakoutRooms.createRoomsAndDistribute', { count: countPerRoom })}
              onClick={(event) => isFirstClick(event) && onDistribute(false)}
            />
            <IconButton
              id="distribute-evenly"
              data-stats="ui_room_sessions_distribute"
              size="small"
              fullWidth
              text={t('breakoutRooms.distributeEvenly')}
              onClick={(event) => isFirstClick(event) && onDistribute(true)}
            />
          </div>
        </dialog>
      )}
    </div>
  );
};

/**
 * Has an entry for both non-null values of `togglingSession`, so the lookup in `progress` finds a
 * text for either. A further passing state would need its own entry here.
 */
const togglingTexts = {
  [BreakoutSessionState.Starting]: 'breakoutRooms.startingSession',
  [BreakoutSessionState.Stopping]: 'breakoutRooms.stoppingSession',
} as const;
