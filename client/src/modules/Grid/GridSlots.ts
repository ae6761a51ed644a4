/*
 * Gathers the tiles of the peers and the custom ones into one list, derives the big, small and
 * mini lists from it, and moves tiles between these places. The order of the big tiles decides who
 * holds which place; each tile also keeps its own view type, and a big tile links to its mini one,
 * so a move has to keep all three in step. setSlotView is the entry for a move: it loosens old
 * links, lets setGenericSlotView make room and then sets the new link. The constructor only
 * builds; init starts the reactions, and dispose ends them.
 */
import { action, compareShallow, computed, observableRef, observableShallow } from 'mobx';
import { eventBus, subscribe, type BusEvent } from '../Bus/eventBus.ts';
import type { Peer } from '../Peers/Peer.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { randomUuid } from '#shared/identifiers.ts';
import { TrackLabel } from '#shared/media.ts';
import { DemoSlotType } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import { DemoSlotZoom } from './DemoSlotZoom.ts';
import { DynamicSpeakerSlot } from './DynamicSpeakerSlot.ts';
import { FullScreenSlot } from './FullScreenSlot.ts';
import type { GridParticipant, GridRoom } from './gridParams.ts';
import type { GridStore } from './GridStore.ts';
import { InviteSlotProcessor } from './InviteSlotProcessor.ts';
import { Slot } from './Slot.ts';
import { compareBigSlots, sortSlots } from './slotOrder.ts';
import type { PeerTrackSlot } from './PeerTrackSlot.ts';
import { SlotPins } from './SlotPins.ts';
import { SlotsPagination } from './SlotsPagination.ts';
import { SlotViewMenuSettings } from './SlotViewMenuSettings.ts';
import { isBigViewType, isMiniViewType, SlotsPerPageLimit, SlotViewType, SpecialSlotId } from './slotViews.ts';
import { startSlotReactions } from './startSlotReactions.ts';

/**
 * The tiles of the call, the lists of them, and their way from one place to another. A list changes only with its members
 * or their order.
 */
export class GridSlots {
  /** In the order in which they came. */
  @observableShallow accessor customSlots: Slot[] = [];
  /** Shows somebody who has a tile already, so it belongs to no list that doesn't name it. */
  @observableRef accessor dynamicSlot: DynamicSpeakerSlot | null = null;

  readonly inviteSlot: InviteSlotProcessor;
  readonly pagination: SlotsPagination;
  readonly pins: SlotPins;
  /** What the menu of a tile's place offers and does. */
  readonly settings: SlotViewMenuSettings;
  readonly fullScreen: FullScreenSlot;
  readonly demoSlotZoom: DemoSlotZoom;
  /**
   * Empty until init, so disposing before it is harmless.
   */
  private reactionDisposers: readonly (() => void)[] = [];

  constructor(
    readonly room: GridRoom,
    readonly participantStore: GridParticipant,
    readonly grid: GridStore,
  ) {
    // The helpers receive this object and the grid while both are still being built. fullScreen
    // has to exist before demoSlotZoom, which takes it, and the grid must already have its params
    // and viewSettings.
    this.inviteSlot = new InviteSlotProcessor(room, this);
    this.pagination = new SlotsPagination(room, this, grid);
    this.fullScreen = new FullScreenSlot(this);
    this.demoSlotZoom = new DemoSlotZoom(room, this.fullScreen);
    this.pins = new SlotPins(room, this, grid.params.user);
    this.settings = new SlotViewMenuSettings(this, grid.viewSettings);
    // Lets the bus call the methods marked with subscribe, until dispose takes the registration
    // back.
    eventBus.register(this);
    globalThis.slots = this;
    globalThis.grid = grid;
  }

  init() {
    this.reactionDisposers = startSlotReactions(this);
    this.pagination.init();
  }

  /** For another room. */
  @action
  reset() {
    this.demoSlotZoom.clearAll();
    this.fullScreen.reset();
    this.pins.reset();
    this.pagination.reset();
    this.customSlots = [];
    this.dynamicSlot = null;
  }

  dispose() {
    this.reset();
    for (const dispose of this.reactionDisposers) dispose();
    this.pagination.dispose();
    this.fullScreen.dispose();
    this.inviteSlot.dispose();
    this.pins.dispose();
    eventBus.unregister(this);
  }

  /**
   * Peers come in the order of the room, custom tiles after them. With the shallow comparison an
   * equal result keeps the old array, so whatever depends on the list doesn't run again.
   */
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
    return this.all.filter(({ isBigSlot }) => isBigSlot).toSorted(compareBigSlots);
  }
  /** Who stands first here holds `Big`, who stands second `BigSecondary`. */
  @computed({ equals: compareShallow }) get bigWithDynamic(): Slot[] {
    const { big, dynamicSlot } = this;
    if (!dynamicSlot?.isBigSlot) return big;
    // With a single screen a big, a speaker's tile that holds Big gives [speaker, a], and one that
    // holds BigSecondary gives [a, speaker].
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
    // The speaker's tile can be moved like others but isn't in all, so it is added by hand.
    const slots = this.dynamicSlot ? [...this.all, this.dynamicSlot] : this.all;
    return slots.filter(({ hasCustomViewType }) => hasCustomViewType);
  }

  /**
   * Narrower than all: somebody off the screen who still shares has a tile there but is missing
   * here.
   */
  @computed({ equals: compareShallow }) get peers(): Peer[] {
    return this.room.sortedPeers.filter(({ appData }) => !appData.isOutOfScreen);
  }
  /** The own camera. */
  get mySlot(): PeerTrackSlot | null {
    // Found by the label of the video track, so it is null while the own peer has no camera track.
    return this.room.myPeer?.slots.all.find(({ videoTrack }) => videoTrack?.label === TrackLabel.Camera) ?? null;
  }
  /** The cameras of the others, first of all those that are large or stand in a large tile. */
  @computed({ equals: compareShallow }) get forPiP(): PeerTrackSlot[] {
    // A tile stands in one of the three lists by its view type, so nobody is taken twice. The
    // limit cuts from the end, where the small ones are.
    return [...this.big, ...this.mini, ...this.sortedSmall]
      .filter((slot): slot is PeerTrackSlot => slot.isPeerSlot() && slot.isPipCompatible)
      .slice(0, SlotsPerPageLimit.VideoConferenceDesktop);
  }

  get canSyncGridViewSettings() {
    return this.participantStore.roomPermissions?.canSyncGridViewSettings ?? false;
  }

  getSlot(slotId: string): Slot | null {
    // The speaker's tile isn't in all and has to be asked for by its own id.
    if (slotId === SpecialSlotId.Dynamic) return this.dynamicSlot;
    return this.all.find((slot) => slot.slotId === slotId) ?? null;
  }

  /** Nobody holds `Small`. */
  getSlotByViewType(view: SlotViewType): Slot | null {
    // Goes by the order of the big tiles, not by their view types. If a and b are big and a ends,
    // b holds Big at once, even while it still calls itself BigSecondary.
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
    // A tile without a held place, such as a small one, falls back on its own view type.
    return placesWithHolder.find((view) => this.getSlotByViewType(view) === slot) ?? slot.slotViewType;
  }

  getParentSlotForMiniSlot(slot: Slot): Slot | null {
    if (this.dynamicSlot?.miniSlot === slot) return this.dynamicSlot;
    return this.big.find(({ miniSlot }) => miniSlot === slot) ?? null;
  }

  @action
  addCustomSlot(slot: Slot): Slot | null {
    // Looks through the tiles of the peers too, not only the custom ones.
    if (this.getSlot(slot.slotId)) {
      logger.error('GridSlots: slot already exists', { slot: slot.slotId, case: 'addCustomSlot' });
      return null;
    }
    this.customSlots.push(slot);
    return slot;
  }

  @action
  removeCustomSlot(slotId: string) {
    // An unknown id leaves the array as it is, so nothing that observes it runs.
    if (this.getSlot(slotId)) this.customSlots = this.customSlots.filter((slot) => slot.slotId !== slotId);
  }

  @action
  setCustomSlots(slots: readonly Slot[]) {
    // Copies the list, so later changes to the caller's array don't reach the grid. Distinct ids
    // are up to the caller.
    this.customSlots = [...slots];
  }

  @action
  addEmptySlots(bigSlotsNumber: number, smallSlotsNumber: number) {
    for (let count = 0; count < bigSlotsNumber; count += 1) this.customSlots.push(makeEmptySlot(SlotViewType.Big));
    for (let count = 0; count < smallSlotsNumber; count += 1) this.customSlots.push(makeEmptySlot(SlotViewType.Small));
  }

  /** It shows who spoke last, and while there is nobody the given peer or this participant. */
  @action
  addDynamicSlot(peer?: Peer) {
    const { activeSpeakers, myPeer, allPeers } = this.room;
    // Without anybody in the room there is nothing to show, and no tile is made. One that exists
    // already stays, whichever peer is given.
    const standIn = peer ?? myPeer ?? allPeers[0];
    if (this.dynamicSlot || !standIn) return;
    this.dynamicSlot = new DynamicSpeakerSlot(standIn, activeSpeakers, SlotViewType.Small);
    logger.info('GridSlots: adding dynamic slot', { peer: this.dynamicSlot.peer.peerId, case: 'addDynamicSlot' });
  }

  @action
  removeDynamicSlot() {
    const { dynamicSlot } = this;
    if (!dynamicSlot) return;
    // Has to come before the field is cleared: detaching looks for the parent through dynamicSlot,
    // and without it the tile inside would keep its mini view with nobody to hold it.
    this.detachMiniSlotFromParent(dynamicSlot);
    // The speaker's tile may itself be mini in another one, whose link would otherwise outlive it.
    const parent = this.getParentSlotForMiniSlot(dynamicSlot);
    if (parent) this.detachMiniSlotFromParent(parent);
    this.dynamicSlot = null;
  }

  isSlotPinned(slot: Slot): boolean {
    return this.pins.has(slot.slotId);
  }

  /** Moves a tile. Whoever stands there makes room, and mini tiles never lose their big one unnoticed. */
  @action
  setSlotView(slot: Slot, view: SlotViewType) {
    const context = { slotId: slot.slotId, slotViewType: view, case: 'setSlotView' };
    if (this.getSlotViewType(slot) === view) {
      logger.debug('GridSlots: slot already has target view type', context);
      return;
    }
    // Read before anything moves, because detaching cuts the link by which the parent is found.
    const parent = this.getParentSlotForMiniSlot(slot);
    if (slot.isBigSlot && !isBigViewType(view)) this.detachMiniSlotFromParent(slot);
    // Puts the tile on a place of its own first, even if it only goes from one big tile to the
    // other; from there it moves on to the wanted view.
    if (parent) this.detachMiniSlotFromParent(parent);
    if (!isMiniViewType(view)) {
      this.setGenericSlotView(slot, view);
      return;
    }

    // Looked up only now, since the detaching above can shift the big tiles. The only big tile
    // asked to become mini would be its own target, so it stays big.
    const target = this.getSlotByViewType(view === SlotViewType.Mini ? SlotViewType.Big : SlotViewType.BigSecondary);
    if (!target || target === slot) {
      logger.warn('GridSlots: parent slot not found', context);
      return;
    }
    // Whoever is inside moves out first; setting the new link at once would leave that tile mini
    // without a parent.
    this.detachMiniSlotFromParent(target);
    this.setGenericSlotView(slot, view);
    // Tiles nest one level deep, so one that becomes mini can't bring a mini tile along.
    if (slot.miniSlot) {
      logger.error('GridSlots: mini slot has mini slot', context);
      slot.resetMiniSlot();
    }
    target.miniSlot = slot;
  }

  /** Moves a tile without a look at whose mini tile it is. */
  @action
  setGenericSlotView(slot: Slot, view: SlotViewType) {
    if (slot.slotViewType === view) return;
    if (!isBigViewType(view)) this.detachMiniSlotFromParent(slot);

    const holder = this.getSlotByViewType(view);
    if (holder && holder !== slot) {
      // If a holds Big and D wants it, a moves to BigSecondary when that is free and to Small when
      // b stands there. If b itself moves up from second, its place counts as free, so the two
      // swap. Small has no holder, so nobody gives way for it.
      const otherView = view === SlotViewType.Big ? SlotViewType.BigSecondary : SlotViewType.Big;
      const otherHolder = this.getSlotByViewType(otherView);
      const isOtherTaken = otherHolder !== null && otherHolder !== slot && otherHolder !== holder;
      holder.setSlotViewType(isOtherTaken ? SlotViewType.Small : otherView);
    }
    if (!isBigViewType(view)) this.detachMiniSlotFromParent(slot);
    slot.setSlotViewType(view);
  }

  /** Takes the mini tile out of a big one and finds it a place of its own. */
  @action
  detachMiniSlotFromParent(parent: Slot) {
    const { miniSlot } = parent;
    // A link counts only while a big tile or the speaker's tile holds it; otherwise nothing is
    // moved.
    if (!miniSlot || !this.getParentSlotForMiniSlot(miniSlot)) return;
    // The link has to go first: setSlotView would find the parent again and come back here without
    // end.
    parent.resetMiniSlot();
    this.setSlotView(miniSlot, this.viewTypeAfterDetach(miniSlot));
  }

  /**
   * Cameras go back among the small ones, shared content becomes big again. With two big tiles it
   * takes the second place, and whoever stood there becomes small.
   */
  private viewTypeAfterDetach(slot: Slot): SlotViewType {
    if (!slot.isDemoSlot) return SlotViewType.Small;
    return this.bigWithDynamic.length > 0 ? SlotViewType.BigSecondary : SlotViewType.Big;
  }

  /** Nothing of a camera that went off the screen stays behind: neither its place nor its link to a big tile. */
  @action
  @subscribe(CallEvent.OutOfScreen)
  handleOutOfScreen({ payload }: BusEvent<typeof CallEvent.OutOfScreen>) {
    if (!payload.isOutOfScreen) return;
    // Walks the list as it was at the start. Resetting a view makes the getter build a new array
    // and leaves this one alone, so no tile is skipped.
    for (const slot of this.big) {
      if (slot.miniSlot && isSlotOf(payload.peerId, slot.miniSlot)) slot.resetMiniSlot();
      if (isSlotOf(payload.peerId, slot)) slot.resetSlotView();
    }
  }
}

/** Who is put off the screen still shows what it shares. */
function slotsOnScreen({ slots, appData }: Peer): Slot[] {
  return appData.isOutOfScreen ? slots.all.filter(({ isScreenSharingSlot }) => isScreenSharingSlot) : slots.all;
}

function isSlotOf(peerId: string, slot: Slot): boolean {
  return slot.isPeerSlot() && slot.peer.peerId === peerId;
}

function makeEmptySlot(slotViewType: SlotViewType) {
  // A random id keeps several empty tiles apart in lookups by id.
  return new Slot({ slotId: randomUuid(), slotViewType, slotData: { type: DemoSlotType.EmptySlot } });
}

/**
 * Small is missing because many tiles share it and it can't name one holder.
 */
const placesWithHolder = [
  SlotViewType.Big,
  SlotViewType.BigSecondary,
  SlotViewType.Mini,
  SlotViewType.MiniSecondary,
] as const;

declare global {
  // oxlint-disable-next-line no-var
  var slots: GridSlots | undefined;
  // oxlint-disable-next-line no-var
  var grid: GridStore | undefined;
}
