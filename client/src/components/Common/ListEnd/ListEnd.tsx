import { useEffect, useEffectEvent, useRef } from 'react';

interface ListEndProps {
  /** How many items stand before it: the end is watched anew when more have come. */
  count: number;
  onReached(): void;
}

/** Stands behind the last item of a scrolling list and tells when the person is about to get there. */
export const ListEnd = ({ count, onReached }: ListEndProps) => {
  const mark = useRef<HTMLDivElement>(null);
  const report = useEffectEvent(onReached);
  useEffect(() => {
    const element = mark.current!;
    const sight = new IntersectionObserver(([entry]) => entry?.isIntersecting && report(), {
      root: element.parentElement,
      rootMargin: '300px',
    });
    sight.observe(element);
    return () => sight.disconnect();
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- a new watch reports an end that stayed in view
  }, [count]);
  return <div ref={mark} style={{ flexShrink: 0, width: '100%', height: 1 }} />;
};
