/*
 * Measures the element that holds the tiles and derives from it how large tiles and their rows or
 * columns may become. The hooks for big and small slots both build on the same measurement and the
 * same limit of 7 to 3. Their limits stay unset until a size is known, so that nothing is squeezed
 * to zero.
 */
import { type CSSProperties, useCallback, useMemo, useRef, useState } from 'react';
import type { Direction, SmallGridPattern } from '../../modules/Grid/gridTemplates.ts';
import { throttle } from '../../modules/Shared/timing.ts';

/** No tile is flatter than this, nor narrower. */
const WIDEST = 7 / 3;

/** Measures the element that gets `ref`. Both sides are 0 until then. */
export function useMeasuredSlotSize() {
  const [size, setSize] = useState({ slotWidth: 0, slotHeight: 0 });
  const watched = useRef<ResizeObserver>(undefined);

  // Must stay the same function between renders, or React would detach and attach it each time and
  // the observer would be rebuilt. React calls it with null when the element goes, which ends the
  // watching.
  const ref = useCallback((element: HTMLElement | null) => {
    watched.current?.disconnect();
    if (!element) return;
    const measure = throttle(() => {
      // A throttled call may still come after the element has left the page, where it would
      // measure 0.
      if (!element.isConnected) return;
      setSize({ slotWidth: element.clientWidth, slotHeight: element.clientHeight });
    }, 50);
    watched.current = new ResizeObserver(measure);
    watched.current.observe(element);
  }, []);
  return { ...size, ref };
}

/** The most that a tile takes of its cell. */
export function slotMaxSize(width: number, height: number): Pick<CSSProperties, 'maxWidth' | 'maxHeight'> {
  if (!width || !height) return {};
  // The shorter side sets the limit: a cell of 640 by 200 allows 467 by 200, and one of 200 by 640
  // allows 200 by 467.
  return width > height
    ? { maxWidth: Math.ceil(height * WIDEST), maxHeight: Math.ceil(height) }
    : { maxWidth: Math.ceil(width), maxHeight: Math.ceil(width * WIDEST) };
}

/**
 * The number of slots counts only along the direction. Two slots in a row at a height of 100 may
 * take a width of 467, while the height limit is that of one slot. A product of 0 becomes
 * undefined, which means no limit.
 */
export function useBigSlotSizes(direction: Direction, slotsNumber: number) {
  const { slotWidth: width, slotHeight: height, ref } = useMeasuredSlotSize();
  const slotStyle = useMemo(() => slotMaxSize(width, height), [width, height]);
  return {
    ref,
    bigSlotWidth: width,
    bigSlotHeight: height,
    bigSlotsMaxWidth: Math.ceil(height * WIDEST * (direction === 'row' ? slotsNumber : 1)) || undefined,
    bigSlotsMaxHeight: Math.ceil(width * WIDEST * (direction === 'column' ? slotsNumber : 1)) || undefined,
    slotStyle,
  };
}

/**
 * Adds the gaps between the tiles: two columns at a height of 100 with a gap of 8 give 466.67 + 8,
 * rounded up to 475. An unmeasured size or an empty pattern gives no limit.
 */
export function useSmallSlotSizes({ columns, rows }: SmallGridPattern, gap: number) {
  const { slotWidth: width, slotHeight: height, ref } = useMeasuredSlotSize();
  const slotStyle = useMemo(() => slotMaxSize(width, height), [width, height]);
  const isKnown = Boolean(width && height && columns && rows);
  return {
    ref,
    smallSlotWidth: width,
    smallSlotHeight: height,
    smallSlotsMaxWidth: isKnown ? Math.ceil(height * WIDEST * columns + (columns - 1) * gap) : undefined,
    smallSlotsMaxHeight: isKnown ? Math.ceil(width * WIDEST * rows + (rows - 1) * gap) : undefined,
    slotStyle,
  };
}
