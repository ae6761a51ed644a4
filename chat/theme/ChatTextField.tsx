/*
 * Draws a text field in a frame that may hold an icon, and hands its owner the new text instead of
 * the event.
 */
import type { ComponentPropsWithRef, ComponentPropsWithoutRef, ReactNode } from 'react';
import styles from './ChatTextField.module.css';

interface ChatTextFieldProps extends Omit<ComponentPropsWithRef<'input'>, 'onChange' | 'children'> {
  /** Hears the new text. */
  onChange?(text: string): void;
  rightIcon?: ReactNode;
  fullWidth?: boolean;
  error?: boolean;
  /** Grows with its text, unless `rows` says how high it is. */
  multiline?: boolean;
  /**
   * Counts only together with `multiline`; a multiline field without it starts at one row.
   */
  rows?: number;
  /** For the element that takes the text. */
  inputProps?: ComponentPropsWithoutRef<'input'> & { [data: `data-${string}`]: unknown };
}

export const ChatTextField = ({
  onChange,
  rightIcon,
  fullWidth = false,
  error = false,
  multiline = false,
  rows,
  inputProps,
  className = '',
  ...fieldProps
}: ChatTextFieldProps) => {
  // The cast lets either element take props that are typed for an input.
  const Field = (multiline ? 'textarea' : 'input') as 'input';
  // Later props win: `inputProps` over the field's other props, and the class and `onChange` set
  // here over both. The caller's `className` goes to the frame.
  return (
    <div className={`${styles.frame} ${fullWidth ? styles.fullWidth : ''} ${className}`}>
      <Field
        {...fieldProps}
        {...inputProps}
        {...(multiline && { rows: rows ?? 1 })}
        aria-invalid={error || undefined}
        className={`${styles.text} ${multiline && !rows ? styles.growing : ''}`}
        onChange={(event) => onChange?.(event.target.value)}
      />
      {rightIcon}
    </div>
  );
};
