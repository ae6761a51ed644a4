import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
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

/** Rows drawn in advance above and below what is seen, in pixels: a fast scroll shows no empty space. */
const MARGIN = 320;

/** A scrolling list that draws only the rows near the ones in view. */
export const VirtualList = ({ rows, height }: VirtualListProps) => {
  const list = useRef<HTMLDivElement>(null);
  const tops = useMemo(() => topsOf(rows), [rows]);
  const [view, setView] = useState({ from: 0, to: 0 });

  useEffect(() => {
    const element = list.current!;
    const look = () => {
      // A menu that opens from a row may take the place of the whole list, and ends with its row.
      if (!element.clientHeight) return;
      // In steps: most scroll events then change nothing and draw nothing.
      const from = Math.floor(element.scrollTop / STEP) * STEP;
      const to = Math.ceil((element.scrollTop + element.clientHeight) / STEP) * STEP;
      setView((known) => (known.from === from && known.to === to ? known : { from, to }));
    };
    const sizes = new ResizeObserver(look);
    sizes.observe(element);
    element.addEventListener('scroll', look, { passive: true });
    return () => {
      sizes.disconnect();
      element.removeEventListener('scroll', look);
    };
  }, []);

  return (
    <div className={styles.frame} style={{ height }}>
      <div ref={list} className={styles.list}>
        <ul className={styles.rows} style={{ height: tops.at(-1) }}>
          {rows.map((row, index) => {
            const isNear = tops[index + 1]! > view.from - MARGIN && tops[index]! < view.to + MARGIN;
            return (
              isNear && (
                <li
                  key={row.key}
                  className={styles.row}
                  style={{ height: row.height, transform: `translateY(${tops[index]}px)` }}
                >
                  {row.content}
                </li>
              )
            );
          })}
        </ul>
      </div>
    </div>
  );
};

const STEP = 112;

/** Where each row begins, and at the end where the last one stops. */
function topsOf(rows: readonly VirtualRow[]): number[] {
  const tops = [0];
  for (const { height } of rows) tops.push(tops.at(-1)! + height);
  return tops;
}
