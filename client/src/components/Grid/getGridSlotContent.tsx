import type { ReactNode } from 'react';
import type { Slot } from '../../modules/Grid/Slot.ts';
import type { Peer } from '../../modules/Peers/Peer.ts';
import { DemoSlotType } from '../../modules/Shared/ui.ts';
import { InviteSlot } from './Slots/InviteSlot/InviteSlot.tsx';
import { PeerSlot } from './Slots/PeerSlot/PeerSlot.tsx';

/** What a tile shows. Tiles whose kind has no screen yet stay empty. */
export function getGridSlotContent(slot: Slot, peer: Peer | null): ReactNode {
  if (slot.slotData?.type === DemoSlotType.InviteSlot) return <InviteSlot />;
  return peer && <PeerSlot />;
}
