import { clsx } from 'clsx';
import type { ComponentPropsWithRef } from 'react';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import styles from './SlotButton.module.css';

interface SlotButtonProps extends IconButtonProps {
  /** For the frame around the button. */
  containerProps?: ComponentPropsWithRef<'div'>;
}

/**
 * A button on a tile; its frame sets it off from the picture. A selected one has none to be seen, but the same element:
 * the focus and the menu's place hang on the button.
 */
export const SlotButton = ({ isSelected, containerProps, text, ...buttonProps }: SlotButtonProps) => (
  <div
    {...containerProps}
    className={clsx(isSelected ? styles.unseen : [styles.frame, text && styles.withText, containerProps?.className])}
  >
    <IconButton size="small" variant="secondary" isSelected={isSelected} text={text} {...buttonProps} />
  </div>
);
