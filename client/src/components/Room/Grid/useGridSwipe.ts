import { type TouchEvent, useRef } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';

/** Handlers that turn the pages of the small tiles with a finger. */
export function useGridSwipe() {
  const { pagination, fullScreen } = useStores().roomStore.grid.slots;
  const start = useRef<{ x: number; y: number }>(undefined);

  return {
    onTouchStart({ touches, target, currentTarget }: TouchEvent) {
      const touch = touches[0];
      // Touches in the menu of a tile arrive here too.
      const isOnTiles = touch && touches.length === 1 && currentTarget.contains(target as Node);
      start.current = isOnTiles ? { x: touch.clientX, y: touch.clientY } : undefined;
    },
    onTouchEnd({ changedTouches }: TouchEvent) {
      const touch = changedTouches[0];
      if (!start.current || !touch || fullScreen.isOpen) return;
      const across = touch.clientX - start.current.x;
      const along = touch.clientY - start.current.y;
      start.current = undefined;
      if (Math.abs(across) < LEAST_SWIPE_PX || Math.abs(across) < Math.abs(along)) return;
      if (across < 0) pagination.gotoNextPage();
      else pagination.gotoPrevPage();
    },
  };
}

const LEAST_SWIPE_PX = 40;
