/*
 * Mirrors media queries and the visibility of the document into the UI store, so that other code
 * can observe them there.
 */
import { useEffect } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { landscapeMediaQuery, MediaQuery } from '#ui-kit/constants.ts';

/** Tells the UI store what shape the window has and whether it is seen. */
export function useWindowState() {
  const { uiStore } = useStores();
  useMediaQuery(landscapeMediaQuery, (matches) => uiStore.setIsLandscape(matches));
  useMediaQuery(MediaQuery.IS_COMPACT, (matches) => uiStore.setIsCompact(matches));
  useMediaQuery(MediaQuery.IS_COMPACT_WIDTH, (matches) => uiStore.setIsCompactWidth(matches));
  // The two grid limits overlap: a window 1000 pixels wide meets the one with a side panel but not
  // this one, and at 600 pixels both hold.
  useMediaQuery('(width <= 639px)', (matches) => uiStore.setIsCompactGridGap(matches));
  useMediaQuery('(width <= 1026px)', (matches) => uiStore.setIsCompactGridGapWithSidePanel(matches));

  useEffect(() => {
    const follow = () => uiStore.setIsTabActive(document.visibilityState === 'visible');
    document.addEventListener('visibilitychange', follow);
    return () => document.removeEventListener('visibilitychange', follow);
  }, [uiStore]);
}
