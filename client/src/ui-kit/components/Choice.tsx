import type { ComponentPropsWithRef, ReactNode } from 'react';
import styles from './Choice.module.css';

/** What the check box, the radio button and the switch have in common: the native input takes all other properties. */
export interface ChoiceProps extends Omit<ComponentPropsWithRef<'input'>, 'type'> {
  label?: ReactNode;
  labelPosition?: 'right' | 'left';
  /** A loader takes the control's place. */
  loading?: boolean;
  [data: `data-${string}`]: unknown;
}

interface ChoiceLabelProps extends Omit<ComponentPropsWithRef<'label'>, 'htmlFor'> {
  text: ReactNode;
  position: ChoiceProps['labelPosition'];
  /** The control. */
  children: ReactNode;
  [data: `data-${string}`]: unknown;
}

/** A control with its text: a click on either works it. */
export const ChoiceLabel = ({
  text,
  position = 'right',
  className = '',
  children,
  ...labelProps
}: ChoiceLabelProps) => (
  <label {...labelProps} className={`${styles.choice} ${className}`}>
    {position === 'left' && text && <span className={styles.text}>{text}</span>}
    {children}
    {position === 'right' && text && <span className={styles.text}>{text}</span>}
  </label>
);
