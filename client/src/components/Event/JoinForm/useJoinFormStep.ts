import { useCallback, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';

/** Local storage: the product has introduced itself here. */
const VISITED_KEY = 'visited';

export const LOGO_DELAY_MS = 1000;

/** The brand's name comes first, once per browser, and then the form. */
export function useJoinFormStep() {
  const [step, setStep] = useState<'logo' | 'name'>(() => (getLocalStorageItem(VISITED_KEY) ? 'name' : 'logo'));
  const completeLogo = useCallback(() => {
    setLocalStorageItem(VISITED_KEY, true);
    setStep('name');
  }, []);
  return { step, completeLogo };
}

/** Another site shows the event as its own. For components that observe. */
export function useIsWhiteLabelFrame() {
  const { eventStore } = useStores();
  return eventStore.isWhiteLabel && eventStore.isIframe;
}

/** Whether the brand may name itself here. For components that observe. */
export function useIsLogoShown() {
  const { currentPlan } = useStores().paymentStore;
  const isWhiteLabelFrame = useIsWhiteLabelFrame();
  return Boolean(currentPlan) && !currentPlan?.features.customSpaceLogo && !isWhiteLabelFrame;
}
