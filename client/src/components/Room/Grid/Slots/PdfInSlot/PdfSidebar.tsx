import { useEffect, useRef } from 'react';
import type { PdfDocument } from '#modules/Sharing/pdfPages.ts';
import styles from './PdfInSlot.module.css';
import { ThumbnailItem } from './ThumbnailItem.tsx';

interface PdfSidebarProps {
  document: PdfDocument;
  rotate: number;
  currentPage: number;
  onGoTo(index: number): void;
}

/** All pages, small. */
export const PdfSidebar = ({ document, rotate, currentPage, onGoTo }: PdfSidebarProps) => {
  const list = useRef<HTMLOListElement>(null);
  useEffect(() => {
    const { current: element } = list;
    const item = element?.children[currentPage];
    if (!element || !(item instanceof HTMLElement)) return;
    // `scrollIntoView` would move the whole room with it.
    element.scrollTo({ top: item.offsetTop - (element.clientHeight - item.offsetHeight) / 2 });
  }, [currentPage]);

  return (
    <ol ref={list} className={styles.sidebar}>
      {Array.from({ length: document.numPages }, (_, index) => (
        <ThumbnailItem
          key={`${index}-${rotate}`}
          document={document}
          index={index}
          rotate={rotate}
          isActive={index === currentPage}
          onItemClick={onGoTo}
        />
      ))}
    </ol>
  );
};
