/*
 * Joins the big tiles and the pages of small tiles into one ring of pages. It keeps no page
 * itself: the number is worked out from the grid's pagination and the kind of tiles shown, and
 * turning a page changes those two.
 */
import type { GridSlots } from '#modules/Grid/GridSlots.ts';
import { SlotViewType } from '#modules/Grid/slotViews.ts';

/** Pages that show either the big tiles or small ones. The big ones, if there are any, are page 0. */
export class HybridPages {
  constructor(private readonly slots: Pick<GridSlots, 'bigWithDynamic' | 'smallWithDynamic' | 'pagination'>) {}

  get activeSlots() {
    return this.pagination.paginatedSlotsViewType;
  }
  get totalPages() {
    return this.pagesBefore + this.pagination.pagesCount;
  }
  get activePage() {
    return this.activeSlots === SlotViewType.Big ? 0 : this.pagesBefore + this.pagination.pageNumber;
  }

  /**
   * The turning methods are arrow fields, so they can be handed over as bare handlers. Without big
   * tiles, going back from the first page is left to gotoPrevPage, which goes round.
   */
  readonly prevPage = () => {
    const { pagination } = this;
    if (this.activeSlots === SlotViewType.Big) this.leaveBigPage(() => pagination.gotoLastPage());
    else if (pagination.isFirstPage && this.hasBigSlots) pagination.setPaginatedSlotsViewType(SlotViewType.Big);
    else pagination.gotoPrevPage();
  };

  readonly nextPage = () => {
    const { pagination } = this;
    if (this.activeSlots === SlotViewType.Big) this.leaveBigPage(() => pagination.gotoFirstPage());
    else if (pagination.isLastPage && this.hasBigSlots) pagination.setPaginatedSlotsViewType(SlotViewType.Big);
    else pagination.gotoNextPage();
  };

  readonly gotoPage = (page: number) => {
    const { pagination } = this;
    if (this.hasBigSlots && page === 0) {
      pagination.setPaginatedSlotsViewType(SlotViewType.Big);
      return;
    }
    // Small pages count from 0 on their own. With big tiles, page 2 here is small page 1; without
    // them the numbers agree.
    pagination.gotoPage(page - this.pagesBefore);
    pagination.setPaginatedSlotsViewType(SlotViewType.Small);
  };

  private leaveBigPage(turn: () => void) {
    // Without small tiles there is no page to turn to, so the big ones stay.
    if (this.slots.smallWithDynamic.length === 0) return;
    turn();
    this.pagination.setPaginatedSlotsViewType(SlotViewType.Small);
  }

  private get pagination() {
    return this.slots.pagination;
  }
  private get hasBigSlots() {
    return this.slots.bigWithDynamic.length > 0;
  }
  private get pagesBefore() {
    return this.hasBigSlots ? 1 : 0;
  }
}
