import {
  type PointerEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Virtualizer, type VirtualizerHandle } from 'virtua';
import { HoldableRow } from '#ui-kit/components/HeldRow.tsx';
import { refuseLateClick } from '#ui-kit/refuseLateClick.ts';
import styles from './AnchoredList.module.css';
import { ReadingPlace } from './ReadingPlace.ts';
import { SoftScroll } from './SoftScroll.ts';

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

/** For so long a button under the mouse stays there, whatever comes at the end. */
const aimingMs = 2000;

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
  const [place] = useState(() => new ReadingPlace(keys));
  const [heldKey, setHeldKey] = useState<string | null>(null);
  const heldIndex = heldKey === null ? -1 : keys.indexOf(heldKey);

  const isAtStart = () => frame.current!.clientHeight > 0 && frame.current!.scrollTop < margin;
  const look = useEffectEvent(() => {
    // Out of sight there is nothing to see, and nothing to forget.
    if (!frame.current!.clientHeight) return;
    place.look(frame.current!, rows.current!.findItemIndex(frame.current!.scrollTop));
    if (isAtStart()) onStartReached();
  });
  /** Pictures load, the window changes its width, the input grows: all before the next frame is painted. */
  const stayAtEnd = () => {
    const element = frame.current!;
    if (aiming.current || !place.isAtEnd || softScroll.current!.isHeadingForEnd) return;
    element.scrollTop = element.scrollHeight;
  };

  /** Somebody who is about to press a button would hit another message's when one comes just then. */
  const aiming = useRef<{ button: Element; timer: ReturnType<typeof setTimeout> }>(undefined);
  const stopAiming = () => {
    if (!aiming.current) return;
    clearTimeout(aiming.current.timer);
    aiming.current = undefined;
    if (place.isAtEnd) softScroll.current!.toEnd();
  };
  const followAgain = (button: Element) => {
    refuseLateClick(frame.current!, button);
    stopAiming();
  };
  const aim = ({ target, pointerType }: PointerEvent) => {
    const button = pointerType === 'mouse' && (target as Element).closest('button');
    if (!button) return stopAiming();
    if (button === aiming.current?.button) return;
    clearTimeout(aiming.current?.timer);
    aiming.current = { button, timer: setTimeout(() => followAgain(button), aimingMs) };
  };
  useEffect(() => () => clearTimeout(aiming.current?.timer), []);

  useLayoutEffect(() => {
    softScroll.current = new SoftScroll(frame.current!);
    return () => softScroll.current!.dispose();
  }, []);

  const followKeys = useEffectEvent((newKeys: typeof keys) => {
    latestKeys.current = newKeys;
    if (place.take(newKeys) && !aiming.current) softScroll.current!.toEnd();
    else stayAtEnd();
    look();
  });
  useLayoutEffect(() => followKeys(keys), [keys]);

  useImperativeHandle(
    ref,
    () => ({
      isAtStart,
      scrollToEnd() {
        clearTimeout(aiming.current?.timer);
        aiming.current = undefined;
        softScroll.current!.toEnd();
      },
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
    <div ref={frame} className={styles.frame} onPointerMove={aim} onPointerLeave={stopAiming}>
      <Virtualizer
        ref={rows}
        data={keys}
        bufferSize={margin}
        keepMounted={heldIndex < 0 ? undefined : [heldIndex]}
        itemSize={smallestRow}
        shift={place.isChangedAbove(keys)}
        onScroll={() => look()}
        onResize={() => {
          stayAtEnd();
          look();
        }}
      >
        {(key, index) => (
          <div key={key} className={styles.row}>
            <HoldableRow rowKey={key} setHeldKey={setHeldKey}>
              {renderRow(index)}
            </HoldableRow>
          </div>
        )}
      </Virtualizer>
    </div>
  );
};
