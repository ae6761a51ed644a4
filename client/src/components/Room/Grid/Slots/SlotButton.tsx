import type { ComponentPropsWithRef } from 'react';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import styles from './SlotButton.module.css';

interface SlotButtonProps extends IconButtonProps {
  /** For the frame around the button. */
  containerProps?: ComponentPropsWithRef<'div'>;
}

/** A button on a tile; its frame sets it off from the picture. */
export const SlotButton = ({ children, isSelected, containerProps, text, ...buttonProps }: SlotButtonProps) => {
  const button = (
    <IconButton size="small" variant="secondary" isSelected={isSelected} text={text} {...buttonProps}>
      {children}
    </IconButton>
  );
  if (isSelected) return button;
  return (
    <div
      {...containerProps}
      className={`${styles.frame} ${text ? styles.withText : ''} ${containerProps?.className ?? ''}`}
    >
      {button}
    </div>
  );
};
