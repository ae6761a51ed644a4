import { useState } from 'react';
import type { Slot } from '#modules/Grid/Slot.ts';
import { useStores } from '#modules/Root/StoresContext.ts';

/**
 * Who shows something, everybody once and in the order of the tiles. Somebody who left while their board stays is still
 * named. For observing components.
 */
export function useDemonstratorNames(): string[] {
  const { authStore, roomStore } = useStores();
  const { allPeers, myPeer, grid } = roomStore;
  const [known] = useState(() => new Map<string, string>());

  const nameOf = (slot: Slot) => {
    if (slot.isPeerSlot()) return slot.peer.name;
    const { slotData: data } = slot;
    if (!data || !('startedUserId' in data)) return undefined;
    const starter = allPeers.find(({ userId }) => userId === data.startedUserId);
    const name = starter?.name ?? (data.startedUserId === authStore.tokenGroupId ? myPeer?.name : undefined);
    if (name) known.set(data.id, name);
    return name || known.get(data.id);
  };
  return [...new Set(grid.slots.demo.flatMap((slot) => nameOf(slot) || []))];
}
