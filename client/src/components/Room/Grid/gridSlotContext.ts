import type { Slot } from '#modules/Grid/Slot.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { createStrictContext } from '#shared/createStrictContext.ts';

/** The tile that a component stands in. */
export interface GridSlotContext {
  slot: Slot;
  /** The big tile that holds this mini tile. */
  parentSlot: Slot | null;
  peer: Peer | null;
  /** The grid in which the tile is drawn: one video may be seen in several. */
  gridId: string;
}

/** The grid in the sharing panel of the desktop application. */
export const SHARING_GRID_ID = 'screensharing-grid';

export const [useGridSlotContext, GridSlotProvider] = createStrictContext<GridSlotContext>();
