/*
 * Watches the content box of a container with a ResizeObserver and works out from it where the
 * picture lies. The rectangle is derived on each render and not stored, so a change of `mediaSize`
 * counts at once, without waiting for the container to be resized.
 */
import { useEffect, useState } from 'react';
import { getCanvasContainPadding, type Size } from '#shared/containedPicture.ts';
import type { Point } from '#modules/Sketch/drawingModel.ts';

/** Where a picture of this size lies in a container that shows all of it; null until both are known. */
export function useContainedDraftBounds(container: Element | null, mediaSize: Size | null): (Point & Size) | null {
  // Zero stands for "not measured yet": `getContainedRect` answers it with null until the observer
  // has reported.
  const [containerSize, setContainerSize] = useState<Size>({ width: 0, height: 0 });
  useEffect(() => {
    if (!container) return;
    const sizes = new ResizeObserver(([entry]) => {
      if (entry) setContainerSize({ width: entry.contentRect.width, height: entry.contentRect.height });
    });
    sizes.observe(container);
    return () => sizes.disconnect();
  }, [container]);
  return mediaSize && getContainedRect(containerSize, mediaSize);
}

function getContainedRect(container: Size, media: Size): (Point & Size) | null {
  // One side without length is enough: a container of 800 by 0 gives null, whatever the picture
  // is.
  if (Math.min(container.width, container.height, media.width, media.height) <= 0) return null;
  const place = getCanvasContainPadding(container.width, container.height, media.width, media.height);
  return { x: place.offsetX, y: place.offsetY, width: place.imageWidth, height: place.imageHeight };
}
