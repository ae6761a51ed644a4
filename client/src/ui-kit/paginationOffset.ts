interface PageStrip {
  totalPages: number;
  activePage: number;
  /** Of the window that the dots are seen through. */
  width: number;
  isMobile: boolean;
}

/** How far the row of dots moves to the left, so that the active one is seen, and at which ends it is cut. */
export function slidePages({ totalPages, activePage, width, isMobile }: PageStrip) {
  const gap = isMobile ? 8 : 4;
  const step = DOT_PX + gap;
  const visiblePages = Math.floor((width + gap) / step);
  if (visiblePages >= totalPages || !width) return { offset: 0, isCutLeft: false, isCutRight: false };

  const centred = activePage * step - gap - (width - step) / 2;
  const offset = Math.min(Math.max(centred, 0), (totalPages - visiblePages) * step);
  return { offset, isCutLeft: offset > 0, isCutRight: offset < totalPages * step - width - gap };
}

const DOT_PX = 12;
