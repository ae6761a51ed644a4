import { reaction } from 'mobx';
import { useEffect, useMemo } from 'react';
import { SlotViewType } from '#modules/Grid/slotViews.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { HybridPages } from './HybridPages.ts';

/** The hybrid pages. While the template has them, one component keeps them right with this. It must observe. */
export function useHybridPagination(isEnabled: boolean): HybridPages {
  const { slots } = useStores().roomStore.grid;

  useEffect(() => {
    const { pagination } = slots;
    if (!isEnabled) {
      pagination.resetPaginatedSlotsViewType();
      return;
    }

    const stops = [
      // Also when another grid of the page goes away, which leaves no kind of page behind.
      reaction(
        () => pagination.paginatedSlotsViewType,
        (kind) => {
          if (kind) return;
          pagination.setPaginatedSlotsViewType(pagination.page.hasBigSlots ? SlotViewType.Big : SlotViewType.Small);
        },
        { fireImmediately: true },
      ),
      reaction(
        () => slots.bigWithDynamic,
        ({ length }) => pagination.setPaginatedSlotsViewType(length ? SlotViewType.Big : SlotViewType.Small),
      ),
      reaction(
        () => slots.bigWithDynamic.length > 0 && pagination.smallSlotsOnPage.length === 0,
        (isEmpty) => isEmpty && pagination.setPaginatedSlotsViewType(SlotViewType.Big),
      ),
    ];
    return () => {
      for (const stop of stops) stop();
      pagination.resetPaginatedSlotsViewType();
    };
  }, [isEnabled, slots]);

  return useHybridPages();
}

export function useHybridPages(): HybridPages {
  const { slots } = useStores().roomStore.grid;
  return useMemo(() => new HybridPages(slots), [slots]);
}
