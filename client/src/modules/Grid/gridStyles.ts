import type { CSSProperties } from 'react';
import type { Direction, SmallGridPattern } from './gridTemplates.ts';

export interface RootAreas {
  gap: number;
  hasBigSlots: boolean;
  hasSmallSlots: boolean;
  areasDirection: Direction;
  bigAreaInPercent: number;
  smallAreaInPercent: number;
  hybridPagination: boolean;
  isSpeakerPanelOn: boolean;
  isRaisedHandsPanelOn: boolean;
  hasSeveralHybridPages: boolean;
}

/** The areas of big and of small tiles. */
export function gridRootAreasStyle(areas: RootAreas): CSSProperties {
  const { hasBigSlots, hasSmallSlots, areasDirection } = areas;
  if (areas.hybridPagination) {
    const hasLastRow = areas.isSpeakerPanelOn || areas.isRaisedHandsPanelOn || areas.hasSeveralHybridPages;
    return { gridTemplateColumns: WHOLE, gridTemplateRows: hasLastRow ? `${WHOLE} max-content` : WHOLE };
  }
  if (!hasBigSlots) return { gridTemplateColumns: WHOLE, gridTemplateRows: WHOLE, gridTemplateAreas: '"small"' };

  // An area that stands alone shares no gap.
  const track = (percent: number) => (hasSmallSlots ? `calc(${percent}% - ${areas.gap / 2}px)` : WHOLE);
  const tracks = [track(areas.bigAreaInPercent), hasSmallSlots && track(areas.smallAreaInPercent)];
  const sizes = tracks.filter(Boolean).join(' ');
  return areasDirection === 'column'
    ? { gridTemplateColumns: WHOLE, gridTemplateRows: sizes }
    : { gridTemplateColumns: sizes, gridTemplateRows: WHOLE };
}

/** Columns are halved, so that a last row with fewer tiles can stand in the middle. Each tile takes two halves. */
export function smallGridStyle(direction: Direction, { columns, rows }: SmallGridPattern): CSSProperties {
  return {
    gridAutoFlow: direction,
    gridTemplateColumns: `repeat(${Math.max(columns, 1) * 2}, minmax(0, 1fr)) [last-line]`,
    gridTemplateRows: `repeat(${Math.max(rows, 1)}, minmax(${MIN_ROW_PX}px, 1fr)) [last-line]`,
  };
}

/** Where the tiles of a last row that is not full stand, by their place among all `slotsNumber` tiles of the page. */
export function lastRowCenteringRules(
  direction: Direction,
  { columns }: SmallGridPattern,
  slotsNumber: number,
): ReadonlyMap<number, CSSProperties> {
  const inLastRow = slotsNumber % columns;
  if (direction !== 'row' || columns < 2 || columns > 6 || !inLastRow) return new Map();

  const free = columns - inLastRow;
  return new Map(
    Array.from({ length: inLastRow }, (_, place) => {
      return [slotsNumber - inLastRow + place, { gridColumn: `${free + place * 2 + 1} / span 2` }];
    }),
  );
}

const WHOLE = 'minmax(0, 1fr)';
const MIN_ROW_PX = 52;
