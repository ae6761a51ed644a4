/*
 * Works out which tiles the current page shows from the lists of GridSlots, the room that the
 * composer finds and the limits of device and room. The state is `pageNumber` with its `shift`,
 * which gotoPage writes together, and the kind of page; the rest is derived from them. The big
 * tiles and the dynamic tile take places from the small ones, so limits, page counts and slices
 * depend on one another. After init, two reactions keep the page valid when tiles or limits
 * change, until dispose stops them.
 */
import { action, compareShallow, computed, observable, reaction } from 'mobx';
import type { Peer } from '../Peers/Peer.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { TrackLabel } from '#shared/media.ts';
import type { GridRoom } from './gridParams.ts';
import type { GridSlots } from './GridSlots.ts';
import type { GridStore } from './GridStore.ts';
import type { Slot } from './Slot.ts';
import { SlotsPerPageLimit, SlotViewType } from './slotViews.ts';

/** Which tiles the present page shows: the big ones are the same on every page, the small ones are paged. */
export class SlotsPagination {
  /** Counted from 0. */
  @observable accessor pageNumber = 0;
  /** How many small tiles stand on the pages before. */
  @observable accessor shift = 0;
  /** Set where big and small tiles have pages of their own: the kind that is shown. */
  @observable accessor paginatedSlotsViewType: HybridPage | null = null;
  /**
   * Filled by init, which overwrites what was there, so dispose has to come before another init.
   */
  private reactionDisposers: readonly (() => void)[] = [];

  constructor(
    private readonly room: GridRoom,
    private readonly slots: GridSlots,
    private readonly grid: Pick<GridStore, 'gridComposer' | 'viewSettings'>,
  ) {}

  init() {
    this.reactionDisposers = [
      reaction(
        () => this.smallSlotsOnPage,
        (slots) => {
          // `every` also holds for an empty list, so a page without tiles turns back just like one
          // that has only the dynamic tile left. Page 0 stays even when it is empty.
          if (this.pageNumber > 0 && slots.every(({ isDynamicSlot }) => isDynamicSlot)) this.gotoPrevPage(false);
        },
        { name: 'Pagination prev page navigation' },
      ),
      reaction(
        () => this.smallSlotsOnPageLimit,
        () => this.gotoPage(Math.min(this.pageNumber, this.lastPageNumber)),
        { name: 'Pagination go to page' },
      ),
    ];
  }

  dispose() {
    for (const dispose of this.reactionDisposers) dispose();
  }

  @computed get page(): SlotsPage {
    const { allSlots, bigSlots, smallSlots, miniSlots } = this.getSlotsOnPage();
    return {
      allSlots,
      bigSlots,
      smallSlots,
      miniSlots,
      hasSlots: allSlots.length > 0,
      hasBigSlots: bigSlots.length > 0,
      hasSmallSlots: smallSlots.length > 0,
    };
  }

  /**
   * Mini tiles are handed out for every kind of page, but they count in `allSlots` only on mixed
   * pages, where the kind is null.
   */
  getSlotsOnPage(): Pick<SlotsPage, 'allSlots' | 'bigSlots' | 'smallSlots' | 'miniSlots'> {
    const { bigSlotsOnPage: bigSlots, smallSlotsOnPage: smallSlots } = this;
    const { miniWithDynamic: miniSlots } = this.slots;
    switch (this.paginatedSlotsViewType) {
      case null:
        return { allSlots: this.allSlotsOnPage, bigSlots, smallSlots, miniSlots };
      case SlotViewType.Big:
        return { allSlots: bigSlots, bigSlots, smallSlots: noSlots, miniSlots };
      case SlotViewType.Small:
        return { allSlots: smallSlots, bigSlots: noSlots, smallSlots, miniSlots };
      default:
        throw new Error('Unknown page slot view type');
    }
  }

  get smallSlotsOnPageComposerLimit() {
    return this.grid.gridComposer.maxSmallSlotsOnPage;
  }
  /** What the device and the kind of room allow. */
  @computed get maxSmallSlotsOnPageCount(): number {
    // A webinar returns here, so big tiles do not lower this limit.
    if (this.room.isWebinar) return SlotsPerPageLimit.VideoWebinar;
    const { isMobileByUserAgent } = deviceDetector;
    const limit = isMobileByUserAgent
      ? SlotsPerPageLimit.VideoConferenceMobile
      : SlotsPerPageLimit.VideoConferenceDesktop;
    // On a mixed page the big tiles use up places of the same limit: 12 with one big tile leaves
    // 11. Where the kinds have pages of their own, nothing is taken off.
    return limit - (this.paginatedSlotsViewType ? 0 : this.bigSlotsOnPage.length);
  }
  @computed get smallSlotsOnPageLimit(): number {
    return Math.min(this.smallSlotsOnPageComposerLimit, this.maxSmallSlotsOnPageCount);
  }

  /**
   * Decides whether the dynamic tile is needed at all, so it must not count that tile or the place
   * it takes.
   */
  @computed get pagesCountWithoutDynamicSlot(): number {
    return countPages(this.slots.small.length, this.smallSlotsOnPageLimit);
  }
  @computed get pagesCount(): number {
    const { small, smallWithDynamic } = this.slots;
    const isDynamicShown = !this.isDynamicOnlyWithPagination || this.pagesCountWithoutDynamicSlot > 1;
    const limit = this.smallSlotsOnPageLimit;
    // The dynamic tile costs one place on each page. With a limit of 4, seven others get three
    // places a page and need three pages instead of two.
    const places = this.isDynamicPaged && isDynamicShown && limit > 1 ? limit - 1 : limit;
    // When the dynamic tile is the only small one, it still makes a page.
    return countPages(small.length || smallWithDynamic.length, places);
  }
  get isFirstPage() {
    return this.pageNumber === 0;
  }
  get isLastPage() {
    // Without tiles `pagesCount` is 0, so page 0 is then the first page but not the last.
    return this.pageNumber === this.pagesCount - 1;
  }
  @computed get isPaginable(): boolean {
    const { small, smallWithDynamic } = this.slots;
    // The dynamic tile is counted on both sides or on neither, so that it alone does not look like
    // more to come.
    const hasMore = (this.isDynamicPaged ? smallWithDynamic : small).length > this.smallSlotsOnPage.length;
    return hasMore || this.paginatedSlotsViewType !== null;
  }

  /** As many as the device allows. The dynamic tile takes the first place of every page. */
  @computed({ equals: compareShallow }) get maxSmallSlotsOnPage(): Slot[] {
    const { sortedSmall, dynamicSlot } = this.slots;
    const { isDynamicPaged } = this;
    const limit = this.maxSmallSlotsOnPageCount;
    // `shift` counts places, and on each page before this one the dynamic tile had one of them. On
    // page 2 with a limit of 4, `shift` is 8 but only six others came before, so the slice starts
    // at 6.
    const first = Math.max(0, isDynamicPaged ? this.shift - this.pageNumber : this.shift);
    const slots = sortedSmall.slice(first, first + limit);
    const isDynamicShown = isDynamicPaged && (!this.isDynamicOnlyWithPagination || this.pagesCount > 1);
    // The dynamic tile goes first and the cut is made at the end, so a shorter page drops others
    // before it.
    return dynamicSlot && isDynamicShown ? [dynamicSlot, ...slots].slice(0, limit) : slots;
  }
  /**
   * The shallow comparison treats a new array with the same tiles in the same order as unchanged,
   * so the reaction in init does not run for it.
   */
  @computed({ equals: compareShallow }) get smallSlotsOnPage(): Slot[] {
    return this.maxSmallSlotsOnPage.slice(0, this.smallSlotsOnPageLimit);
  }
  /**
   * Measures the pages by the composer's limit alone. `smallSlotsOnPageLimit` would make a cycle,
   * as it is itself computed from the number of big tiles here.
   */
  @computed({ equals: compareShallow }) get bigSlotsOnPage(): Slot[] {
    const { big, bigWithDynamic, dynamicSlot, small } = this.slots;
    const isDynamicShown =
      !this.isDynamicOnlyWithPagination || countPages(small.length, this.smallSlotsOnPageComposerLimit) > 1;
    if (!dynamicSlot?.isBigSlot || !isDynamicShown) return big.slice(0, SlotsPerPageLimit.Demo);
    if (dynamicSlot.slotViewType === SlotViewType.Big) return bigWithDynamic.slice(0, SlotsPerPageLimit.Demo);
    // A dynamic tile in another big view than Big comes after at most one other big tile.
    return [...big.slice(0, 1), dynamicSlot];
  }
  @computed({ equals: compareShallow }) get allSlotsOnPage(): Slot[] {
    return [...this.smallSlotsOnPage, ...this.bigSlotsOnPage, ...this.slots.miniWithDynamic];
  }

  /**
   * The number is not checked here, so callers keep it in range. `shift` holds for the limit at
   * the time of the call; when the limit changes, the reaction in init calls this again to renew
   * it.
   */
  @action
  gotoPage(pageNumber: number) {
    this.pageNumber = pageNumber;
    this.shift = pageNumber * this.smallSlotsOnPageLimit;
  }
  gotoFirstPage() {
    this.gotoPage(0);
  }
  gotoLastPage() {
    this.gotoPage(this.lastPageNumber);
  }
  /** The last page comes before the first one, unless told otherwise. */
  gotoPrevPage(wrap = true) {
    // From a number beyond the end this goes straight to the last page that exists: on page 5 of 2
    // pages, min(5, 2) - 1 gives 1.
    if (wrap && this.isFirstPage) this.gotoLastPage();
    else this.gotoPage(Math.max(0, Math.min(this.pageNumber, this.pagesCount) - 1));
  }
  /** The first page comes after the last one, unless told otherwise. */
  gotoNextPage(wrap = true) {
    // A number beyond the last page wraps as well, hence `>=`.
    if (wrap && this.pageNumber >= this.lastPageNumber) this.gotoFirstPage();
    else this.gotoPage(Math.min(this.pageNumber + 1, this.lastPageNumber));
  }

  findPageWithSlot(isWanted: (slot: Slot) => boolean): { pageNumber: number; slot: Slot } | null {
    const { sortedSmall } = this.slots;
    const index = sortedSmall.findIndex(isWanted);
    // Big and mini tiles are not searched, so the callers do nothing for them.
    if (index < 0) return null;
    const places = this.smallSlotsOnPageLimit - (this.isDynamicPaged ? 1 : 0);
    // The divisor is at least 1, as a page with a single place could otherwise leave 0.
    return { pageNumber: Math.floor(index / Math.max(1, places)), slot: sortedSmall[index]! };
  }

  /** Turns to the page with a small tile. */
  @action
  gotoSlot(wanted: Slot) {
    const found = this.findPageWithSlot((slot) => slot === wanted);
    if (!found) return;
    // Pages of big tiles would not show it, so the kind changes. Null stays, since mixed pages
    // have small tiles already. Both kinds have the same limit, so the page number found above
    // still holds.
    if (this.paginatedSlotsViewType) this.paginatedSlotsViewType = SlotViewType.Small;
    this.gotoPage(found.pageNumber);
  }

  /** Turns to the page with the peer's camera, which flashes. */
  gotoPeer(peer: Peer) {
    const isCameraOfPeer = (slot: Slot) =>
      slot.isPeerSlot() && slot.peer === peer && slot.videoTrackLabel === TrackLabel.Camera;
    const found = this.findPageWithSlot(isCameraOfPeer);
    if (!found) return;
    this.gotoPage(found.pageNumber);
    // The search accepted peer slots only; the check narrows the type for `highlight`.
    if (found.slot.isPeerSlot()) found.slot.highlight();
  }

  /** Whether the peer's own tile is here, not only what it shares. */
  hasPeerOnPage(peerId: string, view?: SlotViewType): boolean {
    // Looks at what the current kind of page shows, so a small tile is not found while big ones
    // have the page. The dynamic tile is skipped even if it shows this peer.
    return this.page.allSlots.some((slot) => {
      if (!slot.isPeerSlot() || slot.isDynamicSlot || slot.isScreenSharingSlot) return false;
      return slot.peer.peerId === peerId && (!view || slot.slotViewType === view);
    });
  }

  /**
   * The page number is not touched here. Going from or to null can change the limit for small
   * tiles, and the reaction in init then renews page and shift.
   */
  @action
  setPaginatedSlotsViewType(view: HybridPage) {
    this.paginatedSlotsViewType = view;
  }
  @action
  resetPaginatedSlotsViewType() {
    this.paginatedSlotsViewType = null;
  }

  /** The kind of page stays. */
  @action
  reset() {
    this.shift = 0;
    this.pageNumber = 0;
  }

  private get lastPageNumber() {
    // Stays at 0 when there are no pages, so that no page number becomes -1.
    return Math.max(0, this.pagesCount - 1);
  }
  /** Pages with a single place are left to the others, of whom nobody could be reached otherwise. */
  private get isDynamicPaged(): boolean {
    const { dynamicSlot, small } = this.slots;
    // When there are no other small tiles, the dynamic one may have the single place, as it
    // displaces nobody.
    return Boolean(dynamicSlot?.isSmallSlot) && (this.smallSlotsOnPageLimit > 1 || small.length === 0);
  }
  private get isDynamicOnlyWithPagination() {
    return this.grid.viewSettings.isDynamicSlotShownOnlyWithPagination;
  }
}

export interface SlotsPage {
  /** The small tiles, the big ones and then the mini ones. */
  readonly allSlots: readonly Slot[];
  /**
   * Empty on pages of small tiles, as `smallSlots` is on pages of big ones.
   */
  readonly bigSlots: readonly Slot[];
  readonly smallSlots: readonly Slot[];
  readonly miniSlots: readonly Slot[];
  readonly hasSlots: boolean;
  readonly hasBigSlots: boolean;
  readonly hasSmallSlots: boolean;
}

/**
 * The kinds that can have pages of their own; mini tiles have none.
 */
export type HybridPage = typeof SlotViewType.Big | typeof SlotViewType.Small;

function countPages(slotsNumber: number, places: number): number {
  // No tiles make no page. Where no place is left, the tiles count as one page, which avoids a
  // division by 0. Otherwise a started page counts in full: 25 tiles at 12 places make 3.
  if (!slotsNumber) return 0;
  return places > 0 ? Math.ceil(slotsNumber / places) : 1;
}

const noSlots: readonly Slot[] = [];
