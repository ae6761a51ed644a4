/*
 * Draws the pager for big and small tiles together. Numbers and handlers come from useHybridPages
 * and pass unchanged to Pagination, so the counting and the turning are left to the hook's side.
 */
import { observer } from 'mobx-react-lite';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Pagination } from '#ui-kit/components/Pagination.tsx';
import styles from './PageDots.module.css';
import { useHybridPages } from './useHybridPagination.ts';

/** One page for the big tiles, then those of the small ones. */
export const HybridPagination = observer(() => {
  const { activePage, totalPages, prevPage, nextPage, gotoPage } = useHybridPages();
  // With a single page there is nowhere to turn, so no row is drawn.
  if (totalPages === 1) return null;
  return (
    <div className={styles.row}>
      <Pagination
        activePage={activePage}
        totalPages={totalPages}
        isMobile={deviceDetector.isMobileDevice}
        fillContainer={deviceDetector.isMobileDevice}
        onPrev={prevPage}
        onNext={nextPage}
        onPageIndicatorClick={gotoPage}
      />
    </div>
  );
});
