/*
 * Works out how far the tiles of the grid may grow, from the measured size of one cell.
 * useMeasuredSlotSize keeps that size together with the layout it was taken in, and the hooks for
 * big and small tiles turn it into caps for a single tile and for the whole group. When the layout
 * changes, the caps are dropped, the cell is measured without them, and new caps follow.
 */
import {
  type CSSProperties,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import type { Direction, SmallGridPattern } from '#modules/Grid/gridTemplates.ts';
import { throttle } from '#shared/timing.ts';

/** No tile is flatter than this, nor narrower. */
const WIDEST = 7 / 3;

/**
 * Measures the element that gets `ref`. Both sides are 0 until then. A size that was measured in another layout is not
 * `isCurrent`; without the caps that come from it the element is measured anew before anybody sees it.
 */
export function useMeasuredSlotSize(layout = '') {
  const [size, setSize] = useState({ slotWidth: 0, slotHeight: 0, layout });
  const measured = useRef<HTMLElement>(null);
  const watched = useRef<ResizeObserver>(undefined);

  const measure = useEffectEvent(() => {
    const element = measured.current;
    if (element?.isConnected) setSize({ slotWidth: element.clientWidth, slotHeight: element.clientHeight, layout });
  });
  const isCurrent = size.layout === layout;
  // A state update from a layout effect is rendered before the browser paints, so the pass without
  // caps isn't seen.
  useLayoutEffect(() => {
    if (!isCurrent) measure();
  }, [isCurrent]);
  useEffect(() => {
    const observer = new ResizeObserver(throttle(() => measure(), 50));
    watched.current = observer;
    // React attaches refs before it runs effects, so at mount the callback below has stored its
    // element while there was no observer yet.
    if (measured.current) observer.observe(measured.current);
    return () => observer.disconnect();
  }, []);

  const ref = useCallback((element: HTMLElement | null) => {
    watched.current?.disconnect();
    measured.current = element;
    if (element) watched.current?.observe(element);
  }, []);
  return { slotWidth: size.slotWidth, slotHeight: size.slotHeight, isCurrent, ref };
}

/** The most that a tile takes of its cell. */
export function slotMaxSize(width: number, height: number): Pick<CSSProperties, 'maxWidth' | 'maxHeight'> {
  // An unmeasured side gives no caps, since a cap of 0 would keep the tile from ever growing. A
  // cell of 700 x 200 caps the width at 467 (200 * 7 / 3, rounded up) and the height at 200; one
  // of 200 x 700 gives 200 and 467.
  if (!width || !height) return {};
  return width > height
    ? { maxWidth: Math.ceil(height * WIDEST), maxHeight: Math.ceil(height) }
    : { maxWidth: Math.ceil(width), maxHeight: Math.ceil(width * WIDEST) };
}

export function useBigSlotSizes(direction: Direction, slotsNumber: number, layout: string) {
  const { slotWidth: width, slotHeight: height, isCurrent, ref } = useMeasuredSlotSize(layout);
  const slotStyle = useMemo(() => (isCurrent ? slotMaxSize(width, height) : {}), [isCurrent, width, height]);
  // A side of 0 becomes undefined, which means no cap. Three tiles in a row, each 300 high, may
  // take 2100 in width; across the direction the count is 1.
  const capOf = (side: number, count: number) => (isCurrent && Math.ceil(side * WIDEST * count)) || undefined;
  return {
    ref,
    bigSlotWidth: width,
    bigSlotHeight: height,
    bigSlotsMaxWidth: capOf(height, direction === 'row' ? slotsNumber : 1),
    bigSlotsMaxHeight: capOf(width, direction === 'column' ? slotsNumber : 1),
    slotStyle,
  };
}

export function useSmallSlotSizes({ columns, rows }: SmallGridPattern, gap: number, layout: string) {
  const { slotWidth: width, slotHeight: height, isCurrent, ref } = useMeasuredSlotSize(layout);
  const slotStyle = useMemo(() => (isCurrent ? slotMaxSize(width, height) : {}), [isCurrent, width, height]);
  // One missing number drops both caps. With 4 columns, a height of 90 and a gap of 8, the width
  // is capped at 4 * 210 + 3 * 8 = 864.
  const isKnown = Boolean(isCurrent && width && height && columns && rows);
  return {
    ref,
    smallSlotWidth: width,
    smallSlotHeight: height,
    smallSlotsMaxWidth: isKnown ? Math.ceil(height * WIDEST * columns + (columns - 1) * gap) : undefined,
    smallSlotsMaxHeight: isKnown ? Math.ceil(width * WIDEST * rows + (rows - 1) * gap) : undefined,
    slotStyle,
  };
}
