import { clsx } from 'clsx';
import X from 'lucide-react/icons/x';
import { type ComponentPropsWithRef, type ElementType, type ReactNode, useId } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Colors } from '../constants.ts';
import { FieldMessageContext } from './FieldMessageContext.ts';
import { Icon } from './Icon.tsx';
import { IconButton, type IconButtonProps } from './IconButton.tsx';
import styles from './Input.module.css';

export interface InputProps extends ComponentPropsWithRef<'input'> {
  /** The element gets this id with "-input" behind it, its label with "-label". */
  id?: string;
  label?: ReactNode;
  variant?: 'large' | 'medium' | 'small';
  /** 36 pixels high, whatever the variant. */
  heightSize?: 'medium';
  fullWidth?: boolean;
  hasError?: boolean;
  /** Beside the box. */
  beforeInputElement?: ReactNode;
  afterInputElement?: ReactNode;
  /** Inside the box. */
  startInputElement?: ReactNode;
  endInputElement?: ReactNode;
  inputElement?: ElementType;
  inputElementProps?: ComponentPropsWithRef<'input'>;
  inputContainerProps?: ComponentPropsWithRef<'div'>;
  /** Under the box: an `InputMessage`, which screen readers then read with the field. */
  children?: ReactNode;
  [data: `data-${string}`]: unknown;
}

/** A labelled field of one line. */
export const Input = ({
  id,
  label,
  type = 'text',
  variant = 'large',
  heightSize,
  required,
  disabled,
  fullWidth = false,
  hasError = false,
  beforeInputElement,
  afterInputElement,
  startInputElement,
  endInputElement,
  inputElement: Element = 'input',
  inputElementProps,
  inputContainerProps,
  className = '',
  style,
  children,
  ...inputProps
}: InputProps) => {
  const generatedId = useId();
  const inputId = id ? `${id}-input` : generatedId;
  const messageId = `${inputId}-message`;

  const layout = [styles.layout, styles[variant], fullWidth && styles.fullWidth, hasError && styles.error, className];
  return (
    <div data-testid={id && `${id}-input-layout`} className={clsx(layout)} style={style}>
      {label && (
        <label
          id={id && `${id}-label`}
          data-testid={id && `${id}-input-label`}
          htmlFor={inputId}
          className={styles.label}
        >
          {label}
          {required && <RequiredMark />}
        </label>
      )}
      <div className={styles.row}>
        {beforeInputElement}
        <div
          data-testid={id && `${id}-input-container`}
          {...inputContainerProps}
          className={`${styles.box} ${disabled ? styles.disabled : ''} ${inputContainerProps?.className ?? ''}`}
        >
          {startInputElement}
          <Element
            id={inputId}
            data-testid={id}
            type={type}
            disabled={disabled}
            required={required}
            aria-invalid={hasError || undefined}
            aria-describedby={children ? messageId : undefined}
            {...inputProps}
            {...inputElementProps}
            className={`${styles.input} ${heightSize ? styles.low : ''} ${inputElementProps?.className ?? ''}`}
          />
          {endInputElement}
        </div>
        {afterInputElement}
      </div>
      <FieldMessageContext value={messageId}>{children}</FieldMessageContext>
    </div>
  );
};

/** Behind the label of a field that must be filled in; screen readers hear it from the field itself. */
export const RequiredMark = () => (
  <span aria-hidden style={{ color: Colors.RED0 }}>
    {'\u00A0*'}
  </span>
);

/** Empties the field, inside whose box it stands. Seen only while the box holds the focus, which a click leaves there. */
export const ClearButton = ({ className = '', ...buttonProps }: IconButtonProps) => {
  const { t } = useTranslation();
  return (
    <IconButton
      size="tiny"
      subVariant="clear"
      icon={<Icon of={X} size={16} />}
      aria-label={t('common.clear')}
      tabIndex={-1}
      onMouseDown={(event) => event.preventDefault()}
      {...buttonProps}
      className={`${styles.clearButton} ${className}`}
    />
  );
};
