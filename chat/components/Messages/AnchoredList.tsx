import {
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useReducer,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import styles from './AnchoredList.module.css';
import { rowAt, topsOf } from './rowTops.ts';
import { SoftScroll } from './SoftScroll.ts';

export interface AnchoredListHandle {
  scrollToEnd(): void;
  scrollToRow(index: number): void;
}

interface AnchoredListProps {
  ref?: Ref<AnchoredListHandle>;
  /** One for every row, from top to bottom. */
  keys: readonly string[];
  renderRow(index: number): ReactNode;
  /** The reader comes to the top; called again and again while they are there. */
  onStartReached(): void;
}

/** Rows this close to what is seen are drawn too, in pixels. */
const margin = 300;
/** A reader this close to the end reads along. */
const endTolerance = 24;

/**
 * A scrolling list that opens at its end and draws only the rows around the ones in view. What the reader looks at stays
 * where it is, whatever comes, goes or grows above it; who is at the end stays there.
 */
export const AnchoredList = ({ ref, keys, renderRow, onStartReached }: AnchoredListProps) => {
  const frame = useRef<HTMLDivElement>(null);
  const rows = useRef<HTMLDivElement>(null);
  const softScroll = useRef<SoftScroll>(null);
  const [heights, setHeights] = useState<ReadonlyMap<string, number>>(new Map());
  const tops = useMemo(() => topsOf(keys, heights), [keys, heights]);
  const [, lookAgain] = useReducer((count: number) => count + 1, 0);

  /** The first and the last row that are drawn. */
  const [drawn, setDrawn] = useState({ first: keys.at(-20) ?? keys[0], last: keys.at(-1), isAtEnd: true });
  const first = Math.max(0, keys.indexOf(drawn.first ?? ''));
  const lastDrawn = drawn.isAtEnd ? -1 : keys.indexOf(drawn.last ?? '');
  const last = lastDrawn < 0 ? keys.length - 1 : lastDrawn;

  /** The first row in view, and where it stood when the reader last saw it. */
  const sight = useRef({ isAtEnd: true, key: '', top: 0, scrollTop: 0 });
  const end = useRef(keys.at(-1));

  const look = useEffectEvent(() => {
    const { scrollTop, clientHeight, scrollHeight } = frame.current!;
    // Out of sight there is nothing to see, and nothing to forget.
    if (!clientHeight || !keys.length) return;
    // Only who scrolls up leaves the end: when there is suddenly less room, the end has moved and not the reader.
    const isAtEnd =
      scrollHeight - clientHeight - scrollTop <= endTolerance ||
      (sight.current.isAtEnd && scrollTop >= sight.current.scrollTop);
    const index = rowAt(tops, scrollTop);
    sight.current = { isAtEnd, key: keys[index]!, top: tops[index]!, scrollTop };

    const next = {
      first: keys[rowAt(tops, scrollTop - margin)],
      last: keys[rowAt(tops, scrollTop + clientHeight + margin)],
      isAtEnd,
    };
    setDrawn((known) =>
      known.first === next.first && known.last === next.last && known.isAtEnd === isAtEnd ? known : next,
    );
    if (scrollTop < margin) onStartReached();
  });

  useLayoutEffect(() => {
    const element = frame.current!;
    softScroll.current = new SoftScroll(element);
    const handleScroll = () => look();
    element.addEventListener('scroll', handleScroll, { passive: true });
    return () => {
      element.removeEventListener('scroll', handleScroll);
      softScroll.current!.dispose();
    };
  }, []);

  // After every drawing and before it is seen: the page is right at once, or drawn again with what was measured.
  // oxlint-disable-next-line react-hooks/exhaustive-deps -- it ends as soon as nothing new was measured
  useLayoutEffect(() => {
    const measured = measure(rows.current!, heights);
    if (measured) return setHeights(measured);

    const element = frame.current!;
    const { isAtEnd, key, top } = sight.current;
    const hasNewEnd = end.current !== keys.at(-1) && end.current !== undefined;
    end.current = keys.at(-1);
    if (isAtEnd) {
      if (hasNewEnd) softScroll.current!.toEnd();
      else if (!softScroll.current!.isHeadingForEnd) element.scrollTop = element.scrollHeight;
    } else {
      const moved = (tops[keys.indexOf(key)] ?? top) - top;
      if (moved) element.scrollTop += moved;
    }
    look();
  });

  // Pictures load, the window changes its width, the input grows: all before the next frame is painted.
  useEffect(() => {
    const sizes = new ResizeObserver(() => flushSync(lookAgain));
    sizes.observe(frame.current!);
    sizes.observe(rows.current!);
    return () => sizes.disconnect();
  }, []);

  const latest = useRef({ keys, tops });
  useLayoutEffect(() => void (latest.current = { keys, tops }));
  useImperativeHandle(
    ref,
    () => ({
      scrollToEnd: () => softScroll.current!.toEnd(),
      scrollToRow(index) {
        const key = latest.current.keys[index];
        if (key === undefined) return;
        softScroll.current!.to((viewHeight) => {
          const { keys, tops } = latest.current;
          const row = keys.indexOf(key);
          const [top, bottom] = [tops[row] ?? 0, tops[row + 1] ?? 0];
          return top - Math.max(0, viewHeight - (bottom - top)) / 2;
        });
      },
    }),
    [],
  );

  return (
    <div ref={frame} className={styles.frame}>
      <div style={{ height: tops[first] }} />
      <div ref={rows}>
        {keys.slice(first, last + 1).map((key, offset) => (
          <div key={key} data-key={key} className={styles.row}>
            {renderRow(first + offset)}
          </div>
        ))}
      </div>
      <div style={{ height: tops.at(-1)! - tops[last + 1]! }} />
    </div>
  );
};

/** The known heights with those of the drawn rows; nothing when they are what was known. */
function measure(rows: Element, known: ReadonlyMap<string, number>) {
  let measured: Map<string, number> | undefined;
  for (const row of rows.children) {
    const key = (row as HTMLElement).dataset.key!;
    const { height } = row.getBoundingClientRect();
    if (height === known.get(key) || !height) continue;
    measured ??= new Map(known);
    measured.set(key, height);
  }
  return measured;
}
