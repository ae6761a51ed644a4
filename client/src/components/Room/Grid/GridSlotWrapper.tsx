import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import type { Slot } from '#modules/Grid/Slot.ts';
import { GridSlot } from './GridSlot.tsx';
import { GridSlotProvider } from './gridSlotContext.ts';

/** One tile with all that its pieces need to know of it. */
export const GridSlotWrapper = observer(({ slot, gridId }: { slot: Slot; gridId: string }) => {
  const peer = slot.isPeerSlot() ? slot.peer : null;
  const context = useMemo(() => ({ slot, peer, parentSlot: null, gridId }), [slot, peer, gridId]);
  return (
    <GridSlotProvider value={context}>
      <GridSlot />
    </GridSlotProvider>
  );
});
