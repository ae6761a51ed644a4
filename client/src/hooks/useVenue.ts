import { useEffect, useEffectEvent } from 'react';
import type { RootStore } from '#modules/Root/RootStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { Venue } from '#modules/Ui/venue.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';

/**
 * For the page of a room or of an event. When it closes, joined or not, its chat, panel, banners, counters, dialogs and
 * questions close with it: the next page begins without them.
 */
export function useVenue(describe: (rootStore: RootStore) => Venue) {
  const { rootStore, uiStore } = useStores();
  const { withdrawConfirmation } = useConfirmation();
  const open = useEffectEvent(() => uiStore.openVenue(describe(rootStore)));
  const close = useEffectEvent(() => {
    uiStore.closeVenue();
    withdrawConfirmation();
  });
  useEffect(() => {
    open();
    return () => close();
  }, []);
}
