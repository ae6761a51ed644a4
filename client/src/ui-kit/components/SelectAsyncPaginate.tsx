/*
 * Puts a label around a `SelectInputAsyncPaginate`, which does the loading. Its remaining props
 * are spread after the defaults, so a caller can turn the search on or replace the placeholder.
 * There is no line for an error here: `hasError` passes through and marks the control alone.
 */
import type { CSSProperties, ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import styles from './Select.module.css';
import { SelectInputAsyncPaginate, type SelectInputAsyncPaginateProps } from './SelectInputAsyncPaginate.tsx';
import type { SelectOption } from './SelectOptions.tsx';

interface SelectAsyncPaginateProps<Option extends SelectOption> extends SelectInputAsyncPaginateProps<Option> {
  /**
   * With "city" the select becomes "city-select" and the label "city-label", which is how a click
   * on the label finds the select.
   */
  id?: string;
  label?: string;
  /**
   * Also names the select for screen readers when there is no label.
   */
  title?: string;
  className?: string;
  style?: CSSProperties;
  'data-stats'?: StatsId;
  children?: ReactNode;
}

/** A labelled select that loads its options page by page. */
export function SelectAsyncPaginate<Option extends SelectOption>({
  id = '',
  label = '',
  title,
  className = '',
  style,
  'data-stats': dataStats,
  children,
  ...selectProps
}: SelectAsyncPaginateProps<Option>) {
  const { t } = useTranslation();
  return (
    <div data-stats={dataStats} title={title} className={`${styles.root} ${className}`} style={style}>
      {label && (
        <label id={`${id}-label`} htmlFor={`${id}-select`} className={styles.label}>
          {label}
        </label>
      )}
      <div className={styles.row}>
        <SelectInputAsyncPaginate
          id={`${id}-select`}
          isSearchable={false}
          placeholder={t('common.selectInputPlaceHolder')}
          aria-label={label ? undefined : title}
          {...selectProps}
        />
      </div>
      {children}
    </div>
  );
}
