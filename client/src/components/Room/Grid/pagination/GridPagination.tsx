/*
 * Draws the pager of the small tiles. The page number and the count are read from the grid's
 * pagination, and each click goes back to it, so the component holds no page of its own.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Pagination } from '#ui-kit/components/Pagination.tsx';
import styles from './PageDots.module.css';

/** The pages of the small tiles. */
export const GridPagination = observer(() => {
  const { pagination } = useStores().roomStore.grid.slots;
  const { pageNumber, pagesCount } = pagination;
  const isBeyondLast = pageNumber > pagesCount;
  // The store is changed in an effect, since a render must not change what it reads.
  useEffect(() => {
    if (isBeyondLast) pagination.gotoLastPage();
  }, [isBeyondLast, pagination]);

  return (
    <div className={styles.row}>
      <Pagination
        activePage={pageNumber}
        totalPages={pagesCount}
        isMobile={deviceDetector.isMobileDevice}
        // Under both thumbs.
        fillContainer={deviceDetector.isMobileDevice}
        onPrev={() => pagination.gotoPrevPage()}
        onNext={() => pagination.gotoNextPage()}
        onPageIndicatorClick={(page) => pagination.gotoPage(page)}
      />
    </div>
  );
});
