import { clsx } from 'clsx';
import X from 'lucide-react/icons/x';
import {
  type ChangeEvent,
  type ComponentPropsWithRef,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from './Icon.tsx';
import { IconButton } from './IconButton.tsx';
import styles from './NewInput.module.css';

type Field = HTMLInputElement & HTMLTextAreaElement;
type FieldProps = Omit<ComponentPropsWithRef<'input'>, 'ref' | 'value' | 'onChange'>;

export interface NewInputProps extends FieldProps {
  ref?: Ref<Field>;
  /** The field gets this id with "-input" behind it, its label with "-label". */
  id?: string;
  label?: ReactNode;
  variant?: 'medium' | 'large';
  /** Grows with its text. */
  multiline?: boolean;
  minRows?: number;
  /** Without it the field keeps its own text. */
  value?: string;
  onChange?(event: ChangeEvent<Field>): void;
  /** What it changes in a typed text of one line is refused as a whole. */
  mask?(text: string): string;
  hint?: ReactNode;
  /** Shown in place of the hint. */
  error?: ReactNode;
  state?: 'success' | 'error';
  showClearButton?: boolean;
  /** With a `value` it is for you to empty that. */
  onClear?(event: MouseEvent): void;
  fullWidth?: boolean;
  startInputElement?: ReactNode;
  /** Inside the frame: behind the clear button, and last. */
  insideControls?: ReactNode;
  endInputElement?: ReactNode;
  /** Outside the frame, to its right. */
  asideControls?: ReactNode;
  /** They win over all the others. */
  inputElementProps?: FieldProps & Pick<NewInputProps, 'ref' | 'onChange'>;
  inputContainerProps?: ComponentPropsWithRef<'div'>;
  [data: `data-${string}`]: unknown;
}

/** A labelled field of one line, or a text area that grows with its text. */
export const NewInput = ({
  ref,
  id,
  label,
  variant = 'medium',
  multiline = false,
  minRows = 1,
  value,
  onChange,
  onFocus,
  mask,
  type,
  placeholder,
  disabled,
  hint,
  error,
  state,
  showClearButton = false,
  onClear,
  fullWidth = false,
  startInputElement,
  insideControls,
  endInputElement,
  asideControls,
  inputElementProps: { ref: elementRef, ...elementProps } = {},
  inputContainerProps,
  className = '',
  ...inputProps
}: NewInputProps) => {
  const { t } = useTranslation();
  const field = useRef<Field>(null);
  useImperativeHandle(ref, () => field.current!, []);
  useImperativeHandle(elementRef, () => field.current!, []);

  const fit = () => {
    if (multiline && field.current) fitHeight(field.current);
  };
  useLayoutEffect(fit, [value, multiline]);

  // A field that keeps its own text gets this back when the mask refuses what was typed.
  const acceptedText = useRef('');
  const change = (event: ChangeEvent<Field>) => {
    const { target } = event;
    if (!multiline && mask && mask(target.value) !== target.value) {
      if (value === undefined) target.value = acceptedText.current;
      return;
    }
    acceptedText.current = target.value;
    fit();
    (elementProps.onChange ?? onChange)?.(event);
  };

  const clear = (event: MouseEvent) => {
    if (value === undefined && field.current) {
      field.current.value = '';
      acceptedText.current = '';
      field.current.focus();
      fit();
    }
    onClear?.(event);
  };

  const generatedId = useId();
  const inputId = id ? `${id}-input` : generatedId;
  const message = error || hint;
  const Element = (multiline ? 'textarea' : 'input') as 'input';
  const layout = [styles.layout, fullWidth && styles.fullWidth, state && styles[state], className];
  return (
    <div className={clsx(layout)}>
      {label && (
        <label id={`${id ?? ''}-label`} htmlFor={inputId} className={styles.label}>
          {label}
        </label>
      )}
      <div className={styles.row}>
        <div
          {...inputContainerProps}
          className={`${styles.frame} ${styles[variant]} ${multiline ? styles.multiline : ''} ${inputContainerProps?.className ?? ''}`}
        >
          {startInputElement}
          <Element
            id={inputId}
            {...(multiline ? { rows: minRows } : { type })}
            value={value}
            disabled={disabled}
            // An empty one tells the styles that there is no text to clear.
            placeholder={placeholder || ' '}
            aria-invalid={Boolean(error) || state === 'error' || undefined}
            aria-describedby={message ? `${inputId}-message` : undefined}
            {...inputProps}
            {...elementProps}
            ref={field}
            className={`${styles.field} ${elementProps.className ?? ''}`}
            onChange={change as (event: ChangeEvent<HTMLInputElement>) => void}
            onFocus={(event) => {
              acceptedText.current = event.target.value;
              (elementProps.onFocus ?? onFocus)?.(event);
            }}
          />
          {showClearButton && (
            <IconButton
              id={`${id ?? ''}-input-clear`}
              size={variant === 'large' ? 'small' : 'tiny'}
              subVariant="clear"
              icon={<Icon of={X} size={16} />}
              aria-label={t('common.clear')}
              tabIndex={-1}
              className={styles.clear}
              onMouseDown={(event) => event.preventDefault()}
              onClick={clear}
            />
          )}
          {insideControls}
          {endInputElement}
        </div>
        {asideControls}
      </div>
      {message && (
        <div id={`${inputId}-message`} className={`${styles.message} ${error ? styles.errorText : ''}`}>
          {message}
        </div>
      )}
    </div>
  );
};

function fitHeight(area: HTMLElement) {
  area.style.height = 'auto';
  if (area.scrollHeight > 0) area.style.height = `${area.scrollHeight}px`;
}
