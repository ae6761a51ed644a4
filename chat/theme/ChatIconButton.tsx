import type { ComponentPropsWithRef } from 'react';
import styles from './ChatIconButton.module.css';

export interface ChatIconButtonProps extends ComponentPropsWithRef<'button'> {
  variant?: 'base' | 'danger' | 'accent' | 'transparent';
  [data: `data-${string}`]: unknown;
}

/** A button for an icon, which may have a text beside it. */
export const ChatIconButton = ({ variant = 'base', className = '', ...buttonProps }: ChatIconButtonProps) => (
  <button type="button" {...buttonProps} className={`${styles.button} ${styles[variant]} ${className}`} />
);
