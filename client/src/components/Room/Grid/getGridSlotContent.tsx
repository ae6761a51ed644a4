/*
 * Picks the component that fills a tile. The type of the slot's data decides first; a tile without
 * a matching type falls through to the peer's picture, or to nothing if there is no peer. The
 * viewer's own PDF is the exception: it is loaded on demand and drawn in place, and a failure
 * there ends its sharing.
 */
import { type ReactNode, Suspense, useState } from 'react';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import type { Slot } from '#modules/Grid/Slot.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { toError } from '#modules/Sharing/TrackSharing.ts';
import { DemoSlotType } from '#shared/ui.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { PieceBoundary } from '../../ErrorBoundary/PieceBoundary.tsx';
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
  // This has to come before the general case, since the own PDF tile has a peer too and would get
  // PeerSlot. For anybody else, isMe is false and the same tile goes on to PeerSlot.
  if (peer?.isMe && slot.isPeerSlot() && slot.isCustomVideoSlot) return <OwnPdf />;
  return peer && <PeerSlot />;
}

/** The others see what is drawn here: without that, nothing is shared. */
const OwnPdf = () => {
  // The lazy component below is kept in state because a new one in each render would be another
  // type to React, which would mount it again every time.
  const { pdfTrackSharing } = useStores().participantStore;
  // Anew for every file: one that failed to load is not tried again at once.
  const [PdfInSlot] = useState(() => lazyWithRetry(() => import('./Slots/PdfInSlot/PdfInSlot.tsx')));
  // A thrown value can be anything, so it is turned into an Error before it is stored. Nothing
  // waits for the sharing to end.
  const endSharing = (error: unknown) => {
    pdfTrackSharing.setToggleError(toError(error));
    void pdfTrackSharing.disable();
  };
  return (
    <PieceBoundary isSilent piece="own PDF" onFailure={endSharing}>
      <Suspense fallback={<Loader centered size={48} />}>
        <PdfInSlot />
      </Suspense>
    </PieceBoundary>
  );
};
