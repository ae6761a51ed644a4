/*
 * Draws a text area with an optional label, hint, clear button and character counter. The text
 * stays in the element or with the parent that passes `value`; the state here holds only its
 * length, which drives the counter, the mark for a text that is too long and the disabling of the
 * clear button. Typing goes through `onChange`, clearing through `onReset`, so a parent that keeps
 * the text has to listen to both.
 */
import X from 'lucide-react/icons/x';
import {
  type ChangeEvent,
  type ComponentPropsWithRef,
  type CSSProperties,
  type ReactNode,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from './Icon.tsx';
import { IconButton } from './IconButton.tsx';
import { RequiredMark } from './Input.tsx';
import styles from './TextArea.module.css';

interface TextAreaProps extends ComponentPropsWithRef<'textarea'> {
  /** The text area gets this id with "-textarea" behind it, its label with "-label". */
  id?: string;
  label?: ReactNode;
  hint?: ReactNode;
  /** Fills the height of a flex parent. */
  fullHeight?: boolean;
  value?: string;
  /** Hears that the clear button emptied the text; `onChange` does not. */
  onReset?(): void;
  /** Shows a counter too. A longer text from outside can only be made shorter. */
  maxLength?: number;
  minHeight?: number;
  clearable?: boolean;
  [data: `data-${string}`]: unknown;
}

/** A field of several lines. */
export const TextArea = ({
  ref,
  id,
  label,
  hint,
  fullHeight = false,
  value,
  onChange,
  onReset,
  disabled = false,
  required,
  maxLength,
  minHeight = 111,
  clearable = false,
  className = '',
  style,
  ...areaProps
}: TextAreaProps) => {
  const { t } = useTranslation();
  const area = useRef<HTMLTextAreaElement>(null);
  // Hands the element itself to the parent's reference, while `area` stays available for measuring
  // and clearing in here.
  useImperativeHandle(ref, () => area.current!, []);

  const [count, setCount] = useState(0);
  // On every drawing: the text may have come from anywhere.
  // oxlint-disable-next-line react-hooks/exhaustive-deps -- the same length again draws nothing
  useLayoutEffect(() => setCount(area.current!.value.length));

  const clear = () => {
    // Writing to the element fires no change event. A parent that passes `value` has to empty it
    // in `onReset`, or the next drawing puts the old text back.
    area.current!.value = '';
    // Without a passed `value` nothing else would cause a drawing, and the counter and button
    // would keep their old state.
    setCount(0);
    area.current!.focus();
    onReset?.();
  };

  const generatedId = useId();
  // The label's `htmlFor` needs an id on the area even when the caller gives none.
  const areaId = id ? `${id}-textarea` : generatedId;
  const countId = `${areaId}-count`;
  const hintId = `${areaId}-hint`;
  // Compared with undefined, so that a limit of 0 still counts as one.
  const isLimited = maxLength !== undefined;
  // Text set by code may exceed the limit: 12 characters with a `maxLength` of 10 show "12/10" and
  // mark the field invalid, while exactly 10 is still fine.
  const isTooLong = isLimited && count > maxLength;
  // Names only the parts that are drawn. An `aria-describedby` from the caller replaces this list,
  // because the other props are spread after it.
  const descriptions = [isLimited && countId, hint && hintId].filter(Boolean).join(' ');
  return (
    <div data-testid={id && `${id}-layout`} className={`${styles.layout} ${fullHeight ? styles.fullHeight : ''}`}>
      {label && (
        <label id={id && `${id}-label`} data-testid={id && `${id}-label`} htmlFor={areaId} className={styles.label}>
          {label}
          {required && <RequiredMark />}
        </label>
      )}
      <div className={`${styles.frame} ${disabled ? styles.disabled : ''}`}>
        <textarea
          aria-describedby={descriptions || undefined}
          aria-invalid={isTooLong || undefined}
          {...areaProps}
          ref={area}
          id={areaId}
          data-testid={id}
          value={value}
          disabled={disabled}
          required={required}
          maxLength={maxLength}
          className={`${styles.area} ${clearable ? styles.withButton : ''} ${isLimited ? styles.withCounter : ''} ${className}`}
          style={{ '--min-height': `${minHeight}px`, ...style } as CSSProperties}
          onChange={(event: ChangeEvent<HTMLTextAreaElement>) => {
            // In a field that keeps its own text, typing alone draws nothing anew; this brings the
            // counter up to date.
            setCount(event.target.value.length);
            onChange?.(event);
          }}
        />
        {clearable && (
          <IconButton
            id={id && `${id}-clear-button`}
            size="tiny"
            subVariant="clear"
            icon={<Icon of={X} size={16} />}
            aria-label={t('common.clear')}
            className={`textarea-clear-button ${styles.clear}`}
            disabled={disabled || count === 0}
            onClick={clear}
          />
        )}
        {isLimited && (
          <span id={countId} className={`${styles.counter} ${isTooLong ? styles.tooLong : ''}`}>
            {count}/{maxLength}
          </span>
        )}
      </div>
      {hint && (
        <div id={hintId} className={styles.hint}>
          {hint}
        </div>
      )}
    </div>
  );
};
