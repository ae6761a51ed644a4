import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { MediaQuery } from '#ui-kit/constants.ts';
import { isGuestInWebinar } from '../Room/Layout/isGuestInWebinar.ts';

/** How the reactions are laid out, and what this person may do with them. For components that observe. */
export function useReactionsViewState() {
  const { participantStore, roomStore, uiStore } = useStores();
  const isTooNarrow = useMediaQuery(MediaQuery.WIDTH_1240);
  // The bar of those who only watch holds little else.
  const isTooNarrowForGuest = useMediaQuery(MediaQuery.WIDTH_568);

  return {
    isPopupCenterAligned: useMediaQuery(MediaQuery.WIDTH_640),
    canFitInPlace: !(isGuestInWebinar(roomStore) ? isTooNarrowForGuest : isTooNarrow),
    showCounters: Boolean(participantStore.roomPermissions?.canResetReactionsCounters),
    canResetCounters: uiStore.roomReactions.length > 0,
    handleResetCounters: () => uiStore.clearReactions(),
  };
}
