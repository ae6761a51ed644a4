import { type ReactNode, Suspense } from 'react';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import type { Slot } from '#modules/Grid/Slot.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { DemoSlotType } from '#shared/ui.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { MicroboardSlot } from './Slots/BoardSlot/Microboard.tsx';
import { MiroBoardSlot } from './Slots/BoardSlot/MiroBoard.tsx';
import { BroadcastSlot } from './Slots/BroadcastSlot/BroadcastSlot.tsx';
import { EmbeddedContentSlot } from './Slots/EmbeddedContentSlot/EmbeddedContentSlot.tsx';
import { InviteSlot } from './Slots/InviteSlot/InviteSlot.tsx';
import { PeerSlot } from './Slots/PeerSlot/PeerSlot.tsx';

/** What a tile shows. Those that only hold a place stay empty. */
export function getGridSlotContent(slot: Slot, peer: Peer | null): ReactNode {
  const { slotData } = slot;
  switch (slotData?.type) {
    case DemoSlotType.Broadcast:
      return <BroadcastSlot slotData={slotData} />;
    case DemoSlotType.EmbeddedContent:
      return <EmbeddedContentSlot slotData={slotData} />;
    case DemoSlotType.MiroBoard:
      return <MiroBoardSlot slotData={slotData} />;
    case DemoSlotType.Microboard:
      return <MicroboardSlot slotData={slotData} />;
    case DemoSlotType.InviteSlot:
      return <InviteSlot />;
  }
  if (peer?.isMe && slot.isPeerSlot() && slot.isCustomVideoSlot) {
    return (
      <Suspense fallback={<Loader centered size={48} />}>
        <PdfInSlot />
      </Suspense>
    );
  }
  return peer && <PeerSlot />;
}

const PdfInSlot = lazyWithRetry(() => import('./Slots/PdfInSlot/PdfInSlot.tsx'));
