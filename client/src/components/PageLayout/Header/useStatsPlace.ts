import { useStores } from '#modules/Root/StoresContext.ts';

/** Clicks in the header are counted apart on the pages of a space and outside them. */
export function useStatsPlace() {
  const isInSpace = Boolean(useStores().spaceStore.space?.id);
  return { isInSpace, place: isInSpace ? 'ui_rooms' : 'ui_spaces' } as const;
}
