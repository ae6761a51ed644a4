import { useLayoutEffect, useRef } from 'react';

const GLIDE = { duration: 250, easing: 'cubic-bezier(0.2, 0, 0, 1)' };

/**
 * Lets the children of the element that gets the returned reference glide to their new places when others come and go.
 * A change of the element's own size moves them at once: they would trail behind the window. Under a tile that fills the
 * screen they don't glide at all: a child on the move would hold that tile inside itself.
 */
export function useSmoothMoves(isFullScreen: boolean) {
  const container = useRef<HTMLDivElement>(null);
  const centres = useRef(new WeakMap<Element, readonly [number, number]>());
  const lastSize = useRef('');

  useLayoutEffect(() => {
    const box = container.current!;
    const size = `${box.clientWidth}x${box.clientHeight}`;
    const isStill = isFullScreen || size !== lastSize.current || matchMedia('(prefers-reduced-motion: reduce)').matches;
    lastSize.current = size;

    for (const cell of Array.from(box.children as HTMLCollectionOf<HTMLElement>)) {
      const before = centres.current.get(cell);
      const x = cell.offsetLeft + cell.offsetWidth / 2;
      const y = cell.offsetTop + cell.offsetHeight / 2;
      centres.current.set(cell, [x, y]);
      if (isStill) continue;
      if (!before) cell.animate({ opacity: [0, 1] }, GLIDE);
      else if (before[0] !== x || before[1] !== y) {
        const transform = [`translate(${before[0] - x}px, ${before[1] - y}px)`, 'none'];
        // Added to a glide that still goes on, or the child would jump to that one's end first.
        cell.animate({ transform }, { ...GLIDE, composite: 'add' });
      }
    }
  });
  return container;
}
