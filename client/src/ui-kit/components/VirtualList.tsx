import type { ReactNode } from 'react';
import { Virtualizer } from 'virtua';
import styles from './VirtualList.module.css';

export interface VirtualRow {
  key: string;
  /** In pixels; the row is drawn exactly so high. */
  height: number;
  content: ReactNode;
}

interface VirtualListProps {
  rows: readonly VirtualRow[];
  /** Of the list itself. It fills its parent without one. */
  height?: number;
}

/** A scrolling list that draws only the rows near the ones in view. */
export const VirtualList = ({ rows, height }: VirtualListProps) => (
  <div className={styles.frame} style={{ height }}>
    <div className={styles.list}>
      <Virtualizer as="ul" item="li" data={rows}>
        {(row) => (
          <div key={row.key} style={{ height: row.height }}>
            {row.content}
          </div>
        )}
      </Virtualizer>
    </div>
  </div>
);
