import {
  type ReactNode,
  type Ref,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Virtualizer, type VirtualizerHandle } from 'virtua';
import styles from './AnchoredList.module.css';
import { ReadingPlace } from './ReadingPlace.ts';
import { SoftScroll } from './SoftScroll.ts';
import { useSelectedRows } from './useSelectedRows.ts';

export interface AnchoredListHandle {
  scrollToEnd(): void;
  scrollToRow(index: number): void;
  isAtStart(): boolean;
}

interface AnchoredListProps {
  ref?: Ref<AnchoredListHandle>;
  /** One for every row, from top to bottom. */
  keys: readonly string[];
  renderRow(index: number): ReactNode;
  /** The reader comes to the top; called again and again while they move there. */
  onStartReached(): void;
}

/** Rows this close to what is seen are drawn too, in pixels: they have their height before a quick reader sees them. */
const margin = 300;

/** In pixels. Whoever comes to rows that were never drawn gets enough of them to fill the view. */
const smallestRow = 40;

/**
 * A scrolling list that opens at its end and draws only the rows around the ones in view. What the reader looks at stays
 * where it is, whatever comes, goes or grows above it; who is at the end stays there.
 */
export const AnchoredList = ({ ref, keys, renderRow, onStartReached }: AnchoredListProps) => {
  const frame = useRef<HTMLDivElement>(null);
  const rows = useRef<VirtualizerHandle>(null);
  const softScroll = useRef<SoftScroll>(null);
  const latestKeys = useRef(keys);
  const isHeld = useRef(false);
  const wasHidden = useRef(false);
  const [place] = useState(() => new ReadingPlace(keys));
  // Rows that come above before the first ones are drawn push nothing away: told to make room, the list would draw none.
  const [isDrawn, setDrawn] = useState(false);
  const selectedRows = useSelectedRows(frame, keys);

  const isAtStart = () => frame.current!.clientHeight > 0 && frame.current!.scrollTop < margin;
  /** Pictures load, the window changes its width, the input grows: all before the next frame is painted. */
  const stayAtEnd = () => {
    const element = frame.current!;
    if (isHeld.current || !place.isAtEnd || softScroll.current!.isHeadingForEnd) return;
    element.scrollTop = element.scrollHeight;
  };
  const look = useEffectEvent(() => {
    // Out of sight there is nothing to see, and nothing to forget.
    if (!frame.current!.clientHeight) return;
    // Firefox may show it at its beginning again, which is not the reader's doing.
    if (wasHidden.current) stayAtEnd();
    wasHidden.current = false;
    place.look(frame.current!, rows.current!.findItemIndex(frame.current!.scrollTop));
    if (isAtStart()) onStartReached();
  });
  /** Whoever selects points at what they see: until they let go, it stays there. */
  const hold = () => {
    isHeld.current = true;
    const { current: before } = latestKeys;
    const end = new AbortController();
    const release = () => {
      end.abort();
      isHeld.current = false;
      if (place.isAtEnd && latestKeys.current !== before) softScroll.current!.toEnd();
      else stayAtEnd();
    };
    // A menu of the browser takes the end of the press.
    for (const name of ['pointerup', 'pointercancel', 'contextmenu']) {
      addEventListener(name, release, { signal: end.signal });
    }
  };

  useLayoutEffect(() => {
    const element = frame.current!;
    softScroll.current = new SoftScroll(element);
    const sizes = new ResizeObserver(() => (wasHidden.current ||= !element.clientHeight));
    sizes.observe(element);
    return () => {
      sizes.disconnect();
      softScroll.current!.dispose();
    };
  }, []);

  const followKeys = useEffectEvent((newKeys: typeof keys) => {
    latestKeys.current = newKeys;
    if (!place.take(newKeys)) stayAtEnd();
    else if (!isHeld.current) softScroll.current!.toEnd();
    look();
  });
  useLayoutEffect(() => followKeys(keys), [keys]);

  useImperativeHandle(
    ref,
    () => ({
      isAtStart,
      scrollToEnd: () => softScroll.current!.toEnd(),
      scrollToRow(index) {
        const key = latestKeys.current[index];
        if (key === undefined) return;
        softScroll.current!.to((viewHeight) => {
          const row = latestKeys.current.indexOf(key);
          const { getItemOffset, getItemSize } = rows.current!;
          return getItemOffset(row) - Math.max(0, viewHeight - getItemSize(row)) / 2;
        });
      },
    }),
    [],
  );

  return (
    <div ref={frame} className={styles.frame} onPointerDown={hold}>
      <Virtualizer
        ref={rows}
        data={keys}
        bufferSize={margin}
        itemSize={smallestRow}
        keepMounted={selectedRows}
        shift={isDrawn && place.isChangedAbove(keys)}
        onScroll={() => look()}
        onResize={() => {
          setDrawn(true);
          stayAtEnd();
          look();
        }}
      >
        {(key, index) => (
          <div key={key} data-row={key} className={styles.row}>
            {renderRow(index)}
          </div>
        )}
      </Virtualizer>
    </div>
  );
};
