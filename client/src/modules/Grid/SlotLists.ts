import { compareShallow, computed, observableRef, observableShallow } from 'mobx';
import type { Peer } from '../Peers/Peer.ts';
import { TrackLabel } from '#shared/media.ts';
import type { DynamicSpeakerSlot } from './DynamicSpeakerSlot.ts';
import type { GridParticipant, GridRoom } from './gridParams.ts';
import type { PeerTrackSlot } from './PeerTrackSlot.ts';
import type { Slot } from './Slot.ts';
import { compareBigSlots, sortSlots } from './slotOrder.ts';
import { SlotsPerPageLimit, SlotViewType, SpecialSlotId } from './slotViews.ts';

/** Every tile of the call, and the lists of them. A list changes only with its members or their order. */
export class SlotLists {
  /** In the order in which they came. */
  @observableShallow accessor customSlots: Slot[] = [];
  /** Shows somebody who has a tile already, so it belongs to no list that doesn't name it. */
  @observableRef accessor dynamicSlot: DynamicSpeakerSlot | null = null;
  /** The big tiles as they stand on the page. Of equal ones these come first, or a second screen would take over. */
  @observableRef protected accessor shownBigSlots: readonly Slot[] = [];

  constructor(
    readonly room: GridRoom,
    readonly participantStore: GridParticipant,
  ) {}

  @computed({ equals: compareShallow }) get all(): Slot[] {
    return [...this.room.sortedPeers.flatMap(slotsOnScreen), ...this.customSlots];
  }
  get custom(): readonly Slot[] {
    return this.customSlots;
  }
  @computed({ equals: compareShallow }) get demo(): Slot[] {
    return this.all.filter(({ isDemoSlot }) => isDemoSlot);
  }

  @computed({ equals: compareShallow }) get big(): Slot[] {
    const { shownBigSlots: shown } = this;
    const placeOf = (slot: Slot) => (shown.includes(slot) ? shown.indexOf(slot) : shown.length);
    return this.all
      .filter(({ isBigSlot }) => isBigSlot)
      .toSorted((a, b) => compareBigSlots(a, b) || placeOf(a) - placeOf(b));
  }
  /** Who stands first here holds `Big`, who stands second `BigSecondary`. */
  @computed({ equals: compareShallow }) get bigWithDynamic(): Slot[] {
    const { big, dynamicSlot } = this;
    if (!dynamicSlot?.isBigSlot) return big;
    return dynamicSlot.slotViewType === SlotViewType.Big ? [dynamicSlot, ...big] : [...big, dynamicSlot];
  }

  @computed({ equals: compareShallow }) get small(): Slot[] {
    return this.all.filter(({ isSmallSlot }) => isSmallSlot);
  }
  @computed({ equals: compareShallow }) get smallWithDynamic(): Slot[] {
    return this.dynamicSlot?.isSmallSlot ? [this.dynamicSlot, ...this.small] : this.small;
  }
  /** As they are paged. */
  @computed({ equals: compareShallow }) get sortedSmall(): Slot[] {
    return sortSlots(this.small, this.demo);
  }

  @computed({ equals: compareShallow }) get mini(): Slot[] {
    return this.all.filter(({ isMiniSlot }) => isMiniSlot);
  }
  @computed({ equals: compareShallow }) get miniWithDynamic(): Slot[] {
    return this.dynamicSlot?.isMiniSlot ? [this.dynamicSlot, ...this.mini] : this.mini;
  }

  @computed({ equals: compareShallow }) get withChangedView(): Slot[] {
    const slots = this.dynamicSlot ? [...this.all, this.dynamicSlot] : this.all;
    return slots.filter(({ hasCustomViewType }) => hasCustomViewType);
  }

  @computed({ equals: compareShallow }) get peers(): Peer[] {
    return this.room.sortedPeers.filter(({ appData }) => !appData.isOutOfScreen);
  }
  /** The own camera. */
  get mySlot(): PeerTrackSlot | null {
    return this.room.myPeer?.slots.all.find(({ videoTrack }) => videoTrack?.label === TrackLabel.Camera) ?? null;
  }
  @computed({ equals: compareShallow }) get forPiP(): PeerTrackSlot[] {
    return this.sortedSmall
      .filter((slot): slot is PeerTrackSlot => slot.isPeerSlot() && slot.isPipCompatible)
      .slice(0, SlotsPerPageLimit.VideoConferenceDesktop);
  }

  get canSyncGridViewSettings() {
    return this.participantStore.roomPermissions?.canSyncGridViewSettings ?? false;
  }

  getSlot(slotId: string): Slot | null {
    if (slotId === SpecialSlotId.Dynamic) return this.dynamicSlot;
    return this.all.find((slot) => slot.slotId === slotId) ?? null;
  }

  /** Nobody holds `Small`. */
  getSlotByViewType(view: SlotViewType): Slot | null {
    const [first, second] = this.bigWithDynamic;
    const holders: Record<SlotViewType, Slot | null | undefined> = {
      [SlotViewType.Big]: first,
      [SlotViewType.BigSecondary]: second,
      [SlotViewType.Mini]: first?.miniSlot,
      [SlotViewType.MiniSecondary]: second?.miniSlot,
      [SlotViewType.Small]: null,
    };
    return holders[view] ?? null;
  }

  /** The place decides, not what the tile itself says: that may wait to be put right. */
  getSlotViewType(slot: Slot): SlotViewType {
    return placesWithHolder.find((view) => this.getSlotByViewType(view) === slot) ?? slot.slotViewType;
  }

  getParentSlotForMiniSlot(slot: Slot): Slot | null {
    if (this.dynamicSlot?.miniSlot === slot) return this.dynamicSlot;
    return this.big.find(({ miniSlot }) => miniSlot === slot) ?? null;
  }
}

/** Who is put off the screen still shows what it shares. */
function slotsOnScreen({ slots, appData }: Peer): Slot[] {
  return appData.isOutOfScreen ? slots.all.filter(({ isScreenSharingSlot }) => isScreenSharingSlot) : slots.all;
}

const placesWithHolder = [
  SlotViewType.Big,
  SlotViewType.BigSecondary,
  SlotViewType.Mini,
  SlotViewType.MiniSecondary,
] as const;
