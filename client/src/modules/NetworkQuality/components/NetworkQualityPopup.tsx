/*
 * Lays out the icon and whichever of title, description, reasons and action button it is given. It
 * holds no state and leaves closing to its owner.
 */
import type { ReactNode } from 'react';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { ConnectionQualityIcon, type ConnectionTone } from './ConnectionQualityIcon.tsx';
import styles from './NetworkQuality.module.css';

interface NetworkQualityPopupProps {
  /**
   * Colours the icon and, outside a sheet, also selects the card's class in the style module.
   */
  tone: ConnectionTone;
  glyph?: 'network' | 'device';
  /** In a sheet, whose header has the title. */
  isCompact?: boolean;
  /**
   * Left out in a sheet even when given, so an owner can pass it in both forms.
   */
  title?: ReactNode;
  description?: ReactNode;
  reasons?: ReactNode;
  /**
   * Without a label there is no button, and the action can't be reached.
   */
  actionLabel?: string;
  onAction?(): void;
  className?: string;
}

/** Explains what is wrong with a connection or a device, and offers what helps. */
export const NetworkQualityPopup = ({
  tone,
  glyph,
  isCompact = false,
  title,
  description,
  reasons,
  actionLabel,
  onAction,
  className = '',
}: NetworkQualityPopupProps) => (
  <div className={`${isCompact ? styles.sheet : `${styles.card} ${styles[tone]}`} ${className}`}>
    <ConnectionQualityIcon tone={tone} glyph={glyph} />
    <div className={styles.texts}>
      {title && !isCompact && <div className={styles.title}>{title}</div>}
      {description && <div>{description}</div>}
      {reasons && <div>{reasons}</div>}
      {actionLabel && (
        <IconButton
          id="network-quality-action"
          variant="primary"
          size="small"
          text={actionLabel}
          className={styles.action}
          onClick={onAction}
        />
      )}
    </div>
  </div>
);
