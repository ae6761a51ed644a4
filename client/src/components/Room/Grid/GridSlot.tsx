/*
 * Renders a tile from the context that GridSlotWrapper or MiniSlot sets: the frame, the content
 * within an error boundary, and the slot's mini tile. A mini tile is another GridSlot under a
 * context of its own, where parentSlot names the outer slot; that field ends the nesting after one
 * level.
 */
import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo } from 'react';
import type { Slot } from '#modules/Grid/Slot.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { PieceBoundary } from '../../ErrorBoundary/PieceBoundary.tsx';
import { getGridSlotContent } from './getGridSlotContent.tsx';
import { GridSlotProvider } from './gridSlotContext.ts';
import { GridSlotRoot } from './GridSlotRoot.tsx';
import { useGridSlot } from './useGridSlot.ts';

/** A tile: its frame, what it shows and the mini tile in its corner. */
export const GridSlot = observer(() => {
  const tile = useGridSlot();
  const { slot, peer, parentSlot, gridId } = tile;
  const { miniSlot } = slot;
  const isSpeaking = useIsSpeaking(slot, peer);
  // Keeps the same element while slot and peer stay the same. It also serves as the boundary's
  // reset key, and an element made on every render would be a new key each time.
  const content = useMemo(() => getGridSlotContent(slot, peer), [slot, peer]);

  // A parentSlot marks this tile as a mini one. Rendering below already passes over a mini slot
  // within it; the effect also takes it out of the slot.
  useEffect(() => {
    if (!parentSlot || !miniSlot) return;
    logger.error('GridSlots: miniSlot should not have miniSlot', { case: 'useGridSlot' });
    slot.resetMiniSlot();
  }, [parentSlot, slot, miniSlot]);

  return (
    <GridSlotRoot isActiveSpeaker={isSpeaking}>
      <PieceBoundary piece="tile" resetKeys={[content]}>
        {content}
      </PieceBoundary>
      {miniSlot && !parentSlot && <MiniSlot parentSlot={slot} slot={miniSlot} gridId={`${gridId}-mini`} />}
    </GridSlotRoot>
  );
});

const MiniSlot = observer(({ slot, parentSlot, gridId }: { slot: Slot; parentSlot: Slot; gridId: string }) => {
  const peer = slot.isPeerSlot() ? slot.peer : null;
  const context = useMemo(() => ({ slot, parentSlot, peer, gridId }), [slot, parentSlot, peer, gridId]);
  return (
    <GridSlotProvider value={context}>
      <GridSlot />
    </GridSlotProvider>
  );
});

/** Changes only for the tile in question when somebody begins or ends to speak. */
function useIsSpeaking(slot: Slot, peer: Peer | null): boolean {
  const { activeSpeakers, grid } = useStores().roomStore;
  const speaking = useMemo(
    () =>
      computed(() => {
        if (!peer || !activeSpeakers.peerIds.includes(peer.peerId)) return false;
        // Whoever speaks in the dynamic slot is marked there and not a second time on their
        // ordinary tile, which the next line rules out by comparing peers. Demo slots other than
        // the dynamic one are not marked.
        if (slot.isDynamicSlot) return true;
        return !slot.isDemoSlot && grid.slots.dynamicSlot?.peer !== peer;
      }),
    [activeSpeakers, grid, slot, peer],
  );
  return speaking.get();
}
