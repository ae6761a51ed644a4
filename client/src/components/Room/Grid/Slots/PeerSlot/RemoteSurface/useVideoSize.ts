import { useEffect, useState } from 'react';
import type { Size } from '#shared/containedPicture.ts';

const signs = ['loadedmetadata', 'resize', 'playing'];

/** The size of the picture that the tile shows, in its own pixels; null before there is one. */
export function useVideoSize(root: HTMLElement | null): Size | null {
  const [size, setSize] = useState<Size | null>(null);
  useEffect(() => {
    if (!root) return;
    const measure = () => {
      const { videoWidth: width, videoHeight: height } = root.querySelector('video') ?? {
        videoWidth: 0,
        videoHeight: 0,
      };
      if (!width || !height) return;
      setSize((known) => (known?.width === width && known.height === height ? known : { width, height }));
    };
    // On their way down to the element, which may be another one any time.
    for (const sign of signs) root.addEventListener(sign, measure, true);
    measure();
    return () => {
      for (const sign of signs) root.removeEventListener(sign, measure, true);
    };
  }, [root]);
  return size;
}
