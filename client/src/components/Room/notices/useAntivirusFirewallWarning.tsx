import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { blockedConnectionHelpUrl } from '#shared/help.ts';
import { JoinErrorToast, showHelpToast } from '#ui-kit/helpToasts.tsx';
import { useObserved } from '#hooks/useObserved.ts';

/** A program on the device, or the network, lets no media through. */
export function useAntivirusFirewallWarning() {
  const { t } = useTranslation();
  const { uiStore } = useStores();

  const showWhenOpen = (close: () => void) => (isOpen: boolean) => {
    if (!isOpen) return;
    const text = t('errors.networkConnectionBlocked');
    showHelpToast(<JoinErrorToast text={text} href={blockedConnectionHelpUrl} />, { autoClose: false, onClose: close });
  };
  useObserved(
    () => uiStore.isAntivirusBlocksConnectionWarningOpen,
    showWhenOpen(() => uiStore.setIsAntivirusBlocksConnectionWarningOpen(false)),
  );
  useObserved(
    () => uiStore.isFireWallBlocksConnectionWarningOpen,
    showWhenOpen(() => uiStore.setIsFirewallBlocksConnectionWarningOpen(false)),
  );
}
