import { type ReactNode, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { refuseLateClick } from '../refuseLateClick.ts';
import { HoldableRow } from './HeldRow.tsx';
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

/**
 * A scrolling list that draws only the rows near the ones in view. When rows come and go, the one under the pointer stays
 * there, or else the first in view; only at the top new rows push the others down, so that they are seen.
 */
export const VirtualList = ({ rows, height }: VirtualListProps) => {
  const list = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLUListElement>(null);
  const tops = useMemo(() => topsOf(rows), [rows]);
  const [view, setView] = useState({ from: 0, to: 0 });
  const [heldKey, setHeldKey] = useState<string | null>(null);
  const held = rows.find(({ key }) => key === heldKey);
  const [lastHeld, setLastHeld] = useState(held);
  if (held && held !== lastHeld) setLastHeld(held);
  const isHeldGone = !held && lastHeld?.key === heldKey;
  const drawn = useRef({ rows, tops });
  /** The browser has cut it back already when a list becomes shorter. */
  const scrollTop = useRef(0);
  /** From the upper edge of the list. */
  const pointerTop = useRef(0);

  useLayoutEffect(() => {
    const last = drawn.current;
    const next = { rows, tops };
    drawn.current = next;
    const pointedAt = scrollTop.current + pointerTop.current;
    const pointed = rowAt(last, pointedAt);
    const isStillAt = (top: number) => rowAt(next, top + pointerTop.current)?.key === pointed?.key;
    if (scrollTop.current >= (last.tops[1] ?? 0)) {
      const element = list.current!;
      const wanted = scrollTop.current + getShift(last, next, pointedAt);
      // At its end a list that becomes shorter would slide down under the pointer.
      const isHeld = pointerTop.current && pointed && isStillAt(wanted) && tops.at(-1)! > element.clientHeight;
      content.current!.style.minHeight = isHeld ? `${wanted + element.clientHeight}px` : '';
      if (element.scrollTop !== wanted) element.scrollTop = wanted;
      // More may change before the browser tells of it.
      scrollTop.current = element.scrollTop;
    }
    if (pointerTop.current && !isStillAt(scrollTop.current)) {
      refuseLateClick(list.current!, list.current!.querySelector('li:hover'));
    }
  }, [rows, tops]);

  useEffect(() => {
    const element = list.current!;
    const look = () => {
      scrollTop.current = element.scrollTop;
      const { style } = content.current!;
      if (style.minHeight) style.minHeight = `${element.scrollTop + element.clientHeight}px`;
      // In steps: most scroll events then change nothing and draw nothing.
      const from = Math.floor(element.scrollTop / STEP) * STEP;
      const to = Math.ceil((element.scrollTop + element.clientHeight) / STEP) * STEP;
      setView((known) => (known.from === from && known.to === to ? known : { from, to }));
    };
    const sizes = new ResizeObserver(look);
    sizes.observe(element);
    const ending = new AbortController();
    const options = { signal: ending.signal, passive: true };
    element.addEventListener('scroll', look, options);
    const point = ({ clientY }: PointerEvent) => {
      pointerTop.current = clientY - element.getBoundingClientRect().top;
    };
    const leave = () => {
      pointerTop.current = 0;
      content.current!.style.minHeight = '';
    };
    element.addEventListener('pointermove', point, options);
    element.addEventListener('pointerleave', leave, options);
    return () => {
      sizes.disconnect();
      ending.abort();
    };
  }, []);

  return (
    <div className={styles.frame} style={{ height }}>
      <div ref={list} className={styles.list}>
        <ul ref={content} className={styles.rows} style={{ height: tops.at(-1) }}>
          {(isHeldGone ? [...rows, lastHeld!] : rows).map((row, index) => {
            const isNear = tops[index + 1]! > view.from - MARGIN && tops[index]! < view.to + MARGIN;
            return (
              (isNear || row.key === heldKey) && (
                <li
                  key={row.key}
                  hidden={index === rows.length}
                  className={styles.row}
                  style={{ height: row.height, transform: `translateY(${tops[index]}px)` }}
                >
                  <HoldableRow rowKey={row.key} setHeldKey={setHeldKey}>
                    {row.content}
                  </HoldableRow>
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

type PlacedRows = { rows: readonly VirtualRow[]; tops: readonly number[] };

/**
 * How far the row at a height has moved, or the next one below it that still follows the same row: somebody who moves to
 * another group takes nobody along.
 */
function getShift(last: PlacedRows, next: PlacedRows, height: number): number {
  const indexes = new Map(next.rows.map(({ key }, index) => [key, index]));
  const first = last.tops.findLastIndex((top) => top <= height);
  for (let index = Math.max(1, first); index < last.rows.length; index += 1) {
    const now = indexes.get(last.rows[index]!.key) ?? 0;
    if (next.rows[now - 1]?.key === last.rows[index - 1]!.key) return next.tops[now]! - last.tops[index]!;
  }
  return 0;
}

const rowAt = ({ rows, tops }: PlacedRows, height: number) => rows[tops.findLastIndex((top) => top <= height)];

/** Where each row begins, and at the end where the last one stops. */
function topsOf(rows: readonly VirtualRow[]): number[] {
  const tops = [0];
  for (const { height } of rows) tops.push(tops.at(-1)! + height);
  return tops;
}
