/*
 * Lists the pages as thumbnails and scrolls to the current one whenever it changes. Items come and
 * go while the list is scrolled, so finished pictures are kept in PageThumbnails, not in the
 * items. A click goes up through onGoTo, and the new currentPage comes back as a prop.
 */
import { useEffect, useMemo, useRef } from 'react';
import { Virtualizer, type VirtualizerHandle } from 'virtua';
import type { PageThumbnails } from './PageThumbnails.ts';
import styles from './PdfInSlot.module.css';
import { ThumbnailItem } from './ThumbnailItem.tsx';

interface PdfSidebarProps {
  thumbnails: PageThumbnails;
  pageCount: number;
  currentPage: number;
  onGoTo(index: number): void;
}

/** All pages, small. Only those in sight are there. */
export const PdfSidebar = ({ thumbnails, pageCount, currentPage, onGoTo }: PdfSidebarProps) => {
  const list = useRef<VirtualizerHandle>(null);
  const pages = useMemo(() => Array.from({ length: pageCount }, (_, index) => index), [pageCount]);
  // Runs on mount too, so a sidebar opened at a later page starts there.
  useEffect(() => {
    list.current?.scrollToIndex(currentPage, { align: 'center' });
  }, [currentPage]);

  return (
    <div className={styles.sidebar}>
      <Virtualizer ref={list} as="ol" item="li" data={pages}>
        {(index) => (
          <ThumbnailItem
            key={index}
            thumbnails={thumbnails}
            index={index}
            isActive={index === currentPage}
            onItemClick={onGoTo}
          />
        )}
      </Virtualizer>
    </div>
  );
};
