import { useEffect } from 'react';
import { t } from '#locales/i18n.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { showInfoToast } from '#ui-kit/toasts.tsx';

const SHOWN_KEY = 'onboarding-toast-shown';
/** Two weeks after polls came. */
const OFFERED_UNTIL = Date.parse('2026-08-21');

/** Tells moderators where the polls are, until they have closed the notice once. */
export function usePollsOnboardingToast() {
  const { roomStore } = useStores();
  const isModerating = roomStore.isRoomJoined && Boolean(roomStore.myPeer?.isModerator);
  useEffect(() => {
    if (!isModerating || Date.now() > OFFERED_UNTIL || getLocalStorageItem(SHOWN_KEY)) return;
    showInfoToast(t('polls.toasts.onboarding'), {
      autoClose: false,
      onClose: () => setLocalStorageItem(SHOWN_KEY, true),
    });
  }, [isModerating]);
}
