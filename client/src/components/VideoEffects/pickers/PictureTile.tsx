/*
 * Draws a button with a picture as its background and a check mark while it is the current one;
 * the caller keeps the choice.
 */
import Check from 'lucide-react/icons/check';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './pickers.module.css';

interface PictureTileProps {
  /** For those who don't see the picture. */
  label: string;
  /**
   * Stands between double quotes in a CSS `url()`, so it must not contain one itself.
   */
  picture: string;
  isCurrent: boolean;
  onClick(): void;
}

export const PictureTile = ({ label, picture, isCurrent, onClick }: PictureTileProps) => (
  <button
    type="button"
    className={styles.tile}
    style={{ backgroundImage: `url("${picture}")` }}
    aria-label={label}
    aria-pressed={isCurrent}
    onClick={onClick}
  >
    {isCurrent && (
      <span className={styles.check}>
        <Icon of={Check} size={16} />
      </span>
    )}
  </button>
);
