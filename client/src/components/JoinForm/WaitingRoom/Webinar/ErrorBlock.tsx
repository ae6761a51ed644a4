/*
 * Shows a connection error with a button that tries to join again. It keeps no state of its own:
 * the parent runs the attempt in `onTryJoin` and reports on it through `isReconnecting`.
 */
import CircleAlert from 'lucide-react/icons/circle-alert';
import LogIn from 'lucide-react/icons/log-in';
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from '../WaitingRoom.module.css';

export interface ErrorBlockProps {
  onTryJoin(): void;
  /**
   * While true, the button is both loading and disabled, so a second press cannot start another
   * attempt.
   */
  isReconnecting: boolean;
  /**
   * Stretches the button to the full width and adds the compact class to the block.
   */
  isCompact: boolean;
}

/** The way in again after the connection was lost. */
export const ErrorBlock = ({ onTryJoin, isReconnecting, isCompact }: ErrorBlockProps) => {
  const { t } = useTranslation();
  return (
    <div className={`${styles.error} ${isCompact ? styles.compact : ''}`} role="alert">
      <FigmaTypography size="main-text-bold" className={styles.errorText}>
        <Icon of={CircleAlert} size={32} />
        {t('join.step4.connectionError')}
      </FigmaTypography>
      <IconButton
        id="try-join"
        size="large"
        variant="primary"
        fullWidth={isCompact}
        icon={<Icon of={LogIn} />}
        text={t('common.join')}
        loading={isReconnecting}
        disabled={isReconnecting}
        onClick={onTryJoin}
      />
    </div>
  );
};
