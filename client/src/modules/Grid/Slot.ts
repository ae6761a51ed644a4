/*
 * Holds the state of one tile: its present view, the view it was made with, what it shows if it
 * has no peer, and the tile drawn inside it. The getters only read this state, so that lists can
 * pick tiles by kind and size. Three actions keep a tile and its mini one in step: a change
 * between big views is passed down, and a tile that stops being big sends its mini one home.
 */
import { action, observable, observableRef } from 'mobx';
import { DemoSlotType } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import type { PeerTrackSlot } from './PeerTrackSlot.ts';
import { isBigViewType, isMiniViewType, SlotViewType, SpecialSlotId } from './slotViews.ts';

/** One tile of the grid. Tiles of peers are `PeerTrackSlot`s; all others carry `slotData`, which says what they show. */
export class Slot {
  readonly slotId: string;
  /**
   * Fixed at construction, so it still tells later which tiles came big and where a reset leads.
   */
  readonly originalViewType: SlotViewType;
  readonly slotData: CustomSlotData | null;
  @observable accessor slotViewType: SlotViewType;
  /** The tile drawn inside this one. Only big tiles hold one, and it never holds another. */
  @observableRef accessor miniSlot: Slot | null = null;

  constructor({ slotId, slotViewType, slotData = null }: SlotParams) {
    this.slotId = slotId;
    this.originalViewType = slotViewType;
    this.slotViewType = slotViewType;
    this.slotData = slotData;
  }

  isPeerSlot(): this is PeerTrackSlot {
    return false;
  }
  get isCustomSlot() {
    return this.slotData !== null;
  }
  get isBroadcastSlot() {
    return this.slotData?.type === DemoSlotType.Broadcast;
  }
  get isDemoBoardSlot() {
    return this.slotData?.type === DemoSlotType.MiroBoard || this.slotData?.type === DemoSlotType.Microboard;
  }
  get isEmbeddedContentSlot() {
    return this.slotData?.type === DemoSlotType.EmbeddedContent;
  }
  get isDemoSlot() {
    return this.isBroadcastSlot || this.isDemoBoardSlot || this.isEmbeddedContentSlot;
  }
  get isDynamicSlot() {
    return this.slotId === SpecialSlotId.Dynamic;
  }
  get isInviteSlot() {
    return this.slotId === SpecialSlotId.Invite;
  }
  get isScreenSharingSlot() {
    return false;
  }
  get canZoom() {
    return false;
  }

  get isMiniSlot() {
    return isMiniViewType(this.slotViewType);
  }
  get isSmallSlot() {
    return this.slotViewType === SlotViewType.Small;
  }
  get isBigSlot() {
    return isBigViewType(this.slotViewType);
  }
  /**
   * Compares with the first view, not the last one: a tile that went from `Small` to `Big` and
   * back counts as unchanged.
   */
  get hasCustomViewType() {
    return this.slotViewType !== this.originalViewType;
  }

  /** A mini tile goes along with its big one, and home when that is big no more. */
  @action
  setSlotViewType(view: SlotViewType) {
    if (view === this.slotViewType) return;
    this.slotViewType = view;
    // Must come before the next step: it clears `miniSlot`, so a tile that turns `Small` passes no
    // mini view on. From `Big` to `BigSecondary` the mini tile stays and turns from `Mini` to
    // `MiniSecondary`.
    if (!isBigViewType(view)) this.resetMiniSlot();
    this.miniSlot?.setSlotViewType(view === SlotViewType.Big ? SlotViewType.Mini : SlotViewType.MiniSecondary);
  }

  @action
  resetSlotView() {
    // Comes first because `setSlotViewType` keeps the mini tile when the original view is big, and
    // returns early when that view is already the present one.
    this.resetMiniSlot();
    this.setSlotViewType(this.originalViewType);
  }

  /** Lets go of the mini tile, which returns to its original view. */
  @action
  resetMiniSlot() {
    const { miniSlot } = this;
    if (!miniSlot) return;

    this.miniSlot = null;
    const nested = miniSlot.miniSlot;
    if (nested) {
      logger.error('GridSlots: miniSlot has miniSlot', { case: 'resetMiniSlot' });
      // Detached and sent home separately, so that the reset below finds nothing inside the former
      // mini tile and changes only its view.
      miniSlot.miniSlot = null;
      nested.resetSlotView();
    }
    miniSlot.resetSlotView();
  }
}

export interface SlotParams {
  slotId: string;
  slotViewType: SlotViewType;
  slotData?: CustomSlotData | null;
}

/** What a tile without a peer shows. */
export type CustomSlotData =
  | {
      type: typeof DemoSlotType.Broadcast;
      id: string;
      embedAlias: string;
      playLink: string;
      streamId: string;
      startedUserId: string;
    }
  | {
      type: typeof DemoSlotType.MiroBoard;
      id: string;
      demonstrationId: string;
      accessLink: string;
      viewLink: string;
      name: string;
      startedUserId: string;
    }
  | {
      type: typeof DemoSlotType.Microboard;
      id: string;
      demonstrationId: string;
      authorLink: string;
      visitorsLink: string;
      startedUserId: string;
    }
  | { type: typeof DemoSlotType.EmbeddedContent; id: string; url: string; startedUserId: string }
  | { type: typeof DemoSlotType.InviteSlot }
  | { type: typeof DemoSlotType.EmptySlot };
