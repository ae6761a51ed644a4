/*
 * Lays out an optional avatar, a name with an optional description under it, and the caller's
 * controls in one row. It holds no state: other `div` properties go to the outer element, and the
 * two wrap flags pick between the wrapped and the cut class.
 */
import type { ComponentPropsWithoutRef, ReactNode } from 'react';
import { Avatar } from './Avatar.tsx';
import styles from './UserCard.module.css';

interface UserCardProps extends ComponentPropsWithoutRef<'div'> {
  /**
   * Also the `title` of its line, so a cut name can still be read in full by hovering.
   */
  name: string;
  /** Gives the avatar's initials where the name has words around it. */
  avatarName?: string;
  avatarImage?: string | null;
  isAvatarDisplayed?: boolean;
  /** Over several lines instead of cut. */
  shouldWrapName?: boolean;
  /**
   * An empty text counts as none: its line is not drawn.
   */
  description?: string;
  shouldWrapDescription?: boolean;
  /** At the right. */
  controls?: ReactNode;
}

/** A row for a person. */
export const UserCard = ({
  name,
  avatarName = name,
  avatarImage,
  isAvatarDisplayed = true,
  shouldWrapName = false,
  description,
  shouldWrapDescription = false,
  controls,
  className = '',
  ...divProps
}: UserCardProps) => (
  <div {...divProps} className={`${styles.card} ${className}`}>
    {isAvatarDisplayed && <Avatar fixedSize avatarSize={32} userName={avatarName} imageUrl={avatarImage} />}
    <div className={styles.text}>
      <div className={shouldWrapName ? styles.wrapped : styles.cut} title={name}>
        {name}
      </div>
      {description && (
        <div
          className={`${styles.description} ${shouldWrapDescription ? styles.wrapped : styles.cut}`}
          title={description}
        >
          {description}
        </div>
      )}
    </div>
    {controls}
  </div>
);
