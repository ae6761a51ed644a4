/*
 * Picks the content of a grid tile from its slot and peer: an invitation, the person's own PDF, or
 * the tile of a participant.
 */
import { type ReactNode, Suspense } from 'react';
import { lazyWithRetry } from '../../modules/Chunks/lazyWithRetry.ts';
import type { Slot } from '../../modules/Grid/Slot.ts';
import type { Peer } from '../../modules/Peers/Peer.ts';
import { DemoSlotType } from '../../modules/Shared/ui.ts';
import { Loader } from '../../ui-kit/components/Loader.tsx';
import { InviteSlot } from './Slots/InviteSlot/InviteSlot.tsx';
import { PeerSlot } from './Slots/PeerSlot/PeerSlot.tsx';

/** What a tile shows. Tiles whose kind has no screen yet stay empty. */
export function getGridSlotContent(slot: Slot, peer: Peer | null): ReactNode {
  // Comes first because an invitation needs no peer.
  if (slot.slotData?.type === DemoSlotType.InviteSlot) return <InviteSlot />;
  // Only the person's own custom video gets the PDF view; the others see that slot as an ordinary
  // peer tile.
  if (peer?.isMe && slot.isPeerSlot() && slot.isCustomVideoSlot) {
    return (
      <Suspense fallback={<Loader centered size={48} />}>
        <PdfInSlot />
      </Suspense>
    );
  }
  return peer && <PeerSlot />;
}

/**
 * Its code is loaded when such a tile is first drawn; the loader above fills the wait.
 */
const PdfInSlot = lazyWithRetry(() => import('./Slots/PdfInSlot/PdfInSlot.tsx'));
