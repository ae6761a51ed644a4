/*
 * Draws page dots in a sliding window between two arrows, with an optional counter beside them. It
 * keeps no page of its own: a click goes out through a callback, and the new page has to come back
 * as `activePage`. The measured width of the window, the page and the number of pages go into
 * `slidePages`, whose offset moves the strip through the `--offset` style and whose two flags
 * decide at which side a fade shows. The width is the only state, and a resize of the window draws
 * everything anew.
 */
import { clsx } from 'clsx';
import ChevronLeft from 'lucide-react/icons/chevron-left';
import ChevronRight from 'lucide-react/icons/chevron-right';
import {
  type ComponentPropsWithRef,
  type CSSProperties,
  type MouseEvent,
  type ReactNode,
  useEffect,
  useRef,
  useState,
} from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { slidePages } from '../paginationOffset.ts';
import { FigmaTypography } from './FigmaTypography.tsx';
import { Icon } from './Icon.tsx';
import { IconButton } from './IconButton.tsx';
import styles from './Pagination.module.css';

export interface PaginationProps extends ComponentPropsWithRef<'div'> {
  totalPages?: number;
  /** Counted from 0. */
  activePage?: number;
  onPrev?(event: MouseEvent): void;
  onNext?(event: MouseEvent): void;
  /**
   * Counted from 0 like `activePage`: the third dot is titled 3 and reports 2.
   */
  onPageIndicatorClick?(page: number): void;
  /** Larger dots, for fingers. */
  isMobile?: boolean;
  /**
   * Has no effect together with `isButtonsOnly`.
   */
  isCounterVisible?: boolean;
  counterText?: ReactNode;
  counterValue?: ReactNode;
  isButtonsOnly?: boolean;
  /** Arrows and dots take the whole panel. */
  fillContainer?: boolean;
}

/** Two arrows and a dot for every page between them. The caller decides what the arrows do at both ends. */
export const Pagination = ({
  totalPages = 0,
  activePage = 0,
  onPrev,
  onNext,
  onPageIndicatorClick,
  isMobile = false,
  isCounterVisible = false,
  counterText,
  counterValue,
  isButtonsOnly = false,
  fillContainer = false,
  className = '',
  ...panelProps
}: PaginationProps) => {
  const { t } = useTranslation();
  // The width is 0 at the first drawing, until the observer has reported.
  const [strip, width] = useWidth();
  // Without dots the window is only hidden, not left out, because `useWidth` looks for its element
  // once, after the first drawing.
  const hasDots = !isButtonsOnly && totalPages > 0;
  const { offset, isCutLeft, isCutRight } = slidePages({ totalPages, activePage, width, isMobile });
  const hasCounter = isCounterVisible && !isButtonsOnly;

  const layout = [
    isMobile && styles.mobile,
    fillContainer && styles.filled,
    (isButtonsOnly || hasCounter) && styles.apart,
  ];
  return (
    <div {...panelProps} className={clsx(styles.panel, layout, className)}>
      {hasCounter && (
        <FigmaTypography size="main-text-bold" className={styles.counter}>
          <span className={styles.counterText}>{counterText}</span>
          <span>{counterValue}</span>
        </FigmaTypography>
      )}
      <div className={styles.controls}>
        <Arrow id="pagination-prev-button" name={t('pdf.prevPage')} icon={ChevronLeft} onClick={onPrev} />
        <div ref={strip} className={styles.window} hidden={!hasDots}>
          <div className={styles.strip} style={{ '--offset': `${-offset}px` } as CSSProperties}>
            {Array.from({ length: hasDots ? totalPages : 0 }, (_, page) => (
              <button
                key={page}
                id={`pagination-indicator-${page}`}
                type="button"
                title={String(page + 1)}
                aria-label={String(page + 1)}
                aria-current={page === activePage ? 'page' : undefined}
                // The keys page with the arrows: the focus on a hidden dot would scroll the window out of step.
                tabIndex={page === activePage ? 0 : -1}
                className={styles.dot}
                onClick={() => onPageIndicatorClick?.(page)}
              />
            ))}
          </div>
          <div className={`${styles.fade} ${isCutLeft ? '' : styles.clear}`} />
          <div className={`${styles.fade} ${styles.right} ${isCutRight ? '' : styles.clear}`} />
        </div>
        <Arrow id="pagination-next-button" name={t('pdf.nextPage')} icon={ChevronRight} onClick={onNext} />
      </div>
    </div>
  );
};

interface ArrowProps {
  id: string;
  /** For screen readers. */
  name: string;
  icon: typeof ChevronLeft;
  onClick?(event: MouseEvent): void;
}

const Arrow = ({ id, name, icon, onClick }: ArrowProps) => (
  <IconButton id={id} size="small" icon={<Icon of={icon} />} aria-label={name} onClick={onClick} />
);

/**
 * Gives a ref and the width of the element that holds it. The effect runs once on mounting, so the
 * element must be in the first drawing: one that came later would leave the ref null for
 * `observe`.
 */
function useWidth() {
  const element = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  useEffect(() => {
    // Rounded up to whole pixels, so 120.4 becomes 121, and changes within the same pixel set the
    // same number and cause no further drawing.
    const observer = new ResizeObserver(([entry]) => setWidth(Math.ceil(entry?.contentRect.width ?? 0)));
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, []);
  return [element, width] as const;
}
