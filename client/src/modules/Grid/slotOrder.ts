import type { Slot } from './Slot.ts';
import { SlotViewType } from './slotViews.ts';

/** The order of small tiles: who shows something first, then moderators, then cameras that are on. */
export function sortSlots<AnySlot extends Slot>(slots: readonly AnySlot[], demo: readonly Slot[]): AnySlot[] {
  const demonstrating = new Set(demo.map((slot) => (slot.isPeerSlot() ? slot.peer : null)));
  const groups: AnySlot[][] = Array.from({ length: INVITE_GROUP + 1 }, () => []);
  for (const slot of slots) groups[groupOf(slot, demonstrating)]!.push(slot);
  return groups.flat();
}

/** The order of big tiles. */
export function compareBigSlots(a: Slot, b: Slot): number {
  if (a.slotViewType !== b.slotViewType) return a.slotViewType === SlotViewType.Big ? -1 : 1;
  return compareSharedSlots(a, b);
}

/** The order of what came big, the same for everybody: whoever shares first stays first. */
export function compareSharedSlots(a: Slot, b: Slot): number {
  const [peerA, peerB] = [a.isPeerSlot() && a, b.isPeerSlot() && b];
  if (peerA && peerB) {
    return Number(peerA.isCustomVideoSlot) - Number(peerB.isCustomVideoSlot) || peerA.publishedAt - peerB.publishedAt;
  }
  if (peerA || peerB) return peerA ? -1 : 1;
  return a.slotId.localeCompare(b.slotId);
}

function groupOf(slot: Slot, demonstrating: ReadonlySet<unknown>): number {
  if (slot.isInviteSlot) return INVITE_GROUP;
  if (!slot.isPeerSlot() || slot.hasCustomViewType) return 0;
  const { peer } = slot;
  const behindModerators = peer.isModerator ? 0 : 1;
  if (demonstrating.has(peer)) return 1 + behindModerators;
  return (peer.hasActiveCameraPublishers ? 3 : 5) + behindModerators;
}

const INVITE_GROUP = 7;
