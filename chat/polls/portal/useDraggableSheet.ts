import { type PointerEvent as ReactPointerEvent, useEffect, useRef } from 'react';

/** Shares of the window's height: above the first a released sheet fills the window, below the second it closes. */
const fullFrom = 0.75;
const closedBelow = 0.5;

/** A sheet at the lower edge of the window that is pulled up or down by a handle. */
export function useDraggableSheet(onClose: () => void) {
  const sheet = useRef<HTMLElement>(null);
  const endDrag = useRef<AbortController>(undefined);
  useEffect(() => () => endDrag.current?.abort(), []);

  const startDrag = ({ clientY: from }: ReactPointerEvent) => {
    const element = sheet.current!;
    const startHeight = element.offsetHeight;
    let height = startHeight;
    element.dataset.dragged = '';

    const move = ({ clientY }: PointerEvent) => {
      height = Math.min(Math.max(startHeight + from - clientY, 0), innerHeight);
      element.style.height = `${height}px`;
    };
    const release = () => {
      endDrag.current!.abort();
      delete element.dataset.dragged;
      const share = height / innerHeight;
      // A low sheet that was only touched or pulled up stays.
      if (share < closedBelow && height < startHeight) slideOut(element, onClose);
      else if (share > fullFrom) element.style.height = '100%';
      else element.style.height = '';
    };

    endDrag.current?.abort();
    endDrag.current = new AbortController();
    const { signal } = endDrag.current;
    window.addEventListener('pointermove', move, { signal });
    window.addEventListener('pointerup', release, { signal });
    window.addEventListener('pointercancel', release, { signal });
  };
  return { sheet, startDrag };
}

function slideOut(element: HTMLElement, onEnd: () => void) {
  const slide = element.animate({ translate: '0 100%' }, { duration: 300, easing: 'ease-out', fill: 'forwards' });
  // It may have gone for another reason meanwhile, and another poll may be asked.
  slide.addEventListener('finish', () => element.isConnected && onEnd());
}
