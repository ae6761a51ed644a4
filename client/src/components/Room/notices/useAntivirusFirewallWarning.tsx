/*
 * Mirrors two warning flags of the UI store as help toasts. Each flag has a toast id of its own,
 * so both can stand side by side, and both use the same text and link.
 */
import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { blockedConnectionHelpUrl } from '#shared/help.ts';
import { JoinErrorToast, showHelpToast } from '#ui-kit/helpToasts.tsx';
import { dismissToast } from '#ui-kit/toasts.tsx';
import { useObserved } from '#hooks/useObserved.ts';

const antivirus = 'toast_antivirus';
const firewall = 'toast_firewall';

/** A program on the device, or the network, lets no media through. Told until it does again. */
export function useAntivirusFirewallWarning() {
  const { t } = useTranslation();
  const { uiStore } = useStores();

  // Builds the reaction to one flag: true shows the toast, false takes it away. Closing the toast
  // by hand lowers the flag, so that the next block is a change again and gets shown.
  const showWhileOpen = (toastId: string, close: () => void) => (isOpen: boolean) => {
    if (!isOpen) return dismissToast(toastId);
    const text = t('errors.networkConnectionBlocked');
    const content = <JoinErrorToast text={text} href={blockedConnectionHelpUrl} />;
    showHelpToast(content, { toastId, autoClose: false, onClose: close });
  };
  useObserved(
    () => uiStore.isAntivirusBlocksConnectionWarningOpen,
    showWhileOpen(antivirus, () => uiStore.setIsAntivirusBlocksConnectionWarningOpen(false)),
  );
  useObserved(
    () => uiStore.isFireWallBlocksConnectionWarningOpen,
    showWhileOpen(firewall, () => uiStore.setIsFirewallBlocksConnectionWarningOpen(false)),
  );
  // These toasts have no time limit, so they would outlast the room's screen.
  useEffect(() => () => dismissToast(antivirus, firewall), []);
}
