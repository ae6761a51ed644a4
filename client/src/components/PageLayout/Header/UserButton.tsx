/*
 * Draws the avatar button that opens and closes a menu. The open state lives here, and the menu
 * gets it together with the button as its anchor and a callback to close itself.
 */
import { type ComponentType, useRef, useState } from 'react';
import { Avatar } from '#ui-kit/components/Avatar.tsx';
import type { NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import styles from './UserButton.module.css';
import { UserMenu } from './UserMenu.tsx';

interface UserButtonProps {
  name?: string;
  /** The address of the person's picture. */
  icon?: string | null;
  /** The picture alone. */
  isCompact?: boolean;
  /**
   * A component and not an element, because the button itself has to hand it isVisible, anchor and
   * onClose.
   */
  menu?: ComponentType<NewPopupProps>;
}

/** The signed-in person, and the menu behind them. */
export const UserButton = ({ name = '', icon, isCompact = false, menu: Menu = UserMenu }: UserButtonProps) => {
  const button = useRef<HTMLButtonElement>(null);
  const [isOpen, setOpen] = useState(false);
  // The avatar is hidden from screen readers, so in the compact form, where no name is written,
  // aria-label has to carry it.
  return (
    <>
      <button
        ref={button}
        id="basic-user-menu"
        type="button"
        className={styles.button}
        aria-label={isCompact ? name : undefined}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <Avatar aria-hidden userName={name} imageUrl={icon ?? undefined} fixedSize avatarSize={32} />
        {!isCompact && <span className={styles.name}>{name}</span>}
      </button>
      <Menu isVisible={isOpen} anchor={button} onClose={() => setOpen(false)} />
    </>
  );
};
