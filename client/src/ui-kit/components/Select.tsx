/*
 * Puts a label, neighbours on both sides and an error line around a `SelectInput`. What it doesn't
 * use itself goes on to the select after the defaults, so a caller can turn the search on or
 * replace the placeholder and the ARIA texts. `hasError` comes after that, because it is worked
 * out here. The ids built from `id` tie the label and the error line to the select.
 */
import type { CSSProperties, ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { RequiredMark } from './Input.tsx';
import styles from './Select.module.css';
import { SelectInput, type SelectInputProps } from './SelectInput.tsx';
import type { SelectOption } from './SelectOptions.tsx';

interface SelectProps<Option extends SelectOption> extends SelectInputProps<Option> {
  /** The select gets this id with "-select" behind it, its label with "-label". */
  id?: string;
  /**
   * When empty, no label is drawn and `title` names the select for screen readers instead.
   */
  label?: string;
  /** The browser's hint over the whole. */
  title?: string;
  /**
   * Marks the select as wrong by itself, even where `hasError` is false.
   */
  errorText?: string;
  /** Without an error its line stays empty, so that the form does not jump. */
  keepSpaceForError?: boolean;
  beforeSelectElement?: ReactNode;
  afterSelectElement?: ReactNode;
  className?: string;
  style?: CSSProperties;
  'data-stats'?: StatsId;
  children?: ReactNode;
}

/** A labelled select with a line for its error. */
export function Select<Option extends SelectOption>({
  id = '',
  label = '',
  title,
  hasError = false,
  errorText,
  keepSpaceForError = true,
  beforeSelectElement,
  afterSelectElement,
  className = '',
  style,
  'data-stats': dataStats,
  children,
  ...selectProps
}: SelectProps<Option>) {
  const { t } = useTranslation();
  // `hasError` without a text changes the look alone: the message line stays blank and the select
  // is not described by it.
  const isWrong = hasError || Boolean(errorText);
  return (
    <div
      data-testid={id}
      data-stats={dataStats}
      title={title}
      className={`${styles.root} ${isWrong ? styles.error : ''} ${className}`}
      style={style}
    >
      {label && (
        <label id={`${id}-label`} htmlFor={`${id}-select`} className={styles.label}>
          {label}
          {selectProps.required && <RequiredMark />}
        </label>
      )}
      <div className={styles.row}>
        {beforeSelectElement}
        <SelectInput
          id={`${id}-select`}
          isSearchable={false}
          placeholder={t('common.selectInputPlaceHolder')}
          aria-label={label ? undefined : title}
          aria-describedby={errorText ? `${id}-error` : undefined}
          {...selectProps}
          hasError={isWrong}
        />
        {afterSelectElement}
      </div>
      {(errorText || keepSpaceForError) && (
        <div id={`${id}-error`} className={styles.message}>
          {errorText}
          {'\u00A0'}
        </div>
      )}
      {children}
    </div>
  );
}
