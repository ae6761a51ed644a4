/*
 * Draws a header and, below it, either the rows or a message in their place. `isNoData` decides
 * between the two, and `isLoading` only turns the message into a loader.
 */
import type { ComponentPropsWithoutRef, ReactNode } from 'react';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import styles from './DataList.module.css';

/**
 * Other attributes of a div go to the outer element; a `className` is added to the list's own.
 */
interface DataListProps extends ComponentPropsWithoutRef<'div'> {
  isNoData: boolean;
  noDataMessage: ReactNode;
  /**
   * Counts only together with `isNoData`: rows that are already there stay while more data loads.
   */
  isLoading: boolean;
  /** Above the rows: what chooses them. */
  listHeader?: ReactNode;
}

/** A block of rows under what chooses them. */
export const DataList = ({
  isNoData,
  noDataMessage,
  isLoading,
  listHeader,
  className = '',
  children,
  ...divProps
}: DataListProps) => (
  <div {...divProps} className={`${styles.list} ${className}`}>
    <div className={styles.header}>{listHeader}</div>
    {isNoData ? (
      <div className={styles.message} aria-live="polite">
        {isLoading ? (
          <Loader size={48} />
        ) : (
          <FigmaTypography color="var(--zk-secondaryBase)" center>
            {noDataMessage}
          </FigmaTypography>
        )}
      </div>
    ) : (
      <div className={styles.rows}>{children}</div>
    )}
  </div>
);
