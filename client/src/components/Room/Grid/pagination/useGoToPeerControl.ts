/*
 * Tells a panel whether it needs the button that leads to a participant's tile, and what a press
 * on that button does. Visibility is worked out at each render from the page that is shown. The
 * handler looks through the slots when it is called. With hybrid pages, the kind on view, big or
 * small, decides where both of them look.
 */
import type { PeerTrackSlot } from '#modules/Grid/PeerTrackSlot.ts';
import type { Slot } from '#modules/Grid/Slot.ts';
import { SlotViewType } from '#modules/Grid/slotViews.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackLabel } from '#shared/media.ts';

/** Whether a participant's own tile is on another page, and the way there. For components that observe. */
export function useGoToPeerControl(peer: Peer | null) {
  const { slots, gridComposer } = useStores().roomStore.grid;
  const { pagination } = slots;
  const { page, paginatedSlotsViewType: shownKind } = pagination;
  const isHybrid = gridComposer.currentTemplateOptions.hybridPagination;

  // A dynamic slot doesn't count even while it shows this peer, and neither does a slot with a
  // track other than the camera.
  const isCamera = (slot: Slot): slot is PeerTrackSlot =>
    slot.isPeerSlot() && !slot.isDynamicSlot && slot.videoTrackLabel === TrackLabel.Camera && slot.peer === peer;

  const isOnPage = () => {
    if (!peer) return false;
    if (!isHybrid) return pagination.hasPeerOnPage(peer.peerId);
    if (shownKind === SlotViewType.Small) return pagination.hasPeerOnPage(peer.peerId, SlotViewType.Small);
    return [...page.bigSlots, ...page.miniSlots].some(isCamera);
  };

  const onGoToControlClick = () => {
    if (!peer) return;
    if (isHybrid && shownKind === SlotViewType.Small) {
      const amongBig = [...slots.bigWithDynamic, ...slots.miniWithDynamic].filter(isCamera);
      if (amongBig.length > 0) {
        pagination.setPaginatedSlotsViewType(SlotViewType.Big);
        for (const slot of amongBig) slot.highlight();
        return;
      }
    }
    // The kind is switched before gotoPeer, so that the peer is looked for with the small pages
    // already chosen.
    if (isHybrid && shownKind === SlotViewType.Big) pagination.setPaginatedSlotsViewType(SlotViewType.Small);
    pagination.gotoPeer(peer);
  };

  return { isGoToControlVisible: peer !== null && !isOnPage(), onGoToControlClick };
}
