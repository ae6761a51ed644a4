import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Loader } from '#ui-kit/components/Loader.tsx';

interface ListEndProps {
  /** How many items stand before it: the end is watched anew when more have come. */
  count: number;
  /** Brings more of them, if there are any. */
  onReached(): Promise<unknown>;
}

/**
 * Stands behind the last item of a scrolling list and tells when the person is about to get there. While that brings more
 * items a loader shows.
 */
export const ListEnd = ({ count, onReached }: ListEndProps) => {
  const mark = useRef<HTMLDivElement>(null);
  const [isLoading, setIsLoading] = useState(false);
  const report = useEffectEvent(async () => {
    setIsLoading(true);
    await onReached();
    setIsLoading(false);
  });
  useEffect(() => {
    const element = mark.current!;
    // A busy page hears of several changes at once: the last one is how it stands now.
    const sight = new IntersectionObserver((changes) => changes.at(-1)?.isIntersecting && void report(), {
      root: element.parentElement,
      rootMargin: '300px',
    });
    sight.observe(element);
    return () => sight.disconnect();
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- a new watch reports an end that stayed in view
  }, [count]);
  return (
    <>
      <div ref={mark} style={{ flexShrink: 0, width: '100%', height: 1 }} />
      {isLoading && (
        <div style={{ display: 'grid', justifyItems: 'center' }}>
          <Loader size={48} />
        </div>
      )}
    </>
  );
};
